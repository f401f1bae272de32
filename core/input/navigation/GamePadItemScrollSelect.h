#pragma once

#include "engine/ui/FocusReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class ScrollView;

/// Scrolls a list so that its item shows, with a little of the next, when a controller brings the focus there.
class GamePadItemScrollSelect : public Component, public FocusReceiver
{
public:
    /// In heights of the item.
    static constexpr float SCROLL_MARGIN = 0.3f;

    Ref<ScrollView> ParentScrollRect;

    static void Describe(TypeOf<GamePadItemScrollSelect>& type);

    /// `scrollBasedOnObject` is the child of the list's content that must show; null for this object.
    void Prepare(ScrollView& scrollRect, Object* scrollBasedOnObject);

    void OnSelected() override;

private:
    Ref<Object> _scrollBasedOnObject;
};

} // namespace tarnwick
