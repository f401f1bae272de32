#pragma once
#include "engine/render/Overlay.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/FocusReceiver.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Atlas;
class Camera;
class Collider;
class Graphic;
class Input;
class Painter;
class Selectable;
class TextInput;

/// Brings pointer, keys and controllers to the elements of the interface, and draws them.
class Interface final : public System
{
public:
    explicit Interface(App& app);
    ~Interface() override;

    /// The active canvas with the lowest order, or none.
    Found<Canvas> MainCanvas() const;
    Signal<> ScreenSizeChanged;

    // Focus: one selected element, or none.
    Object* Selected() const { return _selected; }
    /// None clears it. All components of an element hear it.
    void Select(Object* element);
    /// Selects it for a player who has not chosen yet. Return presses it, but not the key that jumps in a fight.
    void Offer(Object* element);
    /// For panels that are still opening. A newer wish replaces an older one.
    void SelectAfterFrames(Object* element, int frames);
    void SelectAfterSeconds(Object* element, float realSeconds);
    /// All enabled controls in the order in which they were enabled.
    const std::vector<Selectable*>& Selectables() const { return _selectables; }
    Found<Selectable> FirstSelectableBelow(const Object& object) const;
    /// The last step of the focus came from keys or a controller: it must be seen.
    bool ShowsFocus() const { return _showsFocus; }
    /// What keys and controllers do.
    void Move(Direction direction);
    void Submit();
    void Cancel();
    /// Somebody types; hot keys should rest.
    bool IsTyping() const;
    /// For so long nobody can press anything: a panel has appeared under the hands of somebody who fights.
    void IgnorePresses(float realSeconds);
    bool IgnoresPresses() const { return _app.Time.UnscaledNow < _deafUntil; }
    /// The keys of this frame have gone into a text, and mean nothing else: Escape has only ended the typing.
    bool TookKeys() const { return _tookKeys; }

    // Pointer.
    /// Whether a mouse that moves over a control selects it, so that there is one choice for all devices. Off where the
    /// pointer is a tool; behind a Cover's panel it selects all the same.
    bool PointerSelects = true;
    struct Hit
    {
        Object* Element;
        /// The graphic that was hit; for objects in the world, their collider.
        Component* Part;
        bool IsInWorld;
    };
    /// Everything at a point of the screen that takes the pointer, topmost first; last the nearest collider of the
    /// world.
    std::vector<Hit> At(Vector2 screenPoint) const;
    /// Whether a touch there belongs to the interface and not to the game behind it.
    bool IsOverInterface(Vector2 screenPoint) const;
    /// Through which the pointer finds things in the world; none: the main camera. An editor sets that of its handles.
    Ref<Camera> PointerEye;
    /// What a pointer presses now, or none. Numbers as in PointerEvent.
    Object* PressedBy(int pointer) const;

    /// Called after everything else is drawn, with a painter whose units are pixels: the point (x, y) of the screen is
    /// (x, -y) there.
    Signal<Painter&> DrawingAbove;
    /// What was drawn last, in an App without a renderer.
    const OverlayFrame& Drawn() const { return _frame; }

    void OnPointer() override;
    void OnDraw() override;

private:
    friend class Canvas;
    friend class Selectable;
    friend class TextInput;
    struct Pointer
    {
        PointerEvent Event;
        std::vector<Ref<Object>> Entered; // the element it is over and all above
        Ref<Object> Dragged;
        bool IsDown = false;
    };
    /// What an element has from those above it.
    struct Place
    {
        GroupState Groups;
        Rect Clip, Screen;
        bool IsOnTop = false;
        /// The walk is for the eye, which alone sees transitions; and how far these have moved the element.
        bool IsPicture = false;
        Vector2 Shift;
    };
    template <class Visit>
    void walk(const Canvas& canvas, Object& object, Place place, Visit&& visit) const;
    template <class Visit>
    void walkAll(Visit&& visit, bool isPicture = false) const;
    std::vector<Canvas*> canvases() const;

    std::vector<Hit> elementsAt(Vector2 screenPoint) const;
    Camera* eye() const;
    /// The topmost element there, or null; where a switched-off group takes the pointer, nothing hears it.
    Object* elementAt(Vector2 screenPoint) const;
    void pointAt(Pointer& pointer, Vector2 screenPoint);
    void press(Pointer& pointer);
    void release(Pointer& pointer, bool isCancelled);
    void enter(Pointer& pointer, Object* element);
    void selectUnder(const Pointer& pointer, const Input& input);
    void readTouches(const Input& input);
    void readMouse(const Input& input);
    void readKeys(Input& input);
    void readWorld(const Input& input);
    Collider* colliderAt(Vector2 screenPoint) const;
    void draw(float seconds);
    void drawElement(Painter& painter, const Canvas& canvas, Object& object, Rectangle& element, const Place& place,
                     float seconds);
    bool setPose(Painter& painter, const Canvas& canvas, Rectangle& element, const Rect& area,
                 const Place& place) const;
    template <class T, class Call>
    bool tell(Object* element, Call&& call) const;

    App& _app;
    Screen _lastScreen;
    std::vector<Ref<Canvas>> _canvases;
    std::vector<Selectable*> _selectables;
    Ref<Object> _selected, _wanted;
    int _framesToWanted = 0;
    double _timeOfWanted = 0;
    bool _showsFocus = false;
    Ref<TextInput> _typing;
    std::map<int, Pointer> _pointers;
    mutable std::vector<std::pair<Object*, Place>> _onTop; // met in the present walk, still to come
    Direction _stick = Direction::Left;
    double _nextRepeat = 0, _deafUntil = 0;
    bool _isSteering = false, _tookKeys = false, _isOffered = false;
    Ref<Object> _overInWorld, _pressedInWorld;
    std::unique_ptr<Atlas> _atlas;
    OverlayFrame _frame;
    std::vector<std::pair<Ref<Canvas>, OverlayFrame>> _inWorld;
    std::vector<Ref<Rectangle>> _resized;
};

} // namespace tarnwick
