/*
 * Runs one voxel body part: its life cycle, delayed recolouring and materials, searches among its
 * voxels, and its place in the tree of connected parts. A part registers with its parent on
 * creation. The parent lists it in _childParts and keeps a copy of the joint in _goneChildren if
 * the child is destroyed after being severed, so questions about joints can still be answered.
 * UpdateMe does the work of each frame on _currentFrame, which is set on enabling and is null if
 * the volume has no frame.
 */
#include "robot/body/MechBodyPart.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/RigidBody.h"
#include "engine/world/App.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "robot/character/Character.h"
#include "ui/debug/DebugManager.h"
#include "upgrades/ArmorPiece.h"
#include "voxel/Chunk.h"

namespace tarnwick
{

void MechBodyPart::Describe(TypeOf<MechBodyPart>& type)
{
    type.Base<BaseBodyPart>();
    type.Field("CanBeDamagedByEnvironment", &MechBodyPart::CanBeDamagedByEnvironment);
    type.Field("DisableHammerPropagation", &MechBodyPart::DisableHammerPropagation);
    type.Field("ReduceHammerDamage", &MechBodyPart::ReduceHammerDamage);
    type.Field("AutoSucceedCuttingForSpear", &MechBodyPart::AutoSucceedCuttingForSpear);
    type.Field("IgnoreColorBurnForGlowingVoxels", &MechBodyPart::IgnoreColorBurnForGlowingVoxels);
    type.Field("IsArtificialRoot", &MechBodyPart::IsArtificialRoot);
    type.Field("AverageVoxelDestroyTime", &MechBodyPart::AverageVoxelDestroyTime);
    type.Field("ParticleSizeOverride", &MechBodyPart::ParticleSizeOverride);
    type.Field("ParentConnection", &MechBodyPart::ParentConnection);
    type.Field("OnlyConnectTopYToParent", &MechBodyPart::OnlyConnectTopYToParent);
    type.Field("OnlyConnectBottomYToParent", &MechBodyPart::OnlyConnectBottomYToParent);
    type.Field("ConnectedParentOverride", &MechBodyPart::ConnectedParentOverride);
}

Found<MechBodyPart> MechBodyPart::TryGetFromCollider(const Collider& collider)
{
    // Volume / Frame / Chunks / Chunk
    const Object* object = collider.Find<Chunk>() ? &collider.Self() : nullptr;
    // Three steps lead from Chunk over Chunks and Frame to Volume. A shorter chain ends as null,
    // and a collider without a Chunk starts as null, so both give an empty result.
    for (int up = 0; up < 3 && object; ++up)
        object = object->Parent();
    return object && object->Find<Volume>() ? object->Find<MechBodyPart>() : Found<MechBodyPart>();
}

// Lifecycle.

void MechBodyPart::OnCreated()
{
    BaseBodyPart::OnCreated();
    _volume = Find<Volume>();
    // A root part has no parent to register with.
    if (!ParentConnection.ParentBodyPart)
        return;
    // Must be set before the call below, since the parent reads the child and its ID through this
    // connection.
    ParentConnection.ChildBodyPart = this;
    ParentConnection.ParentBodyPart->OnChildPartStarted(ParentConnection);
}

void MechBodyPart::OnEnabled()
{
    BaseBodyPart::OnEnabled();
    // Read again each time the part is enabled. It relies on _volume, which OnCreated looks up.
    _currentFrame = _volume && _volume->NumFrames() > 0 ? &_volume->GetCurrentFrame() : nullptr;
}

void MechBodyPart::OnDisabled()
{
    BaseBodyPart::OnDisabled();
    tryFadeFireClip();
}

void MechBodyPart::OnStarted()
{
    // paintSeams uses the frame without a check, so it is tested here.
    if (const DebugManager* debug = DebugManager::Instance(); debug && debug->ShowBodyPartSeams && _currentFrame)
        paintSeams();
    Character* owner = GetOwner(); // also caches the owner, before the part can be cut off
    if (IsArtificialRoot && owner)
        owner->SetHasArtificialBodyPartRoot();
}

// Shows the joints to children in red and the joint to the parent in green. Green is painted last,
// so it wins on a voxel that serves both.
void MechBodyPart::paintSeams()
{
    auto paint = [&](const std::vector<int>& positions, Colour32 colour)
    {
        for (int index : positions)
            if (_currentFrame->GetVoxelAtArrayPosition(index))
                _currentFrame->Voxels.Own()[static_cast<size_t>(index)] = {VoxelState::Active, 0, colour};
    };
    for (const BodyPartConnection* child : GetChildrenBodyPartConnections())
        paint(child->PositionsInParent, {255, 0, 0, 255});
    paint(ParentConnection.PositionsInChild, {0, 255, 0, 255});
    // The voxels were written straight into the array and not through SetVoxelAtArrayPosition, so
    // the chunks are told to update here.
    _currentFrame->UpdateAllChunksNextFrame();
}

void MechBodyPart::OnDestroyed()
{
    tryFadeFireClip();
    MechBodyPart* parent = ParentConnection.ParentBodyPart;
    // Leaves a copy of the joint with the parent, as this part's own connection goes away with it.
    // A part that was never severed leaves no record, nor does one the parent no longer lists
    // because it was forgotten or replaced by another with the same ID.
    if (parent && ParentConnection.HasBeenSevered() &&
        std::ranges::count(parent->_childParts, this, &Ref<MechBodyPart>::Get) > 0)
        parent->_goneChildren.push_back({GetBodyPartID(), ParentConnection});
}

void MechBodyPart::UpdateMe()
{
    if (!_currentFrame)
        return;
    Frame& frame = *_currentFrame;
    if (!_voxelsToDestroy.empty() || !_voxelsToSetOnFire.empty())
        updateDyingVoxels(frame);
    // If two batches are due at the same time, the older one is applied last.
    for (size_t i = _recolorBatches.size(); i-- > 0;)
        if (Time().Now >= _recolorBatches[i].TimeToRecolor)
        {
            applyRecolorBatch(_recolorBatches[i]);
            // Walking from the end means that an erase does not shift the batches still to be
            // visited.
            _recolorBatches.erase(_recolorBatches.begin() + static_cast<ptrdiff_t>(i));
        }
    // Worked out after the dying voxels were updated, so a part that has just finished is treated
    // as idle in the same frame.
    const bool isBusy = !_voxelsToDestroy.empty() || !_voxelsToSetOnFire.empty();
    if (!isBusy)
        tryFadeFireClip();
    // While voxels burn or die, the wait depends on the size of the whole grid, empty cells
    // included: 10 x 20 x 5 counts as 1000.
    frame.SetMinWaitBetweenChunkUpdates(
        isBusy ? AdaptivePerformanceManager::Instance()->GetMinWaitBetweenChunkUpdatesWhileOnFire(
                     frame.XSize * frame.YSize * frame.ZSize, GetOwner())
               : -1);
    // Comes last, because the choice of material depends on which voxels are still waiting to be
    // destroyed.
    refreshMaterial();
}

// Appearance.

void MechBodyPart::applyRecolorBatch(const VoxelsToRecolorBatch& batch)
{
    // The lists run in parallel, so ArrayPositions needs at least as many entries as Colors. The
    // frame must exist.
    for (size_t i = 0; i < batch.Colors.size(); ++i)
    {
        const std::optional<Voxel> voxel = _currentFrame->GetVoxelAtArrayPosition(batch.ArrayPositions[i]);
        // A voxel can die between the planning and the recolouring. Writing Active over it would
        // bring it back.
        if (voxel && IsLive(*voxel))
            _currentFrame->SetVoxelAtArrayPosition(batch.ArrayPositions[i],
                                                   {VoxelState::Active, voxel->Value, batch.Colors[i].Bytes()});
    }
}

// Applies the batches without waiting for their time, in the same order as UpdateMe. If batch 0 is
// red and batch 1 blue on the same voxel, blue is written first and red remains.
void MechBodyPart::ApplyAllRecolorBatches()
{
    for (size_t i = _recolorBatches.size(); i-- > 0;)
        applyRecolorBatch(_recolorBatches[i]);
    _recolorBatches.clear();
}

void MechBodyPart::refreshMaterial()
{
    // Without both of these overrides the volume keeps the material it has.
    if (!_materialOverrideWhenTakingDamage || !_materialOverrideWhenNotTakingDamage)
        return;
    const Character* owner = GetOwner();
    std::shared_ptr<Material> material = _materialOverrideWhenNotTakingDamage;
    // The first match wins: taking damage, then a running death animation, which leaves the
    // material untouched, then speaking, then dead. A part without an owner counts as dead,
    // provided there is a material for that.
    if (IsAnyVoxelWaitingtoBeDestroyed())
        material = _materialOverrideWhenTakingDamage;
    else if (const ReplaceVoxelColorOnDeath* eyes = Find<ReplaceVoxelColorOnDeath>();
             eyes && eyes->IsPlayingDeathAnimation())
        return;
    else if (owner && owner->IsSpeaking() && _materialOverrideWhenSpeaking)
        material = _materialOverrideWhenSpeaking;
    else if (_materialOverrideWhenDead && !(owner && owner->IsAttachedAndAlive()))
        material = _materialOverrideWhenDead;
    // This runs every frame, so the volume is refreshed only when the material really changes.
    if (_volume->Material == material)
        return;
    _volume->Material = material;
    _volume->RefreshMaterial();
}

// A null argument keeps the override set earlier, so this cannot remove one. The new choice shows
// at the next refreshMaterial.
void MechBodyPart::SetMaterialOverrides(const std::shared_ptr<Material>& materialWhenNotTakingDamage,
                                        const std::shared_ptr<Material>& materialWhenTakingDamage,
                                        const std::shared_ptr<Material>& materialWhenSpeaking,
                                        const std::shared_ptr<Material>& materialWhenDead)
{
    auto replace = [](std::shared_ptr<Material>& old, const std::shared_ptr<Material>& material)
    {
        if (material)
            old = material;
    };
    replace(_materialOverrideWhenNotTakingDamage, materialWhenNotTakingDamage);
    replace(_materialOverrideWhenTakingDamage, materialWhenTakingDamage);
    replace(_materialOverrideWhenSpeaking, materialWhenSpeaking);
    replace(_materialOverrideWhenDead, materialWhenDead);
}

float MechBodyPart::getVoxelParticleSize()
{
    // A negative value means that the size has not been worked out yet.
    if (_voxelParticleSize >= 0)
        return _voxelParticleSize;
    // This fallback is not cached, so a later call can still find the real size.
    if (!_volume)
        return 0.1f;
    // Without an override this is the edge of a voxel in the world: size 0.1 at scale 2 gives 0.2.
    // It is kept, so the scale at the first successful call counts.
    return _voxelParticleSize =
               ParticleSizeOverride > 0 ? ParticleSizeOverride : _volume->VoxelSize * Self().WorldScale().X;
}

// Positions.

bool MechBodyPart::HasVoxelAtPosition(int arrayPosition) const
{
    const std::optional<Voxel> voxel =
        _currentFrame ? _currentFrame->GetVoxelAtArrayPosition(arrayPosition) : std::nullopt;
    // A dying voxel counts as gone.
    return voxel && IsLive(*voxel);
}

Vector3 MechBodyPart::GetVolumeWorldCenterPosition() const
{
    const Frame* frame = _currentFrame;
    // The middle of the grid, whether or not a voxel is there. Integer division picks index 2 for
    // a size of 5 and also for 4.
    return frame ? frame->GetVoxelWorldPosition(frame->XSize / 2, frame->YSize / 2, frame->ZSize / 2) : Position();
}

namespace
{
// Y is the outer loop, so the first living voxel found is in the lowest layer. Within that layer
// the smallest X wins, then the smallest Z.
std::optional<CubelithPoint> lowestVoxel(const Frame* frame)
{
    const VoxelGrid grid = frame ? frame->Grid() : VoxelGrid();
    for (int y = 0; y < grid.Size.Y; ++y)
        for (int x = 0; x < grid.Size.X; ++x)
            for (int z = 0; z < grid.Size.Z; ++z)
                if (IsLive(grid.At(x, y, z)))
                    return CubelithPoint(x, y, z);
    return {};
}
} // namespace

// Lowest along the part's own Y axis. If the part is tilted, another voxel may be lower in the
// world.
std::optional<Vector3> MechBodyPart::GetWorldPositionOfMinLocalY() const
{
    const std::optional<CubelithPoint> lowest = lowestVoxel(_currentFrame);
    return lowest ? std::optional(_currentFrame->GetVoxelWorldPosition(*lowest)) : std::nullopt;
}

std::optional<Vector3> MechBodyPart::GetLocalPositionOfMinLocalY() const
{
    const std::optional<CubelithPoint> lowest = lowestVoxel(_currentFrame);
    return lowest ? std::optional(_currentFrame->GetLocalPostion(lowest->X, lowest->Y, lowest->Z)) : std::nullopt;
}

int MechBodyPart::GetMinVoxelY() const
{
    const std::optional<CubelithPoint> lowest = lowestVoxel(_currentFrame);
    // Layers start at 0, so -1 cannot be mistaken for one.
    return lowest ? lowest->Y : -1;
}

// Searches the whole grid in voxel coordinates, so the target may lie outside it. For the target
// (2, 0, 0), a voxel at (0, 0, 0) with squared distance 4 beats one at (3, 3, 0) with 10. If no
// voxel is alive, a default point is returned, which the caller cannot tell from a hit.
CubelithPoint MechBodyPart::GetPositionWithVoxelClosestTo(const Frame& frame, const Vector3& worldPosition)
{
    const CubelithPoint target = frame.GetVoxelArrayPosition(worldPosition);
    const VoxelGrid grid = frame.Grid();
    CubelithPoint closest;
    double least = std::numeric_limits<double>::max(); // a distant target can have coordinates at the limit of int
    for (int x = 0; x < grid.Size.X; ++x)
        for (int y = 0; y < grid.Size.Y; ++y)
            for (int z = 0; z < grid.Size.Z; ++z)
            {
                // Converted before subtracting, since 1 - (-2147483648) would overflow an int.
                const double dx = double(x) - target.X, dy = double(y) - target.Y, dz = double(z) - target.Z;
                const double distance = dx * dx + dy * dy + dz * dz;
                // The strict comparison keeps the first of several equally near voxels. Testing
                // the distance first saves reading the grid for voxels that cannot win.
                if (distance < least && IsLive(grid.At(x, y, z)))
                    least = distance, closest = {x, y, z};
            }
    return closest;
}

// Needs a current frame; there is no check for one.
Vector3 MechBodyPart::GetClosestWorldPositionWithVoxelTo(const Vector3& targetWorldPosition) const
{
    return _currentFrame->GetVoxelWorldPosition(GetPositionWithVoxelClosestTo(*_currentFrame, targetWorldPosition));
}

// Takes a column of voxels for each contact with the parent. A contact at Y 4 with offset -3 and
// height 2 looks at Y 1 and 2. One at Y 5 in the same column looks at 2 and 3, so an index can
// appear twice in the result.
std::vector<int> MechBodyPart::GetArrayPositionsOfCubeWithYOffsetFromParentConnectors(int offsetYFromParentPositions,
                                                                                      int heightOfCube) const
{
    std::vector<int> positions;
    for (int index : ParentConnection.PositionsInChild)
        for (int i = 0; i < heightOfCube; ++i)
        {
            CubelithPoint at = _currentFrame->GetVoxelArrayPosition(index);
            at.Y += offsetYFromParentPositions + i;
            const std::optional<Voxel> voxel = _currentFrame->GetVoxelAtArrayPosition(at);
            if (voxel && voxel->Active())
                positions.push_back(_currentFrame->GetArrayIndex(at));
        }
    return positions;
}

// Rigid bodies and colliders.

Found<RigidBody> MechBodyPart::GetRigidbodyInParent()
{
    // A separate flag remembers that a search took place, so finding no body is cached as well.
    // Without a parent object nothing is cached, and the next call tries again.
    if (!_hasCachedParentRigidBody && Self().Parent())
    {
        _parentRigidbody = Self().Parent()->Find<RigidBody>();
        _hasCachedParentRigidBody = true;
    }
    return _parentRigidbody.Get();
}

void MechBodyPart::SetMeshColliderEnabled()
{
    if (_volume)
        _volume->ChangeCollisionMode(CollisionMode::MeshColliderConvex);
}

void MechBodyPart::SetMeshColliderEnabledAndNotTrigger()
{
    if (_volume)
        _volume->CollisionTrigger = false;
    SetMeshColliderEnabled();
}

// Structure.

std::vector<const BodyPartConnection*> MechBodyPart::GetChildrenBodyPartConnections() const
{
    // Severed children are included, so callers have to check for that themselves. The pointers
    // lead into the children and into _goneChildren, so they must not be kept while either can
    // change.
    std::vector<const BodyPartConnection*> connections;
    for (const Ref<MechBodyPart>& child : _childParts)
        if (child)
            connections.push_back(&child->ParentConnection);
    for (const GoneChild& gone : _goneChildren)
        connections.push_back(&gone.Connection);
    return connections;
}

void MechBodyPart::OnChildPartStarted(BodyPartConnection& newChildConnection)
{
    const Ref<MechBodyPart>& child = newChildConnection.ChildBodyPart;
    // The new part replaces the record of its predecessor. Otherwise the same joint would be
    // counted twice.
    std::erase_if(_goneChildren, [&](const GoneChild& gone) { return gone.ID == child->GetBodyPartID(); });
    for (Ref<MechBodyPart>& listed : _childParts)
        if (listed && listed->GetBodyPartID() == child->GetBodyPartID())
        {
            // Taking over the old entry keeps one child per ID, even if the old part still exists.
            listed = child;
            return;
        }
    _childParts.push_back(child);
}

// A child that is later destroyed no longer finds itself in the list, so it leaves no record in
// _goneChildren.
void MechBodyPart::forget(const MechBodyPart& child)
{
    std::erase_if(_childParts, [&](const Ref<MechBodyPart>& listed) { return listed == &child; });
}

MechBodyPart::LooseParts MechBodyPart::unseveredChildren() const
{
    LooseParts children;
    // The list can hold references to destroyed parts, and severed children stay in it, so both
    // are filtered out here.
    for (const Ref<MechBodyPart>& child : _childParts)
        if (child && !child->ParentConnection.HasBeenSevered())
            children.push_back(child);
    return children;
}

bool MechBodyPart::HasLostAllConnectionPointsToParent() const
{
    // Looks only at the child's side of the joint. Without a frame the severed flag alone decides,
    // and a root part has lost nothing.
    return ParentConnection.HasBeenSevered() ||
           (_currentFrame && !ParentConnection.HasAnyConnectionPointsInChildToParent(*_currentFrame));
}

// Climbs until a joint is severed or there is no parent. If an arm is cut from the torso, the arm
// is the root for itself and for its hand.
BaseBodyPart* MechBodyPart::GetRootParent()
{
    MechBodyPart* root = this;
    while (!root->ParentConnection.HasBeenSevered() && root->ParentConnection.ParentBodyPart)
        root = root->ParentConnection.ParentBodyPart;
    return root;
}

bool MechBodyPart::IsConnectedToRootParent(const BaseBodyPart* root) const
{
    // The cast is needed only because GetRootParent returns a mutable pointer. It changes nothing.
    return const_cast<MechBodyPart*>(this)->GetRootParent() == root;
}

bool MechBodyPart::HasConnectionToChildBodyPart(const MechBodyPart& child) const
{
    return std::any_of(_childParts.begin(), _childParts.end(),
                       [&](const Ref<MechBodyPart>& listed)
                       { return listed == &child && !child.ParentConnection.HasBeenSevered(); });
}

bool MechBodyPart::HasAnyConnectionToChildBodyParts() const { return !unseveredChildren().empty(); }

// Follows attached children down to the last ones, where the empty list ends the recursion. The
// flag of this part itself does not count.
bool MechBodyPart::HasArtificialRootInChildren() const
{
    const LooseParts children = unseveredChildren();
    return std::any_of(children.begin(), children.end(),
                       [](const Ref<MechBodyPart>& child)
                       { return child->IsArtificialRoot || child->HasArtificialRootInChildren(); });
}

// Goes by the object tree and not by _childParts: it searches below the other objects in the same
// slot, so severed parts there count too.
bool MechBodyPart::HasBodyPartsInChildren() const
{
    const Object* slot = Self().Parent();
    if (slot)
        for (const Object* object : slot->Children())
            if (object != &Self() && object->FindBelow<MechBodyPart>(Look::Everywhere))
                return true;
    return false;
}

bool MechBodyPart::IsAnyParentOrChildDisconnected() const
{
    // Records in _goneChildren come only from severed joints, so one of them is enough to make
    // this true.
    return ParentConnection.HasBeenSevered() ||
           std::ranges::any_of(GetChildrenBodyPartConnections(), &BodyPartConnection::HasBeenSevered);
}

// Checks the voxels on this side only. A severed child does not count as destroyed here while a
// living voxel remains at its joint.
bool MechBodyPart::AreAllChildConnectionsDestroyed() const
{
    const std::vector<const BodyPartConnection*> connections = GetChildrenBodyPartConnections();
    for (const BodyPartConnection* connection : connections)
        for (int index : connection->PositionsInParent)
            if (HasVoxelAtPosition(index))
                return false;
    // A part without any child joints has none to lose, so the answer is false.
    return !connections.empty();
}

// Armour.

bool MechBodyPart::CanApplyArmorPiece(const ArmorPiece& armorPiece) const
{
    // The piece must match both the type of the part and the name of the object above it. That
    // object is tested before its name is read.
    return !IsProtectedByArmor() && PartType == armorPiece.ShieldingBodyPart && Self().Parent() &&
           Self().Parent()->Name == armorPiece.GetBodyPartNameToApply() && !HasLostAllConnectionPointsToParent();
}

bool MechBodyPart::hasChildProtectingParentWithArmor() const
{
    return std::any_of(_childParts.begin(), _childParts.end(),
                       [](const Ref<MechBodyPart>& child) {
                           // Only direct children that are still attached count, not armour
                           // further down.
                           return child && !child->ParentConnection.HasBeenSevered() &&
                                  child->IsArmorProtectingParent();
                       });
}

// Selects by the same conditions as hasChildProtectingParentWithArmor, so the list is empty
// exactly when that returns false.
std::vector<BaseBodyPart*> MechBodyPart::getChildBodyPartsThatCouldTakeHitToArmor() const
{
    std::vector<BaseBodyPart*> children;
    for (const Ref<MechBodyPart>& child : unseveredChildren())
        if (child->IsArmorProtectingParent())
            children.push_back(child);
    return children;
}

} // namespace tarnwick
