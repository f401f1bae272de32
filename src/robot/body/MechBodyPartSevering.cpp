// Detaches what is no longer connected to the robot after a loss of voxels.
#include "core/foundation/GameVersionManager.h"
#include "engine/physics/RigidBody.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredVolumeGenerator.h"
#include "robot/body/VoxelIslandDetector.h"
#include "robot/character/Character.h"
#include "story/garbage/GarbageTarget.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

namespace
{
/// On consoles, limits how far the search for connected voxels goes from each damaged voxel, for damage that is
/// frequent or large. -1: no limit.
int stepsToLook(DamageSourceType source)
{
    using enum DamageSourceType;
    // The same source can have different limits: AutoLaser gets 400 steps on PS4 but 200 on
    // Switch, and an Arrow has no limit on either. Other platforms never have one.
    const auto isAmong = [source](std::initializer_list<DamageSourceType> sources)
    { return std::ranges::count(sources, source) > 0; };
    if (GameVersionManager::IsPS4Build())
        return isAmong({None, Laser, AutoLaser, BattleCruiserMissile, BattleCruiserRam, BattleCruiserLaser}) ? 400 : -1;
    if (!GameVersionManager::IsSwitchBuild())
        return -1;
    if (isAmong({Lava, FireTrap, EnvironmentFire, AutoLaser}))
        return 200;
    return isAmong({FlameBreath, Laser, VozadizaraGrenade, BattleCruiserLaser}) ? 400 : -1;
}
} // namespace

/// A group of connected voxels, while its fate is decided.
struct MechBodyPart::BodyPartVoxelGroup
{
    // Points into the list of groups handed to disconnectSegmentsAfterCut, which must outlive the
    // islands.
    const Points* Positions;
    bool HasParentConnection = false;
    // Children whose attachment points on this part include a voxel of the group; they go wherever
    // the group goes.
    LooseParts ChildPartsInGroup;
    bool HasArtificialRootInChildren = false;

    // Only ever switches the flag on, so it has to start as false and run once the list of
    // children is final.
    void RefreshArtificalRootsInChildren()
    {
        for (const Ref<MechBodyPart>& child : ChildPartsInGroup)
            HasArtificialRootInChildren |= child->IsArtificialRoot || child->HasArtificialRootInChildren();
    }
};

// Finds the groups of connected voxels around the cut and passes them to the other overload, which
// decides what falls. The detector stays alive during that call, as the islands refer to its
// groups.
MechBodyPart::LooseParts MechBodyPart::disconnectSegmentsAfterCut(const Points& pointsCut, const Blow& blow,
                                                                  const Vector3& impactDirection,
                                                                  bool knockbackOnImpact)
{
    VoxelIslandDetector detector;
    detector.Setup(*_currentFrame);
    detector.PopulateConnectedGroupsAround(pointsCut, stepsToLook(blow.DamageSourceType));
    return disconnectSegmentsAfterCut(detector.GetConnectedGroups(), blow, impactDirection, knockbackOnImpact);
}

// Works in stages: describe each island, settle which island owns each child, then detach what
// falls, and last collect children that have lost their hold. Only then are the robot and the
// loose parts told, so they see the finished state. The result lists the parts that came off,
// including descendants; tiny debris is not in it.
MechBodyPart::LooseParts MechBodyPart::disconnectSegmentsAfterCut(const std::vector<Points>& connectedVoxelGroups,
                                                                  const Blow& blow, const Vector3& impactDirection,
                                                                  bool knockbackOnImpact)
{
    LooseParts loose;
    // Set before anything is detached, because new pieces and their children take this ID over
    // from here.
    _lastDamagedByAttackID = blow.AttackID;
    BodyPartDamaged(blow.AttackID, impactDirection, blow.DamageOrigin, blow.DamageSourceType);

    std::vector<BodyPartVoxelGroup> islands;
    for (const Points& positions : connectedVoxelGroups)
    {
        BodyPartVoxelGroup& island = islands.emplace_back(BodyPartVoxelGroup{&positions, false, {}, false});
        island.HasParentConnection = ParentConnection.AreChildPositionsConnectedToParent(positions);
        for (const Ref<MechBodyPart>& child : unseveredChildren())
            if (child->ParentConnection.ParentPositionsContainAnyPoint(positions, *_currentFrame))
                island.ChildPartsInGroup.push_back(child);
    }
    // A child attached to two islands stays with the one that is still connected to the parent.
    for (BodyPartVoxelGroup& island : islands)
        if (!island.HasParentConnection)
            std::erase_if(island.ChildPartsInGroup,
                          [&](const Ref<MechBodyPart>& child)
                          {
                              // If islands A and B both hold a child and only A reaches the
                              // parent, the child is removed from B. If neither reaches the
                              // parent, it stays listed in both.
                              return std::any_of(islands.begin(), islands.end(),
                                                 [&](const BodyPartVoxelGroup& other)
                                                 {
                                                     return other.HasParentConnection &&
                                                            std::count(other.ChildPartsInGroup.begin(),
                                                                       other.ChildPartsInGroup.end(), child) > 0;
                                                 });
                          });
    // Has to follow the removal above; otherwise an island would count an artificial root in a
    // child that it no longer holds.
    for (BodyPartVoxelGroup& island : islands)
        island.RefreshArtificalRootsInChildren();

    for (const BodyPartVoxelGroup& island : islands)
    {
        MechBodyPart* parent = ParentConnection.ParentBodyPart;
        if (island.HasArtificialRootInChildren && parent)
        {
            // The robot continues with this island, and its former root falls off.
            MechBodyPart& root = static_cast<MechBodyPart&>(*parent->GetRootParent());
            // The island leaves first, taking its children out of this part's list. This part is
            // then marked as severed before the former root is detached, because that step follows
            // the children that are not severed.
            createFreeChunkFromGroup(island, loose, impactDirection, blow);
            ParentConnection.MarkSevered();
            detachBodyPartAndChildrenAsNewObject(root, loose, blow);
        }
        else if (falls(islands, island))
            createFreeChunkFromGroup(island, loose, impactDirection, blow);
    }
    if (!loose.empty()) // otherwise the severed piece would also show here until the next batched update
        _currentFrame->UpdateChunks();
    // Needed for children whose attachment points were all destroyed by the cut itself, so that no
    // island holds them. It runs after the islands are hidden, when the frame shows the final
    // losses.
    for (const Ref<MechBodyPart>& child : unseveredChildren())
        if (child->ParentConnection.AreAllConnenctionPointsInParentDestroyed(*_currentFrame))
        {
            child->ParentConnection.MarkSevered();
            detachBodyPartAndChildrenAsNewObject(*child, loose, blow);
        }
    // A robot that is no longer alive is not told, but its loose parts still are.
    if (Character* robot = FindAbove<Character>(); robot && robot->IsAlive())
        robot->OnBodyPartsDamaged(*this, std::vector<Ref<BaseBodyPart>>(loose.begin(), loose.end()), impactDirection,
                                  blow.AttackID, knockbackOnImpact, blow.DamageOrigin, blow.DamageSourceType);
    for (const Ref<MechBodyPart>& part : LooseParts(loose))
        if (part)
            part->BodyPartDisconnected();
    return loose;
}

// Decides whether an island leaves this part. Islands that reach the parent stay. If the parent
// still holds this part, the others fall. Otherwise the part has to keep something: an island
// without children stays only if it is the first and no other has children or a parent connection.
// Of three bare islands, the first stays whatever its size and the other two fall.
bool MechBodyPart::falls(const std::vector<BodyPartVoxelGroup>& islands, const BodyPartVoxelGroup& group) const
{
    // Tells islands apart by address, so the group passed in must be an element of the list and
    // not a copy.
    auto another = [&](auto&& is)
    {
        return std::any_of(islands.begin(), islands.end(),
                           [&](const BodyPartVoxelGroup& o) { return &o != &group && is(o); });
    };
    if (group.HasParentConnection)
        return false;
    const MechBodyPart* parent = ParentConnection.ParentBodyPart;
    if (parent && parent->HasConnectionToChildBodyPart(*this))
        return true;
    // From here on, either this part holds up all the others, or nothing holds it.
    if (group.ChildPartsInGroup.empty())
        return &group != &islands.front() || another([](const BodyPartVoxelGroup& o)
                                                     { return o.HasParentConnection || !o.ChildPartsInGroup.empty(); });
    // Strictly larger, so islands of equal size do not displace each other. With artificial roots
    // in islands of 40 and 60 voxels, the one with 40 falls; with 50 and 50, neither does.
    auto isLarger = [&](const BodyPartVoxelGroup& o) { return o.Positions->size() > group.Positions->size(); };
    if (group.HasArtificialRootInChildren) // it can hold up the rest
        return another([&](const BodyPartVoxelGroup& o) { return o.HasArtificialRootInChildren && isLarger(o); });
    // An island with ordinary children gives way to one that reaches the parent or holds an
    // artificial root, whatever their sizes.
    if (another([](const BodyPartVoxelGroup& o) { return o.HasParentConnection || o.HasArtificialRootInChildren; }))
        return true;
    return !another([](const BodyPartVoxelGroup& o) { return o.ChildPartsInGroup.empty(); }) && another(isLarger);
}

// The voxels of the group always disappear from this part. What replaces them varies: single
// particles for debris, a new severed volume that takes the children along, or nothing visible if
// no piece may be made, in which case the children are hidden too.
void MechBodyPart::createFreeChunkFromGroup(const BodyPartVoxelGroup& group, LooseParts& loose,
                                            const Vector3& impactDirection, const Blow& blow)
{
    constexpr size_t mostDebris = 3;
    Frame& frame = *_currentFrame;
    SeveredVolumeGenerator* generator = SeveredVolumeGenerator::Instance();
    const bool makePiece = generator && AdaptivePerformanceManager::Instance()->ShouldCreateGarbageFromVoxelDestruction(
                                            this, blow.DamageOrigin, blow.DamageSourceType);
    // Three voxels without children become particles, while four become a piece. A group that
    // holds a child is never debris, however small, because the child needs something to hang on.
    const bool isDebris = group.ChildPartsInGroup.empty() && group.Positions->size() <= mostDebris;
    Character* owner = GetOwner();
    forgetClaimed(*group.Positions);
    std::vector<VoxelAtPosition> voxels;
    for (const CubelithPoint& point : *group.Positions)
    {
        // Voxels that are already gone are passed over, so they are neither copied into the piece
        // nor counted as lost a second time.
        const std::optional<Voxel> voxel = frame.GetVoxelAtArrayPosition(point);
        if (!voxel || !IsLive(*voxel))
            continue;
        if (makePiece && isDebris)
            VoxelParticleSystem::SpawnSingle(frame.GetVoxelWorldPosition(point), voxel->Color, getVoxelParticleSize(),
                                             impactDirection);
        else if (makePiece)
            voxels.push_back({*voxel, {}, {}, point});
        // Counting and hiding happen whether or not a piece is made. The piece keeps the voxel as
        // it was read above, before it is hidden here.
        ++_numDestroyedOrSeparatedVoxels;
        hideVoxelAndSaveHidden(frame, point, owner);
    }
    // Debris adds nothing to the loose parts, so a cut that yields only debris does not trigger
    // the caller's chunk update.
    if (isDebris)
        return;
    loose.insert(loose.end(), group.ChildPartsInGroup.begin(), group.ChildPartsInGroup.end());
    LooseParts descendants;
    if (makePiece)
    {
        SeveredBodyPart& piece = generator->CreateVolumeCopy(*_volume, voxels, impactDirection);
        if (GarbageTarget* garbage = piece.Find<GarbageTarget>())
            garbage->SortingBodyPartType = PartType;
        // The new root must not keep links to the parent or children of this part. It starts
        // without relatives and receives only the children of the group.
        MechBodyPart& root = *piece.RootBodyPart;
        root.ParentConnection.ParentBodyPart = nullptr;
        root._childParts.clear();
        root._goneChildren.clear();
        root._lastDamagedByAttackID = _lastDamagedByAttackID;
        loose.emplace_back(root);
        for (const Ref<MechBodyPart>& child : group.ChildPartsInGroup)
        {
            // A child belongs to one list at a time: its parent pointer moves to the new root,
            // this part forgets it, and the new root adopts it.
            child->ParentConnection.ParentBodyPart = &root;
            forget(*child);
            root._childParts.push_back(child);
            child->_lastDamagedByAttackID = _lastDamagedByAttackID;
        }
        // Moves the children's objects under the piece and returns only what hangs further down,
        // as the children themselves are already in the list.
        descendants = detachChildBodyParts(piece.Self(), group.ChildPartsInGroup);
    }
    else
    {
        for (const Ref<MechBodyPart>& child : group.ChildPartsInGroup)
            forget(*child);
        descendants = silentlyHideChildBodyParts(group.ChildPartsInGroup);
    }
    loose.insert(loose.end(), descendants.begin(), descendants.end());
}

// Detaches a whole part with everything still attached to it, without building a new volume. If no
// garbage may be created, the same parts are hidden instead. Either way the descendants are added
// to the loose parts first and the part itself last.
void MechBodyPart::detachBodyPartAndChildrenAsNewObject(MechBodyPart& child, LooseParts& loose, const Blow& blow)
{
    LooseParts descendants;
    if (AdaptivePerformanceManager::Instance()->ShouldCreateGarbageFromVoxelDestruction(&child, blow.DamageOrigin,
                                                                                        blow.DamageSourceType))
    {
        Object& piece = App::Current().World.Create("SeveredBodyPartChildConnections", LevelSpecificWorldRoot::Root());
        piece.SetPosition(Position());
        piece.Add<RigidBody>();
        GarbageTarget& garbage = piece.Add<GarbageTarget>();
        garbage.MarkReadyToCollect();
        garbage.SortingBodyPartType = child.PartType;
        descendants = detachChildBodyParts(piece, {child});
        for (const Ref<MechBodyPart>& part : descendants)
            part->_lastDamagedByAttackID = _lastDamagedByAttackID;
        piece.Add<SeveredBodyPart>().RootBodyPart = &child;
    }
    else
        descendants = silentlyHideChildBodyParts({child});
    loose.insert(loose.end(), descendants.begin(), descendants.end());
    loose.emplace_back(child);
}

// Returns only the descendants, not the parts passed in, which the callers add themselves. For an
// arm with a forearm and a hand, passing the arm gives the forearm as its child and the hand from
// the recursion. A part that is null or inactive is skipped along with everything below it.
MechBodyPart::LooseParts MechBodyPart::detachChildBodyParts(Object& newParent, const LooseParts& parts)
{
    LooseParts descendants;
    Character* owner = GetOwner();
    for (const Ref<MechBodyPart>& part : parts)
    {
        if (!part || !part->Self().IsActive())
            continue;
        // Records the detachment for the owner, except for a part that carries the same ID as this
        // one.
        if (owner && part->_bodyPartID != _bodyPartID)
            DamageSerializationManager::Instance()->AddPartDetachment(*owner, part->_bodyPartID);
        part->Self().SetParent(&newParent);
        part->SetMeshColliderEnabledAndNotTrigger();
        part->_numTimesCut = _numTimesCut;
        // Armour does not survive the separation; it is removed without its sound.
        if (part->IsProtectedByArmor())
            part->DestroyArmor({}, {.PlaySound = false});
        const LooseParts children = part->unseveredChildren();
        const LooseParts further = detachChildBodyParts(newParent, children);
        descendants.insert(descendants.end(), children.begin(), children.end());
        descendants.insert(descendants.end(), further.begin(), further.end());
    }
    return descendants;
}

// The counterpart of detachChildBodyParts for when no piece is made: parts are switched off and
// moved under the level's root. It returns only the descendants as well, but it does not skip
// inactive parts.
MechBodyPart::LooseParts MechBodyPart::silentlyHideChildBodyParts(const LooseParts& parts)
{
    LooseParts descendants;
    for (const Ref<MechBodyPart>& part : parts)
    {
        if (!part)
            continue;
        part->Self().SetActive(false);
        part->Self().SetParent(LevelSpecificWorldRoot::Root(), Keep::LocalPose);
        if (part->IsProtectedByArmor())
            part->DestroyArmor({}, {.PlaySound = false});
        // Read before the recursion, which marks each child as severed; afterwards the children
        // would no longer be found as unsevered.
        const LooseParts children = part->unseveredChildren();
        const LooseParts further = silentlyHideChildBodyParts(children);
        descendants.insert(descendants.end(), children.begin(), children.end());
        descendants.insert(descendants.end(), further.begin(), further.end());
        part->ParentConnection.MarkSevered();
    }
    return descendants;
}

// Prepares a part that takes over from an older one. Pending destruction, fire, claims,
// recolouring, counters and the owner are reset, so that nothing begun on the old part goes on
// here. Only the environment setting, the number of cuts and the material overrides are carried
// over.
void MechBodyPart::copyValuesFromOldBodyPart(const MechBodyPart& oldMechBodyPart)
{
    _voxelsToDestroy.clear();
    _isWaiting.clear();
    _voxelsToSetOnFire.clear();
    _claimed.clear();
    _recolorBatches.clear();
    _numDestroyedOrSeparatedVoxels = 0;
    _voxelParticleSize = -1;
    _fireProbabilityMultiplier = 1;
    _timeToStopBeingImmuneToFireSpread = 0;
    _lastSourceOfFire = DamageSourceType::None;
    _lastFireDamageOrigin = nullptr;
    tryFadeFireClip();
    ForgetOwner();
    _materialOverrideWhenNotTakingDamage = _materialOverrideWhenTakingDamage = _materialOverrideWhenSpeaking =
        _materialOverrideWhenDead = nullptr;

    CanBeDamagedByEnvironment = oldMechBodyPart.CanBeDamagedByEnvironment;
    _numTimesCut = oldMechBodyPart._numTimesCut;
    // The override for speaking is passed as null, so a separated part does not take it over.
    SetMaterialOverrides(oldMechBodyPart._materialOverrideWhenNotTakingDamage,
                         oldMechBodyPart._materialOverrideWhenTakingDamage, nullptr,
                         oldMechBodyPart._materialOverrideWhenDead);
    // Clearing the flag along with the pointer makes the rigid body count as not yet looked up,
    // since this part may now hang under another one.
    _parentRigidbody = nullptr;
    _hasCachedParentRigidBody = false;
}

} // namespace tarnwick
