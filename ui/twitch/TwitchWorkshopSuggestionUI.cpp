/*
 * Prepares the panel for levels that viewers suggest: on start it subscribes to the player being
 * grabbed and released for upgrades, then hides.
 */
#include "ui/twitch/TwitchWorkshopSuggestionUI.h"
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

void TwitchWorkshopSuggestionUI::Describe(TypeOf<TwitchWorkshopSuggestionUI>& type)
{
    type.Base<GamePanel>();
    // IsShowing() reads the active state of this object, not that of the panel's own, which
    // Initialize() switches on.
    type.Field("VotingPanel", &TwitchWorkshopSuggestionUI::VotingPanel);
}

void TwitchWorkshopSuggestionUI::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayerGrabbedForUpgrade, this,
                            &TwitchWorkshopSuggestionUI::onPlayerGrabbedForUpgrade);
    events.AddEventListener(GlobalEvents::PlayerReleasedFromUpgradeGrip, this,
                            &TwitchWorkshopSuggestionUI::onPlayerReleasedFromUpgradeGrip);
    Hide();
}

} // namespace tarnwick
