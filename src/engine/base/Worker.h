#pragma once
#include <condition_variable>
#include <exception>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <type_traits>
#include <vector>

namespace tarnwick
{

/// A thread that runs tasks one after another, for libraries whose calls take long and return nothing. A task must own
/// everything it needs.
class Worker
{
public:
    using Task = std::function<void()>;

    Worker();
    /// Runs the remaining tasks first.
    ~Worker();
    Worker(const Worker&) = delete;

    /// Queues a task that runs after the next Send. Sending many at once is cheaper.
    void Post(Task task) { _open.push_back(std::move(task)); }
    void Send();
    /// Runs a task after those already sent. Can be called from any thread.
    void DoSoon(Task task);
    /// Runs a task after everything that was posted, and waits for it. Rethrows what the task throws.
    void Do(const Task& task);

    /// Returns what posted tasks have thrown since the last call.
    std::vector<std::exception_ptr> TakeFailures();

    /// Runs `work` after the tasks already sent, and returns its future result. Can be called from any thread.
    template <class Work>
    std::future<std::invoke_result_t<Work>> Ask(Work work)
    {
        const auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Work>()>>(std::move(work));
        auto result = task->get_future();
        DoSoon([task] { (*task)(); });
        return result;
    }

    /// A shared worker for small jobs that no frame should wait for. Starting a thread for each job would take longer
    /// than the job.
    static Worker& Helper();
    template <class Work>
    static std::future<std::invoke_result_t<Work>> Help(Work work)
    {
        return Helper().Ask(std::move(work));
    }
    /// Another shared worker, for jobs whose results the next frames need. They do not wait behind saves on a slow
    /// disk.
    static Worker& QuickHelper();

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
