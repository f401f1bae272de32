#pragma once
#include "core/input/TweenHash.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Animator;
class Label;
struct WorkshopItemSuggestion;

/// A level that a viewer suggests. Streamers accept or reject it by key while they keep playing. The panel itself stays
/// active, but it is visible only while there is a suggestion.
class TwitchWorkshopSuggestionUI : public GamePanel
{
public:
    Ref<Object> VotingPanel;
    Ref<Label> TitleText, QueueLengthText, ViewerWhoSuggestedText;
    /// Makes the number jump when it changes.
    TweenHash QueueLengthChangeHash;
    float QueueLengthChangeStartScale = 2;
    Ref<Animator> ThumbsUpAnimator, ThumbsDownAnimator;

    static void Describe(TypeOf<TwitchWorkshopSuggestionUI>& type);

    void Initialize() { Self().SetActive(true); }
    void InitializeUI() override { Initialize(); }
    void Hide() override;
    bool IsShowing() const { return VotingPanel->IsActiveSelf(); }
    /// Its clip calls OnSlideAwayFinished at the end.
    void SlideHide();
    void OnSlideAwayFinished();
    /// While true, the keys belong to the upgrade room.
    bool IsPlayerHeldForUpgrade() const { return _isPlayerHeldForUpgrade; }

    /// These do nothing if no suggestion is shown. The code that enables suggestions decides which level comes next.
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
