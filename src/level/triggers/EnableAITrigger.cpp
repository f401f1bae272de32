#include "level/triggers/EnableAITrigger.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "combat/projectiles/Projectile.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/triggers/WhoEntered.h"
#include "robot/character/Character.h"
#include "robot/character/ConsciousnessTransferTriggerActivator.h"

namespace tarnwick
{

void EnableAITrigger::Describe(TypeOf<EnableAITrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("EnableForProjectiles", &EnableAITrigger::EnableForProjectiles).IncludeInLevelEditor();
    type.Field("EnemiesCanTrigger", &EnableAITrigger::EnemiesCanTrigger).IncludeInLevelEditor();
    type.Field("OnTouchedEnemiesDead", &EnableAITrigger::OnTouchedEnemiesDead).IncludeInLevelEditor();
    type.Field("StuckCountsAsDead", &EnableAITrigger::StuckCountsAsDead).IncludeInLevelEditor();
    type.Field("OnAnyoneTouchedDead", &EnableAITrigger::OnAnyoneTouchedDead).IncludeInLevelEditor();
    type.Field("ActivateOncePerClone", &EnableAITrigger::ActivateOncePerClone).IncludeInLevelEditor();
    type.Field("IgnorePlayerEntering", &EnableAITrigger::IgnorePlayerEntering).IncludeInLevelEditor();
    type.Field("WorkOutsideOfCombat", &EnableAITrigger::WorkOutsideOfCombat).IncludeInLevelEditor();
}

void EnableAITrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    if (GameModeManager::IsInLevelEditor())
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &EnableAITrigger::onCharacterKilled);
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &EnableAITrigger::onFightStarted);
}

void EnableAITrigger::OnTriggerEnter(Collider& other)
{
    if (!HasStarted())
        return TheLog().Warning("Trigger hasn't started, ignoring!");
    if (isSpent() || IsPassedOver(other))
        return;
    Character* robot = RobotOf(other);
    if (robot)
    {
        noteTouch(*robot);
        // A collider that is deactivated inside the zone never sends an exit.
        std::erase_if(_inside,
                      [&](const Collider* part) { return !part || part == &other || !part->IsActiveAndEnabled(); });
        if (std::ranges::none_of(_inside, [&](const Collider* part) { return RobotOf(*part) == robot; }))
            _hasFiredFor.erase(robot);
        _inside.emplace_back(other);
        if (_hasFiredFor.contains(robot))
            return;
    }
    if (!WorkOutsideOfCombat && !GameFlowManager::Instance()->HasRoundStarted())
    {
        if (robot && robot->IsPlayer() && ArenaLiftManager::Instance()->IsEnRouteToArena())
            _cameEarly.insert(robot);
        return;
    }
    if (!firesFor(other, robot))
        return;
    if (robot)
        _hasFiredFor.insert(robot);
    triggerAllReceiversAndEnemies(false);
}

void EnableAITrigger::noteTouch(Character& robot)
{
    if (OnTouchedEnemiesDead && !robot.IsPlayerTeam && !robot.IsNeutral)
        _enemiesTouched.insert(robot);
    if (OnAnyoneTouchedDead)
        _allCharactersTouched.insert(robot);
}

void EnableAITrigger::OnTriggerExit(Collider& other)
{
    std::erase_if(_inside, [&](const Collider* part) { return part == &other; });
}

void EnableAITrigger::OnEnabled()
{
    LevelEditorBaseTrigger::OnEnabled();
    // The last death in one act can hide that act and show the zone of the next one, which then hears of the same
    // death.
    _deadBefore.clear();
    if (OnTouchedEnemiesDead || OnAnyoneTouchedDead)
        for (const Ref<Character>& robot : CharacterTracker::Instance()->GetDeadCharacters())
            _deadBefore.insert(robot);
}

void EnableAITrigger::OnDisabled()
{
    LevelEditorBaseTrigger::OnDisabled();
    _inside.clear();
    _cameEarly.clear();
}

bool EnableAITrigger::isInside(const Character& robot) const
{
    constexpr float aboveTheFloor = 0.5f;
    const BoxCollider* box = Find<BoxCollider>();
    return box && Bounds::Around(box->Centre(), box->Size())
                      .Contains(Self().PointToLocal(robot.Position() + Vector3(0, aboveTheFloor, 0)));
}

void EnableAITrigger::onFightStarted()
{
    const ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    for (const Ref<Character>& robot : std::exchange(_cameEarly, {}))
        if (robot && GameFlowManager::Instance()->HasRoundStarted() &&
            !lift.IsPositionInsideElevatorXZ(robot->Position(), 0) && firesForRobot(*robot))
        {
            _hasFiredFor.insert(robot);
            triggerAllReceiversAndEnemies(false);
        }
}

bool EnableAITrigger::firesForRobot(Character& robot)
{
    return (robot.IsPlayer() ? !IgnorePlayerEntering : EnemiesCanTrigger) &&
           (!ActivateOncePerClone || _seenClones.insert(robot).second);
}

bool EnableAITrigger::firesFor(Collider& collider, Character* robot)
{
    if ((collider.Find<ConsciousnessTransferTriggerActivator>() && !IgnorePlayerEntering) ||
        (robot && firesForRobot(*robot)))
        return true;
    const Projectile* projectile = EnableForProjectiles ? collider.Find<Projectile>() : nullptr;
    return projectile && (EnemiesCanTrigger || projectile->IsOwnedByPlayer());
}

std::vector<Character*> EnableAITrigger::touchedEnemiesAlive() const
{
    std::vector<Character*> alive;
    for (Character* enemy : _enemiesTouched)
        if (enemy && enemy->Self().IsActive() && enemy->IsAlive() && !enemy->IsAlivePlayer() &&
            !PlayerAllyManager::Instance()->IsStoryModeAlly(*enemy))
            alive.push_back(enemy);
    return alive;
}

void EnableAITrigger::OnFrame()
{
    if (!StuckCountsAsDead || _hasDispatchedDeathTrigger || Time().Now < _nextLookForStuck || !TheSession().IsServer())
        return;
    _nextLookForStuck = Time().Now + 1;
    const std::vector<Character*> enemies = touchedEnemiesAlive();
    const auto stuck =
        std::ranges::count_if(enemies, [&](Character* enemy) { return _stuck.IsStuck(*enemy, Position()); });
    if (enemies.empty() || stuck < std::ssize(enemies))
        return;
    _hasDispatchedDeathTrigger = true;
    triggerAllReceiversAndEnemies(false);
}

void EnableAITrigger::onCharacterKilled(Character* killed)
{
    if (!killed || !TheSession().IsServer() || !Self().IsActive() || _deadBefore.contains(killed))
        return;
    // A robot can die as soon as it appears inside, before its colliders, or those of the others, have met the zone.
    if (isInside(*killed))
        noteTouch(*killed);
    if (OnTouchedEnemiesDead)
        for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (enemy->Self().IsActive() && isInside(*enemy))
                noteTouch(*enemy);
    const bool wasTheLast = OnTouchedEnemiesDead && !_enemiesTouched.empty() && !_hasDispatchedDeathTrigger &&
                            (!killed->IsPlayerTeam || GameModeManager::ConsciousnessTransferToKillerEnabled()) &&
                            touchedEnemiesAlive().empty();
    _hasDispatchedDeathTrigger |= wasTheLast;
    if (wasTheLast || (OnAnyoneTouchedDead && _allCharactersTouched.contains(killed)))
        triggerAllReceiversAndEnemies(false);
}

} // namespace tarnwick
