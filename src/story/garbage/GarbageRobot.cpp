#include "story/garbage/GarbageRobot.h"
#include "core/util/Tags.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "presentation/effects/Rotator.h"
#include "presentation/speech/EnemySpeaker.h"
#include "robot/body/MechBodyPart.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"
#include "voxel/Volume.h"

namespace tarnwick
{

void GarbageRobot::Describe(TypeOf<GarbageRobot>& type)
{
    type.Base<Character>();
    type.Field("GarbageAttachPoint", &GarbageRobot::GarbageAttachPoint);
    type.Field("CollectParticleSystem", &GarbageRobot::CollectParticleSystem);
    type.Field("RadiusToPickUpGarbage", &GarbageRobot::RadiusToPickUpGarbage);
    type.Field("MaxPiecesToPickUp", &GarbageRobot::MaxPiecesToPickUp);
    type.Field("MoveStopDistance", &GarbageRobot::MoveStopDistance);
    type.Field("TimeToNavigateAroundObstacle", &GarbageRobot::TimeToNavigateAroundObstacle);
    type.Field("RotationSpeed", &GarbageRobot::RotationSpeed);
    type.Field("PropellerRotator", &GarbageRobot::PropellerRotator);
}

void GarbageRobot::OnCreated()
{
    Character::OnCreated();
    GarbageAttachPoint->SetActive(false);
    _positionLastStep = Position();
}

void GarbageRobot::Attached()
{
    Character::Attached();
    GarbageBotState& state = GarbageBot();
    state.Transform.Bind(&Self());
    if (TheSession().IsServer())
        state.IsHoldingGarbage = false;
    else
        DisableAI();
    state.IsHoldingGarbage.AddCallback(this, &GarbageRobot::onHoldingGarbageChanged);
}

void GarbageRobot::OnPhysicsStep()
{
    if (!IsAlive())
        return;
    if (TheSession().IsServer() && !IsDetached())
        simulate();
    else if (const Vector3 way = Position() - _positionLastStep; way.Flat() != Vector3())
        turnTowards(way); // the state contains only the position
    _positionLastStep = Position();
    if (!_centerGarbageDisabled)
        for (GarbageTarget* piece : _attachedGarbagePieces)
            if (piece && piece->IsCarriedBy(*this))
                piece->MoveTowards(GarbageAttachPoint->Position());
    ClearSeenKeys();
    _verticalMovement = _horizontalMovement = 0;
}

void GarbageRobot::simulate()
{
    moveToTarget();
    if (!_attackKeyDown)
        return;
    GarbageBot().IsHoldingGarbage = !GarbageBot().IsHoldingGarbage;
    GarbageManager::Instance()->OnGarbageRobotPickedUpOrDroppedGarbage();
}

// --- Flight ---

void GarbageRobot::SetTargetMovePosition(const Vector3& targetPosition, Callback<> arrivedCallback)
{
    _targetMovePosition = targetPosition;
    _moveArrivedCallback = std::move(arrivedCallback);
    _isMoving = true;
}

void GarbageRobot::StopAvoidingObstacles()
{
    _avoidsObstacles = false;
    _timeToResumeNavigationAroundObstacle = 0;
}

void GarbageRobot::SetGarbageTargetLocation(const Vector3& position)
{
    if (!IsDetached())
        GarbageBot().GarbageTargetLocation = position;
}

void GarbageRobot::moveToTarget()
{
    if (!_isMoving)
        return;
    const float step = Time().Step;
    if (Time().Now < _timeToResumeNavigationAroundObstacle)
    {
        constexpr float caution = 0.6f;
        Self().SetPosition(Position() + _obstacleNavigationVector.Unit() * (MaxSpeed * caution * step));
        return;
    }
    const Vector3 way = _targetMovePosition - Position();
    if (way.Length() <= MoveStopDistance)
    {
        _isMoving = false;
        std::exchange(_moveArrivedCallback, {})();
        return;
    }
    Self().SetPosition(Position() + way.Limited(MaxSpeed * step));
    turnTowards(way);
}

void GarbageRobot::turnTowards(const Vector3& direction)
{
    const Vector3 angles = Self().LocalEuler();
    const float way = DeltaAngle(angles.Y, YawOf(direction));
    Self().SetLocalEuler({angles.X, angles.Y + way * Time().Step * RotationSpeed, angles.Z});
}

void GarbageRobot::OnTriggerEnter(Collider& other)
{
    if (GarbageTarget* piece = GarbageTarget::Of(other); piece && piece->IsCarriedBy(*this))
        piece->OnCollidedWithCarrier();
    else if (_avoidsObstacles && Tags::IsEnvironment(other.Self().Tag) && IsAlive() &&
             Time().Now > _timeToResumeNavigationAroundObstacle &&
             Position().X > GarbageManager::Instance()->GetMinXToEnagageObstacleAvoidance())
        onRanIntoObstacle();
}

void GarbageRobot::onRanIntoObstacle()
{
    // First moves up and back. If it is stuck, it tries the sides, and finally pushes through.
    Vector3 way = Up() - Forward() * 0.2f;
    if (Time().Now >= _timeToResumeNavigationAroundObstacle + 3 * TimeToNavigateAroundObstacle)
        _stuckCount = 0;
    else
        switch (_stuckCount++)
        {
        case 1:
            way = Right() - Forward() * 0.2f;
            break;
        case 3:
            way = -Right() - Forward() * 0.2f;
            break;
        case 5:
        case 6:
            way = Forward();
            break;
        case 8:
            _stuckCount = 0;
            break;
        default:
            break;
        }
    _obstacleNavigationVector = way;
    _timeToResumeNavigationAroundObstacle = Time().Now + TimeToNavigateAroundObstacle;
}

// --- Its load ---

void GarbageRobot::onHoldingGarbageChanged()
{
    if (Animator* claws = Self().FindBelow<Animator>())
        claws->SetBool("IsHoldingGarbage", IsHoldingGarbage());
    if (!IsHoldingGarbage())
    {
        CollectParticleSystem->Stop();
        return DropAllGarbage(GarbageState::InGarbageShute);
    }
    CollectParticleSystem->Play();
    if (EnemySpeaker* speaker = Find<EnemySpeaker>())
        speaker->PlaySpeechIfGoodTime("GarbageRobotCollect");
    grabGarbageAround();
}

void GarbageRobot::grabGarbageAround()
{
    const GarbageManager& manager = *GarbageManager::Instance();
    std::vector<GarbageTarget*> pieces =
        manager.GetUnclaimedGarbageAround(GarbageAttachPoint->Position(), RadiusToPickUpGarbage);
    for (GarbageTarget* piece :
         manager.GetUnclaimedGarbageAround(GarbageBot().GarbageTargetLocation, RadiusToPickUpGarbage))
        pieces.push_back(piece);
    for (GarbageTarget* piece : pieces) // a piece found twice already has a carrier
        if (static_cast<int>(_attachedGarbagePieces.size()) < MaxPiecesToPickUp && !piece->HasCarrier())
            PickUpGarbageTarget(*piece);
}

void GarbageRobot::PickUpGarbageTarget(GarbageTarget& garbageTarget)
{
    _attachedGarbagePieces.emplace_back(garbageTarget);
    garbageTarget.Self().SetParent(&Self());
    garbageTarget.SetCarrier(this);
}

void GarbageRobot::DropAllGarbage(GarbageState newState)
{
    const GarbageWorldRoot* garbageWorld = GarbageWorldRoot::Instance();
    for (GarbageTarget* piece : std::exchange(_attachedGarbagePieces, {}))
    {
        if (!piece || !piece->IsCarriedBy(*this))
            continue;
        piece->State = newState;
        piece->Self().SetParent(garbageWorld ? &garbageWorld->Self() : Self().Parent());
        piece->SetCarrier(nullptr);
    }
}

// --- Damage ---

void GarbageRobot::OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart,
                                      std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                                      const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                                      Character* damageOrigin, DamageSourceType damageSourceType)
{
    Character::OnBodyPartsDamaged(damagedBodyPart, disconnectedBodyParts, impactDirection, attackID, knockbackOnImpact,
                                  damageOrigin, damageSourceType);
    if (!IsAlive())
        return;
    if (std::ranges::any_of(disconnectedBodyParts,
                            [](const BaseBodyPart* part) { return part && part->PartType != MechBodyPartType::Torso; }))
        Kill(damageOrigin, damageSourceType, attackID);
    else if (EnemySpeaker* speaker = Find<EnemySpeaker>())
        speaker->PlaySpeech("GarbageRobotDamage");
}

void GarbageRobot::onDeath(Character* killer, DamageSourceType damageSourceType, int attackID)
{
    Character::onDeath(killer, damageSourceType, attackID);
    if (PropellerRotator)
        PropellerRotator->Destroy();
    CollectParticleSystem->Stop();
    DropAllGarbage(GarbageState::ReadyToCollect);
    becomeWreck();
    if (EnemySpeaker* speaker = Find<EnemySpeaker>())
        speaker->SetEnabled(false);
    GarbageManager::Instance()->OnRobotKilled();
}

void GarbageRobot::becomeWreck()
{
    if (Collider* hull = Find<Collider>())
        hull->SetEnabled(false);
    for (Volume* volume : Self().AllBelow<Volume>())
    {
        volume->CollisionTrigger = false;
        volume->ChangeCollisionMode(CollisionMode::MeshColliderConvex);
    }
}

} // namespace tarnwick
