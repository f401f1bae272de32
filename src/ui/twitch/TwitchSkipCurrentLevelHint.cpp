#include "ui/twitch/TwitchSkipCurrentLevelHint.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/WorkshopLevelManager.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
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
    if (GameModeManager::CanSkipCurrentLevel())
        WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
}

void TwitchSkipCurrentLevelHint::Initialize()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        for (Event<> event : {GlobalEvents::ArenaLiftStartedUp, GlobalEvents::ArenaLiftArrived,
                              GlobalEvents::ArenaLiftPositionSet, GlobalEvents::LevelSkippedByPlayer})
            GlobalEventManager::Instance()->AddEventListener(event, this,
                                                             &TwitchSkipCurrentLevelHint::refreshVisibility);
    refreshVisibility();
}

void TwitchSkipCurrentLevelHint::refreshVisibility()
{
    const ArenaLiftPosition target = ArenaLiftManager::Instance()->GetLiftTarget();
    const bool isBelow = GameModeManager::IsTwitchMode() && target == ArenaLiftPosition::UpgradeRoom;
    Self().SetActive(isBelow);
    // Viewers can read the list of commands during this time.
    TwitchModeSidebar& commands = *GameUIRoot::Instance()->TwitchModeSidebar;
    if (isBelow)
        commands.Show();
    else
        commands.Hide();
    _introduction.Stop();
    if (GameModeManager::IsTwitchMode() && target == ArenaLiftPosition::StartArea)
        _introduction = GameFlowManager::Instance()->Start(showCommandsAfterIntroduction());
}

Routine TwitchSkipCurrentLevelHint::showCommandsAfterIntroduction()
{
    co_await Seconds(6); // until then, the board behind the streamer's robot shows who is in the level
    GameUIRoot::Instance()->TwitchModeSidebar->Show();
}

} // namespace tarnwick
