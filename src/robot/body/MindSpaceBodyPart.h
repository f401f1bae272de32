#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/world/RefValue.h"
#include "engine/world/Routine.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

class Collider;
class Material;
class MeshRenderer;

/// A part of a robot in the mind space, which is one solid shape. Any hit knocks it off whole, with everything attached
/// to it. Severed pieces fly for a while and then burst into cubes.
class MindSpaceBodyPart : public BaseBodyPart
{
public:
    /// null for the root and for severed parts.
    Ref<MindSpaceBodyPart> ParentBodyPart;
    /// It blinks in this material when it is hit.
    std::shared_ptr<Material> TakingDamageMaterial;
    /// How long a severed piece exists, in seconds.
    MinMaxRange WaitBeforeDestroy;
    /// How long a dead robot holds together, in seconds.
    float DeathDetachWaitTime = 1;

    static void Describe(TypeOf<MindSpaceBodyPart>& type);

    bool IsDisconnectedFromBody() const { return _isDisconnectedFromBody; }
    /// Only has an effect the first time. Severed parts are added to the list if there is one.
    void DetachSelfAndChildrenFromParent(const Vector3& impactDirection,
                                         std::vector<Ref<BaseBodyPart>>* disconnectedBodyParts);
    void AddChildBodyPart(MindSpaceBodyPart& childBodyPart) { _childBodyParts.emplace_back(childBodyPart); }

    bool TryCutVolume(const SweptEdge& edge, const Blow& blow, bool knockbackOnImpact, const FireSpreadDefinition*,
                      bool allowClientSimulation) override;
    bool WouldCutVolume(const SweptEdge&) const override { return true; }
    bool TryStabVolume(const Vector3& lastWorldPosition, const Vector3& newWorldPosition, const Blow& blow,
                       int voxelDestructionRadius, FireType, bool knockBackOnCut) override;
    void CrackVolumeAround(const Vector3& impactCenterPointPosition, const Vector3& impactDirection, const Blow& blow,
                           int numPieces, const FireSpreadDefinition*, int environmentMeleeAreaID,
                           std::optional<CubelithPoint> closestPoint) override;
    void TrySetOnFire(const Vector3& worldPosition, const FireSpreadDefinition*,
                      DamageSourceType damageSourceType) override;

    const std::vector<AudioClipDefinition>* GetSwordHitSoundOverrides() const override;
    const std::vector<AudioClipDefinition>* GetHammerHitSoundOverrides() const override;

    bool HasDestroyedNumVoxels(int) const override { return _isDisconnectedFromBody; }
    bool HasLostAllConnectionPointsToParent() const override { return _isDisconnectedFromBody; }
    bool HasAnyConnectionToChildBodyParts() const override { return !_childBodyParts.empty(); }
    BaseBodyPart* GetRootParent() override;
    bool IsConnectedToRootParent(const BaseBodyPart* root) const override;
    std::optional<Vector3> GetWorldPositionOfMinLocalY() const override;
    std::optional<Vector3> GetLocalPositionOfMinLocalY() const override;
    void MakeBodyPartSolidOnDeath() override;
    bool CanApplyArmorPiece(const ArmorPiece& armorPiece) const override;

    void OnCreated() override;
    void UpdateMe() override;

protected:
    bool hasChildProtectingParentWithArmor() const override;
    std::vector<BaseBodyPart*> getChildBodyPartsThatCouldTakeHitToArmor() const override;

private:
    bool tryExplodeBodyPart(const Vector3& impactDirection, const Blow& blow, bool knockbackOnImpact);
    Routine blink();

    bool _isDisconnectedFromBody = false;
    double _timeToDestroy = 0, _timeToDetachFromOwner = -1;
    bool _hasAddedDeathListener = false;
    std::vector<Ref<MindSpaceBodyPart>> _childBodyParts;
    Ref<Collider> _collider;
    Ref<MeshRenderer> _renderer;
    std::shared_ptr<Material> _originalMaterial;
};

} // namespace tarnwick
