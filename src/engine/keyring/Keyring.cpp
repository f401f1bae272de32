#include "engine/keyring/Keyring.h"
#include "engine/world/App.h"
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <libsecret/secret.h>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

namespace tarnwick
{

namespace
{
const SecretSchema* schema()
{
    static const SecretSchema whole{.name = "Tarnwick",
                                    .flags = SECRET_SCHEMA_NONE,
                                    .attributes = {{"program", SECRET_SCHEMA_ATTRIBUTE_STRING},
                                                   {"name", SECRET_SCHEMA_ATTRIBUTE_STRING},
                                                   {nullptr, SECRET_SCHEMA_ATTRIBUTE_STRING}}};
    return &whole;
}

/// Without a message bus, the library would start one of its own, and anything stored there would never be found again.
bool hasMessageBus()
{
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    return std::getenv("DBUS_SESSION_BUS_ADDRESS") ||
           (folder && std::filesystem::exists(std::filesystem::path(folder) / "bus"));
}
} // namespace

/// The thread, which performs one task after another.
class Keyring::Keeper
{
public:
    struct Task
    {
        std::string Name;
        /// Null to read the secret instead of storing one.
        std::optional<std::string> Secret;
        Callback<const std::string&> WhenRead;
        std::string Answer;
    };

    explicit Keeper(std::string program) : _program(std::move(program)), _thread([this] { run(); }) {}
    ~Keeper()
    {
        {
            std::unique_lock lock(_guard);
            _isEnding = true;
            _changed.notify_all();
            _changed.wait_for(lock, std::chrono::duration<double>(SecondsToWaitAtEnd), [this] { return _isDone; });
        }
        g_cancellable_cancel(_patience); // the player was asked, and has not answered
        _thread.join();
        g_object_unref(_patience);
    }

    void Take(Task task)
    {
        const std::lock_guard lock(_guard);
        _tasks.push_back(std::move(task));
        _changed.notify_all();
    }
    std::vector<Task> Done()
    {
        const std::lock_guard lock(_guard);
        return std::exchange(_done, {});
    }

private:
    void run();
    void perform(Task& task);

    const std::string _program;
    GCancellable* const _patience = g_cancellable_new();
    std::mutex _guard;
    std::condition_variable _changed;
    std::deque<Task> _tasks;
    std::vector<Task> _done;
    bool _isEnding = false, _isDone = false;
    std::thread _thread;
};

void Keyring::Keeper::run()
{
    std::unique_lock lock(_guard);
    while (true)
    {
        _changed.wait(lock, [this] { return !_tasks.empty() || _isEnding; });
        if (_tasks.empty())
            break;
        Task task = std::move(_tasks.front());
        _tasks.pop_front();
        lock.unlock();
        perform(task);
        lock.lock();
        _done.push_back(std::move(task));
    }
    _isDone = true;
    _changed.notify_all();
}

void Keyring::Keeper::perform(Task& task)
{
    // Errors only mean that there is no keyring, or that the player refused.
    if (!task.Secret)
    {
        gchar* found = secret_password_lookup_sync(schema(), _patience, nullptr, "program", _program.c_str(), "name",
                                                   task.Name.c_str(), nullptr);
        task.Answer = found ? found : "";
        secret_password_free(found);
    }
    else if (task.Secret->empty())
        secret_password_clear_sync(schema(), _patience, nullptr, "program", _program.c_str(), "name", task.Name.c_str(),
                                   nullptr);
    else
        secret_password_store_sync(schema(), SECRET_COLLECTION_DEFAULT, (_program + ": " + task.Name).c_str(),
                                   task.Secret->c_str(), _patience, nullptr, "program", _program.c_str(), "name",
                                   task.Name.c_str(), nullptr);
}

Keyring::Keyring() = default;
Keyring::~Keyring() = default;

void Keyring::Open(const std::string& program)
{
    if (hasMessageBus())
        _keeper = std::make_unique<Keeper>(program);
}

void Keyring::Keep(const std::string& name, const std::string& secret)
{
    if (_keeper)
        _keeper->Take({.Name = name, .Secret = secret});
}

void Keyring::Read(const std::string& name, Callback<const std::string&> whenRead)
{
    if (_keeper)
        _keeper->Take({.Name = name, .WhenRead = std::move(whenRead)});
    else
        _unkept.push_back(std::move(whenRead));
}

void Keyring::OnAnswers()
{
    const auto tell = [](const Callback<const std::string&>& whenRead, const std::string& secret)
    { App::Current().Guard("Keyring", "WhenRead", [&] { whenRead(secret); }); };
    for (const Callback<const std::string&>& whenRead : std::exchange(_unkept, {}))
        tell(whenRead, "");
    if (_keeper)
        for (const Keeper::Task& task : _keeper->Done())
            tell(task.WhenRead, task.Answer);
}

} // namespace tarnwick
