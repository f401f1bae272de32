#pragma once
#include "engine/ui/PointerReceiver.h"
#include "engine/ui/Scrollbar.h"

namespace tarnwick
{

/// Shows a part of a larger content. It can be dragged, thrown and scrolled with the wheel, and it follows the
/// selection.
class ScrollView final : public Component, public DragReceiver, public WheelReceiver
{
public:
    /// The element that moves. Its parent is the viewport. If it is anchored at the top, it extends from 0 there down
    /// to minus its height.
    Ref<Rectangle> Content;
    bool Horizontal = false;
    bool Vertical = true;
    Ref<Scrollbar> HorizontalBar, VerticalBar;
    /// Units per step of the wheel.
    float WheelStep = 60;
    /// If true, the selected element is scrolled into view when keys or a controller move the focus.
    bool FollowsSelection = true;
    Signal<Vector2> Changed;

    static void Describe(TypeOf<ScrollView>& type);

    /// 1 at the top, 0 at the bottom. 1 if everything fits.
    float VerticalPosition() const { return position(1); }
    void SetVerticalPosition(float position) { setPosition(1, position); }
    /// 0 at the left.
    void SetHorizontalPosition(float position) { setPosition(0, position); }
    /// Scrolls to the element at once, and no further than needed.
    void Show(const Rectangle& element);

    void OnStarted() override;
    void OnFrame() override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

private:
    bool moves(int axis) const { return axis == 0 ? Horizontal : Vertical; }
    const Rectangle* viewport() const;
    /// How much larger the content is than the viewport.
    float surplus(int axis) const;
    /// How far the content has been scrolled from its left or upper end.
    float offset(int axis) const;
    void setOffset(int axis, float offset);
    float position(int axis) const;
    void setPosition(int axis, float position);
    void followBar(int axis, float value);
    void leadBar(int axis);
    void glide(int axis, float seconds);

    float _speed[2] = {};
    double _movedAt = 0;
    Vector2 _lastPosition{-1, -1};
    bool _isDragged = false, _leads = false;
    Ref<Object> _followed;
};

} // namespace tarnwick
