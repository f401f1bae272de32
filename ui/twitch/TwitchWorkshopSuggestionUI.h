#pragma once
#include "core/input/TweenHash.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Animator;
class Label;
struct WorkshopItemSuggestion;

/// A level that a viewer suggests: the streamer takes it or turns it down by key while he plays on. The panel itself
/// stays active; it is seen only while somebody suggests one.
class TwitchWorkshopSuggestionUI : public GamePanel
{
public:
    Ref<Object> VotingPanel;
    Ref<Label> TitleText, QueueLengthText, ViewerWhoSuggestedText;
    /// The number leaps when it changes.
    TweenHash QueueLengthChangeHash;
    float QueueLengthChangeStartScale = 2;
    Ref<Animator> ThumbsUpAnimator, ThumbsDownAnimator;

    static void Describe(TypeOf<TwitchWorkshopSuggestionUI>& type);

    void Initialize() { Self().SetActive(true); }
    void InitializeUI() override { Initialize(); }
    void Hide() override;
    bool IsShowing() const { return VotingPanel->IsActiveSelf(); }
    /// Its clip then calls OnSlideAwayFinished.
    void SlideHide();
    void OnSlideAwayFinished();
    /// Then the keys belong to the upgrade room.
    bool IsPlayerHeldForUpgrade() const { return _isPlayerHeldForUpgrade; }

    /// Nothing while none is shown. Which level comes next is for whoever makes suggestions possible.
    void AcceptSuggestion() { decide(*ThumbsUpAnimator, "MascotVoteUp"); }
    void RejectSuggestion() { decide(*ThumbsDownAnimator, "MascotVoteDown"); }

    void OnStarted() override;
    void OnFrame() override;

private:
    void OnWorkshopSuggestionAdded();
    void OnPlayerGrabbedForUpgrade() { _isPlayerHeldForUpgrade = true; }
    void OnPlayerReleasedFromUpgradeGrip() { _isPlayerHeldForUpgrade = false; }
    void RefreshTitleCount();
    void RefreshSuggestionContents();
    void decide(Animator& thumb, std::string_view sound);

    int _lastQueueLength = 0;
    std::shared_ptr<const WorkshopItemSuggestion> _currentlyDisplayedSuggestion;
    bool _isPlayerHeldForUpgrade = false;
};

} // namespace tarnwick
