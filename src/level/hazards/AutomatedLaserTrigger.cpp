/*
 * Lets automated lasers shoot at robots that enter a zone or, depending on the options, leave it.
 * OnTriggerEnter reacts to robots that touch the collider, while OnFrame looks about once a second
 * for those below the zone's top or beyond its sides. Both act only on the server and hand the
 * robot to fireAt, which checks the remaining conditions and chooses the laser. IsCharacterInside
 * answers a similar question about a robot's position without firing.
 */
#include "level/hazards/AutomatedLaserTrigger.h"
#include "ai/CharacterTracker.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/AutomatedLaserManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/triggers/WhoEntered.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void AutomatedLaserTrigger::Describe(TypeOf<AutomatedLaserTrigger>& type)
{
    type.Field("AbortOnExit", &AutomatedLaserTrigger::AbortOnExit).IncludeInLevelEditor();
    type.Field("AutoKillOnLowerElevation", &AutomatedLaserTrigger::AutoKillOnLowerElevation).IncludeInLevelEditor();
    type.Field("AutoKillIfOutsideXZ", &AutomatedLaserTrigger::AutoKillIfOutsideXZ).IncludeInLevelEditor();
    type.Field("OnlyDamageEnemies", &AutomatedLaserTrigger::OnlyDamageEnemies).IncludeInLevelEditor();
    type.Field("OnlyDamagePlayers", &AutomatedLaserTrigger::OnlyDamagePlayers).IncludeInLevelEditor();
    type.Field("SparesRoomsBelowArena", &AutomatedLaserTrigger::SparesRoomsBelowArena);
}

// --- Lifecycle ---

void AutomatedLaserTrigger::OnCreated()
{
    _timeCreated = Time().Now;
    if (MeshRenderer* box = Find<MeshRenderer>(); box && !GameModeManager::IsInLevelEditorOrTakingScreenshots())
        box->SetEnabled(false);
}

void AutomatedLaserTrigger::OnStarted() { registerWithManager(); }

void AutomatedLaserTrigger::OnEnabled()
{
    if (_hasBeenDisabled)
        registerWithManager();
}

void AutomatedLaserTrigger::OnDestroyed()
{
    if (AutomatedLaserManager* lasers = AutomatedLaserManager::Instance())
        lasers->UnRegisterTriggerZone(*this);
}

// May run again when the zone is enabled once more: it registers only the first time, but measures
// the top each time. Without a box the zone's own height serves as the top.
void AutomatedLaserTrigger::registerWithManager()
{
    if (!std::exchange(_hasRegisteredWithManager, true))
        AutomatedLaserManager::Instance()->RegisterTriggerZone(*this);
    const BoxCollider* box = Find<BoxCollider>();
    _boundsMaxY = box ? box->Box().Max.Y : Position().Y;
}

// --- Positions ---

bool AutomatedLaserTrigger::isOutsideXZ(const Vector3& point) const
{
    // In local coordinates the sides lie at 0.5 from the centre, whatever the zone's scale and
    // rotation. With a scale of 20 along X, a point 9 away is at 0.45 and inside, one 11 away at
    // 0.55 and outside. Height plays no part.
    const Vector3 local = Self().PointToLocal(point);
    return std::abs(local.X) > 0.5f || std::abs(local.Z) > 0.5f;
}

// "Inside" means where the zone threatens the robot. With AutoKillOnLowerElevation that is
// anywhere below the top; with AutoKillIfOutsideXZ it is the area beyond the sides, and the box is
// not consulted.
bool AutomatedLaserTrigger::IsCharacterInside(const Character& targetCharacter) const
{
    constexpr float reachInRadii = 1.5f;
    if (!isArmed())
        return false;
    const Vector3 at = targetCharacter.Position();
    if (AutoKillOnLowerElevation && at.Y < _boundsMaxY)
        return true;
    if (AutoKillIfOutsideXZ)
        return isOutsideXZ(at);
    const BoxCollider* box = Find<BoxCollider>();
    if (!box)
        return false;
    const Bounds local = Bounds::Around(box->Centre(), box->Size());
    // The nearest point is found in local space, so a rotated box works too. For a robot within
    // the box it is the robot's own position, at distance 0. A robot with a radius of 2 counts as
    // inside at distances below 3.
    const Vector3 nearest = Self().PointToWorld(local.ClosestPoint(Self().PointToLocal(at)));
    return Distance(nearest, at) < reachInRadii * targetCharacter.CollisionRadius;
}

bool AutomatedLaserTrigger::isWanted(const Character& robot) const
{
    // If both options are equal, everyone is wanted. Otherwise OnlyDamagePlayers alone decides:
    // when true it matches players, when false all others.
    return OnlyDamageEnemies == OnlyDamagePlayers || OnlyDamagePlayers == robot.IsPlayer();
}

// --- Firing ---

bool AutomatedLaserTrigger::isArmed() const
{
    return !SparesRoomsBelowArena || GameFlowManager::Instance()->AreHazardsOn();
}

// Accepts null. OnFrame calls this again every second for a robot that stays in the wrong place,
// so one that a laser already targets is left out.
void AutomatedLaserTrigger::fireAt(Character* robot) const
{
    constexpr double graceAfterSpawn = 0.1;
    if (!isArmed() || !robot || !robot->IsAttachedAndAlive() || robot->GetTimeSinceCreation() <= graceAfterSpawn ||
        !isWanted(*robot) || CharacterTracker::IsInRoomsBelowArena(*robot) ||
        AutomatedLaserManager::Instance()->IsTargetedByLaser(*robot))
        return;
    // Without a laser source nothing is fired.
    if (AutomatedLaserBlastSource* gun = LevelManager::Instance()->GetClosestAutomatedLaserSource(robot->Position()))
        gun->CreateLaserBlast(*robot, AbortOnExit);
}

void AutomatedLaserTrigger::OnTriggerEnter(Collider& other)
{
    constexpr double graceAfterCreation = 1; // anyone inside a new zone gets time to leave
    // With AutoKillIfOutsideXZ the zone is the area to stay in, so entering it must not draw fire.
    if (AutoKillIfOutsideXZ || Time().Now - _timeCreated < graceAfterCreation || !TheSession().IsServer())
        return;
    if (Character* robot = RobotOf(other); robot && !robot->IsGrabbedByGarbageBot())
        fireAt(robot);
}

void AutomatedLaserTrigger::OnFrame()
{
    if (Time().Now < _timeToCheckForAutoKills || GameModeManager::IsInLevelEditor() || !TheSession().IsServer())
        return;
    _timeToCheckForAutoKills = Time().Now + 1;
    if (!AutoKillOnLowerElevation && !AutoKillIfOutsideXZ)
        return;
    // Goes through a copy, so the loop does not depend on the tracker's list staying unchanged
    // while lasers are fired.
    for (Character* robot : std::vector(CharacterTracker::Instance()->GetAllLivingCharacters()))
        if (robot && ((AutoKillOnLowerElevation && robot->Position().Y < _boundsMaxY) ||
                      (AutoKillIfOutsideXZ && isOutsideXZ(robot->Position()))))
            fireAt(robot);
    if (AutoKillIfOutsideXZ)
        fireAtUpgradeDrops();
}

// Tests the position of FallingRoot, not of the station itself. A station can be told repeatedly,
// once per check, while it is listed and outside.
void AutomatedLaserTrigger::fireAtUpgradeDrops() const
{
    if (const BattleRoyaleUpgradeDropManager* drops = BattleRoyaleUpgradeDropManager::Instance())
        for (UpgradeDropRobotStation* station : drops->GetAllUpgradeDrops())
            if (isOutsideXZ(station->FallingRoot->Position()))
                station->OnTriggeredByAutoLaserArea();
}

} // namespace tarnwick
