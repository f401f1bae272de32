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

/// A gun of a ship, on a part of its hull. It is lost with that part and comes back when that is mended. The ship's
/// body model (BattleCruiserCharacterModel) lists them, tells them which keys are held, and asks them to fire.
class BattleCruiserMountedWeapon : public Component
{
public:
    using Kinds = std::vector<tarnwick::BattleCruiserWeaponType>;

    tarnwick::BattleCruiserWeaponType BattleCruiserWeaponType = tarnwick::BattleCruiserWeaponType::None;
    /// It is not fitted to a ship that also has one of this kind.
    tarnwick::BattleCruiserWeaponType DisableIfHasWeapon = tarnwick::BattleCruiserWeaponType::None;
    /// What it stands on; without one it cannot be shot off.
    Ref<MechBodyPart> BodyPart;
    /// Of the player's ship; may be none.
    Ref<SpaceLaserReticule> ReticuleTemplate;
    /// The least time between two shots; none when it is not above 0.
    float ActivationCooldown = 0;
    bool FireOnKeyHeld = false;
    /// Each shot costs what is needed for it.
    bool ConsumeEnergyForActivation = false;
    float MinEnergyToActivate = 0;
    /// While it goes on firing.
    float EnergyDrainPerSecond = 0;
    bool FireWithSecondaryAttack = false;
    /// Those behind it wait for the next press of the key.
    bool FireIndividually = false;
    /// Among weapons that fired equally long ago the lower one comes first.
    int DefaultFireTimeSortOrder = 0;

    static void Describe(TypeOf<BattleCruiserMountedWeapon>& type);

    /// Once; a ship that does not have this kind loses the part under it, too.
    virtual void Initialize(BattleCruiserController& owner);
    virtual void SetDamaged();
    virtual bool CanFireWeapon() const;

    bool IsDamagedOrDisabled() const { return _isDamaged || !Self().IsActive(); }
    bool CanAffordEnergyCost() const;
    /// The list has the kinds that have already fired for this press of the key.
    void FireWeapon(const Kinds& weaponsAlreadyFired);
    bool IsFiringWeapon() const { return _isFiringWeapon; }
    void SetAttackKeyHeld(bool value) { _isAttackKeyHeld = value; }
    void SetSecondaryAttackKeyHeld(bool value) { _isSecondaryAttackKeyHeld = value; }
    bool MatchesAttackKey(bool isPrimaryAttack) const { return isPrimaryAttack != FireWithSecondaryAttack; }
    BattleCruiserController* GetOwner() const { return _owner; }
    /// -1, 0 or 1: who is to fire first.
    static int CompareByFireTimeAscending(const BattleCruiserMountedWeapon& a, const BattleCruiserMountedWeapon& b);
    /// Of the player's ship.
    bool IsOwnerAimAssistOn() const;
    Vector3 GetCharacterModelForwardDirection() const;

    void OnDestroyed() override;

protected:
    virtual void onFireWeaponStarted(const Kinds& /*weaponsAlreadyFired*/) {}
    /// Turns it towards what the player sees under its reticule.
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
