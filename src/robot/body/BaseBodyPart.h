#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/FireSpreadDefinition.h"
#include "core/foundation/ManagedBehaviour.h"
#include "engine/world/Callback.h"
#include "net/schema/MechBodyPartID.h"
#include "voxel/Voxel.h"
#include <optional>

namespace tarnwick
{

class ArmorPiece;
struct AudioClipDefinition;
class Character;
class SwordBlockArea;

/// The edge of a blade at two moments, in world space. The blade has swept the surface between them.
struct SweptEdge
{
    Vector3 Last1, Last2;
    Vector3 New1, New2;
};

/// Details of a hit, whatever caused it.
struct Blow
{
    /// The id of the swing, shot or blast; see AttackManager::GetNextAttackID.
    int AttackID = -1;
    /// The robot that struck. Can be null.
    Character* DamageOrigin = nullptr;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
};

/// Sound and visual effect of breaking armour.
struct ArmorBreakEffects
{
    bool PlaySound = true, CreateVFX = true;
};

/// A part of a robot that can be damaged. Weapons, hazards and robots use this interface, and do not need to know what
/// the part is made of. The default implementations are for something that cannot be damaged.
class BaseBodyPart : public ManagedBehaviour
{
public:
    bool CanBeDamaged = true;
    MechBodyPartType PartType = MechBodyPartType::None;
    /// If true, arrows that damage it are destroyed.
    bool DestroyArrowsOnDamage = false;
    /// If set, the session decides which peer calculates its damage even when its robot is dead or gone. Otherwise
    /// every peer may.
    bool CalculateDamageOnServerIfDetached = false;
    /// If set, its breaking armour only takes along other pieces of the same kind that have the same parent.
    bool RequireSameParentForArmorShatterCascade = false;

    /// Fires after a hit, with the attack id, the direction in world space, the attacker (can be null) and the type of
    /// damage.
    Signal<int, const Vector3&, Character*, DamageSourceType> BodyPartDamaged;

    static void Describe(TypeOf<BaseBodyPart>& type);

    const MechBodyPartID& GetBodyPartID() const { return _bodyPartID; }
    /// Number of successful cuts and cracks.
    int GetNumTimesCut() const { return _numTimesCut; }
    void SetNumTimesCut(int value) { _numTimesCut = value; }
    /// -1 until it has been hit.
    int GetLastDamageByAttackID() const { return _lastDamagedByAttackID; }
    /// The robot it belongs to, even after it was cut off. null for parts that never belonged to a robot.
    Character* GetOwner() const;
    bool HasLivingOwner() const;
    bool IsOwnedByMainPlayer() const;

    /// True if this peer calculates damage to it. Exactly one peer does; the others replay what it sends.
    bool IsAllowedToCalculateDamage(const Character* attacker, bool allowClientForAliveCharacter) const;

    // Damage. Each of these checks IsAllowedToCalculateDamage itself.
    /// Cuts it with a blade. Returns true if anything was removed.
    virtual bool TryCutVolume(const SweptEdge&, const Blow&, bool /*knockbackOnImpact*/, const FireSpreadDefinition*,
                              bool /*allowClientSimulation*/)
    {
        return false;
    }
    virtual bool WouldCutVolume(const SweptEdge&) const { return false; }
    /// Stabs it with a point, and removes a cube around the first thing that the point hits.
    virtual bool TryStabVolume(const Vector3& /*lastWorldPosition*/, const Vector3& /*newWorldPosition*/, const Blow&,
                               int /*voxelDestructionRadius*/, FireType, bool /*knockBackOnCut*/)
    {
        return false;
    }
    /// Breaks it into pieces with a hammer. `environmentMeleeAreaID` is the index of a hammer that belongs to the
    /// level, and -1 for robots' hammers.
    virtual void CrackVolumeAround(const Vector3& /*impactCenterPointPosition*/, const Vector3& /*impactDirection*/,
                                   const Blow&, int /*numPieces*/, const FireSpreadDefinition*,
                                   int /*environmentMeleeAreaID*/ = -1,
                                   std::optional<CubelithPoint> /*closestPoint*/ = {})
    {
    }
    virtual void TrySetOnFire(const Vector3& /*worldPosition*/, const FireSpreadDefinition*, DamageSourceType) {}

    /// Sounds to play when it is hit. If null, the weapon's own sounds are played.
    virtual const std::vector<AudioClipDefinition>* GetSwordHitSoundOverrides() const { return nullptr; }
    virtual const std::vector<AudioClipDefinition>* GetHammerHitSoundOverrides() const { return nullptr; }

    // Structure.
    virtual bool HasDestroyedNumVoxels(int /*voxelCount*/) const { return false; }
    virtual bool HasLostAllConnectionPointsToParent() const { return false; }
    virtual bool HasAnyConnectionToChildBodyParts() const { return false; }
    virtual BaseBodyPart* GetRootParent() { return nullptr; }
    virtual bool IsConnectedToRootParent(const BaseBodyPart* /*root*/) const { return false; }
    /// Position of its lowest point, along its own vertical axis.
    virtual std::optional<Vector3> GetWorldPositionOfMinLocalY() const { return {}; }
    virtual std::optional<Vector3> GetLocalPositionOfMinLocalY() const { return {}; }

    /// Called when its robot has died and becomes a physical object. Parts made of voxels do nothing here, since their
    /// volumes do the work.
    virtual void MakeBodyPartSolidOnDeath() {}

    // Armour.
    void SetArmor(ArmorPiece* armorPiece);
    /// True if its own armour protects it, or armour on a child part that also covers this one.
    bool IsProtectedByArmor() const { return _protectedByArmor || hasChildProtectingParentWithArmor(); }
    bool IsArmorProtectingParent() const;
    virtual bool CanApplyArmorPiece(const ArmorPiece& armorPiece) const;
    /// Destroys its own armour, or otherwise that of the child part closest to where the hit came from.
    void DestroyArmor(const Vector3& impactDirection, const ArmorBreakEffects& effects = {});

    void SetSwordBlockArea(const Ref<SwordBlockArea>& swordBlockArea) { _partOfSwordBlockArea = swordBlockArea; }
    const Ref<SwordBlockArea>& GetSwordBlockArea() const { return _partOfSwordBlockArea; }

    void OnCreated() override;

protected:
    void ForgetOwner() { _cachedCharacter = nullptr; }
    virtual bool hasChildProtectingParentWithArmor() const { return false; }
    virtual std::vector<BaseBodyPart*> getChildBodyPartsThatCouldTakeHitToArmor() const { return {}; }

    MechBodyPartID _bodyPartID;
    int _lastDamagedByAttackID = -1;
    int _numTimesCut = 0;

private:
    mutable Ref<Character> _cachedCharacter;
    Ref<ArmorPiece> _protectedByArmor;
    Ref<SwordBlockArea> _partOfSwordBlockArea;
};

} // namespace tarnwick
