#include "upgrades/Ability.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "robot/model/MechLegsAnimator.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

void Ability::Describe(TypeOf<Ability>& type)
{
    type.Field("RequireServerToActivate", &Ability::RequireServerToActivate);
}

void Ability::Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner)
{
    _abilityUpgradeDescription = abilityUpgrade;
    _owner = owner;
}

void Ability::TryActivateAbility(int) { throw std::logic_error("Override in subclasses!"); }

void Ability::SetIsUsingAbility(bool value, int serverFrame)
{
    if (value && !_isUsingAbility)
        OnStartedUsingAbility(serverFrame);
    else if (!value && _isUsingAbility)
    {
        OnStoppedUsingAbility();
        endSound();
    }
    _isUsingAbility = value;
    if (_owner && _owner->IsOwner() && _owner->IsAttachedAndAlive())
        _owner->GetState()->IsUsingCurrentAbility = value;
}

void Ability::stop() { SetIsUsingAbility(false, Time().ServerFrame); }

void Ability::playWhileInUse(const AudioClipDefinition& sound, Object& at)
{
    _sound = AudioManager::Instance()->PlayClipAtTransform(sound, at);
    if (_sound) // once the sound is over, its source plays other sounds
        _sound->SetDoneCallback(Callback<>(*this, [this] { _sound = nullptr; }));
}

void Ability::endSound()
{
    constexpr float fadeTime = 0.3f;
    WorldAudioSource* sound = std::exchange(_sound, nullptr);
    if (!sound)
        return;
    sound->SetDoneCallback(nullptr); // the next use can begin before this sound has faded
    sound->FadeOut(fadeTime);
}

bool Ability::isOwnerFree() const { return !_owner->IsRidingOtherCharacter() && !_owner->IsOnFloorFromKick(); }

bool Ability::canPay(float energy) const
{
    const EnergySource* source = _owner->GetEnergySource();
    if (!source || source->CanConsume(energy))
        return true;
    if (_owner->IsMainPlayer())
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::InsufficientEnergyAttempt, energy);
    return false;
}

void Ability::pay(float energy) const
{
    if (EnergySource* source = _owner->GetEnergySource())
        source->Consume(energy);
}

bool Ability::IsAuthorizedToStartAbility() const
{
    return (_owner && _owner->HasLocalControl() && !RequireServerToActivate) || TheSession().IsServer();
}

bool Ability::IsUsingAbility() const { return _isUsingAbility && _owner && _owner->CurrentAbilityIs(GetUpgradeType()); }

UpgradeType Ability::GetUpgradeType() const
{
    return _abilityUpgradeDescription ? _abilityUpgradeDescription->UpgradeType : UpgradeType::None;
}

void AbilityUpgrade::Describe(TypeOf<AbilityUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("AbilityTemplate", &AbilityUpgrade::AbilityTemplate);
    type.Field("KeyHint", &AbilityUpgrade::KeyHint);
}

void FlameBreathUpgrade::Describe(TypeOf<FlameBreathUpgrade>& type)
{
    type.Base<AbilityUpgrade>();
    type.Field("ParticlesPerSecond", &FlameBreathUpgrade::ParticlesPerSecond).AtLeast(0.01);
    type.Field("ConeAngleOffset", &FlameBreathUpgrade::ConeAngleOffset);
    type.Field("EnergyDrainPerSecond", &FlameBreathUpgrade::EnergyDrainPerSecond).AtLeast(0.01);
    type.Field("MinEnergy", &FlameBreathUpgrade::MinEnergy);
}

void GiveArmorUpgrade::Describe(TypeOf<GiveArmorUpgrade>& type)
{
    type.Base<AbilityUpgrade>();
    type.Field("EnergyCost", &GiveArmorUpgrade::EnergyCost);
}

void EnergyLaserUpgrade::Describe(TypeOf<EnergyLaserUpgrade>& type)
{
    type.Base<AbilityUpgrade>();
    type.Field("FleetOverseerLegsTemplate", &EnergyLaserUpgrade::FleetOverseerLegsTemplate);
    type.Field("LaserXRotationSpeedMultiplier", &EnergyLaserUpgrade::LaserXRotationSpeedMultiplier);
    type.Field("MaxRotationSpeed", &EnergyLaserUpgrade::MaxRotationSpeed);
    type.Field("EnergyCost", &EnergyLaserUpgrade::EnergyCost);
}

void SummonAllyUpgrade::Describe(TypeOf<SummonAllyUpgrade>& type)
{
    type.Base<AbilityUpgrade>();
    type.Field("EnergyCost", &SummonAllyUpgrade::EnergyCost);
    type.Field("MaxEnemies", &SummonAllyUpgrade::MaxEnemies);
}

} // namespace tarnwick
