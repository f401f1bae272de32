#include "engine/app/TestApp.h"
#include <atomic>
#include <unistd.h>

namespace tarnwick
{

namespace
{
AppSettings testSettings()
{
    static std::atomic<int> count = 0; // tests of one program may run several at once
    AppSettings settings;
    settings.Data = DataFolders();
    settings.Saves = (std::filesystem::temp_directory_path() /
                      ("tarnwick-test-" + std::to_string(getpid()) + "-" + std::to_string(++count)))
                         .string();
    settings.Seed = 1;
    settings.IsQuiet = true;
    return settings;
}
} // namespace

TestApp::TestApp(EngineOptions options) : App(testSettings())
{
    _here.emplace(*this);
    Time.FixedFrame = 1.0f / 60;
    Log.Subscribe([this](const LogEntry& entry) {
        if (entry.Kind >= LogKind::Error)
            Errors.push_back(entry.Text + (entry.Trace.empty() ? "" : "\n  in " + entry.Trace));
    });
    AddEngine(*this, options);
}

TestApp::~TestApp()
{
    World.Clear();
    _here.reset();
    std::error_code error;
    std::filesystem::remove_all(Settings.Saves, error);
}

void TestApp::Frames(int count)
{
    for (int i = 0; i < count; ++i)
        Frame(1.0 / 60);
}

bool TestApp::RunUntil(const std::function<bool()>& condition, double seconds)
{
    for (int left = static_cast<int>(seconds * 60); left > 0 && !condition(); --left)
        Frames();
    return condition();
}

} // namespace tarnwick
