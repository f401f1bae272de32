#include "story/space/weapons/BattleCruiserMissile.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/util/PooledTemplateReference.h"
#include "core/util/WorldQueries.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lines.h"
#include "engine/ui/FollowWorldPosition.h"
#include "story/space/Asteroid.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"

namespace tarnwick
{

namespace
{
/// In degrees. A target farther off is lost. Asteroids are found at larger angles than ships.
constexpr float seesShips = 45, seesAsteroids = 60;
constexpr double betweenSearches = 0.5;

void giveBack(Object& instance)
{
    if (PooledTemplateReference* pool = instance.Find<PooledTemplateReference>())
        pool->DestroyOrReturnToPool();
    else
        instance.Destroy();
}
} // namespace

void BattleCruiserMissile::Describe(TypeOf<BattleCruiserMissile>& type)
{
    using Self = BattleCruiserMissile;
    type.Field("ForwardAcceleration", &Self::ForwardAcceleration);
    type.Field("MaxSpeed", &Self::MaxSpeed);
    type.Field("SeekTargetSpeed", &Self::SeekTargetSpeed);
    type.Field("SeekTargetSpeedPlayer", &Self::SeekTargetSpeedPlayer);
    type.Field("DistanceToDetonate", &Self::DistanceToDetonate);
    type.Field("AutoDetonateAfterSeconds", &Self::AutoDetonateAfterSeconds);
    type.Field("StartDownVelocity", &Self::StartDownVelocity);
    type.Field("StartForwardVelocity", &Self::StartForwardVelocity);
    type.Field("TrailEnemy", &Self::TrailEnemy);
    type.Field("TrailPlayer", &Self::TrailPlayer);
    type.Field("TimeBeforeAcceleration", &Self::TimeBeforeAcceleration);
}

// --- Its launch ---

void BattleCruiserMissile::Initialize(BattleCruiserController& owner, Object& spawnAtTransform)
{
    _owner = owner;
    Self().SetParent(&spawnAtTransform);
    Self().SetPose(spawnAtTransform.Position(), spawnAtTransform.Rotation());
    _targetCharacter = nullptr;
    _targetAsteroid = nullptr;
    _timeLookingForTarget = 0;
    _isAccelerating = false;
    showTrail(TrailEnemy, false);
    showTrail(TrailPlayer, false);
    _missileLaunchTime = Time().Now;
    _hasBeenLaunched = false;
    setHittable(false);
    if (!_poolReference)
        _poolReference = Find<PooledTemplateReference>();
}

void BattleCruiserMissile::LaunchMissile()
{
    Self().SetParent(nullptr);
    _velocity = _owner->GetVelocity() - Up() * StartDownVelocity + Forward() * StartForwardVelocity;
    _missileLaunchTime = Time().Now;
    _hasBeenLaunched = true;
    setHittable(true);
}

void BattleCruiserMissile::setHittable(bool isHittable)
{
    if (Collider* volume = Find<Collider>())
        volume->SetEnabled(isHittable);
}

void BattleCruiserMissile::showTrail(const Ref<TrailRenderer>& trail, bool isShown)
{
    if (!trail)
        return;
    trail->Clear();
    trail->Self().SetActive(isShown);
}

Character* BattleCruiserMissile::GetOwner() const { return _owner.Get(); }

bool BattleCruiserMissile::IsFiredByPlayerTeam() const { return _owner && _owner->IsPlayerTeam; }

// --- Its flight ---

void BattleCruiserMissile::OnPhysicsStep()
{
    if (!_hasBeenLaunched)
        return;
    const float step = Time().Step;
    if (!_isAccelerating && Time().Now > _missileLaunchTime + TimeBeforeAcceleration)
    {
        _isAccelerating = true;
        showTrail(_owner && _owner->IsMainPlayer() ? TrailPlayer : TrailEnemy, true);
    }
    if (_isAccelerating)
    {
        updateSeekingTarget();
        if (!_hasBeenLaunched)
            return;
        _velocity += Forward() * (ForwardAcceleration * step);
    }
    _velocity = _velocity.Limited(MaxSpeed);
    Self().SetPosition(Position() + _velocity * step);
}

void BattleCruiserMissile::updateSeekingTarget()
{
    if (_targetCharacter && _targetCharacter->IsAlive())
        seek(_targetCharacter->GetPositionForAIToAimAt(true));
    else if (_targetAsteroid)
        seek(_targetAsteroid->Position());
    else
        lookForTarget();
}

void BattleCruiserMissile::seek(const Vector3& aimPoint)
{
    _timeLookingForTarget = 0;
    const Vector3 way = aimPoint - Position();
    if (way.Length() < DistanceToDetonate)
    {
        if (_targetCharacter)
            _targetCharacter->OnHitByMissile(*this);
        else
            _targetAsteroid->OnHitByMissile(*this);
        createExplosionVFXAndDestroy();
        return;
    }
    const Vector3 facing = Self().Euler();
    const float targetYaw = WorldQueries::GetRotationYFromDirection(way);
    const float yawError = DeltaAngle(facing.Y, targetYaw);
    const float pitchError = DeltaAngle(facing.X, WorldQueries::GetRotationXFromDirection(way));
    if (std::abs(yawError) > seesShips)
    {
        _targetCharacter = nullptr;
        _targetAsteroid = nullptr;
        return;
    }
    const float most = (_owner && _owner->IsMainPlayer() ? SeekTargetSpeedPlayer : SeekTargetSpeed) * Time().Step;
    const auto turn = [most](float error) { return error == 0 ? 0 : error > 0 ? most : -most; };
    Self().TurnInWorld(turn(yawError), Vector3::Up());
    Self().TurnInWorld(turn(pitchError), WorldQueries::GetDirectionFromYRotation(targetYaw + 90));
    _velocity = Forward() * _velocity.Length();
}

void BattleCruiserMissile::lookForTarget()
{
    if (Time().Now > _timeToTryToFindNextTarget)
    {
        Character* enemy =
            _owner ? CharacterTracker::Instance()->GetEnemyAtClosestAngleInDirection(*_owner, Self(), seesShips)
                   : nullptr;
        _targetCharacter = enemy ? enemy->As<BattleCruiserController>() : nullptr;
        if (!_targetCharacter)
            _targetAsteroid =
                SpaceCombatManager::Instance()->GetTargetableAsteroidAtClosestAngleInDirection(Self(), seesAsteroids);
        if (!_targetCharacter && !_targetAsteroid)
        {
            _timeToTryToFindNextTarget = Time().Now + betweenSearches;
            removeIndicator();
        }
        else if (_targetCharacter && _targetCharacter->IsMainPlayer() && !_inidcatorTransform)
        {
            _inidcatorTransform = SpaceCombatManager::Instance()->SpawnMissileLockIndicator();
            _inidcatorTransform->Find<FollowWorldTransform>()->TargetTransform = Self();
        }
    }
    _timeLookingForTarget += Time().Step;
    if (_timeLookingForTarget > AutoDetonateAfterSeconds)
        createExplosionVFXAndDestroy();
}

// --- End ---

void BattleCruiserMissile::DetonateFromWeaponContact()
{
    Character* nearest = CharacterTracker::Instance()->GetLivingCharacterClosestToPoint(Position());
    BattleCruiserController* ship = nearest ? nearest->As<BattleCruiserController>() : nullptr;
    if (ship && Distance(ship->Position(), Position()) < 2 * DistanceToDetonate)
        ship->OnHitByMissile(*this);
    createExplosionVFXAndDestroy();
}

void BattleCruiserMissile::createExplosionVFXAndDestroy()
{
    removeIndicator();
    constexpr float lasts = 1.5f, heardFarther = 3;
    AttackManager::Instance()->CreateEMPExplosionVFX(Position());
    AttackManager::SpawnPooledTemplateVFX(SpaceCombatManager::Instance()->MissileExplosionVFXPool, Position(), lasts);
    AudioManager::Instance()->PlayAt("MortarWalkerExplosion", Position(), heardFarther);
    DestroyOrReturnToPool();
}

void BattleCruiserMissile::DestroyOrReturnToPool()
{
    _hasBeenLaunched = false;
    if (_poolReference)
        _poolReference->DestroyOrReturnToPool();
}

void BattleCruiserMissile::removeIndicator()
{
    if (_inidcatorTransform)
        giveBack(*_inidcatorTransform);
    _inidcatorTransform = nullptr;
}

} // namespace tarnwick
