/*
 * Flies a small robot from its ship to damaged parts, restores their voxels chunk by chunk, and
 * brings it back inside. Each physics step pulls it towards `_targetAnchorPoint`, then either
 * repairs or continues the way home. findNextJob chooses the part, prepareNextChunk moves the
 * anchor to the next voxels, and once no snapshot is left, goHome takes over. Positions are
 * relative to the parent, so the robot moves along with it. Initialize has to come first, since it
 * supplies the owner, the repairer and the first anchor.
 */
#include "story/space/SpaceRepairRobot.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/RigidBody.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "robot/body/CharacterModelRepairer.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredVolumeGenerator.h"
#include "story/garbage/GarbageTarget.h"
#include "story/space/BattleCruiserController.h"

namespace tarnwick
{

namespace
{
/// The speed and rotation of its wreck.
constexpr float wreckedRobotSpeed = 3, wreckedRobotSpin = 0.3f;

// Each axis is drawn separately, so the result lies in a cube, not a sphere. With `most` at 3, its
// length can reach about 5.2.
Vector3 chanceVector(float most)
{
    const float x = Chance().Float(-most, most), y = Chance().Float(-most, most);
    return {x, y, Chance().Float(-most, most)};
}
} // namespace

void SpaceRepairRobot::Describe(TypeOf<SpaceRepairRobot>& type)
{
    using Self = SpaceRepairRobot;
    type.Field("StartVelocity", &Self::StartVelocity);
    type.Field("StartAnchorPoint", &Self::StartAnchorPoint);
    type.Field("MoveOffsetFromRepairTarget", &Self::MoveOffsetFromRepairTarget);
    type.Field("GravityToAnchorPoint", &Self::GravityToAnchorPoint);
    type.Field("MaxRepairRange", &Self::MaxRepairRange);
    type.Field("AnchorFriction", &Self::AnchorFriction);
    type.Field("NormalFriction", &Self::NormalFriction);
    type.Field("NewTargetVelocityBoost", &Self::NewTargetVelocityBoost);
    type.Field("RepairParticles", &Self::RepairParticles);
    type.Field("SecondsPerRepairChunk", &Self::SecondsPerRepairChunk);
    type.Field("VoxelsPerRepairChunk", &Self::VoxelsPerRepairChunk);
    type.Field("WaitBeforeSwitchingRepairTarget", &Self::WaitBeforeSwitchingRepairTarget);
    type.Field("RepairColor", &Self::RepairColor);
    type.Field("RepairColorDuration", &Self::RepairColorDuration);
    type.Field("GoInsideProximityTrigger", &Self::GoInsideProximityTrigger);
    type.Field("ReturnToShipStartOffset", &Self::ReturnToShipStartOffset);
    type.Field("RepairRobotBody", &Self::RepairRobotBody);
    type.Field("BodyRoot", &Self::BodyRoot);
    type.Field("Animator", &Self::Animator);
}

void SpaceRepairRobot::Initialize(BattleCruiserController& owner, CharacterModelRepairer& repairer,
                                  const Vector3& localSpawnPosition)
{
    _owner = owner;
    _repairer = repairer;
    Self().SetLocalPosition(localSpawnPosition);
    // The turn is applied to BodyRoot because OnPhysicsStep overwrites the rotation of the object
    // itself in every step.
    if (!owner.IsPlayerTeam)
    {
        const Vector3 angles = BodyRoot->LocalEuler();
        BodyRoot->SetLocalEuler({180, angles.Y, angles.Z});
    }
    _targetAnchorPoint = StartAnchorPoint;
    _velocity = StartVelocity;
    _spawnPosition = localSpawnPosition;
    // A positive time means that a search is planned, and -1 that none is. For the first second,
    // the robot just flies towards StartAnchorPoint.
    _timeToFindNextRepairJob = Time().Now + 1;
    RepairParticles->SetActive(false);
    RepairRobotBody->BodyPartDamaged.Add(this, &SpaceRepairRobot::onBodyDamaged);
    _isAlive = true;
}

void SpaceRepairRobot::OnPhysicsStep()
{
    if (!_isAlive)
        return;
    if (!_owner || !_owner->IsAttachedAndAlive())
        return die();
    const float step = Time().Step;
    const Vector3 place = Self().LocalPosition() + _velocity * step;
    const Vector3 way = _targetAnchorPoint - place;
    // The pull is equally strong at any distance, and friction keeps the speed in check. A
    // NormalFriction of 2 with a step of 0.02 seconds leaves 96 percent of the velocity per step.
    _velocity = (_velocity + way.Unit() * (step * GravityToAnchorPoint)) * (1 - step * NormalFriction);
    // It stands on the hull, with its head pointing away from the ship's long axis.
    Self().SetLocalPosition(place);
    // The ship's long axis is Z, so only X and Y count: a robot at X 0 and Y 5 is turned by 90
    // degrees.
    Self().SetLocalEuler({0, 0, std::atan2(place.Y, place.X) * RadiansToDegrees});
    const float distance = way.Length();
    if (_isReturningToShip)
        return goHome(distance);
    repair(step, distance);
    if (_timeToFindNextRepairJob > 0 && Time().Now > _timeToFindNextRepairJob)
        findNextJob();
}

// Runs in two stages. On reaching the return point, the robot snaps to it, stops, and heads for
// the place where it was spawned. On arriving there, it reports to the ship and disappears.
void SpaceRepairRobot::goHome(float distance)
{
    if (distance > GoInsideProximityTrigger)
        return;
    if (_isGoingInsideShip)
    {
        // Cleared first, so that a hit on the body from now on is ignored and cannot also report
        // the robot as destroyed.
        _isAlive = false;
        _owner->OnRepairRobotReturnedToShip();
        return Self().Destroy();
    }
    Self().SetLocalPosition(_targetAnchorPoint);
    _isGoingInsideShip = true;
    _targetAnchorPoint = _spawnPosition;
    _velocity = {};
}

// --- Work ---

void SpaceRepairRobot::repair(float step, float distance)
{
    // Within range, AnchorFriction comes on top of the normal friction, so the robot settles at
    // the anchor instead of swinging past it.
    const bool isThere = distance <= MaxRepairRange;
    if (isThere)
        _velocity *= 1 - step * AnchorFriction;
    // The part that it is repairing may be shot away.
    if (_repairTargetSnapshot && !_repairTargetBodyPart)
    {
        _repairTargetSnapshot = nullptr;
        // findNextJob had switched the search off, so without this the robot would stay idle.
        _timeToFindNextRepairJob = Time().Now + WaitBeforeSwitchingRepairTarget;
    }
    setIsRepairing(isThere && _repairTargetBodyPart && _repairTargetBodyPart->HasDestroyedNumVoxels(1));
    if (!_isRepairing)
        return finishIfWhole(isThere);
    // Counts only while it is in range of a damaged part. With 0.5 seconds per chunk and a step of
    // 0.02, that is about 25 steps.
    _repairTimeLeftForNextChunk -= step;
    if (_repairTimeLeftForNextChunk > 0)
        return;
    _repairTargetBodyPart->ApplyAllRecolorBatches();
    _repairTargetBodyPart->RepairBodyPart(*_repairTargetSnapshot, VoxelsPerRepairChunk, RepairColor,
                                          RepairColorDuration);
    if (_repairTargetBodyPart->HasDestroyedNumVoxels(1))
        prepareNextChunk();
    else
        finishIfWhole(true);
}

// Also ends the job if the part turns out to be whole on arrival. While the robot is out of range
// nothing is decided, so it still flies there first.
void SpaceRepairRobot::finishIfWhole(bool isThere)
{
    if (!isThere || !_repairTargetBodyPart || _repairTargetBodyPart->HasDestroyedNumVoxels(1))
        return;
    _repairTargetBodyPart = nullptr;
    _repairTargetSnapshot = nullptr;
    setIsRepairing(false);
    _timeToFindNextRepairJob = Time().Now + WaitBeforeSwitchingRepairTarget;
}

// Called in every repair step, so the early return leaves the particles and the animator alone
// unless something changes.
void SpaceRepairRobot::setIsRepairing(bool value)
{
    if (_isRepairing == value)
        return;
    _isRepairing = value;
    RepairParticles->SetActive(value);
    if (Animator)
        Animator->SetBool("IsRepairing", value);
}

void SpaceRepairRobot::prepareNextChunk()
{
    _repairTimeLeftForNextChunk = SecondsPerRepairChunk;
    const Vector3 voxels = Self().Parent()->PointToLocal(
        _repairTargetBodyPart->GetWorldPositionOfNextRepairVoxels(*_repairTargetSnapshot, VoxelsPerRepairChunk));
    // Moves the anchor straight out from the long axis, so that the robot hovers over the voxels.
    // With an offset of 2, voxels at (3, 4, 10) give the direction (0.6, 0.8, 0) and the anchor
    // (4.2, 5.6, 10).
    _targetAnchorPoint = voxels + Vector3(voxels.X, voxels.Y, 0).Unit() * MoveOffsetFromRepairTarget;
}

void SpaceRepairRobot::findNextJob()
{
    _repairTargetSnapshot = _repairer->GetNextSnapshotToRestore(_repairTargetSnapshot);
    if (!_repairTargetSnapshot)
    {
        _repairTargetBodyPart = nullptr;
        _targetAnchorPoint = _spawnPosition + ReturnToShipStartOffset;
        // From now on, OnPhysicsStep returns before it looks at the search time, so that can stay
        // as it is.
        _isReturningToShip = true;
        return;
    }
    // No further search until this part is whole or lost.
    _timeToFindNextRepairJob = -1;
    _repairTargetBodyPart = _owner->GetBodyPart(_repairTargetSnapshot->ID);
    if (!_repairTargetBodyPart)
        _repairTargetBodyPart = recreateBodyPart();
    // A push away from the ship's origin, which lifts the robot off the hull before the pull
    // brings it to the new part.
    _velocity += Self().LocalPosition().Unit() * NewTargetVelocityBoost;
    prepareNextChunk();
    if (Animator)
        Animator->Play("Jump");
}

MechBodyPart* SpaceRepairRobot::recreateBodyPart() const
{
    const Found<Object> place(_owner->GetBodyPartParent(_repairTargetSnapshot->ID.Name));
    MechBodyPart& part = SeveredVolumeGenerator::Instance()->CreateEmptyBodyPart(*place);
    const std::vector<MechBodyPart*> others = _owner->GetAllBodyParts();
    part.GetMyVolume().VoxelSize = others.front()->GetMyVolume().VoxelSize; // ships have larger voxels than robots
    // The voxels are left out on purpose: the part starts empty, and the usual repair fills it
    // chunk by chunk.
    part.SetEverythingButVoxelsFromSnapshot(*_repairTargetSnapshot);
    _owner->OnNewBodyPartCreated();
    return &part;
}

// --- Death ---

void SpaceRepairRobot::onBodyDamaged(int, const Vector3&, Character*, DamageSourceType)
{
    // The body can still be hit after the robot's end, and that must not play the sound again.
    if (!_isAlive)
        return;
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->SpaceRepairRobotDeath, Position(), 0, false,
                                                 3);
    die();
}

// Reached through a hit or through the loss of the ship. The exchange lets only the first call
// through, so the owner hears of it at most once, and only if it is still alive itself.
void SpaceRepairRobot::die()
{
    if (!std::exchange(_isAlive, false))
        return;
    if (_owner && _owner->IsAttachedAndAlive())
        _owner->OnRepairRobotDestroyed();
    RepairParticles->SetActive(false);
    if (Animator)
        Animator->SetEnabled(false);
    // Detached from the ship, so that the wreck drifts on its own and doesn't follow the ship's
    // movements.
    Self().SetParent(LevelSpecificWorldRoot::Root());
    RigidBody& body = Self().Add<RigidBody>();
    body.SetKinematic(false);
    body.SetVelocity(chanceVector(wreckedRobotSpeed));
    body.SetAngularVelocity(chanceVector(wreckedRobotSpin));
    Self().Add<GarbageTarget>().State = GarbageState::ReadyToCollect;
    // Removes only this component. The object stays behind as a wreck that can be collected,
    // whereas goHome destroys the whole object.
    Destroy();
}

} // namespace tarnwick
