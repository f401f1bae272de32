#pragma once
#include "ui/twitch/TwitchSlidingSidePanel.h"

namespace tarnwick
{

class Animator;
class Label;

/// Shows how close the viewers' cheers are to the next cheer bot. It appears with the first cheer.
class CheerProgressPanel : public TwitchSlidingSidePanel
{
public:
    Ref<Label> ProgressLabel;
    /// Needs the state "Changed".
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
