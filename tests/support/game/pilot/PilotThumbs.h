#pragma once
#include "engine/app/TestApp.h"
#include <deque>
#include <map>

namespace tarnwick
{

/// Two thumbs on a touch screen. The left one pushes the joystick, the right one turns the view or presses buttons.
/// While the right one holds a button, to aim a bow, the left one turns the view. They come down where the controls
/// are, and complain if a button is missing or covered.
class PilotThumbs
{
public:
    PilotThumbs(TestApp& app, Random& chance) : _app(app), _chance(chance) {}

    /// Each value is -1, 0 or 1.
    void PushStick(int right, int forward) { _push = {static_cast<float>(right), static_cast<float>(-forward)}; }
    /// Slides from the joystick to the zone above it, and back.
    void MoveQuickly(bool isQuick) { _isQuick = isQuick; }
    /// In pixels, for the next frame.
    void Turn(Vector2 movement) { _turn = movement; }
    /// The names are those of `data/panels/MobileControls.template`.
    void Tap(const std::string& button);
    void Hold(const std::string& button, bool isHeld);
    /// True if the button is there and nothing covers it.
    bool CanPress(const std::string& button) const { return placeOf(button).has_value(); }
    /// Lets go of everything, and taps that place.
    void TapAt(Vector2 place);
    /// True until that thumb has left.
    bool IsTapping() const { return _right.Finger != 0 && _right.Does == Task::None; }
    /// Drags whatever is there.
    void Drag(Vector2 from, Vector2 way);

    /// Call it before each frame.
    void Move();
    /// Buttons that were missing or covered since the last call.
    std::vector<std::string> TakeComplaints() { return std::exchange(_complaints, {}); }

private:
    enum class Task
    {
        None,
        Steer,
        Look,
        Press
    };
    struct Thumb
    {
        Task Does = Task::None;
        int Finger = 0;
        Vector2 Place;
        double Since = 0;
        /// When a press ends, unless the button is held for longer.
        double Until = 0;
        std::string Button;
    };
    struct Wish
    {
        std::string Button;
        double Since = 0;
        bool IsHeld = false;
    };

    void put(Thumb& thumb, Task task, Vector2 place);
    void lift(Thumb& thumb);
    void letGo();
    void steer();
    void look(Thumb& thumb);
    void press();
    /// Also notices covered buttons that the pilot does not need at the moment.
    void watchButtons();
    /// Null if nobody can press it now.
    std::optional<Vector2> placeOf(const std::string& button) const;
    void complainAbout(const std::string& button);

    TestApp& _app;
    Random& _chance;
    int _lastFinger = 0;
    Thumb _left, _right;
    Vector2 _push, _turn;
    bool _isQuick = false;
    std::deque<Wish> _wishes;
    /// Since when buttons have been covered.
    std::map<std::string, double> _covered;
    std::vector<std::string> _complaints;
};

} // namespace tarnwick
