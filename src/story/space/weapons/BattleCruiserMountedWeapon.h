#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "net/schema/MechBodyPartID.h"
#include "story/space/weapons/BattleCruiserWeaponType.h"

namespace tarnwick
{

class BattleCruiserCharacterModel;
class BattleCruiserController;
class Character;
class MechBodyPart;
class SpaceLaserReticule;

/// A weapon on a part of a ship's hull. It is lost with that part, and returns when the part has been repaired. The
/// ship's body model (BattleCruiserCharacterModel) lists the weapons, tells them which keys are held, and makes them
/// fire.
class BattleCruiserMountedWeapon : public Component
{
public:
    using Kinds = std::vector<tarnwick::BattleCruiserWeaponType>;

    tarnwick::BattleCruiserWeaponType BattleCruiserWeaponType = tarnwick::BattleCruiserWeaponType::None;
    /// Not fitted to a ship that also has a weapon of this type.
    tarnwick::BattleCruiserWeaponType DisableIfHasWeapon = tarnwick::BattleCruiserWeaponType::None;
    /// The part that it is mounted on. Without one, it cannot be shot off.
    Ref<MechBodyPart> BodyPart;
    /// Used on the player's ship. May be null.
    Ref<SpaceLaserReticule> ReticuleTemplate;
    /// The minimum time between two shots. There is no limit unless it is greater than 0.
    float ActivationCooldown = 0;
    bool FireOnKeyHeld = false;
    /// If true, each shot uses up MinEnergyToActivate.
    bool ConsumeEnergyForActivation = false;
    float MinEnergyToActivate = 0;
    /// Used while it keeps firing.
    float EnergyDrainPerSecond = 0;
    bool FireWithSecondaryAttack = false;
    /// If true, the weapons after it in the firing order wait for the next key press.
    bool FireIndividually = false;
    /// Of weapons that fired equally long ago, the one with the lower value comes first.
    int DefaultFireTimeSortOrder = 0;

    static void Describe(TypeOf<BattleCruiserMountedWeapon>& type);

    /// Called once. If the ship does not have this type of weapon, the part below it is removed as well.
    virtual void Initialize(BattleCruiserController& owner);
    virtual void SetDamaged();
    virtual bool CanFireWeapon() const;

    bool IsDamagedOrDisabled() const { return _isDamaged || !Self().IsActive(); }
    bool CanAffordEnergyCost() const;
    /// `weaponsAlreadyFired` holds the types that have already fired during this key press.
    void FireWeapon(const Kinds& weaponsAlreadyFired);
    bool IsFiringWeapon() const { return _isFiringWeapon; }
    void SetAttackKeyHeld(bool value) { _isAttackKeyHeld = value; }
    void SetSecondaryAttackKeyHeld(bool value) { _isSecondaryAttackKeyHeld = value; }
    bool MatchesAttackKey(bool isPrimaryAttack) const { return isPrimaryAttack != FireWithSecondaryAttack; }
    BattleCruiserController* GetOwner() const { return _owner; }
    /// Returns -1, 0 or 1, depending on which weapon should fire first.
    static int CompareByFireTimeAscending(const BattleCruiserMountedWeapon& a, const BattleCruiserMountedWeapon& b);
    /// For the player's ship.
    bool IsOwnerAimAssistOn() const;
    Vector3 GetCharacterModelForwardDirection() const;

    void OnDestroyed() override;

protected:
    virtual void onFireWeaponStarted(const Kinds& /*weaponsAlreadyFired*/) {}
    /// Turns the weapon towards whatever is under its reticule on the player's screen.
    void updateForwardDirectionFromReticuleTarget();
    bool isAttackKeyHeld() const { return FireWithSecondaryAttack ? _isSecondaryAttackKeyHeld : _isAttackKeyHeld; }

    Ref<BattleCruiserController> _owner;
    Ref<BattleCruiserCharacterModel> _ownerCharacterModel;
    Ref<SpaceLaserReticule> _reticule;
    bool _isDamaged = false;
    bool _isFiringWeapon = false;
    double _lastFireTime = 0;

private:
    void setUpBodyPart(MechBodyPart* bodyPart);
    void listenToBodyPart(bool listens);
    void listenToEvents(bool listens);
    void createReticule();
    void destroyReticule();
    void onCutsceneEntered() { destroyReticule(); }
    void onCutsceneExited() { createReticule(); }
    void onPlayerInputEnabled();
    void onBodyPartDamaged(int attackID, const Vector3& impactDirection, Character* damageOrigin,
                           DamageSourceType damageSourceType);
    void onBodyPartDisconnected() { SetDamaged(); }
    void onBodyPartFullyRepaired(MechBodyPart& repairedBodyPart);

    MechBodyPartID _originalBodyPartID;
    Vector3 _originalForwardLocalEuler;
    bool _isAttackKeyHeld = false, _isSecondaryAttackKeyHeld = false;
    bool _hasAddedBodyPartEventListeners = false, _hasAddedEventListeners = false;
};

} // namespace tarnwick
