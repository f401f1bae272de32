#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A level that a viewer suggests, for the player to take or turn down. Nobody can suggest one so far, and so it stays
/// hidden.
class TwitchWorkshopSuggestionUI : public GamePanel
{
public:
    Ref<Object> VotingPanel;

    static void Describe(TypeOf<TwitchWorkshopSuggestionUI>& type);

    void Initialize() { Self().SetActive(true); }
    void Hide() override { VotingPanel->SetActive(false); }
    bool IsShowing() const { return VotingPanel->IsActive(); }
    /// The player cannot decide while he hangs in the grip of the upgrade room.
    bool IsPlayerHeldForUpgrade() const { return _isPlayerHeldForUpgrade; }

    void OnStarted() override;

private:
    void onPlayerGrabbedForUpgrade() { _isPlayerHeldForUpgrade = true; }
    void onPlayerReleasedFromUpgradeGrip() { _isPlayerHeldForUpgrade = false; }

    bool _isPlayerHeldForUpgrade = false;
};

} // namespace tarnwick
