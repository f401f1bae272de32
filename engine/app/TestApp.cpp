#include "engine/app/TestApp.h"
#include <atomic>
#include <unistd.h>

namespace tarnwick
{

const char* TestData(); // the build writes it; see CMakeLists.txt

namespace
{
AppSettings testSettings()
{
    static std::atomic<int> count = 0; // tests of one program may run several at once
    AppSettings settings;
    settings.Data = DataFolders();
    settings.Data.push_back(TestData());
    settings.Saves = (std::filesystem::temp_directory_path() /
                      ("tarnwick-test-" + std::to_string(getpid()) + "-" + std::to_string(++count)))
                         .string();
    std::filesystem::remove_all(settings.Saves); // of a program that was killed and had the same number
    settings.Seed = 1;
    settings.IsQuiet = true;
    return settings;
}
} // namespace

TestApp::TestApp(EngineOptions options) : App(testSettings())
{
    _here.emplace(*this);
    Time.FixedFrame = 1.0f / 60;
    Log.Subscribe(
        [this](const LogEntry& entry)
        {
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

void TestApp::Touch(int finger, Vector2 position)
{
    bool isNew = _fingers.insert_or_assign(finger, position).second;
    Get<Input>().SetTouch(finger, isNew ? TouchPhase::Began : TouchPhase::Moved, position);
}

void TestApp::Lift(int finger)
{
    if (auto held = _fingers.extract(finger))
        Get<Input>().SetTouch(finger, TouchPhase::Ended, held.mapped());
}

void TestApp::SetPad(PadElement element, float value)
{
    Input& input = Get<Input>();
    Controller* pad = input.FindController(ControllerKind::Joystick, 0);
    (pad ? *pad : input.Connect(ControllerKind::Joystick, "Test Controller", "test"))
        .Set(static_cast<int>(element), value);
}

} // namespace tarnwick
