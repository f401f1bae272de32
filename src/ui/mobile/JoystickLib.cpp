#include "ui/mobile/JoystickLib.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/MobileTouchPadLib.h"

namespace tarnwick
{

namespace
{
void setQuickMove(int state)
{
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->isQuickMove = state;
}
void reportAttack(int state)
{
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->OnAttack(state);
}
/// The position on the canvas, in its units.
Vector2 placeOf(const PointerEvent& event, const Component& element)
{
    return element.Find<Rectangle>()->OnCanvas()->FromScreen(event.Position);
}
} // namespace

// --- Joystick ---

void JoystickLib::Describe(TypeOf<JoystickLib>& type)
{
    type.Field("maxRadius", &JoystickLib::maxRadius).AtLeast(1);
    type.Field("activatedAxis", &JoystickLib::activatedAxis);
    type.Field("dynamic", &JoystickLib::_dynamic);
    type.Field("showDirectionArrow", &JoystickLib::_showDirectionArrow);
    type.Field("handle", &JoystickLib::handle);
    type.Field("backGround", &JoystickLib::backGround);
    type.Field("directionArrow", &JoystickLib::directionArrow);
    type.Field("Hint", &JoystickLib::Hint);
    type.Field("LogoQ", &JoystickLib::LogoQ);
    type.Field("QuickMoveBox", &JoystickLib::QuickMoveBox);
    type.Field("QuickMoveIcon", &JoystickLib::QuickMoveIcon);
    type.Field("DirIcon", &JoystickLib::DirIcon);
    type.Field("DefaultColor", &JoystickLib::DefaultColor);
    type.Field("HColor", &JoystickLib::HColor);
}

void JoystickLib::OnCreated() { _restPosition = backGround->AnchoredPosition(); }

void JoystickLib::OnStarted()
{
    RestJoystick();
    for (const Touch& touch : App::Current().Get<Input>().Touches())
        noteIfEarly(touch);
}

void JoystickLib::OnDisabled()
{
    if (!IsDraging())
        return;
    RestJoystick();
    setQuickMove(ButtonState::None);
}

void JoystickLib::SetIsDynamic(bool value)
{
    if (std::exchange(_dynamic, value) && !value)
        _restPosition = backGround->AnchoredPosition();
}

void JoystickLib::RestJoystick()
{
    _fingerId = NoFinger;
    _isHeldByEarlyFinger = false;
    _offset = {};
    backGround->SetAnchoredPosition(_restPosition);
    handle->SetAnchoredPosition({});
    show(false);
}

void JoystickLib::show(bool isHeld)
{
    for (const Ref<Image>& image : {Ref<Image>(handle->Find<Image>()), Ref<Image>(backGround->Find<Image>()), LogoQ})
        if (image)
            image->SetEnabled(isHeld);
    if (Hint)
        Hint->SetActive(!isHeld);
    if (directionArrow && !isHeld)
        directionArrow->Self().SetActive(false);
}

void JoystickLib::OnPointerDown(const PointerEvent& event)
{
    if (event.Pointer < -1 || IsDraging())
        return;
    _fingerId = event.Pointer;
    _pointerDownPosition = placeOf(event, *this);
    if (_dynamic)
        backGround->SetPosition({_pointerDownPosition.X, _pointerDownPosition.Y, 0});
    show(true);
    Pressed(event.Position);
}

void JoystickLib::OnDrag(const PointerEvent& event)
{
    if (event.Pointer != _fingerId)
        return;
    const Vector2 pull = placeOf(event, *this) - _pointerDownPosition;
    _offset = pull.Unit() * std::min(pull.Length(), maxRadius);
    if (activatedAxis == Direction::Vertical)
        _offset.X = 0;
    if (activatedAxis == Direction::Horizontal)
        _offset.Y = 0;
    handle->SetAnchoredPosition(_offset);
    if (!directionArrow || !_showDirectionArrow)
        return;
    directionArrow->Self().SetActive(_offset.Length() > 0);
    directionArrow->Self().SetLocalEuler({0, 0, std::atan2(_offset.Y, _offset.X) / DegreesToRadians});
}

void JoystickLib::OnPointerUp(const PointerEvent& event)
{
    if (event.Pointer != _fingerId)
        return;
    RestJoystick();
    Released(event.Position);
    setQuickMove(ButtonState::None);
}

// --- Early fingers ---

bool JoystickLib::isWithinReach(Vector2 place) const
{
    const std::vector<Interface::Hit> hits = App::Current().Get<Interface>().At(place);
    return !hits.empty() && !hits.front().IsInWorld &&
           hits.front().Element->FindAbove<Canvas>() == Find<Rectangle>()->OnCanvas();
}

void JoystickLib::noteIfEarly(const Touch& touch)
{
    if (touch.Finger != _fingerId && !isWithinReach(touch.Position))
        _earlyFingers[touch.Finger] = touch.Position;
}

void JoystickLib::takeEarlyFinger()
{
    // While the controls are hidden, nobody knows where they are, so the area is only checked now.
    for (const auto& [finger, place] : _earlyFingers)
        if (Find<Rectangle>()->OnScreen().Contains(place) && isWithinReach(place))
        {
            PointerEvent event;
            event.Pointer = finger;
            event.Position = place;
            OnPointerDown(event);
            if (MobileTouchBloquer* blocker = Find<MobileTouchBloquer>())
                blocker->OnPointerDown(event);
            _isHeldByEarlyFinger = true;
            _earlyFingers.erase(finger);
            return;
        }
}

void JoystickLib::OnFrame()
{
    std::map<int, Vector2> lying;
    for (const Touch& touch : App::Current().Get<Input>().Touches())
    {
        if (touch.Phase == TouchPhase::Began)
            noteIfEarly(touch);
        if (touch.Phase < TouchPhase::Ended)
            lying[touch.Finger] = touch.Position;
    }
    std::erase_if(_earlyFingers, [&](const auto& one) { return !lying.contains(one.first); });
    if (!IsDraging())
        takeEarlyFinger();
    if (!_isHeldByEarlyFinger)
        return;
    PointerEvent event;
    event.Pointer = _fingerId;
    const auto finger = lying.find(_fingerId);
    if (finger == lying.end())
        return OnPointerUp(event);
    event.Position = finger->second;
    OnDrag(event);
}

// --- Quick-move zone ---

void IsEnterLib::Describe(TypeOf<IsEnterLib>& type) { type.Field("joy", &IsEnterLib::joy); }

void IsEnterLib::OnPointerEnter(const PointerEvent& event)
{
    if (event.IsMouse() && !event.Pressed)
        return; // a mouse that only passes over
    _fingers.push_back(event.Pointer);
    setQuickMove(ButtonState::Held);
    tint(true);
}

void IsEnterLib::OnPointerExit(const PointerEvent& event)
{
    if (std::erase(_fingers, event.Pointer) == 0 || !_fingers.empty())
        return;
    setQuickMove(ButtonState::None);
    tint(false);
}

void IsEnterLib::OnDisabled()
{
    if (std::exchange(_fingers, {}).empty())
        return;
    setQuickMove(ButtonState::None);
    tint(false);
}

void IsEnterLib::tint(bool isEntered)
{
    if (!joy)
        return;
    for (const Ref<Image>& image : {joy->QuickMoveBox, joy->QuickMoveIcon, joy->DirIcon})
        if (image)
            image->Tint = isEntered ? joy->HColor : joy->DefaultColor;
}

// --- Attack button ---

void BtnJoystick::OnPointerDown(const PointerEvent& event)
{
    const Vector3 place = Find<Rectangle>()->Position();
    _offsetPos = placeOf(event, *this) - Vector2(place.X, place.Y);
    reportAttack(ButtonState::Pressed);
}

void BtnJoystick::OnDrag(const PointerEvent& event)
{
    const Vector2 place = placeOf(event, *this) - _offsetPos;
    Find<Rectangle>()->SetPosition({place.X, place.Y, 0});
}

void BtnJoystick::OnPointerUp(const PointerEvent&)
{
    Find<Rectangle>()->SetAnchoredPosition(_oldPoint);
    reportAttack(ButtonState::Released);
}

} // namespace tarnwick
