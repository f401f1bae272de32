/*
 * Takes a robot from its wounds to its wreck, and recolours its eyes and weapons when a mind moves
 * in or out. Damage goes to LimbLoss first, and a mortal wound leads to Kill. onDeath ends what
 * the robot was doing, lets the model go limp and, as its last step, turns the model into a
 * separate wreck. The order matters: the earlier steps still work through _characterModel, which
 * leaveWreck empties.
 */
#include "combat/effects/AttackManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/sections/SectionMember.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "robot/character/PlayerCameraMover.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageTarget.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"
#include "voxel/ReplaceVoxelColor.h"
#include "voxel/VoxelMaterialManager.h"

namespace tarnwick
{

namespace
{
constexpr float wreckMass = 20;
/// Radians per second at which a wreck starts to topple. Otherwise it would stay on its broad feet.
constexpr float wreckTopple = 2.2f;
constexpr double secondsImmuneAfterTransfer = 1.5;

/// Enemies' weapons glow in the same colour as their eyes. This shows whose mind is in which of three robots that look
/// alike.
void recolourWeapons(const FirstPersonMover& robot, const Colour& colour)
{
    const VoxelMaterialManager& looks = *VoxelMaterialManager::Instance();
    // Glows in other colours are left alone, as New has to be one of the two eye colours. The
    // colour written back is again one of these, so a second transfer still finds the same
    // weapons.
    for (ReplaceVoxelColor* glow : robot.Self().AllBelow<ReplaceVoxelColor>(Look::Everywhere))
        if (Volume* volume = glow->Find<Volume>();
            volume && glow->ReplaceColorOnStart &&
            (glow->New == looks.EnemyEyeColor || glow->New == looks.PlayerEyeColor))
        {
            ReplaceVoxelColor::ReplaceColors(*volume, glow->New, colour, true);
            glow->New = colour; // the component may not have started yet
        }
}

void recolourEyes(const FirstPersonMover& robot, const Colour& colour, bool flashEyes)
{
    recolourWeapons(robot, colour);
    ReplaceVoxelColorOnDeath* eyes = robot.FindBelow<ReplaceVoxelColorOnDeath>();
    if (!eyes)
        return;
    // Lamps on the back and the shoulders have the colour of the eyes. They show it from behind, too.
    for (const BaseBodyPart* part : robot.GetAllBaseBodyParts())
        if (Volume* volume = part ? part->Find<Volume>() : nullptr; volume && &part->Self() != &eyes->Self())
            ReplaceVoxelColor::ReplaceColors(*volume, eyes->New, colour, true);
    // The loop above searches for eyes->New as the old colour, so the override has to wait until
    // the loop is done.
    eyes->OverrideNewColor(colour);
    if (flashEyes)
        eyes->FlashEyeGlow();
}
} // namespace

// --- Damage ---

void FirstPersonMover::OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart,
                                          std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                                          const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                                          Character* damageOrigin, DamageSourceType damageSourceType)
{
    Character::OnBodyPartsDamaged(damagedBodyPart, disconnectedBodyParts, impactDirection, attackID, knockbackOnImpact,
                                  damageOrigin, damageSourceType);
    if (!IsAlive()) // a listener may also have killed it
        return;
    // LimbLoss has to take in this wound before it is asked whether the wounds are mortal.
    _its->LimbLoss.OnWounded(damagedBodyPart, disconnectedBodyParts, impactDirection, knockbackOnImpact);
    if (_its->LimbLoss.IsMortallyWounded())
        Kill(damageOrigin, damageSourceType, attackID);
}

// A torso cut from its parent no longer marks the middle of the robot. The base class then
// chooses, as it does when there is no model or no torso.
MechBodyPart* FirstPersonMover::GetCentralBodyPartForExplosion() const
{
    MechBodyPart* torso = _characterModel ? _characterModel->TorsoBodyPart.Get() : nullptr;
    return torso && !torso->HasParentConnectionBeenSevered() ? torso : Character::GetCentralBodyPartForExplosion();
}

bool FirstPersonMover::IsAnyVoxelWaitingToBeDestroyed() const
{
    return std::ranges::any_of(GetAllBodyParts(), &MechBodyPart::IsAnyVoxelWaitingtoBeDestroyed);
}

// Stores an end time, not a remaining span. A call at 10 protects until 11.5, and another at 11
// moves the end to 12.5 instead of adding to it.
void FirstPersonMover::SetImmuneToDamageForASecond() { _immuneUntil = Time().Now + secondsImmuneAfterTransfer; }

// --- Death ---

void FirstPersonMover::onDeath(Character* killer, DamageSourceType damageSourceType, int attackID)
{
    // If a robot is kicked into a hazard, the kicker counts as its killer.
    if (!killer && TheSession().IsServer() && IsDownFromKickByOtherCharacter() &&
        AttackManager::IsDamageFromEnvironmentHazard(damageSourceType))
        killer = _characterWhoKickedUsServer;
    _its->Melee.TurnDamageOff();
    _its->Knockdown.DestroyStunnedIdleParticles();
    StopRiding();
    // The killer may by now be the kicker found above, so the rider is thrown away from whoever
    // kicked its mount into the hazard.
    throwOffRider(killer);
    StopJetpackingAndAimingBow();
    if (_garbagePusher)
        _garbagePusher->Destroy();
    if (CharacterCapsule* capsule = Find<CharacterCapsule>())
        capsule->SetEnabled(false);
    if (_characterModel)
        goLimp();

    _its->MindTransfer.OnDeath(killer);
    if (IsMainPlayer())
    {
        ArmorManager::Instance()->ClearPlayerArmorData();
        DispatchEvent(GlobalEvents::PlayerDied);
    }
    // During a repair at the station the robot keeps its parent. leaveWreck later puts the wreck
    // under whatever parent is set here.
    if (const UpgradeStation* station = UpgradeManager::Instance()->UpgradeStation;
        !station || !station->IsRepairInProgress())
        Self().SetParent(LevelSpecificWorldRoot::Root());
    Character::onDeath(killer, damageSourceType, attackID);

    // The robot's own object has nothing left to show or to collect.
    GarbageTarget* garbage = Find<GarbageTarget>();
    (garbage ? *garbage : Self().Add<GarbageTarget>()).State = GarbageState::DestroyOnCollectStart;
    if (_rigidBody)
        _rigidBody->SetKinematic(true);
    if (_characterModel)
        leaveWreck(killer);
}

void FirstPersonMover::throwOffRider(const Character* killer)
{
    FirstPersonMover* rider = GetCharacterRidingUs();
    if (!rider)
        return;
    // With a killer at (0, 0, 0) and a rider at (3, 4, 0) the throw goes along (0.6, 0.8, 0).
    // Without a killer it keeps the upward 0.5 and gets a random sideways part.
    Vector3 direction(0, 0.5f, 0);
    if (killer)
        direction = (rider->Position() - killer->Position()).Unit();
    else
        direction.X = Chance().Float(-1, 1), direction.Z = Chance().Float(-1, 1);
    rider->StopRiding();
    rider->SendFalling(direction, 0.5f, 1, 0.5f, nullptr);
}

void FirstPersonMover::goLimp()
{
    CharacterModel& model = *_characterModel;
    model.DropAllWeaponModels();
    _its->Arsenal.Drop(GetEquippedWeaponType());
    model.DisableAllKickProbes();
    model.DisableItemsOnDeath();
    for (Animator* animator : {model.UpperAnimator.Get(), model.LegsAnimator.Get()})
        if (animator)
            animator->SetEnabled(false);
    if (model.FloorCollider)
        model.FloorCollider->SetActive(false);
    model.MakeAllCollidersNonTriggers();
    model.OnCharacterDied();
}

void FirstPersonMover::leaveWreck(const Character* killer)
{
    // Emptying _characterModel makes later calls that check it, such as
    // RestoreUpperAnimationToIdle, do nothing instead of moving the wreck.
    Object& wreck = std::exchange(_characterModel, {})->Self();
    if (!GameModeManager::ShouldDetachBodyParts())
        return wreck.SetActive(false);
    wreck.SetParent(Self().Parent());
    OnNewBodyPartCreated();
    RigidBody& body = wreck.Add<RigidBody>();
    body.SetMass(wreckMass);
    body.SetVelocity(GetVelocity());
    // A robot that is already down needs no push to topple. It just keeps the velocity it had.
    if (!HasFallenDown())
    {
        const Vector3 away = killer && killer != this ? (Position() - killer->Position()).Flat().Unit() : -Forward();
        // The spin tips the top of the wreck along away. For away = (1, 0, 0) it is (0, 0, -2.2),
        // and the velocity added below is (3.3, 0, 0). The two cancel out 1.5 below the body's
        // centre, so the wreck tips over its feet instead of whirling about its middle.
        const Vector3 spin = Cross(Vector3::Up(), away) * wreckTopple;
        body.SetAngularVelocity(spin);
        body.AddVelocity(Cross(spin, Vector3(0, 1.5f, 0)));
    }
    GarbageTarget& garbage = wreck.Add<GarbageTarget>();
    garbage.MarkReadyToCollect();
    garbage.IsInterestingGarbage = true;
}

void FirstPersonMover::serverDestroyOrDetachCharacterAfterDeath()
{
    if (!IsDetached())
        Self().Destroy();
}

bool FirstPersonMover::ReparentCameraAndAnimateForDeath(Character* killerToLookAt)
{
    if (!Character::ReparentCameraAndAnimateForDeath(killerToLookAt))
        return false;
    if (_cameraHolderAnimator)
        _cameraHolderAnimator->CrossFade("DeathCamera", 0.35f);
    // Works only while the robot still holds its model, so not after leaveWreck.
    if (PlayerCameraMover* camera = GetCameraMover(); camera && _characterModel && _characterModel->TorsoBodyPart)
        camera->FollowWreck(_characterModel->TorsoBodyPart->Self());
    return true;
}

// --- Mind transfer ---

void FirstPersonMover::ReplaceEyeColorWithPlayerColor(bool flashEyes)
{
    recolourEyes(*this, VoxelMaterialManager::Instance()->PlayerEyeColor, flashEyes);
}

void FirstPersonMover::ReplaceEyeColorWithEnemyColor(bool flashEyes)
{
    recolourEyes(*this, VoxelMaterialManager::Instance()->EnemyEyeColor, flashEyes);
}

void FirstPersonMover::RemoveFromAllSections()
{
    if (SectionMember* member = Find<SectionMember>())
        member->Sections.clear();
}

void FirstPersonMover::WaitThenMatchSpeedAndUpgradesToPlayerTemplate()
{
    After(0.1, [this] { MatchSpeedAndUpgradesToPlayerAfterTransfer(); });
}

} // namespace tarnwick
