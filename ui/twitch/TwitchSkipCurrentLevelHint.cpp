/*
 * Shows or hides the skip hint and the viewers' command sidebar according to the game mode and the
 * target of the arena lift. Initialize() subscribes to the lift and skip events, and each of them
 * runs the same refresh, which works out both states afresh.
 */
#include "ui/twitch/TwitchSkipCurrentLevelHint.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/WorkshopLevelManager.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameModeManager.h"
#include "ui/GameUIRoot.h"
#include "ui/twitch/TwitchModeSidebar.h"

namespace tarnwick
{

void TwitchSkipCurrentLevelHint::Describe(TypeOf<TwitchSkipCurrentLevelHint>& type)
{
    type.Base<GamePanel>();
    type.Method("OnPressed", &TwitchSkipCurrentLevelHint::OnPressed);
}

void TwitchSkipCurrentLevelHint::OnPressed()
{
    // Asked again at the press, because the hint's visibility depends on mode and lift target
    // alone, not on whether a skip is allowed.
    if (GameModeManager::CanSkipCurrentLevel())
        WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
}

void TwitchSkipCurrentLevelHint::Initialize()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        for (std::string_view event : {GlobalEvents::ArenaLiftStartedUp, GlobalEvents::ArenaLiftArrived,
                                       GlobalEvents::ArenaLiftPositionSet, GlobalEvents::LevelSkippedByPlayer})
            GlobalEventManager::Instance()->AddEventListener(event, this,
                                                             &TwitchSkipCurrentLevelHint::refreshVisibility);
    // Events report only later changes, so the present state is applied here, on repeated calls
    // too.
    refreshVisibility();
}

void TwitchSkipCurrentLevelHint::refreshVisibility()
{
    const ArenaLiftPosition target = ArenaLiftManager::Instance()->GetLiftTarget();
    Self().SetActive(GameModeManager::IsTwitchMode() && target == ArenaLiftPosition::UpgradeRoom);
    // Before each fight, the first one too, viewers have the time to read what they may type.
    TwitchModeSidebar& commands = *GameUIRoot::Instance()->TwitchModeSidebar;
    // Wider than the hint's condition: any target but the arena shows the commands, while the hint
    // needs the upgrade room.
    if (GameModeManager::IsTwitchMode() && target != ArenaLiftPosition::Arena)
        commands.Show();
    else
        commands.Hide();
}

} // namespace tarnwick
