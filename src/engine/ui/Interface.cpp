#include "engine/ui/Interface.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Transition.h"

namespace tarnwick
{

namespace
{
/// A finger trembles, so a movement below this fraction of the screen's height is not a drag yet.
constexpr float dragThreshold = 0.014f;
/// Seconds until a held stick moves the focus again: the first time, and from then on.
constexpr double firstRepeat = 0.4, nextRepeat = 0.12;
/// Seconds until a stick or D-pad that turns to another direction moves the focus again. It takes a moment, because a
/// thumb that leaves two buttons at once always lets go of one first.
constexpr double shortestTurn = 0.06;
/// Seconds between the two presses of a slow double click, and the distance between two taps, as a fraction of the
/// screen's height.
constexpr double longestDoublePress = 0.5;
constexpr float widestDoublePress = 0.08f;
/// Seconds between two presses of a key that nobody means separately.
constexpr double longestDoubleStroke = 0.3;

Rect overlap(const Rect& a, const Rect& b)
{
    float left = std::max(a.X, b.X), top = std::max(a.Y, b.Y);
    return {left, top, std::max(0.0f, std::min(a.X + a.Width, b.X + b.Width) - left),
            std::max(0.0f, std::min(a.Y + a.Height, b.Y + b.Height) - top)};
}
template <class T>
bool hears(const Object& object)
{
    for (Component* component : object.Components())
        if (component->IsEnabled() && component->As<T>())
            return true;
    return false;
}
/// Returns the object itself or the nearest one above with an enabled component of this type.
template <class T>
Object* nearest(Object* object)
{
    while (object && !hears<T>(*object))
        object = object->Parent();
    return object;
}
} // namespace

Interface::Interface(App& app) : _app(app), _lastScreen(app.Kept<Screen>()), _atlas(std::make_unique<Atlas>()) {}
Interface::~Interface() = default;

template <class T, class Call>
bool Interface::tell(Object* element, Call&& call) const
{
    bool any = false;
    if (element && element->IsAlive())
        for (Component* component : std::vector(element->Components().begin(), element->Components().end()))
            if (T* receiver = component->IsAlive() && component->IsEnabled() ? component->As<T>() : nullptr)
                _app.World.Guard(*component, "pointer or focus",
                                 [&]
                                 {
                                     if constexpr (std::is_same_v<decltype(call(*receiver)), bool>)
                                         any = call(*receiver) || any;
                                     else
                                         call(*receiver), any = true;
                                 });
    return any;
}

// --- Canvases and what is on them ---

std::vector<Canvas*> Interface::canvases() const
{
    std::vector<Canvas*> all;
    for (const Ref<Canvas>& canvas : _canvases)
        if (canvas && !canvas->StandsInWorld)
            all.push_back(canvas);
    std::stable_sort(all.begin(), all.end(), [](const Canvas* a, const Canvas* b) { return a->Order < b->Order; });
    return all;
}

/// Visits every active element from back to front. Calls visit(canvas, object, rectangle, place).
template <class Visit>
void Interface::walk(const Canvas& canvas, Object& object, Place place, Visit&& visit) const
{
    Rectangle* frame = nullptr;
    bool clips = false;
    if (const CanvasGroup* group = object.Find<CanvasGroup>();
        group && group->OnTop && group->IsEnabled() && !place.IsOnTop)
    {
        place.IsOnTop = true;
        place.Clip = place.Screen;
        _onTop.emplace_back(&object, place);
        return;
    }
    for (Component* component : object.Components())
    {
        if (!component->IsEnabled())
            continue;
        if (auto* rectangle = component->As<Rectangle>())
            frame = rectangle;
        else if (auto* group = component->As<CanvasGroup>())
            place.Groups = place.Groups.Below(*group);
        else if (component->As<ClipArea>())
            clips = true;
        else if (auto* transition = place.IsPicture ? component->As<Transition>() : nullptr)
        {
            const float shown = transition->draw(_app.Time.UnscaledNow);
            place.Groups.Alpha *= shown;
            place.Shift += transition->From * (1 - shown);
        }
    }
    if (frame)
    {
        frame->extent(0), frame->extent(1);
        visit(canvas, object, *frame, place);
        if (clips)
        {
            // Clip areas are always upright. A rotated one uses the rectangle around two of its opposite corners.
            const Matrix& pose = object.ToWorld();
            float left = -frame->_pivot.X * frame->_extents[0].Length,
                  bottom = -frame->_pivot.Y * frame->_extents[1].Length;
            Vector3 low = pose.Point({left, bottom, 0});
            Vector3 high = pose.Point({left + frame->_extents[0].Length, bottom + frame->_extents[1].Length, 0});
            Vector2 a = canvas.ToScreen(Vector2(std::min(low.X, high.X), std::max(low.Y, high.Y)) + place.Shift);
            Vector2 b = canvas.ToScreen(Vector2(std::max(low.X, high.X), std::min(low.Y, high.Y)) + place.Shift);
            place.Clip = overlap(place.Clip, {a.X, a.Y, b.X - a.X, b.Y - a.Y});
        }
    }
    for (Object* child : object.Children())
        if ((child->IsActiveSelf() || (place.IsPicture && Transition::isLeaving(*child, _app.Time.UnscaledNow))) &&
            !child->IsDoomed())
            walk(canvas, *child, place, visit);
}

template <class Visit>
void Interface::walkAll(Visit&& visit, bool isPicture) const
{
    LayoutReading reading(_app.Kept<LayoutMemory>());
    Place place;
    place.IsPicture = isPicture;
    const Screen& screen = _app.Kept<Screen>();
    place.Clip = place.Screen = {0, 0, static_cast<float>(screen.Width), static_cast<float>(screen.Height)};
    for (const Canvas* canvas : canvases())
    {
        if (canvas->Self().IsDoomed())
            continue;
        _onTop.clear();
        walk(*canvas, canvas->Self(), place, visit);
        for (size_t i = 0; i < _onTop.size(); ++i)
            walk(*canvas, *_onTop[i].first, Place(_onTop[i].second), visit);
    }
}

std::vector<Interface::Hit> Interface::elementsAt(Vector2 screenPoint) const
{
    std::vector<Hit> hits;
    walkAll(
        [&](const Canvas& canvas, Object& object, Rectangle& frame, const Place& place)
        {
            if (!place.Groups.TakesPointer || !place.Clip.Contains(screenPoint))
                return;
            for (Component* component : object.Components())
                if (auto* graphic = component->IsEnabled() ? component->As<Graphic>() : nullptr;
                    graphic && graphic->TakesPointer)
                {
                    Vector2 position = canvas.FromScreen(screenPoint);
                    Vector3 local = object.ToWorld().Inverse().Point({position.X, position.Y, 0});
                    Vector2 size(frame._extents[0].Length, frame._extents[1].Length);
                    Rect area{-frame._pivot.X * size.X, -frame._pivot.Y * size.Y, size.X, size.Y};
                    if (area.Contains({local.X, local.Y}))
                        hits.push_back({&object, graphic, false});
                    return;
                }
        });
    std::reverse(hits.begin(), hits.end());
    return hits;
}

std::vector<Interface::Hit> Interface::At(Vector2 screenPoint) const
{
    std::vector<Hit> hits = elementsAt(screenPoint);
    if (Collider* collider = colliderAt(screenPoint))
        hits.push_back({&collider->Self(), collider, true});
    return hits;
}

Camera* Interface::eye() const
{
    return PointerEye && PointerEye->IsActiveAndEnabled() ? PointerEye.Get() : Camera::Main();
}

Collider* Interface::colliderAt(Vector2 screenPoint) const
{
    const Camera* camera = eye();
    auto* physics = _app.Find<Physics>();
    if (!camera || !physics)
        return nullptr;
    // Triggers are included, because the parts of a living robot are triggers. A trigger that receives no pointer
    // events hides nothing behind it.
    const Ray ray = camera->RayThroughPixel(screenPoint);
    std::array<tarnwick::Hit, 16> met;
    const Cast cast = Cast::Along(ray.Origin, ray.Direction, camera->Far).In(camera->Layers).WithTriggers();
    for (const tarnwick::Hit& hit : physics->All(cast, met))
        if (!hit.Who->IsTrigger() || nearest<WorldPointerReceiver>(&hit.Who->Self()))
            return hit.Who;
    return nullptr;
}

Object* Interface::elementAt(Vector2 screenPoint) const
{
    const std::vector<Hit> hits = elementsAt(screenPoint);
    return !hits.empty() && GroupState::Of(*hits.front().Element).Interactable ? hits.front().Element : nullptr;
}

// --- Pointers ---

Object* Interface::PressedBy(int pointer) const
{
    auto found = _pointers.find(pointer);
    return found == _pointers.end() ? nullptr : found->second.Event.Pressed.Get();
}

void Interface::enter(Pointer& pointer, Object* element)
{
    std::vector<Ref<Object>> now;
    for (Object* object = element; object; object = object->Parent())
        now.emplace_back(object);
    std::vector<Ref<Object>> before = std::exchange(pointer.Entered, now);
    pointer.Event.Over = element;
    for (const Ref<Object>& object : before)
        if (object && std::find(now.begin(), now.end(), object) == now.end())
            tell<PointerReceiver>(object, [&](PointerReceiver& r) { r.OnPointerExit(pointer.Event); });
    for (size_t i = now.size(); i-- > 0;)
        if (now[i] && std::find(before.begin(), before.end(), now[i]) == before.end())
            tell<PointerReceiver>(now[i], [&](PointerReceiver& r) { r.OnPointerEnter(pointer.Event); });
}

void Interface::pointAt(Pointer& pointer, Vector2 screenPoint)
{
    PointerEvent& event = pointer.Event;
    event.Movement = screenPoint - event.Position;
    event.Position = screenPoint;
    event.Eye = eye();
    Object* over = elementAt(screenPoint);
    if (event.Over.Get() != over || pointer.Entered.empty() != !over)
        enter(pointer, over);
    if (!pointer.IsDown || event.Movement == Vector2())
        return;
    if (!event.IsDragging && pointer.Dragged)
    {
        bool atOnce = tell<DragReceiver>(pointer.Dragged, [](DragReceiver& r) { return r.DragsAtOnce(); });
        if (!atOnce &&
            Distance(screenPoint, event.PressedAt) < dragThreshold * static_cast<float>(_app.Kept<Screen>().Height))
            return;
        event.IsDragging = true;
        if (event.Pressed && event.Pressed != pointer.Dragged)
        {
            // A list was dragged by one of its buttons. That button is released.
            tell<PointerReceiver>(event.Pressed, [&](PointerReceiver& r) { r.OnPointerUp(event); });
            event.Pressed = nullptr;
        }
        tell<DragReceiver>(pointer.Dragged, [&](DragReceiver& r) { r.OnDragBegin(event); });
    }
    if (event.IsDragging)
        tell<DragReceiver>(pointer.Dragged, [&](DragReceiver& r) { r.OnDrag(event); });
}

void Interface::selectUnder(const Pointer& pointer, const Input& input)
{
    // While a controller is in use, a mouse on a shaking table must not change the selection.
    const float least = input.IsControllerActive() ? 2 : 0;
    if (pointer.IsDown || input.MouseMovement().Length() <= least || IsTyping())
        return;
    Object* element = nearest<Selectable>(pointer.Event.Over);
    Selectable* control = element ? element->Find<Selectable>() : Found<Selectable>();
    if (!control)
        return;
    _showsFocus = false;
    const bool isText = control->As<TextInput>(); // it waits for the click that begins the typing
    if (!isText && control->Navigation != NavigationMode::None && control->IsInteractable() &&
        (PointerSelects || control->FindAbove<Cover>()))
        control->Select();
}

void Interface::IgnorePresses(float realSeconds, float ofController)
{
    _deafUntil = _app.Time.UnscaledNow + realSeconds;
    _controllerDeafUntil = _app.Time.UnscaledNow + ofController;
}

bool Interface::IgnoresController() const
{
    const Input* input = _app.Find<Input>();
    return _app.Time.UnscaledNow < _controllerDeafUntil && input && input->IsControllerActive();
}

void Interface::IgnoreDoublePress() { _questionUntil = _app.Time.UnscaledNow + longestDoublePress; }

void Interface::IgnoreDoublePressOnPage()
{
    _questionUntil = _app.Time.UnscaledNow + (_showsFocus ? longestDoubleStroke : longestDoublePress);
}

void Interface::press(Pointer& pointer)
{
    PointerEvent& event = pointer.Event;
    const float reach = widestDoublePress * static_cast<float>(_app.Kept<Screen>().Height);
    const bool isSamePlace = Distance(event.Position, _lastPress) < reach;
    event.IsRepeated = isSamePlace && _app.Time.UnscaledNow - _lastRelease < longestDoublePress;
    if (IgnoresCancel() || (isSamePlace && IgnoresPresses()))
        return;
    _questionUntil = 0; // a press elsewhere is deliberate, and so is the next one there
    _lastPress = event.Position;
    pointer.IsDown = true;
    event.PressedAt = event.Position;
    event.IsDragging = false;
    Object* over = event.Over;
    event.Pressed = nearest<PointerReceiver>(over);
    pointer.Dragged = nearest<DragReceiver>(over);
    _showsFocus = false;
    Object* selectable = nearest<Selectable>(over);
    if (_selected && _selected.Get() != selectable)
        Select(nullptr);
    tell<PointerReceiver>(event.Pressed, [&](PointerReceiver& r) { r.OnPointerDown(event); });
}

void Interface::release(Pointer& pointer, bool isCancelled)
{
    PointerEvent& event = pointer.Event;
    if (!pointer.IsDown)
        return;
    pointer.IsDown = false;
    _lastRelease = _app.Time.UnscaledNow;
    Ref<Object> pressed = event.Pressed;
    tell<PointerReceiver>(pressed, [&](PointerReceiver& r) { r.OnPointerUp(event); });
    bool isClick =
        !isCancelled && pressed && event.Over && event.Over->IsBelow(*pressed) &&
        (!event.IsDragging || tell<DragReceiver>(pointer.Dragged, [](DragReceiver& r) { return r.DragsAtOnce(); }));
    if (isClick)
        tell<PointerReceiver>(pressed, [&](PointerReceiver& r) { r.OnPointerClick(event); });
    if (event.IsDragging)
    {
        tell<DragReceiver>(pointer.Dragged, [&](DragReceiver& r) { r.OnDragEnd(event); });
        if (!isCancelled)
            if (Object* target = nearest<DropReceiver>(event.Over))
                tell<DropReceiver>(target, [&](DropReceiver& r) { r.OnDrop(event); });
    }
    event.IsDragging = false;
    event.Pressed = nullptr;
    pointer.Dragged = nullptr;
}

void Interface::readTouches(const Input& input)
{
    for (const Touch& touch : std::vector(input.Touches()))
    {
        Pointer& pointer = _pointers[touch.Finger];
        pointer.Event.Pointer = touch.Finger;
        switch (touch.Phase)
        {
        case TouchPhase::Began:
            release(pointer, true); // the end of the last touch with this id may have been lost
            pointer.Event.Position = touch.Position;
            pointAt(pointer, touch.Position);
            press(pointer);
            break;
        case TouchPhase::Moved:
        case TouchPhase::Stationary:
            pointAt(pointer, touch.Position);
            break;
        case TouchPhase::Ended:
        case TouchPhase::Cancelled:
            if (touch.Phase == TouchPhase::Ended)
                pointAt(pointer, touch.Position);
            release(pointer, touch.Phase == TouchPhase::Cancelled);
            enter(pointer, nullptr);
            break;
        }
    }
    // Releases fingers that have vanished from the list because it was cleared.
    for (auto& [id, pointer] : _pointers)
        if (id >= 0 && pointer.IsDown &&
            std::none_of(input.Touches().begin(), input.Touches().end(),
                         [id = id](const Touch& touch) { return touch.Finger == id; }))
        {
            release(pointer, true);
            enter(pointer, nullptr);
        }
}

void Interface::readMouse(const Input& input)
{
    const bool isAway = input.Cursor == CursorMode::Locked || input.MouseFollowsTouch();
    // Fingers do not hover, but the mouse's position stays where the last one was.
    const bool usesFingers = input.HasTouchScreen || input.MouseIsFinger;
    for (int button = 0; button < 3; ++button)
    {
        const bool hovers = button == 0 && !usesFingers;
        Pointer& pointer = _pointers[-1 - button];
        pointer.Event.Pointer = -1 - button;
        pointer.Event.Button = button;
        if (isAway)
        {
            if (pointer.IsDown)
                release(pointer, true);
            if (!pointer.Entered.empty())
                enter(pointer, nullptr);
            continue;
        }
        if (hovers || pointer.IsDown || input.MouseWentDown(button))
            pointAt(pointer, input.MousePosition());
        if (hovers)
            selectUnder(pointer, input);
        if (input.MouseWentDown(button))
        {
            release(pointer, false); // released and pressed again within one frame
            press(pointer);
        }
        if (pointer.IsDown && !input.IsMouseHeld(button))
        {
            release(pointer, false);
            if (!hovers)
                enter(pointer, nullptr);
        }
    }
    if (float steps = input.Wheel(); steps != 0 && !isAway)
    {
        PointerEvent event = _pointers[-1].Event;
        event.Wheel = {0, steps};
        if (Object* target = nearest<WheelReceiver>(elementAt(input.MousePosition())))
            tell<WheelReceiver>(target, [&](WheelReceiver& r) { r.OnWheel(event); });
    }
}

void Interface::readWorld(const Input& input)
{
    Collider* collider = input.Cursor == CursorMode::Locked ? nullptr : colliderAt(input.MousePosition());
    Object* over = nearest<WorldPointerReceiver>(collider ? &collider->Self() : nullptr);
    if (_overInWorld.Get() != over)
    {
        Ref<Object> before = std::exchange(_overInWorld, Ref<Object>(over));
        tell<WorldPointerReceiver>(before, [](WorldPointerReceiver& r) { r.OnPointerExit(); });
        tell<WorldPointerReceiver>(over, [](WorldPointerReceiver& r) { r.OnPointerEnter(); });
    }
    tell<WorldPointerReceiver>(_overInWorld, [](WorldPointerReceiver& r) { r.OnPointerOver(); });
    if (input.MouseWentDown(0))
    {
        _pressedInWorld = _overInWorld;
        tell<WorldPointerReceiver>(_pressedInWorld, [](WorldPointerReceiver& r) { r.OnPointerDown(); });
    }
    if (input.MouseWentUp(0))
        tell<WorldPointerReceiver>(std::exchange(_pressedInWorld, nullptr),
                                   [](WorldPointerReceiver& r) { r.OnPointerUp(); });
}

// --- Focus ---

void Interface::Select(Object* element)
{
    _wanted = nullptr;
    _isOffered = false;
    if (element && IgnoresController())
        return SelectAfterSeconds(element, 0); // players press what is lit
    if (_selected.Get() == element)
        return;
    Ref<Object> before = std::exchange(_selected, Ref<Object>(element));
    tell<FocusReceiver>(before, [](FocusReceiver& r) { r.OnDeselected(); });
    if (_selected.Get() == element) // unless a listener has changed it meanwhile
        tell<FocusReceiver>(element, [](FocusReceiver& r) { r.OnSelected(); });
}

void Interface::Offer(Object* element)
{
    Select(element);
    _isOffered = true;
}

void Interface::SelectAfterSeconds(Object* element, float realSeconds)
{
    _wanted = element;
    _timeOfWanted = _app.Time.UnscaledNow + realSeconds;
}

bool Interface::selectFirst()
{
    if (_selected && _selected->IsActive() && !Cover::Covers(*_selected))
        return false;
    const auto first = std::ranges::find_if(
        _selectables, [](const Selectable* one)
        { return one->TakesFirstFocus && one->Navigation != NavigationMode::None && one->IsInteractable(); });
    if (first != _selectables.end())
    {
        _showsFocus = true;
        (*first)->Select();
    }
    return true;
}

void Interface::Move(Direction direction)
{
    if (selectFirst())
        return;
    _showsFocus = true;
    if (tell<FocusReceiver>(_selected, [&](FocusReceiver& r) { return r.OnMove(direction); }) || !_selected)
        return;
    if (const Selectable* selectable = _selected->Find<Selectable>())
        if (Selectable* next = selectable->FindTowards(direction))
            next->Select();
}

void Interface::Submit()
{
    if (!_selected)
        return;
    _showsFocus = true;
    if (GroupState::Of(*_selected).Interactable && !Cover::Covers(*_selected))
        tell<FocusReceiver>(_selected, [](FocusReceiver& r) { r.OnSubmit(); });
}

void Interface::Cancel()
{
    for (Ref<Object> object = _selected; object; object = object->Parent())
        if (tell<FocusReceiver>(object, [](FocusReceiver& r) { return r.OnCancel(); }))
        {
            _tookKeys = true;
            return;
        }
}

bool Interface::IsTyping() const { return _typing && _typing->IsTyping(); }

void Interface::readTyping(Input& input)
{
    _tookKeys = IsTyping();
    if (!_tookKeys)
        return;
    _typing->read(input);
    // Where the pointer is a tool, a field that was left by key must not keep the hot keys to itself.
    if (!PointerSelects && !IsTyping() && _typing && !_typing->FindAbove<Cover>() && _typing->IsSelected())
        Select(nullptr);
}

void Interface::readKeys(Input& input)
{
    _tookKeys |= IsTyping();
    if (input.IsControllerActive())
        _showsFocus = true; // anyone using a controller must see the focus, even on a panel that has just opened
    if (!_tookKeys && !IgnoresCancel())
    {
        static constexpr std::pair<Key, Direction> arrows[] = {{Key::Left, Direction::Left},
                                                               {Key::Right, Direction::Right},
                                                               {Key::Up, Direction::Up},
                                                               {Key::Down, Direction::Down}};
        for (auto [key, direction] : arrows)
            if (input.WasStruck(key))
                _questionUntil = 0, Move(direction);
        const bool enters = !IgnoresPresses() && (input.WentDown(Key::Return) || input.WentDown(Key::PadEnter));
        if (enters)
            selectFirst(); // after the mouse was used, the focus may be nowhere
        const bool mayJump = _app.Time.UnscaledNow < _controllerDeafUntil || _isOffered;
        if (enters || (!IgnoresPresses() && !mayJump && input.WentDown(Key::Space)))
            Submit();
    }
    if (!_tookKeys && !IgnoresCancel() && (input.WentDown(Key::Escape) || input.WentDown(Key::Back)))
        Cancel();
    std::optional<Direction> steered;
    for (const Controller* controller : input.Player().Joysticks())
    {
        auto value = [&](PadElement element) { return controller->Value(static_cast<int>(element)); };
        float across = value(PadElement::LeftX) + value(PadElement::Right) - value(PadElement::Left);
        float up = value(PadElement::LeftY) + value(PadElement::Up) - value(PadElement::Down);
        // A stick that is held between two directions trembles, so it keeps its direction until another one is twice as
        // strong.
        const bool wasAcross = _steered == Direction::Left || _steered == Direction::Right;
        const float least = !_steered ? 1 : wasAcross ? 0.5f : 2;
        if (std::max(std::abs(across), std::abs(up)) > 0.5f)
            steered = std::abs(across) > std::abs(up) * least ? (across > 0 ? Direction::Right : Direction::Left)
                      : up > 0                                ? Direction::Up
                                                              : Direction::Down;
        if (controller->WentDown(static_cast<int>(PadElement::South)) && !IgnoresPresses() && !IgnoresController())
            Submit();
        if (controller->WentDown(static_cast<int>(PadElement::East)) && !IgnoresCancel() && !IgnoresController())
            Cancel();
    }
    const double now = _app.Time.UnscaledNow;
    const bool isNew = steered && steered != _steered;
    if (!isNew || !_steered)
        _steeredAt = now;
    else if (now < _steeredAt + shortestTurn)
        return;
    if (isNew)
        _questionUntil = 0;
    if (steered && (isNew || now >= _nextRepeat) && !IgnoresPresses() && !IgnoresController())
    {
        _nextRepeat = now + (isNew ? firstRepeat : nextRepeat);
        Move(*steered);
    }
    _steered = steered;
}

void Interface::OnPointer()
{
    const Screen& screen = _app.Kept<Screen>();
    if (screen.Width != _lastScreen.Width || screen.Height != _lastScreen.Height)
    {
        _lastScreen = screen;
        ScreenSizeChanged();
    }
    std::erase_if(_canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    // The panel may have closed meanwhile.
    if (_wanted && _app.Time.UnscaledNow >= _timeOfWanted && !IgnoresController())
        Select(_wanted->IsActive() ? _wanted.Get() : nullptr);
    if (_selected && (!_selected->IsActive() || IgnoresController())) // a mouse may have selected it
        Select(nullptr);
    if (auto* input = _app.Find<Input>())
    {
        readTyping(*input); // a click may leave the field
        readTouches(*input);
        readMouse(*input);
        readWorld(*input);
        readKeys(*input);
    }
}

// --- Drawing ---

void Interface::drawElement(Painter& painter, const Canvas& canvas, Object& object, Rectangle& element,
                            const Place& place, float seconds)
{
    Vector2 size(element._extents[0].Length, element._extents[1].Length);
    if (size != element._lastSize)
    {
        element._lastSize = size;
        if (!element.SizeChanged.IsEmpty())
            _resized.emplace_back(element);
    }
    Rect area{-element._pivot.X * size.X, -element._pivot.Y * size.Y, size.X, size.Y};
    // This comes first. Otherwise, the control's face would be drawn once in the wrong colour.
    if (Selectable* selectable = object.IsActive() ? object.Find<Selectable>() : Found<Selectable>();
        selectable && selectable->IsEnabled())
        selectable->refreshState(place.Groups.Interactable);
    bool isPlaced = false;
    for (Component* component : object.Components())
    {
        if (!component->IsEnabled())
            continue;
        if (auto* group = component->As<CanvasGroup>())
            group->advance(seconds);
        auto* graphic = component->As<Graphic>();
        if (!graphic)
            continue;
        graphic->advance(seconds);
        Colour tint = graphic->Fade();
        tint.A *= place.Groups.Alpha * element.Alpha * graphic->_dimming;
        if (tint.A * graphic->Tint.A <= 0.002f)
            continue;
        if (!isPlaced && !setPose(painter, canvas, element, area, place))
            continue;
        isPlaced = true;
        painter.SetTint(tint);
        _app.World.Guard(*graphic, "Draw", [&] { graphic->Draw(painter, area); });
    }
}

/// Returns false if the element is outside the clip area. Such an element costs nothing more.
bool Interface::setPose(Painter& painter, const Canvas& canvas, Rectangle& element, const Rect& area,
                        const Place& place) const
{
    const Rect& clip = place.Clip;
    const Object& object = element.Self();
    float density = canvas.PixelsPerUnit();
    if (canvas.StandsInWorld)
    {
        Matrix pose = canvas.Self().ToWorld().Inverse() * object.ToWorld();
        painter.SetPose(Vector2(pose.X.X, pose.X.Y) * density, Vector2(pose.Y.X, pose.Y.Y) * density,
                        Vector2(pose.Origin.X, pose.Origin.Y) * density, true);
        painter.SetClip(clip);
        return true;
    }
    const Matrix& pose = object.ToWorld();
    Vector2 x = Vector2(pose.X.X, -pose.X.Y) * density, y = Vector2(pose.Y.X, -pose.Y.Y) * density;
    Vector2 origin = canvas.ToScreen(Vector2(pose.Origin.X, pose.Origin.Y) + place.Shift);
    Vector2 middle = origin + x * (area.X + area.Width / 2) + y * (area.Y + area.Height / 2);
    float spare = 40 * density; // letters, outlines and glows may extend beyond their element
    Vector2 half((std::abs(x.X) * area.Width + std::abs(y.X) * area.Height) / 2 + spare,
                 (std::abs(x.Y) * area.Width + std::abs(y.Y) * area.Height) / 2 + spare);
    // An element that has kept its scale for a while is drawn as sharply as an unscaled one.
    const float scale = pose.Y.Length();
    if (std::exchange(element._lastScale, scale) != scale)
        element._scaledAt = _app.Time.UnscaledNow;
    painter.SetPose(x, y, origin, std::abs(scale - 1) < 0.001f || _app.Time.UnscaledNow - element._scaledAt > 0.2);
    painter.SetClip(clip);
    return clip.Width > 0 && clip.Height > 0 && middle.X + half.X > clip.X && middle.X - half.X < clip.X + clip.Width &&
           middle.Y + half.Y > clip.Y && middle.Y - half.Y < clip.Y + clip.Height;
}

void Interface::draw(float seconds)
{
    auto visit = [&](Painter& painter)
    {
        return [&, seconds](const Canvas& canvas, Object& object, Rectangle& element, const Place& place)
        { drawElement(painter, canvas, object, element, place, seconds); };
    };
    _frame.Clear();
    Painter painter(_frame, *_atlas);
    walkAll(visit(painter), true);
    if (!DrawingAbove.IsEmpty())
    {
        const Screen& screen = _app.Kept<Screen>();
        painter.SetPose({1, 0}, {0, -1}, {0, 0}, true);
        painter.SetClip({0, 0, static_cast<float>(screen.Width), static_cast<float>(screen.Height)});
        painter.SetTint(Colour::White());
        DrawingAbove(painter);
    }
    _inWorld.clear();
    for (const Ref<Canvas>& canvas : _canvases)
        if (canvas && canvas->StandsInWorld && !canvas->Self().IsDoomed())
        {
            LayoutReading reading(_app.Kept<LayoutMemory>());
            Painter own(_inWorld.emplace_back(canvas, OverlayFrame()).second, *_atlas);
            Place place;
            place.Clip = place.Screen = {-1e6f, -1e6f, 2e6f, 2e6f};
            place.IsOnTop = true; // there is no second round for elements on top here
            walk(*canvas, canvas->Self(), place, visit(own));
        }
}

void Interface::OnDraw()
{
    draw(_app.Time.UnscaledDelta);
    if (!_resized.empty())
    {
        for (const Ref<Rectangle>& element : std::exchange(_resized, {}))
            if (element)
                element->SizeChanged();
        draw(0);
    }
    for (int again = 0; again < 3 && !_atlas->Finish(); ++again)
        draw(0);
    auto* renderer = _app.Find<Renderer>();
    if (!renderer)
        return;
    for (const auto& [canvas, frame] : _inWorld)
    {
        const Object& object = canvas->Self();
        Matrix pose = object.Drawn();
        pose.X = pose.X / canvas->PixelsPerUnit(), pose.Y = pose.Y / canvas->PixelsPerUnit();
        renderer->DrawInWorld(frame, pose, object.Layer());
    }
    renderer->SetOverlay(std::move(_frame));
}

} // namespace tarnwick
