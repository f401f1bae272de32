#include "tests/support/game/pilot/PilotThumbs.h"
#include "core/input/InputManager.h"
#include "engine/base/Text.h"
#include "engine/render/Screen.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Rectangle.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "ui/mobile/JoystickLib.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/TouchButton.h"

namespace tarnwick
{

namespace
{
/// A button may appear a moment after the pilot has come near what it uses.
constexpr double patience = 1.5;
/// While the right thumb holds a button, the left one leaves the joystick for a movement of so many pixels in a
/// sixtieth of a second, and for at least so long.
constexpr float worthAThumb = 3;
constexpr double secondsOfAim = 0.3;

bool areControlsThere()
{
    const MobileCtrLib* controls = MobileCtrLib::Instance();
    return controls && controls->AreButtonsShown() && !InputManager::Instance()->IsCursorEnabled();
}
} // namespace

void PilotThumbs::Tap(const std::string& button)
{
    if (std::ranges::find(_wishes, button, &Wish::Button) == _wishes.end())
        _wishes.push_back({button, Time().UnscaledNow});
}

void PilotThumbs::Hold(const std::string& button, bool isHeld)
{
    const auto isThis = [&](const Wish& wish) { return wish.IsHeld && wish.Button == button; };
    if (!isHeld)
        std::erase_if(_wishes, isThis);
    else if (std::ranges::none_of(_wishes, isThis))
        _wishes.push_front({button, Time().UnscaledNow, true});
}

void PilotThumbs::TapAt(Vector2 place)
{
    letGo();
    put(_right, Task::None, place);
    _right.Until = Time().UnscaledNow + SecondsOfPress(_chance);
}

void PilotThumbs::Drag(Vector2 from, Vector2 way)
{
    constexpr int frames = 8;
    letGo();
    for (int i = 0; i <= frames; ++i)
        put(_right, Task::None, from + way * (static_cast<float>(i) / frames)), _app.Frames();
    lift(_right);
    _app.Frames();
}

void PilotThumbs::put(Thumb& thumb, Task task, Vector2 place)
{
    if (thumb.Finger == 0)
    {
        constexpr int fingers = 10;
        do
            _lastFinger = _lastFinger % fingers + 1;
        while (_lastFinger == _left.Finger || _lastFinger == _right.Finger);
        thumb.Finger = _lastFinger;
        thumb.Since = Time().UnscaledNow;
    }
    thumb.Does = task;
    thumb.Place = place;
    _app.Touch(thumb.Finger, place);
}

void PilotThumbs::lift(Thumb& thumb)
{
    if (thumb.Finger != 0)
        _app.Lift(thumb.Finger);
    thumb = {};
}

void PilotThumbs::letGo()
{
    lift(_left), lift(_right);
    _push = _turn = {};
    _isQuick = false;
    _wishes.clear();
}

void PilotThumbs::Move()
{
    // With --pictures, there is a window, and each movement of its pointer hides the buttons.
    _app.Get<Input>().HasTouchScreen = true;
    if (IsTapping())
    {
        if (Time().UnscaledNow < _right.Until)
            return;
        lift(_right);
    }
    if (!areControlsThere())
    {
        _covered.clear(), _wishes.clear();
        return; // the thumbs stay where they are, as people's do
    }
    watchButtons();
    press();
    const bool isHolding = _right.Does == Task::Press && !_wishes.empty() && _wishes.front().IsHeld;
    const bool isOffAim = _turn.Length() > worthAThumb * SixtiethsOfFrame(),
               hasJustAimed = _left.Does == Task::Look && Time().UnscaledNow < _left.Since + secondsOfAim;
    isHolding && (isOffAim || hasJustAimed) ? look(_left) : steer();
    if (_right.Does != Task::Press)
        look(_right);
    _turn = {};
}

void PilotThumbs::watchButtons()
{
    const double now = Time().UnscaledNow;
    for (const TouchButton* button : MobileCtrLib::Instance()->Self().AllBelow<TouchButton>())
    {
        const std::string& name = button->Self().Name;
        if (placeOf(name))
            _covered.erase(name);
        else if (now > _covered.try_emplace(name, now).first->second + patience)
        {
            complainAbout(name);
            _covered[name] = now;
        }
    }
}

void PilotThumbs::press()
{
    const double now = Time().UnscaledNow;
    if (_right.Does == Task::Press)
    {
        const bool isHeld = !_wishes.empty() && _wishes.front().IsHeld && _wishes.front().Button == _right.Button;
        if (!isHeld && now >= _right.Until)
            lift(_right);
        return; // no thumb presses again in the same moment
    }
    for (auto wish = _wishes.begin(); wish != _wishes.end();)
    {
        const std::optional<Vector2> place = placeOf(wish->Button);
        if (place)
        {
            lift(_right);
            put(_right, Task::Press, *place);
            _right.Button = wish->Button;
            _right.Until = now + SecondsOfPress(_chance);
            if (!wish->IsHeld)
                _wishes.erase(wish);
            return;
        }
        if (now > wish->Since + patience)
        {
            complainAbout(wish->Button);
            wish = _wishes.erase(wish);
        }
        else
            ++wish;
    }
}

void PilotThumbs::steer()
{
    const bool isIdle = _push == Vector2() && !_isQuick;
    if (isIdle || _left.Does == Task::Look)
        lift(_left);
    if (isIdle)
        return;
    const JoystickLib& stick = *MobileCtrLib::Instance()->Stick;
    const Rect pad = stick.Hint->Find<Rectangle>()->OnScreen();
    const Vector2 middle(pad.X + pad.Width / 2, pad.Y + pad.Height / 2);
    if (_left.Finger == 0)
        put(_left, Task::Steer, middle);
    else if (Time().UnscaledNow > _left.Since + patience && !stick.IsDraging())
    {
        _complaints.emplace_back("The joystick does not follow the thumb");
        return lift(_left); // and comes down again in the next frame
    }
    std::optional<Vector2> zone;
    if (_isQuick && !(zone = placeOf("QuickMove")))
        complainAbout("QuickMove");
    const Vector2 place = zone.value_or(middle + _push.Unit() * (pad.Width / 2));
    if (place != _left.Place)
        put(_left, Task::Steer, place);
}

/// Swipes across the middle of the screen, where no control is.
void PilotThumbs::look(Thumb& thumb)
{
    if (_turn == Vector2())
        return;
    const Screen& screen = _app.Kept<Screen>();
    const Vector2 size(static_cast<float>(screen.Width), static_cast<float>(screen.Height)),
        middle(size.X * 0.57f, size.Y * 0.42f), next = thumb.Place + _turn;
    const bool isNear = std::abs(next.X - middle.X) < size.X * 0.15f && std::abs(next.Y - middle.Y) < size.Y * 0.3f;
    if (thumb.Does == Task::Look && isNear)
        return put(thumb, Task::Look, next);
    lift(thumb);
    put(thumb, Task::Look, middle);
}

std::optional<Vector2> PilotThumbs::placeOf(const std::string& button) const
{
    MobileCtrLib* controls = MobileCtrLib::Instance();
    const Object* control = controls ? controls->Self().FindNamed(button) : Found<Object>();
    if (!control || !control->IsActive())
        return {};
    const Vector2 middle = MenusApp::MiddleOf(*control);
    const std::vector<Interface::Hit> hits = _app.Get<Interface>().At(middle);
    return !hits.empty() && hits[0].Element->IsBelow(*control) ? std::optional(middle) : std::nullopt;
}

void PilotThumbs::complainAbout(const std::string& button)
{
    const Object* control = MobileCtrLib::Instance()->Self().FindNamed(button);
    if (!control || !control->IsActive())
        return _complaints.push_back(Format("There is no touch button {0}", button));
    const std::vector<Interface::Hit> hits = _app.Get<Interface>().At(MenusApp::MiddleOf(*control));
    _complaints.push_back(
        Format("The touch button {0} is covered by {1}", button, hits.empty() ? "nothing" : hits[0].Element->Path()));
}

} // namespace tarnwick
