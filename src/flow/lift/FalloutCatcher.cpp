#include "flow/lift/FalloutCatcher.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "flow/CloneArea.h"
#include "flow/CloneManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "robot/character/FirstPersonMover.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/space/BattleCruiserController.h"

namespace tarnwick
{

namespace
{
void returnToSpawnPointOfStory(Character& human)
{
    const bool isFirst = PlayerAllyManager::Instance()->IsFirstEscapedHuman(human);
    if (const OutsideArenaSpawnPoint* point =
            LevelManager::Instance()->GetOutsideArenaSpawnPointForInitialSpawn(isFirst))
        human.Self().SetPosition(point->SpawnPoint->Position());
}
} // namespace

void FalloutCatcher::Describe(TypeOf<FalloutCatcher>& type)
{
    type.Field("RestrictXZ", &FalloutCatcher::RestrictXZ);
    type.Field("IgnoreDuringGarbageEscape", &FalloutCatcher::IgnoreDuringGarbageEscape);
}

void FalloutCatcher::OnTriggerStay(Collider& other)
{
    constexpr float aroundShaft = 1;
    const RigidBody* body = other.Body();
    Character* robot = body ? body->Find<Character>() : nullptr;
    if (!robot || !robot->IsAlive() || robot->As<BattleCruiserController>())
        return; // ships cannot fall
    if (const FirstPersonMover* humanoid = robot->As<FirstPersonMover>();
        humanoid && humanoid->IsUsingAbility(UpgradeType::EnergyLaser))
        return;
    if (robot->IsClone())
        return CloneManager::Instance()->CloneArea->PutAllClonesBackToStartingPositions();
    if (IgnoreDuringGarbageEscape && LevelManager::Instance()->LastSpawnedLevelHasTag(LevelTags::GarbageEscape))
        return;
    // Nobody would find an enemy down there, and then the level could not be won.
    if (TheSession().IsServer() && std::ranges::count(CharacterTracker::Instance()->GetEnemyCharacters(), robot) > 0)
        return robot->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
    const ArenaLift* lift = ArenaLiftManager::Instance()->Lift;
    const bool isInArena = !GameModeManager::IsCurrentLevelHidingTheArena();
    const bool isInShaft =
        isInArena && RestrictXZ && lift && lift->IsPositionInsideElevatorXZ(robot->Position(), aroundShaft);
    // Only the arena and chapter 3 have a place to return to. Elsewhere, a mind moves on to another body.
    if (isInArena ? !robot->IsAlivePlayer() : !GameModeManager::IsStoryChapter3())
    {
        if (!RestrictXZ && TheSession().IsServer())
            robot->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
        return; // otherwise, it falls on to the next volume
    }
    if (isInShaft)
        return; // players in the lift can jump, and falling down the shaft does not count as falling out

    robot->SetVelocity({});
    if (!isInArena)
        returnToSpawnPointOfStory(*robot);
    else if (lift)
        robot->Self().SetPosition(lift->Position() + Vector3(0, lift->LiftFloorLocalY, 0));
}

} // namespace tarnwick
