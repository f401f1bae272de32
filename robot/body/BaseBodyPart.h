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

/// The edge of a blade at two moments, in the world. The surface between them is what it passed.
struct SweptEdge
{
    Vector3 Last1, Last2;
    Vector3 New1, New2;
};

/// What a hit brings along, whatever deals it.
struct Blow
{
    /// Names the swing, shot or blast; see AttackManager::GetNextAttackID.
    int AttackID = -1;
    /// The robot that struck, or none.
    Character* DamageOrigin = nullptr;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
};

/// What is heard and seen of breaking armour.
struct ArmorBreakEffects
{
    bool PlaySound = true, CreateVFX = true;
};

/// A piece of a robot that can be damaged. Weapons, hazards and robots call what is declared here and need not know of
/// what it is made; the answers here are those of something that cannot be damaged at all.
class BaseBodyPart : public ManagedBehaviour
{
public:
    bool CanBeDamaged = true;
    MechBodyPartType PartType = MechBodyPartType::None;
    /// An arrow that damages it ends there.
    bool DestroyArrowsOnDamage = false;
    /// When its robot is dead or gone the session still says who computes damage to it; otherwise every peer may.
    bool CalculateDamageOnServerIfDetached = false;
    /// Its armour takes other pieces of its kind along only when they have the same parent.
    bool RequireSameParentForArmorShatterCascade = false;

    /// After a hit: the attack's number, its direction in the world, who struck (or none), and with what.
    Signal<int, const Vector3&, Character*, DamageSourceType> BodyPartDamaged;

    static void Describe(TypeOf<BaseBodyPart>& type);

    const MechBodyPartID& GetBodyPartID() const { return _bodyPartID; }
    /// Successful cuts and cracks.
    int GetNumTimesCut() const { return _numTimesCut; }
    void SetNumTimesCut(int value) { _numTimesCut = value; }
    /// -1 at first.
    int GetLastDamageByAttackID() const { return _lastDamagedByAttackID; }
    /// The robot it belongs to, also when it has been cut off; none for parts that no robot ever held.
    Character* GetOwner() const;
    bool HasLivingOwner() const;
    bool IsOwnedByMainPlayer() const;

    /// Whether this peer computes damage to it. Exactly one does; the others replay what it sends.
    bool IsAllowedToCalculateDamage(const Character* attacker, bool allowClientForAliveCharacter) const;

    // Damage. Each asks for permission itself.
    /// A blade passes. True when it took something.
    virtual bool TryCutVolume(const SweptEdge&, const Blow&, bool /*knockbackOnImpact*/, const FireSpreadDefinition*,
                              bool /*allowClientSimulation*/)
    {
        return false;
    }
    virtual bool WouldCutVolume(const SweptEdge&) const { return false; }
    /// A point passes and takes a cube around the first thing it meets.
    virtual bool TryStabVolume(const Vector3& /*lastWorldPosition*/, const Vector3& /*newWorldPosition*/, const Blow&,
                               int /*voxelDestructionRadius*/, FireType, bool /*knockBackOnCut*/)
    {
        return false;
    }
    /// A hammer breaks it into pieces. The hammers of a level have an index there, robots' have -1.
    virtual void CrackVolumeAround(const Vector3& /*impactCenterPointPosition*/, const Vector3& /*impactDirection*/,
                                   const Blow&, int /*numPieces*/, const FireSpreadDefinition*,
                                   int /*environmentMeleeAreaID*/ = -1,
                                   std::optional<CubelithPoint> /*closestPoint*/ = {})
    {
    }
    virtual void TrySetOnFire(const Vector3& /*worldPosition*/, const FireSpreadDefinition*, DamageSourceType) {}

    /// What a hit on it sounds like; null where that is the weapon's own sound.
    virtual const std::vector<AudioClipDefinition>* GetSwordHitSoundOverrides() const { return nullptr; }
    virtual const std::vector<AudioClipDefinition>* GetHammerHitSoundOverrides() const { return nullptr; }

    // Structure.
    virtual bool HasDestroyedNumVoxels(int /*voxelCount*/) const { return false; }
    virtual bool HasLostAllConnectionPointsToParent() const { return false; }
    virtual bool HasAnyConnectionToChildBodyParts() const { return false; }
    virtual BaseBodyPart* GetRootParent() { return nullptr; }
    virtual bool IsConnectedToRootParent(const BaseBodyPart* /*root*/) const { return false; }
    /// Of its lowest piece, in its own sense of down.
    virtual std::optional<Vector3> GetWorldPositionOfMinLocalY() const { return {}; }
    virtual std::optional<Vector3> GetLocalPositionOfMinLocalY() const { return {}; }

    /// Its robot has died and falls apart as a thing. Parts of voxels are made solid by their volumes.
    virtual void MakeBodyPartSolidOnDeath() {}

    // Armour.
    void SetArmor(ArmorPiece* armorPiece);
    /// By its own piece, or by one on a child part that covers this one too.
    bool IsProtectedByArmor() const { return _protectedByArmor || hasChildProtectingParentWithArmor(); }
    bool IsArmorProtectingParent() const;
    virtual bool CanApplyArmorPiece(const ArmorPiece& armorPiece) const;
    /// Its own; else that of the child part nearest to where the hit came from.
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
