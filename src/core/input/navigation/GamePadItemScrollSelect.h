#pragma once

#include "engine/ui/FocusReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class ScrollView;

/// When a controller moves the focus to its item, scrolls the list so that the item is visible, with a bit of the next
/// one.
class GamePadItemScrollSelect : public Component, public FocusReceiver
{
public:
    /// As a fraction of the item's height.
    static constexpr float SCROLL_MARGIN = 0.3f;

    Ref<ScrollView> ParentScrollRect;

    static void Describe(TypeOf<GamePadItemScrollSelect>& type);

    /// `scrollBasedOnObject` is the child of the list's content to make visible; null for this object.
    void Prepare(ScrollView& scrollRect, Object* scrollBasedOnObject);

    void OnSelected() override;

private:
    Ref<Object> _scrollBasedOnObject;
};

} // namespace tarnwick
