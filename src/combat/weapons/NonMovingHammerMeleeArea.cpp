#include "combat/weapons/NonMovingHammerMeleeArea.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/MeleeImpactAreaReference.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/physics/RigidBody.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void NonMovingHammerMeleeArea::Describe(TypeOf<NonMovingHammerMeleeArea>& type)
{
    using Area = NonMovingHammerMeleeArea;
    type.Base<HammerImpactMeleeArea>();
    type.Field("OwnerImpactVelocity", &Area::OwnerImpactVelocity);
    type.Field("FireSpreadDefinition", &Area::FireSpreadDefinition);
    type.Field("UseFire", &Area::UseFire);
    type.Field("TorqueMultiplier", &Area::TorqueMultiplier);
    type.Field("WaitBeforeRefreshAttackID", &Area::WaitBeforeRefreshAttackID).AtLeast(0);
    type.Field("Silent", &Area::Silent);
    type.Field("UseLaserImpactVFX", &Area::UseLaserImpactVFX);
    type.Field("UseLaserImpactSounds", &Area::UseLaserImpactSounds);
    type.Field("IncludeFarAwayImpactSound", &Area::IncludeFarAwayImpactSound);
}

void NonMovingHammerMeleeArea::OnStarted()
{
    HammerImpactMeleeArea::OnStarted();
    if (UseFire)
        SetFireSpreadDefinition(&FireManager::Instance()->Keep(FireSpreadDefinition));
    if (const MeleeImpactAreaReference* reference = FindAbove<MeleeImpactAreaReference>())
        if (const ObjectPlacedInLevel* placed = reference->Find<ObjectPlacedInLevel>())
            _enviornmentMeleeAreaID = placed->UniqueIndex;
}

void NonMovingHammerMeleeArea::OnPhysicsStep()
{
    HammerImpactMeleeArea::OnPhysicsStep();
    if (_timeToRefreshAttackID <= 0 || Time().Now <= _timeToRefreshAttackID)
        return;
    _timeToRefreshAttackID = -1;
    if (IsDamageActive()) // a beam that was switched off in the meantime stays harmless
        SetDamageActive(true);
}

Vector3 NonMovingHammerMeleeArea::GetImpactDirection(const BaseBodyPart* bodyPart) const
{
    return bodyPart ? (bodyPart->Position() - ImpactCenterPoint->Position()).Flat().Unit() + Vector3::Up() : Vector3();
}

bool NonMovingHammerMeleeArea::tryDamageBodyPart(BaseBodyPart& bodyPart)
{
    const Character* victim = bodyPart.HasLivingOwner() ? bodyPart.GetOwner() : nullptr;
    // A two-legged robot detaches its model when it dies, and that is what falls.
    const auto* humanoid = dynamic_cast<const FirstPersonMover*>(victim);
    const Component* wreck = victim;
    if (humanoid && humanoid->HasCharacterModel())
        wreck = humanoid->GetCharacterModel();
    if (!HammerImpactMeleeArea::tryDamageBodyPart(bodyPart))
        return false;
    if (RigidBody* killed = victim && !victim->IsAlive() ? wreck->Find<RigidBody>() : Found<RigidBody>())
    {
        killed->SetVelocity(GetImpactDirection(&bodyPart) * OwnerImpactVelocity);
        killed->AddTorque(victim->Right() * TorqueMultiplier);
    }
    _lastImpactPosition = bodyPart.Position();
    _timeToRefreshAttackID = Time().Now + WaitBeforeRefreshAttackID;
    return true;
}

void NonMovingHammerMeleeArea::TryCreateImpactVFX(const Vector3& vfxPosition)
{
    constexpr double betweenExplosions = 0.4;
    if (Time().Now - _timeOfLastExplosion <= betweenExplosions)
        return;
    _timeOfLastExplosion = Time().Now;
    AttackManager::Instance()->CreateEnergyBeamExplosionVFX(vfxPosition, UseLaserImpactVFX);
}

const MeleeImpactArea::Sounds& NonMovingHammerMeleeArea::GetPrimaryImpactSounds(const BaseBodyPart&) const
{
    const AudioLibrary& library = *AudioLibrary::Instance();
    return Silent ? silence() : UseLaserImpactSounds ? library.LaserImpacts : library.HammerImpacts;
}

const MeleeImpactArea::Sounds& NonMovingHammerMeleeArea::GetSecondaryImpactSounds() const
{
    const AudioLibrary& library = *AudioLibrary::Instance();
    return Silent ? silence() : UseLaserImpactSounds ? library.LaserImpacts2 : library.HammerImpacts2;
}

void NonMovingHammerMeleeArea::onPlaySoundForBodyPart(BaseBodyPart& bodyPart)
{
    if (IncludeFarAwayImpactSound)
        AudioManager::Instance()->PlayOn("HammerImpacts2", bodyPart.Self(), 2);
}

} // namespace tarnwick
