/*
 * Reacts to an item gaining focus by moving its scroll view just far enough to show it. It acts
 * only if the last active controller is a joystick or custom one. Prepare() or the described
 * fields must supply the scroll view first.
 */
#include "core/input/navigation/GamePadItemScrollSelect.h"

#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"

namespace tarnwick
{

void GamePadItemScrollSelect::Describe(TypeOf<GamePadItemScrollSelect>& type)
{
    type.Field("ParentScrollRect", &GamePadItemScrollSelect::ParentScrollRect);
    type.Field("_scrollBasedOnObject", &GamePadItemScrollSelect::_scrollBasedOnObject);
}

void GamePadItemScrollSelect::Prepare(ScrollView& scrollRect, Object* scrollBasedOnObject)
{
    ParentScrollRect = scrollRect;
    _scrollBasedOnObject = scrollBasedOnObject;
}

void GamePadItemScrollSelect::OnSelected()
{
    const Controller* last = App::Current().Get<Input>().Player().LastActive();
    if (!ParentScrollRect || !last || (last->Kind != ControllerKind::Joystick && last->Kind != ControllerKind::Custom))
        return;
    const Rectangle& content = *ParentScrollRect->Content;
    const float height = content.Height(), visible = content.Self().Parent()->Find<Rectangle>()->Height();
    // Content that fits needs no scrolling, and returning here also keeps the divisor at the end
    // above zero.
    if (height <= visible)
        return;

    // Heights are measured from the top of the content and are negative.
    const Rectangle& item = *(_scrollBasedOnObject ? *_scrollBasedOnObject : Self()).Find<Rectangle>();
    const Rect area = item.Area();
    const float low = content.ToCanvas().Inverse().Point(item.ToCanvas().Point({0, area.Y, 0})).Y;
    const float high = low + area.Height, margin = area.Height * SCROLL_MARGIN;
    // Position 1 is the top and 0 the bottom. With height 1000 and visible 400, they give -400 and
    // -1000.
    const float bottom = (height - visible) * ParentScrollRect->VerticalPosition() - height;
    if (high <= bottom + visible && low >= bottom)
        return;
    // Continuing from position 1, an item of height 100 with its low edge at -550 gives -550 - 30
    // = -580, hence position (1000 - 580) / 600 = 0.7. The clamp stops the margin from scrolling
    // past either end.
    const float newBottom = high > bottom + visible ? high - visible + margin : low - margin;
    ParentScrollRect->SetVerticalPosition(Clamp01((height + newBottom) / (height - visible)));
}

} // namespace tarnwick
