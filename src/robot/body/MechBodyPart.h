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

/// True if a voxel of a body is still intact. A voxel that was cut or burns is dying: it stays visible for a moment,
/// but no longer holds or stops anything.
inline bool IsLive(const Voxel& voxel) { return voxel.Active() & (voxel.Value != 1); }

/// A part of a robot that is made of voxels. It sits on the object of a Volume, whose parent is an object named after
/// the part ("Head"). Blades, points, hammers and fire remove voxels. Voxels that are then no longer connected come
/// off, with all parts attached to them.
///
/// The parts of a robot form a tree. The ParentConnection of a part says where it touches its parent.
class MechBodyPart : public BaseBodyPart
{
public:
    bool CanBeDamagedByEnvironment = true;
    /// If true, cracks end here and do not continue into the parent.
    bool DisableHammerPropagation = false;
    /// If true, cracks start where it is attached to its parent, and one more piece than usual stays attached.
    bool ReduceHammerDamage = false;
    /// If true, spears stab it instead of cutting it.
    bool AutoSucceedCuttingForSpear = false;
    bool IgnoreColorBurnForGlowingVoxels = false;
    /// If true, it can hold up the robot instead of the usual root.
    bool IsArtificialRoot = false;
    /// If true, all its dying voxels disappear at the same time.
    bool AverageVoxelDestroyTime = false;
    /// Size of its flying voxels. 0 for their real size.
    float ParticleSizeOverride = 0;
    BodyPartConnection ParentConnection;

    // For the tool that finds the connections; see BodyPartConnector.
    bool OnlyConnectTopYToParent = false;
    bool OnlyConnectBottomYToParent = false;
    Ref<Volume> ConnectedParentOverride;

    /// Fires when the part has come off.
    Signal<> BodyPartDisconnected;

    static void Describe(TypeOf<MechBodyPart>& type);
    /// Returns the part that the collider belongs to, or null if it is not a collider of a part's voxels.
    static Found<MechBodyPart> TryGetFromCollider(const Collider& collider);

    // Voxels.
    Volume& GetMyVolume() const { return *_volume; }
    /// The volume's frame at the time the part was enabled; null before that.
    Frame* GetCurrentFrame() const { return _currentFrame; }
    bool HasVoxelAtPosition(int arrayPosition) const;
    Vector3 GetVolumeWorldCenterPosition() const;
    std::optional<Vector3> GetWorldPositionOfMinLocalY() const override;
    std::optional<Vector3> GetLocalPositionOfMinLocalY() const override;
    /// -1 if nothing is left.
    int GetMinVoxelY() const;
    /// Returns the living voxel closest to a position, or (0, 0, 0) if there is none.
    static CubelithPoint GetPositionWithVoxelClosestTo(const Frame& frame, const Vector3& worldPosition);
    Vector3 GetClosestWorldPositionWithVoxelTo(const Vector3& targetWorldPosition) const;
    /// Returns voxels in the columns above (or below) those that connect it to its parent.
    std::vector<int> GetArrayPositionsOfCubeWithYOffsetFromParentConnectors(int offsetYFromParentPositions,
                                                                            int heightOfCube) const;
    Found<RigidBody> GetRigidbodyInParent();
    void SetMeshColliderEnabled();
    void SetMeshColliderEnabledAndNotTrigger();
    /// null leaves a material unchanged.
    void SetMaterialOverrides(const std::shared_ptr<Material>& materialWhenNotTakingDamage,
                              const std::shared_ptr<Material>& materialWhenTakingDamage,
                              const std::shared_ptr<Material>& materialWhenSpeaking,
                              const std::shared_ptr<Material>& materialWhenDead);

    // Connections.
    std::vector<const BodyPartConnection*> GetChildrenBodyPartConnections() const;
    /// Called by a child to register its connection. It replaces that of a child with the same id.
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
    /// True if there are other body parts below its parent object, connected or not.
    bool HasBodyPartsInChildren() const;
    bool IsAnyParentOrChildDisconnected() const;
    bool AreAllChildConnectionsDestroyed() const;
    bool CanApplyArmorPiece(const ArmorPiece& armorPiece) const override;

    // Damage calculated by this peer.
    bool TryCutVolume(const SweptEdge& edge, const Blow& blow, bool knockbackOnImpact,
                      const FireSpreadDefinition* fireSpreadDefinition, bool allowClientSimulation) override;
    bool WouldCutVolume(const SweptEdge& edge) const override;
    bool TryStabVolume(const Vector3& lastWorldPosition, const Vector3& newWorldPosition, const Blow& blow,
                       int voxelDestructionRadius, FireType fireType, bool knockBackOnCut) override;
    void CrackVolumeAround(const Vector3& impactCenterPointPosition, const Vector3& impactDirection, const Blow& blow,
                           int numPieces, const FireSpreadDefinition* fireSpreadDefinition,
                           int environmentMeleeAreaID = -1, std::optional<CubelithPoint> closestPoint = {}) override;
    /// These may ignite the given voxel, or the living voxel closest to the given position.
    void TrySetOnFire(const Vector3& worldPosition, const FireSpreadDefinition* fireSpreadDefinition,
                      DamageSourceType damageSourceType) override;
    void TrySetOnFire(const CubelithPoint& arrayPosition, const FireSpreadDefinition* fireSpreadDefinition,
                      DamageSourceType damageSourceType);
    void TrySetOnFire(int arrayPosition, const FireSpreadDefinition* fireSpreadDefinition,
                      DamageSourceType damageSourceType);
    /// Sets all of it on fire.
    void ConsumeByFire(const FireSpreadDefinition* fireSpreadDefinition, DamageSourceType damageSourceType);
    /// With 0, fire does not spread in this part.
    void SetFireSpreadMultiplier(float value) { _fireProbabilityMultiplier = value; }

    /// Call this after removing voxels in any way. Everything that is no longer connected comes off.
    void DisconnectSegmentsAfterCut(const std::vector<CubelithPoint>& pointsCut, const Blow& blow,
                                    const Vector3& impactDirection, bool knockbackOnImpact)
    {
        disconnectSegmentsAfterCut(pointsCut, blow, impactDirection, knockbackOnImpact);
    }

    // Damage calculated by another peer, or carried over from an earlier level.
    void ProcessDamageEvent(const BodyPartDamageEvent& damageEvent);
    void ProcessHammerImpactEvent(const HammerImpactEvent& hammerImpactEvent);
    void ProcessFireSpreadNetworkEvent(const std::vector<VoxelBeingDestroyed>& newFireVoxels);
    /// Called when the server has processed a hit that this client calculated and claimed.
    void OnClaimAnswered(int clientEventID);
    /// Marks voxels that are gone here, and that the server will hear about.
    void ExpectLoss(int clientEventID, const std::vector<int32_t>& voxels);
    /// Removes voxels that another peer has lost and this one has not. Sends no messages.
    void Lose(const std::vector<int32_t>& voxels, const Blow& blow, const Vector3& impactDirection);
    /// Returns the voxels that nothing has hit yet.
    std::vector<int32_t> GetLivingVoxels() const;
    /// Returns the voxels that are gone, or about to disappear.
    std::vector<int32_t> GetLostVoxels() const;
    /// Removes voxels that a robot had lost before this peer joined. Nothing is seen or heard of it. Returns all parts
    /// that the robot no longer has, which can include this one.
    std::vector<Ref<MechBodyPart>> LoseSilently(const std::vector<int32_t>& voxels);
    void ApplyDamage(const std::vector<CubelithPoint>& points);

    // Repairs; see CharacterModelRepairer.
    MechBodyPartSnapshot TakeSnapshot() const;
    /// Turns an empty part into the one in the snapshot, with all voxels missing.
    void SetEverythingButVoxelsFromSnapshot(const MechBodyPartSnapshot& snapshot);
    /// Restores the next missing voxels, one more than requested. They have `repairColor` for `repairColorDuration`
    /// seconds.
    void RepairBodyPart(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair, const Colour& repairColor,
                        float repairColorDuration);
    Vector3 GetWorldPositionOfNextRepairVoxels(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair) const;

    // State.
    /// Number of voxels that were cut, burnt or have come off.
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
    /// Ordered by when they came off.
    using LooseParts = std::vector<Ref<MechBodyPart>>;

    /// True if it can be damaged and this peer calculates the damage.
    bool mayDamage(const Blow& blow, bool allowClientForAliveCharacter) const;
    /// The robot that identifies the part in messages; null while other peers do not know the robot.
    Character* attachedOwner() const;
    float getVoxelParticleSize();
    /// For checking templates: colours the voxels that connect it to its parent and its children.
    void paintSeams();
    void refreshMaterial();
    void applyRecolorBatch(const VoxelsToRecolorBatch& batch);

    Points nextVoxelsToRepair(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair) const;

    // Dying voxels.
    /// Returns nothing if there is no voxel, or if it is dying or about to be destroyed.
    std::optional<Voxel> unharmedAt(const Frame& frame, const CubelithPoint& point) const
    {
        const VoxelGrid grid = frame.Grid();
        if (!grid.Contains(point.X, point.Y, point.Z))
            return {};
        const int index = grid.Index(point.X, point.Y, point.Z);
        const bool isWaiting = !_voxelsToDestroy.empty() && _isWaiting[static_cast<size_t>(index)];
        return IsLive(grid.Voxels[index]) && !isWaiting ? std::optional(grid.Voxels[index]) : std::nullopt;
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

    // Hits that this client has calculated and the server has not processed yet. Until it has, its messages refer to a
    // part that still has these voxels.
    struct Claimed
    {
        int ClientEventID;
        std::vector<size_t> Voxels;
        int Destroyed; // counted like _numDestroyedOrSeparatedVoxels
    };
    /// True if this peer is a client, which has to claim the hits it calculates.
    static bool mustClaim();
    void rememberClaim(int clientEventID, const std::vector<Voxel>& before, int destroyedBefore);
    /// Call this when the server has lost these voxels too.
    void forgetClaimed(const Points& points);
    /// Runs `apply`, which applies a message from the server to this part. What comes off depends on the parts around
    /// it, so their claimed voxels are restored while it runs.
    void asServerSees(const Blow& blow, const std::function<void()>& apply);

    // Pieces.
    struct BodyPartVoxelGroup;
    /// Detaches everything that is no longer connected after the loss of these voxels.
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
    /// Resets the part for its new use as another piece. Nothing from its previous use continues to burn.
    void copyValuesFromOldBodyPart(const MechBodyPart& oldMechBodyPart);

    // Cracks and fire.
    /// Returns true if the crack continues into the parent. Only the peer that calculates the blow continues it there.
    /// The other peers receive a message for each part.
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
    /// True if another part touches this voxel, but none of the voxels next to it.
    bool isHoldingAlone(const CubelithPoint& point) const;
    void tryFadeFireClip();

    Ref<Volume> _volume;
    Ref<Frame> _currentFrame;
    std::vector<Ref<MechBodyPart>> _childParts; // their connections are the child connections
    /// Severed parts are destroyed after a while. Their severed connection is kept here, in the part they were attached
    /// to.
    struct GoneChild
    {
        MechBodyPartID ID;
        BodyPartConnection Connection;
    };
    std::vector<GoneChild> _goneChildren;

    std::vector<VoxelBeingDestroyed> _voxelsToDestroy; // ordered by when they were hit
    std::vector<bool> _isWaiting;                      // by voxel index: true if it is in _voxelsToDestroy
    std::vector<VoxelBeingDestroyed> _voxelsToSetOnFire;
    std::vector<Claimed> _claimed;
    std::vector<VoxelsToRecolorBatch> _recolorBatches;
    int _numDestroyedOrSeparatedVoxels = 0;
    float _voxelParticleSize = -1;

    Ref<Character> _lastFireDamageOrigin;
    DamageSourceType _lastSourceOfFire = DamageSourceType::None;
    float _fireProbabilityMultiplier = 1;
    double _timeToStopBeingImmuneToFireSpread = 0;
    std::shared_ptr<Ref<SoundSource>> _onFireAudioClip; // an IdleFlame

    std::shared_ptr<Material> _materialOverrideWhenNotTakingDamage, _materialOverrideWhenTakingDamage,
        _materialOverrideWhenSpeaking, _materialOverrideWhenDead;
    Ref<RigidBody> _parentRigidbody;
    bool _hasCachedParentRigidBody = false;
};

} // namespace tarnwick
