/*
 * Passes match events on to the receivers of a level trigger, depending on the options chosen in
 * the level editor. The coming start of a match is acted on directly, while a change of progress
 * makes the trigger ask the match manager for the current phase.
 */
#include "modes/lastbot/BattleRoyaleTrigger.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "modes/BattleRoyaleManager.h"

namespace tarnwick
{

void BattleRoyaleTrigger::Describe(TypeOf<BattleRoyaleTrigger>& type)
{
    using T = BattleRoyaleTrigger;
    type.Base<LevelEditorBaseTrigger>();
    type.Field("ForMatchAboutToStartServer", &T::ForMatchAboutToStartServer).IncludeInLevelEditor();
    type.Field("ForWaitingRoomClosing", &T::ForWaitingRoomClosing).IncludeInLevelEditor();
    type.Field("ForFinalArea", &T::ForFinalArea).IncludeInLevelEditor();
}

void BattleRoyaleTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    // The listeners of the base class stay active in the level editor; just the two match events
    // are left out there.
    if (GameModeManager::IsInLevelEditor())
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::BattleRoyaleMatchIsAboutToStartServer, this,
                            &BattleRoyaleTrigger::onMatchAboutToStart);
    events.AddEventListener(GlobalEvents::BattleRoyaleMatchProgressChanged, this,
                            &BattleRoyaleTrigger::onProgressChanged);
}

void BattleRoyaleTrigger::onMatchAboutToStart()
{
    if (ForMatchAboutToStartServer)
        triggerAllReceiversAndEnemies(false);
}

void BattleRoyaleTrigger::onProgressChanged()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    // With both options set, it fires in both phases. Without a match manager it stays quiet.
    if (match && ((ForWaitingRoomClosing && match->IsProgress(BattleRoyaleMatchProgress::GarbageBotsGrabbingPlayers)) ||
                  (ForFinalArea && match->IsProgress(BattleRoyaleMatchProgress::CombatAreaShrinking))))
        triggerAllReceiversAndEnemies(true);
}

} // namespace tarnwick
