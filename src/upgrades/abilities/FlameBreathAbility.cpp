#include "upgrades/abilities/FlameBreathAbility.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/projectiles/BulletProjectile.h"
#include "core/audio/AudioLibrary.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
constexpr int firesPerFlame = 3;
constexpr float fireSpeed = 40;
/// They last slightly longer than the flame.
constexpr float fireLifetimeShare = 1.5f;

int inTicks(float seconds) { return RoundToInt(seconds / Time().Step); }

/// A raptor's mouth is above the heads of other robots. So while a player on its back looks straight ahead, its flames
/// spread farther down as well. The more he looks up or down, the more he aims, and the less they spread. In degrees.
float spreadBelow(const FirstPersonMover* rider)
{
    constexpr float most = 32, lostPerDegree = 2;
    if (!rider || rider->IsAIControlled())
        return 0;
    return std::max(0.0f, most - lostPerDegree * std::abs(rider->GetVerticalCameraTilt()));
}
} // namespace

void FlameBreathAbility::Describe(TypeOf<FlameBreathAbility>& type)
{
    type.Base<Ability>();
    type.Field("ParticleRotationOffsetX", &FlameBreathAbility::ParticleRotationOffsetX);
    type.Field("TimeUntilProjectiles", &FlameBreathAbility::TimeUntilProjectiles);
}

void FlameBreathAbility::Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner)
{
    Ability::Initialize(abilityUpgrade, owner);
    _flameBreathUpgrade = dynamic_cast<const FlameBreathUpgrade*>(&abilityUpgrade);
}

CharacterModel* FlameBreathAbility::modelOfOwner() const
{
    return _owner && _owner->IsAttachedAndAlive() ? _owner->GetCharacterModel() : nullptr;
}

void FlameBreathAbility::TryActivateAbility(int serverFrame)
{
    if (isOwnerFree() && canPay(_flameBreathUpgrade->MinEnergy))
        SetIsUsingAbility(true, serverFrame);
}

void FlameBreathAbility::OnStartedUsingAbility(int serverFrame)
{
    CharacterModel* model = modelOfOwner();
    if (!model)
        return;
    _minServerFrameToStartProjectiles = serverFrame + inTicks(TimeUntilProjectiles);
    _minServerFrameBerforeStopping =
        _minServerFrameToStartProjectiles +
        inTicks(_flameBreathUpgrade->MinEnergy / _flameBreathUpgrade->EnergyDrainPerSecond);
    _lastServerFrameCreatedProjectilesFor = -1;
    model->PlayUpper("BreatheFire_Windup");
    model->SetUpperBool("IsBreathingFlames", true);
    model->SetFlameBreathDeactivationObjectsVisible(false);
    playWhileInUse(AudioLibrary::Instance()->FireFlameBreath, *model->MouthSpawnPoint);
}

void FlameBreathAbility::OnStoppedUsingAbility()
{
    CharacterModel* model = modelOfOwner();
    if (!model)
        return;
    model->SetFlameBreathDeactivationObjectsVisible(true);
    model->SetUpperBool("IsBreathingFlames", false);
}

void FlameBreathAbility::ExecuteCommand(const FPMoveCommand& moveCommand)
{
    const int frame = moveCommand.ServerFrame();
    if (frame < _minServerFrameToStartProjectiles || !_owner->IsAlive())
        return;
    const float cost = Time().Step * _flameBreathUpgrade->EnergyDrainPerSecond;
    const EnergySource* source = _owner->GetEnergySource();
    const bool isExhausted = source && !source->CanConsume(cost);
    const bool isReleased = !moveCommand.Input.UseAbilityHeld && frame >= _minServerFrameBerforeStopping;
    if (isExhausted || isReleased)
        return SetIsUsingAbility(false, frame);
    pay(cost);
    if (moveCommand.IsFirstExecution())
        spawnProjectiles(frame);
}

void FlameBreathAbility::OnFrame()
{
    if (!IsUsingAbility())
        return;
    if (!_owner->IsAlive())
        return stop();
    const int frame = Time().ServerFrame;
    if (!_owner->IsOwner() && !_owner->HasLocalControl() && frame >= _minServerFrameToStartProjectiles)
        spawnProjectiles(frame);
}

void FlameBreathAbility::spawnProjectiles(int newServerFrame)
{
    if (_lastServerFrameCreatedProjectilesFor > 0)
        _serverFrameProjectileSum += newServerFrame - _lastServerFrameCreatedProjectilesFor;
    _lastServerFrameCreatedProjectilesFor = newServerFrame;
    // Uses a whole number of ticks per second. The step itself is rounded, which would lose a tick now and then.
    const float period = std::rint(1 / Time().Step) / _flameBreathUpgrade->ParticlesPerSecond;
    const int flames = CutToInt(static_cast<float>(_serverFrameProjectileSum) / period);
    if (flames < 1)
        return;
    _serverFrameProjectileSum -= CutToInt(period * static_cast<float>(flames));
    for (int i = 0; i < flames; ++i)
        createParticle();
}

void FlameBreathAbility::createParticle() const
{
    const Object& mouth = *_owner->GetCharacterModel()->MouthSpawnPoint;
    const Vector3 position = mouth.Position();
    const float below = spreadBelow(_owner->GetCharacterRidingUs());
    const auto aim = [&]
    {
        const float cone = _flameBreathUpgrade->ConeAngleOffset;
        const float down = Chance().Float(-cone, cone + below), aside = Chance().Float(-cone, cone);
        const Vector3 angles = mouth.LocalEuler() + Vector3(ParticleRotationOffsetX + down, aside, 0);
        return mouth.Parent()->Rotation() * (Quaternion::FromEuler(angles) * Vector3::Forward());
    };
    const BulletProjectile& flame = ProjectileManager::Instance()->CreateFlameBreathProjectile(position, aim(), _owner);
    for (int i = 0; i < firesPerFlame; ++i)
        GlobalFireParticleSystem::SpawnSingleBig(position, aim() * fireSpeed, flame.TimeToLive * fireLifetimeShare);
}

} // namespace tarnwick
