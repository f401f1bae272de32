/*
 * Lets a level trigger go off when a co-op run stops waiting for players, by listening for the
 * global event that announces it.
 */
#include "modes/CoopTrigger.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameFlowManager.h"

namespace tarnwick
{

void CoopTrigger::Describe(TypeOf<CoopTrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("OnWaitingRoomOver", &CoopTrigger::OnWaitingRoomOver).IncludeInLevelEditor();
}

void CoopTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    // In the level editor it does not subscribe, so the event cannot fire any receivers while a
    // level is being edited.
    if (!GameFlowManager::Instance()->IsInEditorMode())
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CoopWaitingForPlayersComplete, this,
                                                         &CoopTrigger::onCoopWaitingForPlayersComplete);
}

void CoopTrigger::onCoopWaitingForPlayersComplete()
{
    if (OnWaitingRoomOver)
        triggerAllReceiversAndEnemies(false);
}

} // namespace tarnwick
