#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/FocusReceiver.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/System.h"
#include <map>

namespace tarnwick
{

class Font;
class Painter;
class Selectable;
class TextInput;

/// Brings pointer, keys and controller to the elements of the interface, and draws them.
class Interface final : public System
{
public:
    explicit Interface(App& app);
    ~Interface() override;

    // The screen, in pixels. Without a window tests may set it.
    Vector2 ScreenSize() const { return _screen; }
    void SetScreenSize(Vector2 pixels);
    Signal<> ScreenSizeChanged;
    /// The active canvas with the lowest order, or none.
    Found<Canvas> MainCanvas() const;

    // Focus: one selected element, or none.
    Object* Selected() const { return _selected; }
    /// None clears it. An element's components hear of both.
    void Select(Object* element);
    /// Later: panels that are still opening. A newer wish replaces an older one.
    void SelectAfterFrames(Object* element, int frames);
    void SelectAfterSeconds(Object* element, float realSeconds);
    /// All enabled controls in order of their registration.
    const std::vector<Selectable*>& Selectables() const { return _selectables; }
    Found<Selectable> FirstSelectableBelow(const Object& object) const;
    void Move(Direction direction);
    void Submit();
    void Cancel();
    /// Somebody types; hot keys should rest.
    bool IsTyping() const;

    // Pointer.
    enum class FoundBy
    {
        Interface,
        World
    };
    struct Hit
    {
        Object* Element;
        /// The graphic or collider that was hit.
        Component* Part;
        FoundBy By;
    };
    /// Everything at a point of the screen that takes the pointer, topmost first; then what colliders of the world take
    /// it.
    std::vector<Hit> At(Vector2 screenPoint) const;
    /// Whether the interface, not the game behind it, has the pointer there.
    bool IsOverInterface(Vector2 screenPoint) const;
    /// What a pointer presses now, or none. Numbers as in PointerEvent.
    Object* PressedBy(int pointer) const;

    // For whoever stands in for a device: the next frame deals with it as with the real one.
    void MovePointer(int pointer, Vector2 screenPoint);
    void PressPointer(int pointer, Vector2 screenPoint);
    void ReleasePointer(int pointer);

    /// Called at the end of drawing with a painter that works in pixels from the upper left of the screen, y down.
    Signal<Painter&> DrawingAbove;

    void OnPointer() override;
    void OnDraw() override;
    void OnSceneGone() override;

private:
    friend class Canvas;
    friend class Rectangle;
    friend class Selectable;
    friend class LayoutGroup;

    App& _app;
    Vector2 _screen{1280, 720};
    Ref<Object> _selected;
    std::vector<Selectable*> _selectables;
};

} // namespace tarnwick
