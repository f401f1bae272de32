/*
 * Gives the world tests an App of their own, component types that record what happens to them, and
 * a folder for the files they write. Components report through note, which appends to a Diary kept
 * by the current App, so an App must be entered when they run. WorldTest builds and enters that
 * App, registers the types and gathers the text of log entries in Errors. A test then steps time
 * with frames and compares what diary returns.
 */
#pragma once
#include "engine/base/Files.h"
#include "engine/world/App.h"
#include "engine/world/BoundCall.h"
#include <gtest/gtest.h>

namespace tarnwick
{

struct Diary
{
    std::vector<std::string> Lines;
};
inline void note(const std::string& line) { App::Current().Kept<Diary>().Lines.push_back(line); }

class Voiced
{
public:
    virtual ~Voiced() = default;
    virtual int Pitch() const = 0;
};

/// Records what happens to it.
class Witness : public Component, public Voiced
{
public:
    std::string Mark;
    Ref<Object> Friend;
    Ref<Witness> Twin;
    std::vector<Ref<Object>> Others;
    static void Describe(TypeOf<Witness>& type)
    {
        type.Field("Mark", &Witness::Mark);
        type.Field("Friend", &Witness::Friend);
        type.Field("Twin", &Witness::Twin);
        type.Field("Others", &Witness::Others);
    }
    int Pitch() const override { return 440; }
    void OnCreated() override { note(Mark + "+"); }
    void OnEnabled() override { note(Mark + "on"); }
    void OnDisabled() override { note(Mark + "off"); }
    void OnStarted() override { note(Mark + "start"); }
    void OnDestroyed() override { note(Mark + "-"); }
};

class Manager : public Component
{
public:
    static void Describe(TypeOf<Manager>& type) { type.StartStage(0); }
    void OnStarted() override { note("manager"); }
};

class Failing : public Component
{
public:
    // Missing is never set, so this access throws MissingReference in each frame.
    void OnFrame() override { Missing->Name = "never"; }
    Ref<Object> Missing;
};

class Counter : public Component
{
public:
    int Frames = 0;
    int Ticks = 0;
    void OnFrame() override { ++Frames; }
    void OnPhysicsStep() override { ++Ticks; }
};

inline void addTypes(App& app) { app.Types.Add<Witness, Manager, Failing, Counter>(); }

inline AppSettings quiet()
{
    AppSettings settings;
    settings.IsQuiet = true;
    settings.Seed = 1;
    settings.Saves = testing::TempDir() + "tarnwick-world";
    return settings;
}

/// An App with data files that the test writes.
class WorldTest : public testing::Test
{
protected:
    WorldTest()
    {
        // Clears what an earlier run that was cut short may have left, before the App gets this
        // folder.
        Files::Delete(_data);
        AppSettings settings = quiet();
        settings.Data = {_data};
        _app = std::make_unique<App>(settings);
        _here.emplace(*_app);
        addTypes(*_app);
        _app->Log.Subscribe([this](const LogEntry& entry) { Errors.push_back(entry.Text); });
    }
    ~WorldTest() override { Files::Delete(_data); }
    void write(const std::string& name, const std::string& text) { Files::WriteText(_data + "/" + name, text); }
    App& app() { return *_app; }
    // Empties the list as it reads it, so each check sees just what came since the last one.
    std::string diary()
    {
        std::string all;
        for (const std::string& line : _app->Kept<Diary>().Lines)
            all += line + " ";
        _app->Kept<Diary>().Lines.clear();
        return all;
    }
    void frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _app->Frame(1.0 / 60);
    }
    // Declared before _app and so destroyed after it, because the log listener still writes here
    // while the App ends.
    std::vector<std::string> Errors;

private:
    std::string _data =
        testing::TempDir() + "tarnwick-data-" + testing::UnitTest::GetInstance()->current_test_info()->name();
    std::unique_ptr<App> _app;
    std::optional<App::Entered> _here;
};

} // namespace tarnwick
