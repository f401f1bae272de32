#pragma once
#include "ui/twitch/TwitchSlidingSidePanel.h"

namespace tarnwick
{

class Animator;
class Label;

/// How near the cheers are to the next cheer bot. It appears with the first ones.
class CheerProgressPanel : public TwitchSlidingSidePanel
{
public:
    Ref<Label> ProgressLabel;
    /// State "Changed".
    Ref<Animator> ChangedAnimator;
    Ref<Object> ContentsContainer;

    static void Describe(TypeOf<CheerProgressPanel>& type);

    void Show();

private:
    void refresh();
    void onCheerPoolChanged();

    bool _hasAddedListeners = false, _hasEverBeenVisible = false;
};

} // namespace tarnwick
