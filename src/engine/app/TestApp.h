#pragma once
#include "engine/app/Engine.h"
#include "engine/input/Input.h"
#include <map>

namespace tarnwick
{

/// A complete game without a window, for tests. Frame times are exact and random numbers repeatable. Its save folder
/// starts empty and is deleted afterwards, and tests/data is added to the game's own data. It is the current App while
/// it lives. If there are several, wrap code for one of them in App::Entered.
class TestApp : public App
{
public:
    explicit TestApp(EngineOptions options = {});
    ~TestApp() override;

    /// Runs frames of 1/60 s, each with one tick.
    void Frames(int count = 1);
    void RunFor(double seconds) { Frames(static_cast<int>(seconds * 60 + 0.5)); }
    /// Runs frames until the condition is true. Returns false if that takes longer than `seconds`.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    // The player's input takes effect in the next frame. See Input for everything else that can be set.
    /// Holds the key for exactly one frame.
    void Press(Key key) { Hold(key), Release(key); }
    void Hold(Key key) { Get<Input>().SetKey(key, true); }
    void Release(Key key) { Get<Input>().SetKey(key, false); }
    /// In pixels from the upper left corner.
    void MoveMouse(Vector2 position) { Get<Input>().MoveMouseTo(position); }
    void HoldMouse(int button = 0) { Get<Input>().SetMouseButton(button, true); }
    void ReleaseMouse(int button = 0) { Get<Input>().SetMouseButton(button, false); }
    void Click(Vector2 position, int button = 0) { MoveMouse(position), HoldMouse(button), ReleaseMouse(button); }
    /// Puts a finger down, or moves it if it is already down.
    void Touch(int finger, Vector2 position);
    void Lift(int finger);
    /// The first call connects a game controller.
    void SetPad(PadElement element, float value);

    /// Errors and exceptions that were logged. A test that expects some must clear the list.
    std::vector<std::string> Errors;

private:
    std::optional<Entered> _here;
    std::map<int, Vector2> _fingers;
};

} // namespace tarnwick
