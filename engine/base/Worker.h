#pragma once
#include <condition_variable>
#include <exception>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace tarnwick
{

/// A thread that does what others give it, one after the other: for a library whose calls take long and give no answer.
/// What is to be done owns all that it needs.
class Worker
{
public:
    using Task = std::function<void()>;

    Worker();
    /// Does first what is left.
    ~Worker();
    Worker(const Worker&) = delete;

    /// Done once it has been sent, which costs less for many at a time.
    void Post(Task task) { _open.push_back(std::move(task)); }
    void Send();
    /// For anybody, on any thread: done after what has been sent.
    void DoSoon(Task task);
    /// After all that was posted; waits for it. What it throws comes out here.
    void Do(const Task& task);

    /// What posted tasks have thrown since the last question.
    std::vector<std::exception_ptr> TakeFailures();

    /// One for small things that no frame should wait for. A new thread for each would take longer than they do.
    static Worker& Helper();

private:
    void run();

    std::vector<Task> _open;
    std::mutex _lock;
    std::condition_variable _changed;
    std::vector<Task> _sent;
    std::vector<std::exception_ptr> _failures;
    bool _ends = false;
    std::thread _thread;
};

} // namespace tarnwick
