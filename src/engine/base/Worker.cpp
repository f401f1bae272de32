/*
 * Runs queued tasks one after another on a thread of its own. Posted tasks gather in `_open`,
 * which no lock protects, until Send hands them over to `_sent` under `_lock` and wakes run;
 * DoSoon puts its task straight into `_sent`. run swaps the whole batch out, so the lock is free
 * while the tasks execute, and keeps what they throw for TakeFailures. Post, Send and Do must
 * therefore not be called from several threads at once.
 */
#include "engine/base/Worker.h"
#include <algorithm>
#include <iterator>
#include <utility>

namespace tarnwick
{

Worker::Worker() : _thread([this] { run(); }) {}

Worker::~Worker()
{
    Send();
    {
        const std::lock_guard lock(_lock);
        _ends = true;
    }
    _changed.notify_all();
    _thread.join();
}

void Worker::Send()
{
    if (_open.empty())
        return;
    {
        const std::lock_guard lock(_lock);
        // If the worker has taken the last batch, a swap hands over the new one without moving
        // single tasks.
        if (_sent.empty())
            _sent.swap(_open);
        else
            std::ranges::move(_open, std::back_inserter(_sent));
    }
    _open.clear();
    _changed.notify_all();
}

void Worker::DoSoon(Task task)
{
    {
        const std::lock_guard lock(_lock);
        _sent.push_back(std::move(task));
    }
    _changed.notify_all();
}

Worker& Worker::Helper()
{
    static Worker& helper = *new Worker; // never deleted, because it may still be needed at the program's exit
    return helper;
}

Worker& Worker::QuickHelper()
{
    static Worker& helper = *new Worker;
    return helper;
}

// Must not be called from a task of the same worker, because the wait would never end.
void Worker::Do(const Task& task)
{
    bool isDone = false;
    std::exception_ptr failure;
    Post(
        [&]
        {
            try
            {
                task();
            }
            catch (...)
            {
                failure = std::current_exception();
            }
            // Signal while holding the lock: the waiting caller destroys these variables as soon as it wakes up.
            const std::lock_guard lock(_lock);
            isDone = true;
            _changed.notify_all();
        });
    Send();
    std::unique_lock lock(_lock);
    _changed.wait(lock, [&] { return isDone; });
    lock.unlock();
    if (failure)
        std::rethrow_exception(failure);
}

std::vector<std::exception_ptr> Worker::TakeFailures()
{
    const std::lock_guard lock(_lock);
    return std::exchange(_failures, {});
}

void Worker::run()
{
    std::vector<Task> tasks;
    while (true)
    {
        {
            std::unique_lock lock(_lock);
            _changed.wait(lock, [this] { return _ends || !_sent.empty(); });
            // Tasks sent before the end still run: `_ends` only counts once `_sent` is empty.
            if (_sent.empty())
                return;
            tasks.swap(_sent);
        }
        for (Task& task : tasks)
        {
            try
            {
                task();
            }
            catch (...)
            {
                const std::lock_guard lock(_lock);
                _failures.push_back(std::current_exception());
            }
            task = nullptr; // whatever the task owned may have to be destroyed on this thread
        }
        tasks.clear();
    }
}

} // namespace tarnwick
