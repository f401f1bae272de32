#include "combat/weapons/HammerImpactMeleeArea.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/weapons/IsEmperor.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Collider.h"
#include "flow/GameModeManager.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

namespace
{
/// True for both legs, both arms, or the arm and leg of one side.
bool shockPassesBetween(MechBodyPartType a, MechBodyPartType b)
{
    using enum MechBodyPartType;
    const auto are = [&](MechBodyPartType one, MechBodyPartType other)
    { return (a == one && b == other) || (a == other && b == one); };
    return are(LeftLeg, RightLeg) || are(LeftArm, RightArm) || are(LeftLeg, LeftArm) || are(RightLeg, RightArm);
}
} // namespace

void HammerImpactMeleeArea::Describe(TypeOf<HammerImpactMeleeArea>& type)
{
    type.Base<MeleeImpactArea>();
    type.Field("ImpactCenterPoint", &HammerImpactMeleeArea::ImpactCenterPoint);
    type.Field("NumOfPieces", &HammerImpactMeleeArea::NumOfPieces).AtLeast(0);
    type.Field("ImpactMultiplier", &HammerImpactMeleeArea::ImpactMultiplier);
    type.Field("CreateEnvironmentImpactVFX", &HammerImpactMeleeArea::CreateEnvironmentImpactVFX);
    type.Field("TiedToHammerUpgrade", &HammerImpactMeleeArea::TiedToHammerUpgrade);
    type.Field("DisableScreenShake", &HammerImpactMeleeArea::DisableScreenShake);
    type.Field("IsMindSpaceWeapon", &HammerImpactMeleeArea::IsMindSpaceWeapon);
}

void HammerImpactMeleeArea::OnPhysicsStep()
{
    MeleeImpactArea::OnPhysicsStep();
    if (std::exchange(_hasMetEnvironment, false))
        bounceOffEnvironment();
    const Vector3 centre = ImpactCenterPoint->Position();
    _moveDirectionLastFrame = (centre - std::exchange(_lastImpactCenterPoint, centre)).Unit();
}

// Robots.

bool HammerImpactMeleeArea::canClientCalculateDamage() const { return GameModeManager::IsCoop(); }

bool HammerImpactMeleeArea::wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const
{
    return isAllowedToDamage(bodyPart, canClientCalculateDamage());
}

bool HammerImpactMeleeArea::tryDamageBodyPart(BaseBodyPart& bodyPart)
{
    if (!isAllowedToDamage(bodyPart, canClientCalculateDamage()))
        return false;
    // A client hears of all other blows from the server, and shows them in Character::ProcessHammerImpactEvent.
    const Character* victim = bodyPart.GetOwner();
    if (CurrentPeerRole() == PeerRole::Client && victim && victim->IsAttachedAndAlive())
        showHit();
    const FirstPersonMover* wielder = TiedToHammerUpgrade ? GetOwner() : nullptr;
    const auto* size = wielder ? wielder->GetUpgrade<SingleValueFloatUpgrade>(UpgradeType::Hammer) : nullptr;
    const Vector3 impact = GetImpactDirection(&bodyPart) * ((size ? size->Value : 1) * ImpactMultiplier);
    bodyPart.CrackVolumeAround(ImpactCenterPoint->Position(), impact, blow(), NumOfPieces, fireSpreadDefinition(),
                               GetEnvironmentMeleeAreaID());
    return true;
}

void HammerImpactMeleeArea::onHitAnything()
{
    if (CurrentPeerRole() == PeerRole::Alone)
        showHit();
}

void HammerImpactMeleeArea::showHit()
{
    constexpr double betweenEffects = 0.2;
    if (Time().Now - _timeOfLastImpactVFX <= betweenEffects)
        return;
    _timeOfLastImpactVFX = Time().Now;
    AttackManager::Instance()->CreateHammerHitEffectVFX(ImpactCenterPoint->Position());
}

void HammerImpactMeleeArea::AddKnockBackVelocity(Character& character, const Vector3& impactDirection)
{
    constexpr float speed = 20;
    character.SetVelocity(impactDirection.Flat().Unit() * speed);
}

void HammerImpactMeleeArea::onStruckOpponent(Character& limbOwner)
{
    AddKnockBackVelocity(limbOwner, (ImpactCenterPoint->Position() - _lastImpactCenterPoint).Unit());
    if (!DisableScreenShake)
        PlayerCameraManager::Instance()->ShakeCamera(0.35f, 0.4f);
}

void HammerImpactMeleeArea::onArmorDestroyedForCharacter(Character& owner, const Vector3& direction,
                                                         BaseBodyPart& bodyPart)
{
    owner.SendFalling(direction * 2, 1, 1, 0.5f, nullptr);
    std::vector<BaseBodyPart*> shaken;
    for (BaseBodyPart* other : owner.GetAllBaseBodyParts())
        if (other && other->IsProtectedByArmor() && shockPassesBetween(bodyPart.PartType, other->PartType))
            shaken.push_back(other);
    if (!shaken.empty())
        destroyArmorForBodyPartAndDispatchMultiplayerEvent(*Chance().Pick(shaken), direction,
                                                           false); // the robot is falling already
}

const MeleeImpactArea::Sounds& HammerImpactMeleeArea::GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const
{
    const Sounds* own = bodyPart.GetHammerHitSoundOverrides();
    return own && !own->empty() ? *own : AudioLibrary::Instance()->HammerImpacts;
}

const MeleeImpactArea::Sounds& HammerImpactMeleeArea::GetSecondaryImpactSounds() const
{
    return AudioLibrary::Instance()->HammerImpacts2;
}

// Walls and floors.

void HammerImpactMeleeArea::OnTriggerEnter(Collider& other)
{
    MeleeImpactArea::OnTriggerEnter(other);
    _hasMetEnvironment |= IsDamageActive() && Tags::IsEnvironment(other.Self().Tag) &&
                          !LevelEditorDestructibleBlock::IsPartOfWhole(other);
}

/// Runs one step after the contact, so that anything in front of the wall is hit first.
void HammerImpactMeleeArea::bounceOffEnvironment()
{
    constexpr double betweenImpacts = 0.3;
    FirstPersonMover* wielder = GetOwner();
    if (!IsDamageActive() || !wielder || !CreateEnvironmentImpactVFX)
        return;
    if (Time().Now - std::exchange(_lastEnvironmentImpactTime, Time().Now) <= betweenImpacts)
        return;
    wielder->OnWeaponCollidedWithEnvironment();
    showEnvironmentImpact(*wielder);
}

void HammerImpactMeleeArea::showEnvironmentImpact(const FirstPersonMover& wielder)
{
    AudioManager& sounds = *AudioManager::Instance();
    AttackManager& effects = *AttackManager::Instance();
    const Vector3 centre = ImpactCenterPoint->Position();
    if (IsEmperor(wielder))
    {
        sounds.PlayOn("HammerHitEnvironment_Emperor", Self());
        return effects.CreateEmperorWeaponEnvironmentImpactVFX(centre);
    }
    if (IsMindSpaceWeapon)
        sounds.PlayOn("MindSpaceHammerHitEnvironment", Self(), 1, wielder.WeaponEnvironmentImpactPitch);
    else
        sounds.PlayOn("HammerHitEnvironment", Self());
    if (fireSpreadDefinition())
        GlobalFireParticleSystem::CreateGroundImpactVFX(centre);
    else
        effects.CreateSwordBlockVFX(centre);
}

} // namespace tarnwick
