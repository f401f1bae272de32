#include "upgrades/abilities/SmashJumpAbility.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "engine/physics/RigidBody.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

namespace
{
/// Seconds after which the robot must have left the ground.
constexpr float shortestFlight = 1;
constexpr float secondsFromLandingToBlast = 0.2f;
/// The speed of loose pieces around the landing place, and their minimum upward push.
constexpr float garbageSpeed = 20, garbageLift = 10;
} // namespace

void SmashJumpAbility::Describe(TypeOf<SmashJumpAbility>& type)
{
    type.Base<Ability>();
    type.Field("WaitAfterLanding", &SmashJumpAbility::WaitAfterLanding);
    type.Field("GarbagePushRange", &SmashJumpAbility::GarbagePushRange).AtLeast(0.01);
    type.Field("NearJumpAngle", &SmashJumpAbility::NearJumpAngle);
    type.Field("FarJumpAngle", &SmashJumpAbility::FarJumpAngle);
    type.Field("NearDistance", &SmashJumpAbility::NearDistance);
    type.Field("FarDistance", &SmashJumpAbility::FarDistance);
    type.Field("FallDownRange", &SmashJumpAbility::FallDownRange);
    type.AfterReading(&SmashJumpAbility::checkRead);
}

void SmashJumpAbility::checkRead()
{
    if (FarDistance <= NearDistance)
        throw std::runtime_error("FarDistance must be more than NearDistance");
}

float SmashJumpAbility::getLaunchAngle(const Vector3& way) const
{
    // Negative if the opponent is higher up.
    const float pitch = DeltaAngle(0, PitchOf(way));
    if (pitch > -90 && pitch < -30)
        return -pitch + (pitch + 90) * 0.5f;
    return Lerp(NearJumpAngle, FarJumpAngle, (way.Length() - NearDistance) / (FarDistance - NearDistance));
}

void SmashJumpAbility::TryActivateAbility(int serverFrame)
{
    if (!isOwnerFree() || _owner->IsJumping() || _owner->HasLegDamage())
        return;
    const Character* target = CharacterTracker::Instance()->GetClosestLivingActiveOpponentOf(*_owner, false);
    if (!target)
        return;
    AttackManager::Instance()->CreateEmperorJumpTakeOffDust(_owner->Position());
    _owner->TriggerJumpTargetPoint(target->Position(), getLaunchAngle(target->Position() - _owner->Position()));
    _startedAbilityTime = Time().ServerTime();
    _landedTime = -1;
    _hasSentCharactersFlying = false;
    SetIsUsingAbility(true, serverFrame);
}

void SmashJumpAbility::OnStartedUsingAbility(int)
{
    if (!_owner || !_owner->IsAttachedAndAlive() || !_owner->HasCharacterModel())
        return;
    _owner->GetCharacterModel()->PlayUpper("LongJump");
    _owner->GetCharacterModel()->PlayLegs("LongJump");
    _hasActivatedFootDamage = false;
}

void SmashJumpAbility::OnStoppedUsingAbility()
{
    if (!_owner || !_owner->HasCharacterModel())
        return;
    if (_owner->IsAttachedAndAlive())
    {
        _owner->CrossfadeUpperAnimationToIdle();
        _owner->RestoreLowerAnimationToIdle();
    }
    _owner->GetCharacterModel()->DisableFeetShatterProbes();
}

void SmashJumpAbility::OnFrame()
{
    if (!IsUsingAbility())
        return;
    if (!_owner->IsAlive())
        return stop();
    const float now = Time().ServerTime();
    const bool controls = _owner->HasLocalControl();
    // On the server, the jump of a client's robot ends by the same rule. Otherwise, the client could not use any
    // ability afterwards.
    if ((!controls && !_owner->IsOwner()) || now <= _startedAbilityTime + shortestFlight)
        return;
    if (_landedTime < 0 && hasReachedGround())
        land(now);
    if (controls && !_hasActivatedFootDamage && _owner->GetVelocity().Y < 0)
        breakUnderFoot();
    if (_landedTime < 0)
        return;
    if (controls && !_hasSentCharactersFlying && now > _landedTime + secondsFromLandingToBlast)
        knockDownAllAround();
    if (now > _landedTime + WaitAfterLanding)
        stop();
}

bool SmashJumpAbility::hasReachedGround() const
{
    return _owner->GetVelocity().Y <= 0 && _owner->WasOnGroundLastMove();
}

void SmashJumpAbility::land(float now)
{
    _landedTime = now;
    if (!_owner->HasLocalControl())
        return;
    _owner->SetVelocity({});
    _owner->GetCharacterModel()->PlayUpper("DramaticLanding");
    _owner->GetCharacterModel()->PlayLegs("DramaticLanding");
    AudioManager::Instance()->PlayAt("EmperorLand", _owner->Position());
    PlayerCameraManager::Instance()->ShakeCamera(0.2f, 0.7f);
    AttackManager::Instance()->CreateEmperorJumpLandingDust(_owner->Position());
}

void SmashJumpAbility::breakUnderFoot()
{
    _hasActivatedFootDamage = true;
    _owner->GetCharacterModel()->EnableFeetShatterProbes();
}

void SmashJumpAbility::knockDownAllAround()
{
    _hasSentCharactersFlying = true;
    const Vector3 centre = _owner->Position();
    for (Character* robot : CharacterTracker::Instance()->GetAllLivingCharactersInRange(centre, FallDownRange))
        robot->SendFalling((robot->Position() - centre).Unit(), 2, 0.7f, 1, _owner);
    for (const GarbageTarget* piece : GarbageManager::Instance()->GetUnclaimedGarbageAround(centre, GarbagePushRange))
    {
        const Vector3 push = piece->Position() - centre + Vector3(0, garbageLift, 0);
        const float strength = std::max(0.0f, 1 - push.Length() / GarbagePushRange);
        if (RigidBody* body = piece->Find<RigidBody>())
            body->SetVelocity(push.Unit() * strength * garbageSpeed);
    }
    _owner->GetCharacterModel()->DisableFeetShatterProbes();
}

} // namespace tarnwick
