#pragma once
#include "engine/app/Engine.h"
#include "engine/input/Input.h"
#include <map>

namespace tarnwick
{

/// A whole game without a window for tests: exact frames, repeatable chance, an empty save folder that is gone
/// afterwards, and tests/data beside the game's own. It is the current App while it lives; with several, wrap what
/// concerns one into App::Entered.
class TestApp : public App
{
public:
    explicit TestApp(EngineOptions options = {});
    ~TestApp() override;

    /// So many frames of a sixtieth, each with one tick.
    void Frames(int count = 1);
    void RunFor(double seconds) { Frames(static_cast<int>(seconds * 60 + 0.5)); }
    /// Runs frames until it is true; false when that takes longer.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    // What a player does shows in the next frame. See Input for all else that can be set.
    /// Down for exactly one frame.
    void Press(Key key) { Hold(key), Release(key); }
    void Hold(Key key) { Get<Input>().SetKey(key, true); }
    void Release(Key key) { Get<Input>().SetKey(key, false); }
    /// In pixels from the upper left.
    void MoveMouse(Vector2 position) { Get<Input>().MoveMouseTo(position); }
    void HoldMouse(int button = 0) { Get<Input>().SetMouseButton(button, true); }
    void ReleaseMouse(int button = 0) { Get<Input>().SetMouseButton(button, false); }
    void Click(Vector2 position, int button = 0) { MoveMouse(position), HoldMouse(button), ReleaseMouse(button); }
    /// Puts a finger down or moves it.
    void Touch(int finger, Vector2 position);
    void Lift(int finger);
    /// The first use connects a game controller.
    void SetPad(PadElement element, float value);

    /// Errors and exceptions that were logged. A test that expects some clears them.
    std::vector<std::string> Errors;

private:
    std::optional<Entered> _here;
    std::map<int, Vector2> _fingers;
};

} // namespace tarnwick
