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

/// Passes pointer, key and controller input to the elements of the interface, and draws them.
class Interface final : public System
{
public:
    explicit Interface(App& app);
    ~Interface() override;

    Signal<> ScreenSizeChanged;

    // Focus: at most one element is selected.
    Object* Selected() const { return _selected; }
    /// Null clears the selection. All components of an element are notified. While a controller is ignored, the element
    /// has to wait.
    void Select(Object* element);
    /// Selects the element for a player who has not chosen anything yet. Return presses it, but Space does not, because
    /// that key jumps in a fight.
    void Offer(Object* element);
    /// For panels that are still opening. A newer request replaces an older one.
    void SelectAfterSeconds(Object* element, float realSeconds);
    /// All enabled controls in the order in which they were enabled.
    const std::vector<Selectable*>& Selectables() const { return _selectables; }
    /// True if the focus was last moved by keys or a controller, and must therefore be visible.
    bool ShowsFocus() const { return _showsFocus; }
    /// What keys and controllers trigger.
    void Move(Direction direction);
    void Submit();
    void Cancel();
    /// True while the player types text. Hot keys should then be ignored.
    bool IsTyping() const;
    /// Ignores all presses for this long, and controllers and Space for `ofController`. Meant for a panel that appears
    /// while the player is busy fighting. Controllers and Space also jump, so they must wait until the player has seen
    /// the panel. Until then, nothing is selected for a controller, because players press what is lit.
    void IgnorePresses(float realSeconds, float ofController = 0);
    /// Ignores the second press of a double click or tap. Meant for a question that appears where the player has just
    /// pressed, so that only a deliberate press answers it. A press elsewhere, one after the focus has moved, and
    /// "cancel" count at once.
    void IgnoreDoublePress();
    /// The same for a page whose buttons begin a game. Players who know their way press keys and controllers in quick
    /// succession. So if one of them has opened the page, it only ignores presses for 0.3 seconds.
    void IgnoreDoublePressOnPage();
    bool IgnoresPresses() const { return IgnoresCancel() || _app.Time.UnscaledNow < _questionUntil; }
    bool IgnoresCancel() const { return _app.Time.UnscaledNow < _deafUntil; }
    /// False while the player uses another device.
    bool IgnoresController() const;
    /// True if this frame's keys went into a text field, or a control has handled the step back, so they must not
    /// trigger anything else. Escape, for example, has then only ended the typing.
    bool TookKeys() const { return _tookKeys; }

    // Pointer.
    /// True if a control is selected as soon as the mouse moves over it, so that all devices share one selection. Turn
    /// it off where the pointer is a tool. Controls on a panel with a Cover are selected in any case.
    bool PointerSelects = true;
    struct Hit
    {
        Object* Element;
        /// The graphic that was hit or, for objects in the world, their collider.
        Component* Part;
        bool IsInWorld;
    };
    /// Returns everything at a screen point that takes the pointer, topmost first. The nearest collider of the world
    /// comes last.
    std::vector<Hit> At(Vector2 screenPoint) const;
    /// The camera through which the pointer finds things in the world, or null for the main camera. An editor sets it
    /// to the camera of its handles.
    Ref<Camera> PointerEye;
    /// The element that a pointer is pressing, or null. Pointers are numbered as in PointerEvent.
    Object* PressedBy(int pointer) const;

    /// Raised after everything else is drawn. The painter's units are pixels: the screen point (x, y) is (x, -y) there.
    Signal<Painter&> DrawingAbove;
    /// The last frame drawn. Only kept in an App without a renderer.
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
        std::vector<Ref<Object>> Entered; // the element under the pointer and all objects above it
        Ref<Object> Dragged;
        bool IsDown = false;
    };
    /// What an element inherits from the objects above it.
    struct Place
    {
        GroupState Groups;
        Rect Clip, Screen;
        bool IsOnTop = false;
        /// True if this walk draws the picture. Only the picture includes transitions; Shift is how far they have moved
        /// the element.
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
    /// Returns the topmost element at this point, or null. If a disabled group takes the pointer there, the result is
    /// null too.
    Object* elementAt(Vector2 screenPoint) const;
    void pointAt(Pointer& pointer, Vector2 screenPoint);
    void press(Pointer& pointer);
    void release(Pointer& pointer, bool isCancelled);
    void enter(Pointer& pointer, Object* element);
    void selectUnder(const Pointer& pointer, const Input& input);
    /// Selects the panel's first choice. Does nothing and returns false if a control has the focus already.
    bool selectFirst();
    void readTouches(const Input& input);
    void readMouse(const Input& input);
    void readTyping(Input& input);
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
    double _timeOfWanted = 0;
    bool _showsFocus = false;
    Ref<TextInput> _typing;
    std::map<int, Pointer> _pointers;
    mutable std::vector<std::pair<Object*, Place>> _onTop; // found in the current walk, still to be visited
    /// The direction in which a controller is pushed.
    std::optional<Direction> _steered;
    double _steeredAt = 0, _nextRepeat = 0, _deafUntil = 0, _controllerDeafUntil = 0, _questionUntil = 0;
    Vector2 _lastPress;
    double _lastRelease = 0;
    bool _tookKeys = false, _isOffered = false;
    Ref<Object> _overInWorld, _pressedInWorld;
    std::unique_ptr<Atlas> _atlas;
    OverlayFrame _frame;
    std::vector<std::pair<Ref<Canvas>, OverlayFrame>> _inWorld;
    std::vector<Ref<Rectangle>> _resized;
};

} // namespace tarnwick
