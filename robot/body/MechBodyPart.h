#pragma once
#include "net/schema/VoxelBeingDestroyed.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/body/BodyPartConnection.h"
#include "robot/body/VoxelsToRecolorBatch.h"
#include "voxel/Volume.h"

namespace tarnwick
{

class BodyPartDamageEvent;
class HammerImpactEvent;
struct MechBodyPartSnapshot;
class RigidBody;
class SoundSource;

/// Whether a voxel of a body is still there. One that was cut or burns is dying: it shows for a moment, but holds and
/// stops nothing.
inline bool IsLive(const Voxel& voxel) { return voxel.Active() & (voxel.Value != 1); }

/// A part of a robot made of voxels. It stands on the object of a Volume, which hangs on an object named after the
/// part ("Head"). Blades, points, hammers and fire take voxels out of it; what then hangs on nothing comes off, with
/// all parts that hung there.
///
/// The parts of a robot are a tree: each knows by its ParentConnection where it touches its parent.
class MechBodyPart : public BaseBodyPart
{
public:
    bool CanBeDamagedByEnvironment = true;
    /// A crack ends here and does not go on into the parent.
    bool DisableHammerPropagation = false;
    /// Cracks start where it hangs on its parent, and leave it one piece more.
    bool ReduceHammerDamage = false;
    /// Spears stab it in place of cutting.
    bool AutoSucceedCuttingForSpear = false;
    bool IgnoreColorBurnForGlowingVoxels = false;
    /// It can hold the robot up in place of the usual root.
    bool IsArtificialRoot = false;
    /// All its dying voxels go together.
    bool AverageVoxelDestroyTime = false;
    /// Of its flying voxels; 0 for the real one.
    float ParticleSizeOverride = 0;
    BodyPartConnection ParentConnection;

    // For the tool that finds the connections; see BodyPartConnector.
    bool OnlyConnectTopYToParent = false;
    bool OnlyConnectBottomYToParent = false;
    Ref<Volume> ConnectedParentOverride;

    /// It has come off.
    Signal<> BodyPartDisconnected;

    static void Describe(TypeOf<MechBodyPart>& type);
    /// The part that a collider of its voxels belongs to.
    static Found<MechBodyPart> TryGetFromCollider(const Collider& collider);

    // What it is made of.
    Volume& GetMyVolume() const { return *_volume; }
    /// Of the volume, as it was when the part was enabled; none before.
    Frame* GetCurrentFrame() const { return _currentFrame; }
    bool HasVoxelAtPosition(int arrayPosition) const;
    Vector3 GetVolumeWorldCenterPosition() const;
    std::optional<Vector3> GetWorldPositionOfMinLocalY() const override;
    std::optional<Vector3> GetLocalPositionOfMinLocalY() const override;
    /// -1 when nothing is left.
    int GetMinVoxelY() const;
    /// The living voxel nearest to a place; (0, 0, 0) when there is none.
    static CubelithPoint GetPositionWithVoxelClosestTo(const Frame& frame, const Vector3& worldPosition);
    Vector3 GetClosestWorldPositionWithVoxelTo(const Vector3& targetWorldPosition) const;
    /// Voxels in columns above (or below) those by which it hangs on its parent.
    std::vector<int> GetArrayPositionsOfCubeWithYOffsetFromParentConnectors(int offsetYFromParentPositions,
                                                                            int heightOfCube) const;
    Found<RigidBody> GetRigidbodyInParent();
    void SetMeshColliderEnabled();
    void SetMeshColliderEnabledAndNotTrigger();
    /// Null leaves one as it is.
    void SetMaterialOverrides(const std::shared_ptr<Material>& materialWhenNotTakingDamage,
                              const std::shared_ptr<Material>& materialWhenTakingDamage,
                              const std::shared_ptr<Material>& materialWhenSpeaking,
                              const std::shared_ptr<Material>& materialWhenDead);

    // How it hangs together.
    std::vector<const BodyPartConnection*> GetChildrenBodyPartConnections() const;
    /// A child says where it hangs. It takes the place of one with the same identity.
    void OnChildPartStarted(BodyPartConnection& newChildConnection);
    bool IsConnectedToParent() const { return !ParentConnection.HasBeenSevered(); }
    bool HasParentConnectionBeenSevered() const { return ParentConnection.HasBeenSevered(); }
    void SeverConnectionWithParent() { ParentConnection.MarkSevered(); }
    bool HasLostAllConnectionPointsToParent() const override;
    BaseBodyPart* GetRootParent() override;
    bool IsConnectedToRootParent(const BaseBodyPart* root) const override;
    bool HasConnectionToChildBodyPart(const MechBodyPart& child) const;
    bool HasAnyConnectionToChildBodyParts() const override;
    bool HasArtificialRootInChildren() const;
    /// Whatever hangs below the object that holds it, connected or not.
    bool HasBodyPartsInChildren() const;
    bool IsAnyParentOrChildDisconnected() const;
    bool AreAllChildConnectionsDestroyed() const;
    bool CanApplyArmorPiece(const ArmorPiece& armorPiece) const override;

    // Damage that this peer computes.
    bool TryCutVolume(const SweptEdge& edge, const Blow& blow, bool knockbackOnImpact,
                      const FireSpreadDefinition* fireSpreadDefinition, bool allowClientSimulation) override;
    bool WouldCutVolume(const SweptEdge& edge) const override;
    bool TryStabVolume(const Vector3& lastWorldPosition, const Vector3& newWorldPosition, const Blow& blow,
                       int voxelDestructionRadius, FireType fireType, bool knockBackOnCut) override;
    void CrackVolumeAround(const Vector3& impactCenterPointPosition, const Vector3& impactDirection, const Blow& blow,
                           int numPieces, const FireSpreadDefinition* fireSpreadDefinition,
                           int environmentMeleeAreaID = -1, std::optional<CubelithPoint> closestPoint = {}) override;
    /// The living voxel nearest to the place, or the one there, may catch fire.
    void TrySetOnFire(const Vector3& worldPosition, const FireSpreadDefinition* fireSpreadDefinition,
                      DamageSourceType damageSourceType) override;
    void TrySetOnFire(const CubelithPoint& arrayPosition, const FireSpreadDefinition* fireSpreadDefinition,
                      DamageSourceType damageSourceType);
    void TrySetOnFire(int arrayPosition, const FireSpreadDefinition* fireSpreadDefinition,
                      DamageSourceType damageSourceType);
    /// All of it burns.
    void ConsumeByFire(const FireSpreadDefinition* fireSpreadDefinition, DamageSourceType damageSourceType);
    /// 0: fire does not spread in it.
    void SetFireSpreadMultiplier(float value) { _fireProbabilityMultiplier = value; }

    /// Whatever has taken these voxels: what hangs on nothing now comes off.
    void DisconnectSegmentsAfterCut(const std::vector<CubelithPoint>& pointsCut, const Blow& blow,
                                    const Vector3& impactDirection, bool knockbackOnImpact)
    {
        disconnectSegmentsAfterCut(pointsCut, blow, impactDirection, knockbackOnImpact);
    }

    // Damage that another peer has computed, or an earlier level.
    void ProcessDamageEvent(const BodyPartDamageEvent& damageEvent);
    void ProcessHammerImpactEvent(const HammerImpactEvent& hammerImpactEvent);
    void ProcessFireSpreadNetworkEvent(const std::vector<VoxelBeingDestroyed>& newFireVoxels);
    /// The server has dealt with a hit that this client computed and claimed.
    void OnClaimAnswered(int clientEventID);
    /// The server will hear of these, which are gone here.
    void ExpectLoss(int clientEventID, const std::vector<int32_t>& voxels);
    /// What another peer has lost and this one not. Nothing is told of it.
    void Lose(const std::vector<int32_t>& voxels, const Blow& blow, const Vector3& impactDirection);
    /// Voxels that nothing has hit yet.
    std::vector<int32_t> GetLivingVoxels() const;
    void ApplyDamage(const std::vector<CubelithPoint>& points);

    // Repairs; see CharacterModelRepairer.
    MechBodyPartSnapshot TakeSnapshot() const;
    /// An empty part becomes that one, with all its voxels missing.
    void SetEverythingButVoxelsFromSnapshot(const MechBodyPartSnapshot& snapshot);
    /// Brings back the next missing voxels, one more than it is asked for. For so many seconds they have that colour.
    void RepairBodyPart(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair, const Colour& repairColor,
                        float repairColorDuration);
    Vector3 GetWorldPositionOfNextRepairVoxels(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair) const;

    // What is going on.
    /// Voxels that were cut, burnt or have come off.
    int GetNumDestroyedVoxels() const { return _numDestroyedOrSeparatedVoxels; }
    bool HasDestroyedNumVoxels(int voxelCount) const override { return _numDestroyedOrSeparatedVoxels >= voxelCount; }
    bool IsVoxelWaitingToBeDestroyed(const CubelithPoint& point) const;
    int GetNumVoxelsWaitingToBeDestroyed() const { return static_cast<int>(_voxelsToDestroy.size()); }
    bool IsAnyVoxelWaitingtoBeDestroyed() const { return !_voxelsToDestroy.empty(); }
    bool HasVoxelsToSetOnFire() const { return !_voxelsToSetOnFire.empty(); }
    void AddRecolorBatch(VoxelsToRecolorBatch batch) { _recolorBatches.push_back(std::move(batch)); }
    void ApplyAllRecolorBatches();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
    void OnDestroyed() override;
    void UpdateMe() override;

protected:
    bool hasChildProtectingParentWithArmor() const override;
    std::vector<BaseBodyPart*> getChildBodyPartsThatCouldTakeHitToArmor() const override;

private:
    friend class SeveredVolumeGenerator;
    using Points = std::vector<CubelithPoint>;
    /// In the order in which they came off.
    using LooseParts = std::vector<Ref<MechBodyPart>>;

    /// It can be damaged, and this peer computes it.
    bool mayDamage(const Blow& blow, bool allowClientForAliveCharacter) const;
    /// Where messages name the part; none while nobody else knows its robot.
    Character* attachedOwner() const;
    float getVoxelParticleSize();
    /// For whoever checks a template: where it hangs on others, and they on it.
    void paintSeams();
    void refreshMaterial();
    void applyRecolorBatch(const VoxelsToRecolorBatch& batch);

    Points nextVoxelsToRepair(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair) const;

    // Dying voxels.
    /// Null for what is not there, dying or about to.
    const Voxel* unharmedAt(const Frame& frame, const CubelithPoint& point) const
    {
        const VoxelGrid grid = frame.Grid();
        if (!grid.Contains(point.X, point.Y, point.Z))
            return nullptr;
        const int index = grid.Index(point.X, point.Y, point.Z);
        const bool isWaiting = !_voxelsToDestroy.empty() && _isWaiting[static_cast<size_t>(index)];
        return IsLive(grid.Voxels[index]) && !isWaiting ? &grid.Voxels[index] : nullptr;
    }
    void destroyVoxelAtPositionFromCut(Frame& frame, const CubelithPoint& point, const Voxel& voxel,
                                       const Vector3& localPosition, const Vector3& volumeWorldCenter,
                                       const Vector3& impactDirectionWorld,
                                       const FireSpreadDefinition* fireSpreadDefinition);
    void tryDestroyVoxel(Frame& frame, const CubelithPoint& point, const Vector3& volumeWorldCenter,
                         const Vector3& impactDirection, Points& pointsCut,
                         const FireSpreadDefinition* fireSpreadDefinition);
    void destroyVoxelAfterWait(const CubelithPoint& point, const FireSpreadDefinition* fireSpreadDefinition);
    static VoxelBeingDestroyed createNewVoxelBeingDestroyed(const CubelithPoint& point,
                                                            const FireSpreadDefinition* fireSpreadDefinition,
                                                            float probabilityOfSpread);
    void trackVoxelToBeDestroyed(const VoxelBeingDestroyed& voxel);
    void averageDestroyTimes();
    void hideVoxelAndSaveHidden(Frame& frame, const CubelithPoint& point, Character* owner);
    void updateDyingVoxels(Frame& frame);

    // Hits that this client has computed, and the server not yet heard of. What it says meanwhile it says of a part
    // that still has these voxels.
    struct Claimed
    {
        int ClientEventID;
        std::vector<size_t> Voxels;
        int Destroyed; // as the part counts them
    };
    /// Whether this peer is a client of others, who has to claim what it computes.
    static bool mustClaim();
    void rememberClaim(int clientEventID, const std::vector<Voxel>& before, int destroyedBefore);
    /// The server, too, has lost these now.
    void forgetClaimed(const Points& points);
    /// Runs `apply`, which follows the server's word on this part. What comes off depends on the parts around it, so
    /// those have their claimed voxels back meanwhile.
    void asServerSees(const Blow& blow, const std::function<void()>& apply);

    // Pieces.
    struct BodyPartVoxelGroup;
    /// What hangs on nothing after these voxels went comes off.
    LooseParts disconnectSegmentsAfterCut(const Points& pointsCut, const Blow& blow, const Vector3& impactDirection,
                                          bool knockbackOnImpact);
    LooseParts disconnectSegmentsAfterCut(const std::vector<Points>& connectedVoxelGroups, const Blow& blow,
                                          const Vector3& impactDirection, bool knockbackOnImpact);
    void createFreeChunkFromGroup(const BodyPartVoxelGroup& group, LooseParts& loose, const Vector3& impactDirection,
                                  const Blow& blow);
    bool falls(const std::vector<BodyPartVoxelGroup>& islands, const BodyPartVoxelGroup& group) const;
    void detachBodyPartAndChildrenAsNewObject(MechBodyPart& child, LooseParts& loose, const Blow& blow);
    LooseParts detachChildBodyParts(Object& newParent, const LooseParts& parts);
    LooseParts silentlyHideChildBodyParts(const LooseParts& parts);
    LooseParts unseveredChildren() const;
    void forget(const MechBodyPart& child);
    /// A new life as another piece: nothing of the last one burns on.
    void copyValuesFromOldBodyPart(const MechBodyPart& oldMechBodyPart);

    // Cracks and fire.
    /// True when the crack goes on into the parent. Only the peer that computes the blow follows it there: the others
    /// hear of each part by itself.
    bool crackVolumeAround(Frame& frame, const CubelithPoint& closestPoint, const Vector3& impactDirection,
                           const Blow& blow, int numPieces, const FireSpreadDefinition* fireSpreadDefinition);
    void setFireIfNextTo(const Points& pointsCut, const FireSpreadDefinition& fireSpreadDefinition);
    void tryCatchFire(Frame& frame, const CubelithPoint& point, const FireSpreadDefinition& fireSpreadDefinition);
    void trySpreadFire(Frame& frame, const CubelithPoint& point, const VoxelBeingDestroyed& from);
    void spreadFire(Frame& frame, const VoxelBeingDestroyed& from);
    void spreadFireInto(MechBodyPart& neighbour, int index, const VoxelBeingDestroyed& from);
    void burnColorsAt(Frame& frame, const CubelithPoint& point);
    void tryBurnColorAt(Frame& frame, const CubelithPoint& point, float colorMultiplier);
    void tryBurnColorsAround(Frame& frame, const CubelithPoint& point, float colorMultiplier);
    void disconnectPartsSetOnFire(Frame& frame);
    /// Another part touches this voxel, and none of those beside it.
    bool isHoldingAlone(const CubelithPoint& point) const;
    void tryFadeFireClip();

    Ref<Volume> _volume;
    Ref<Frame> _currentFrame;
    std::vector<Ref<MechBodyPart>> _childParts; // their connections are the child connections
    /// What is cut off is cleared away some time; its severed connection stays with the stump.
    struct GoneChild
    {
        MechBodyPartID ID;
        BodyPartConnection Connection;
    };
    std::vector<GoneChild> _goneChildren;

    std::vector<VoxelBeingDestroyed> _voxelsToDestroy; // in the order in which they were hit
    std::vector<bool> _isWaiting;                      // by voxel: it is among them
    std::vector<VoxelBeingDestroyed> _voxelsToSetOnFire;
    std::vector<Claimed> _claimed;
    std::vector<VoxelsToRecolorBatch> _recolorBatches;
    int _numDestroyedOrSeparatedVoxels = 0;
    float _voxelParticleSize = -1;

    Ref<Character> _lastFireDamageOrigin;
    DamageSourceType _lastSourceOfFire = DamageSourceType::None;
    float _fireProbabilityMultiplier = 1;
    double _timeToStopBeingImmuneToFireSpread = 0;
    Ref<SoundSource> _onFireAudioClip;

    std::shared_ptr<Material> _materialOverrideWhenNotTakingDamage, _materialOverrideWhenTakingDamage,
        _materialOverrideWhenSpeaking, _materialOverrideWhenDead;
    Ref<RigidBody> _parentRigidbody;
    bool _hasCachedParentRigidBody = false;
};

} // namespace tarnwick
