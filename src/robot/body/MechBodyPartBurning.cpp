// Fire spreads from voxel to voxel, and across connections from part to part.
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireSoundManager.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/session/Session.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
// The six voxels that share a face with a voxel. In trySpreadFire and tryCatchFire each unharmed
// neighbour draws its own random number, so this order decides who gets which roll.
constexpr CubelithPoint spreadOrder[] = {{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, 1}, {0, 0, -1}};
constexpr CubelithPoint burnOrder[] = {{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};

/// True if the neighbours of this voxel stay connected without it, through the voxels around it. In that case nothing
/// comes off.
bool isSpare(const VoxelGrid& grid, const CubelithPoint& at)
{
    // A cube of 3×3×3 voxels with one bit each: x counts 1, y 3, z 9. The middle voxel is about to disappear.
    constexpr uint32_t beside = 1u << 12 | 1u << 14 | 1u << 10 | 1u << 16 | 1u << 4 | 1u << 22;
    // Masks for the shifts below: `left` has the bits with x = 0, `left << 2` those with x = 2,
    // `low` those with y = 0 and `low << 6` those with y = 2. Without them a step would wrap into
    // another row: bit 2 (x 2, y 0) shifted by 1 would land on bit 3 (x 0, y 1), which does not
    // touch it.
    constexpr uint32_t left = 0b001001001001001001001001001, low = 0b000000111000000111000000111;
    const CubelithPoint from(std::max(at.X - 1, 0), std::max(at.Y - 1, 0), std::max(at.Z - 1, 0)),
        to(std::min(at.X + 1, grid.Size.X - 1), std::min(at.Y + 1, grid.Size.Y - 1),
           std::min(at.Z + 1, grid.Size.Z - 1));
    uint32_t there = 0;
    for (int z = from.Z; z <= to.Z; ++z)
        for (int y = from.Y; y <= to.Y; ++y)
        {
            // At the edge of the frame, the voxel itself is read twice, which avoids a branch.
            const Voxel* row = &grid.At(0, y, z);
            const int bits = (IsLive(row[from.X]) & (from.X < at.X)) | IsLive(row[at.X]) << 1 |
                             (IsLive(row[to.X]) & (to.X > at.X)) << 2;
            // Moves the three bits of a row to their place in the cube. For the voxel at x + 1, y,
            // z - 1, `bits` has 4, shifted by 0 * 9 + 1 * 3, which sets bit 5.
            there |= static_cast<uint32_t>(bits) << ((z - at.Z + 1) * 9 + (y - at.Y + 1) * 3);
        }
    // Bit 13 is the voxel itself. If it stayed set, the flood would run through it and all
    // neighbours would seem connected.
    there &= ~(1u << 13);
    uint32_t reached = there & beside, before = 0;
    // Keeps only the lowest neighbour and floods from there until nothing new is reached. If bits
    // 10, 9 and 12 are set, it starts at 10, steps to 9 and then to 12, so both neighbours are
    // connected. Without bit 9 it never gets to 12. With no neighbours at all, the loop does not
    // run and the voxel counts as spare.
    for (reached &= ~reached + 1; reached != before;)
    {
        before = reached;
        // One step along x, y and z in both directions. z needs no mask: what leaves the cube
        // upwards is removed by `there`, which has no bits above 26, and what leaves it downwards
        // is shifted out.
        reached |= (reached & ~(left << 2)) << 1 | (reached & ~left) >> 1 | (reached & ~(low << 6)) << 3 |
                   (reached & ~low) >> 3 | reached << 9 | reached >> 9;
        reached &= there;
    }
    // A way around that leaves the cube is not noticed, so false only means that something might
    // come off. The caller then does the full search.
    return (there & beside & ~reached) == 0;
}

// False without a session and in single player, where nobody needs to be told about damage.
bool isNetworkedServer()
{
    const Session* session = App::Current().Find<Session>();
    return session && session->IsServer() && !session->IsSinglePlayer();
}
} // namespace

// Catching fire.

void MechBodyPart::TrySetOnFire(const Vector3& worldPosition, const FireSpreadDefinition* fireSpreadDefinition,
                                DamageSourceType damageSourceType)
{
    // If nothing is alive, the closest position is (0, 0, 0). tryCatchFire ignores it because
    // there is no unharmed voxel there.
    if (_currentFrame)
        TrySetOnFire(GetPositionWithVoxelClosestTo(*_currentFrame, worldPosition), fireSpreadDefinition,
                     damageSourceType);
}

void MechBodyPart::TrySetOnFire(int arrayPosition, const FireSpreadDefinition* fireSpreadDefinition,
                                DamageSourceType damageSourceType)
{
    if (_currentFrame && arrayPosition >= 0)
        TrySetOnFire(_currentFrame->GetVoxelArrayPosition(arrayPosition), fireSpreadDefinition, damageSourceType);
}

// The other overloads end here. The voxel is only queued; it starts to burn when
// disconnectPartsSetOnFire works through the queue.
void MechBodyPart::TrySetOnFire(const CubelithPoint& arrayPosition, const FireSpreadDefinition* fireSpreadDefinition,
                                DamageSourceType damageSourceType)
{
    if (!fireSpreadDefinition || !mayDamage({}, false))
        return;
    tryCatchFire(*_currentFrame, arrayPosition, *fireSpreadDefinition);
    _lastSourceOfFire = damageSourceType;
}

void MechBodyPart::ConsumeByFire(const FireSpreadDefinition* fireSpreadDefinition, DamageSourceType)
{
    if (!fireSpreadDefinition || !mayDamage({}, false))
        return;
    const VoxelGrid grid = _currentFrame->Grid();
    // No chance is involved here, unlike in tryCatchFire. Voxels that are already dying are left
    // out, so their remaining time does not change.
    for (int x = 0; x < grid.Size.X; ++x)
        for (int y = 0; y < grid.Size.Y; ++y)
            for (int z = 0; z < grid.Size.Z; ++z)
                if (unharmedAt(*_currentFrame, {x, y, z}))
                    _voxelsToSetOnFire.push_back(createNewVoxelBeingDestroyed(
                        {x, y, z}, fireSpreadDefinition, fireSpreadDefinition->StartSpreadProbability));
}

// A voxel next to two cut points gets two rolls and can be queued twice. That does no harm, as
// disconnectPartsSetOnFire skips the second entry.
void MechBodyPart::setFireIfNextTo(const Points& pointsCut, const FireSpreadDefinition& fireSpreadDefinition)
{
    if (!_currentFrame)
        return;
    for (const CubelithPoint& point : pointsCut)
        for (const CubelithPoint& way : spreadOrder)
            tryCatchFire(*_currentFrame, point + way, fireSpreadDefinition);
}

void MechBodyPart::tryCatchFire(Frame& frame, const CubelithPoint& point,
                                const FireSpreadDefinition& fireSpreadDefinition)
{
    if (!unharmedAt(frame, point))
        return;
    const float probability = fireSpreadDefinition.StartSpreadProbability;
    // A voxel that does not catch fire still gets a burn mark, as do its neighbours.
    if (Chance().Value() <= probability)
        _voxelsToSetOnFire.push_back(createNewVoxelBeingDestroyed(point, &fireSpreadDefinition, probability));
    else
        burnColorsAt(frame, point);
}

void MechBodyPart::trySpreadFire(Frame& frame, const CubelithPoint& point, const VoxelBeingDestroyed& from)
{
    if (!unharmedAt(frame, point))
        return;
    const FireSpreadDefinition& fire = *from.FireSpreadDefinition;
    // The multiplier affects the roll, but not what the new voxel inherits. With a drop-off of 0.1
    // and a minimum of 0.2, a fire of 0.4 passes on 0.3, then 0.2, and stays at 0.2 from there on.
    if (Chance().Value() <= from.ProbabilityOfSpread * _fireProbabilityMultiplier)
        _voxelsToSetOnFire.push_back(createNewVoxelBeingDestroyed(
            point, &fire,
            std::max(fire.MinSpreadProbability, from.ProbabilityOfSpread - fire.SpreadProbabilityDropOff)));
    else
        burnColorsAt(frame, point);
}

// Burn marks.

void MechBodyPart::burnColorsAt(Frame& frame, const CubelithPoint& point)
{
    const AttackManager* attacks = AttackManager::Instance();
    if (!attacks)
        return;
    tryBurnColorAt(frame, point, attacks->FireBurnColorMultiplier);
    tryBurnColorsAround(frame, point, attacks->FireBurnColorMultiplier);
}

void MechBodyPart::tryBurnColorsAround(Frame& frame, const CubelithPoint& point, float colorMultiplier)
{
    for (const CubelithPoint& way : burnOrder)
        tryBurnColorAt(frame, point + way, colorMultiplier);
}

void MechBodyPart::tryBurnColorAt(Frame& frame, const CubelithPoint& point, float colorMultiplier)
{
    const std::optional<Voxel> voxel = unharmedAt(frame, point);
    // An alpha below 255 marks a glowing voxel.
    if (!voxel || (IgnoreColorBurnForGlowingVoxels && voxel->Color.A < 255))
        return;
    // Halves are rounded to the nearest even number.
    auto burnt = [&](uint8_t part)
    { return static_cast<uint8_t>(std::clamp(std::lrint(static_cast<float>(part) * colorMultiplier), 0l, 255l)); };
    const Colour32 old = voxel->Color;
    // Alpha is kept, so a glowing voxel still glows when it is darker. The 0 keeps the voxel
    // alive; a 1 would make it a dying one.
    const Voxel dark{VoxelState::Active, 0, {burnt(old.R), burnt(old.G), burnt(old.B), old.A}};
    // Rounding can stop the darkening before black: with a multiplier of 0.8, 3 becomes 2, but 2
    // becomes 1.6 and is rounded to 2 again.
    if (*voxel != dark) // a voxel that has been burnt often cannot get any darker
        frame.SetVoxelAtArrayPosition(point, dark);
}

// Spreading.

void MechBodyPart::spreadFire(Frame& frame, const VoxelBeingDestroyed& from)
{
    if (!from.FireSpreadDefinition)
        return;
    for (const CubelithPoint& way : spreadOrder)
        trySpreadFire(frame, from.VoxelPoint + way, from);
    const int index = frame.GetArrayIndex(from.VoxelPoint);
    auto mayEnter = [&](const MechBodyPart& neighbour)
    {
        // During the immunity no random number is drawn. The roll comes before the check whether
        // the voxel touches the neighbour at all; spreadFireInto does that.
        return Time().Now > neighbour._timeToStopBeingImmuneToFireSpread &&
               Chance().Value() < from.ProbabilityOfSpread * _fireProbabilityMultiplier;
    };
    MechBodyPart* parent = ParentConnection.HasBeenSevered() ? nullptr : ParentConnection.ParentBodyPart.Get();
    if (parent && mayEnter(*parent))
        spreadFireInto(*parent, ParentConnection.PartnerInParent(index), from);
    for (const Ref<MechBodyPart>& child : _childParts)
        if (child && !child->ParentConnection.HasBeenSevered() && mayEnter(*child))
            spreadFireInto(*child, child->ParentConnection.PartnerInChild(index), from);
}

// Carries fire over a connection. `index` is a voxel of the neighbour, negative if the burning
// voxel does not touch it. The probability is passed on without the drop-off that applies within a
// part.
void MechBodyPart::spreadFireInto(MechBodyPart& neighbour, int index, const VoxelBeingDestroyed& from)
{
    constexpr double secondsOfImmunity = 2;
    if (index < 0 || !neighbour.HasVoxelAtPosition(index))
        return;
    if (neighbour.IsProtectedByArmor())
    {
        if (isNetworkedServer())
            MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(neighbour, GetOwner(),
                                                                                       Vector3::Up(), nullptr, false);
        // Armor takes the fire instead of the voxel. Without the immunity, the next burning voxel
        // at the seam could light the part as soon as its armor is gone.
        neighbour._timeToStopBeingImmuneToFireSpread = Time().Now + secondsOfImmunity;
        neighbour.DestroyArmor(Vector3::Up());
        return;
    }
    neighbour._voxelsToSetOnFire.push_back(createNewVoxelBeingDestroyed(
        neighbour._currentFrame->GetVoxelArrayPosition(index), from.FireSpreadDefinition, from.ProbabilityOfSpread));
    // The neighbour uses these for its own blow when pieces of it burn off, so the damage is still
    // credited to whoever started the fire.
    neighbour._lastFireDamageOrigin = _lastFireDamageOrigin;
    neighbour._lastSourceOfFire = _lastSourceOfFire;
}

// Turns the queued voxels into burning ones, tells the clients and detaches what they held.
// Clients run it too, for the voxels that the server sends them.
void MechBodyPart::disconnectPartsSetOnFire(Frame& frame)
{
    if (_voxelsToSetOnFire.empty())
        return;
    constexpr float longestDead = 7;
    const Voxel burning{VoxelState::Active, 1, AttackManager::Instance()->BodyOnFireColor.Bytes()};
    // Voxels that were cut off or destroyed since they caught fire no longer burn here.
    const size_t before = _voxelsToDestroy.size();
    bool mayComeApart = false;
    for (const VoxelBeingDestroyed& voxel : _voxelsToSetOnFire)
    {
        // This also drops duplicates: the first entry has made the voxel a dying one.
        if (!unharmedAt(frame, voxel.VoxelPoint))
            continue;
        trackVoxelToBeDestroyed(voxel);
        frame.SetVoxelAtArrayPosition(voxel.VoxelPoint, burning);
        // The voxel must be marked as burning before this check. Two voxels lit together can each
        // be spare only because of the other; this way the second is checked with the first
        // already gone.
        mayComeApart = mayComeApart || !isSpare(frame.Grid(), voxel.VoxelPoint) || isHoldingAlone(voxel.VoxelPoint);
    }
    _voxelsToSetOnFire.clear();
    // The voxels lit in this call, which were added at the end. This is a view into
    // _voxelsToDestroy, so it may only be used while that vector does not change.
    const auto lit = std::span(_voxelsToDestroy).subspan(before);
    if (lit.empty())
        return;
    // Sent before anything is detached, while the part still has its owner and id.
    if (const Character* owner = GetOwner();
        owner && isNetworkedServer() && (owner->IsAlive() || owner->HasBeenDeadLessThan(longestDead)))
    {
        MultiplayerDamageManager& match = *MultiplayerDamageManager::Instance();
        match.ScheduleVoxelsToSetOnFireEvent(owner->GetNetworkID(), _bodyPartID, {lit.begin(), lit.end()});
        match.NoteHit(*owner, _lastFireDamageOrigin);
    }
    // One sound per part: the handle is kept until tryFadeFireClip clears it.
    if (FireSoundManager* sounds = FireSoundManager::Instance(); sounds && !_onFireAudioClip)
        _onFireAudioClip = sounds->RequestStartIdleFlame(Self());
    const Vector3 barelyUp(0, 0.01f, 0);
    const Blow blow{_lastDamagedByAttackID, _lastFireDamageOrigin, _lastSourceOfFire};
    // The search for islands costs more than everything else here, and usually there cannot be any new ones.
    Points points;
    if (mayComeApart)
        for (const VoxelBeingDestroyed& voxel : lit)
            points.push_back(voxel.VoxelPoint);
    const LooseParts loose = disconnectSegmentsAfterCut(points, blow, barelyUp, false);
    if (loose.empty())
        return;
    if (SoundSource* pop = AudioManager::Instance()->PlayAt("FirePop", Position(), 0.7f))
        pop->Pitch = Chance().Float(0.85f, 1.15f);
    frame.SkipAheadToNextMinWaitBetweenchunks();
}

// Complements isSpare, which only looks at voxels of this part: a voxel can be spare here and
// still be the only one that holds a child or the parent. Contacts further away are not searched,
// so true only means that the full search is needed.
bool MechBodyPart::isHoldingAlone(const CubelithPoint& point) const
{
    const Frame& frame = *_currentFrame;
    /// `partner` returns the index of the other part's voxel that a voxel touches; negative if there is none.
    auto holdsAlone = [&](const MechBodyPart* other, auto&& partner)
    {
        if (!other || partner(frame.GetArrayIndex(point)) < 0)
            return false;
        return std::none_of(std::begin(spreadOrder), std::end(spreadOrder),
                            [&](const CubelithPoint& way)
                            {
                                // unharmedAt comes first because it rejects points outside the
                                // frame, for which there is no valid index.
                                const int there =
                                    unharmedAt(frame, point + way) ? partner(frame.GetArrayIndex(point + way)) : -1;
                                return there >= 0 && other->HasVoxelAtPosition(there);
                            });
    };
    return holdsAlone(ParentConnection.ParentBodyPart,
                      [&](int index) { return ParentConnection.PartnerInParent(index); }) ||
           std::any_of(
               _childParts.begin(), _childParts.end(),
               [&](const Ref<MechBodyPart>& child)
               { return holdsAlone(child, [&](int index) { return child->ParentConnection.PartnerInChild(index); }); });
}

void MechBodyPart::tryFadeFireClip()
{
    if (SoundSource* flame = _onFireAudioClip ? _onFireAudioClip->Get() : nullptr)
        flame->FadeOut(0.6);
    // Cleared even if the sound itself is already gone, so that the next fire requests a new one.
    _onFireAudioClip = nullptr;
}

// Applies voxels that the server has set on fire. There are no rolls, as the server has already
// made them.
void MechBodyPart::ProcessFireSpreadNetworkEvent(const std::vector<VoxelBeingDestroyed>& newFireVoxels)
{
    if (!_currentFrame)
        return;
    const AttackManager* attacks = AttackManager::Instance();
    Points burning, gone;
    for (const VoxelBeingDestroyed& voxel : newFireVoxels)
    {
        const CubelithPoint& at = voxel.VoxelPoint;
        if (!attacks || !_currentFrame->Grid().Contains(at.X, at.Y, at.Z))
            continue;
        burning.push_back(at);
        // Voxels that are already lost here are queued as well, but disconnectPartsSetOnFire skips
        // them and does not search around them. They are collected for a search of their own.
        if (!unharmedAt(*_currentFrame, at))
            gone.push_back(at);
        _voxelsToSetOnFire.push_back(voxel);
        // Only the neighbours are darkened, since the voxel itself gets the colour of burning
        // voxels.
        tryBurnColorsAround(*_currentFrame, at, attacks->FireBurnColorMultiplier);
    }
    // The server has now lost these voxels too, so they must not count as claimed any more when
    // asServerSees restores claimed voxels.
    forgetClaimed(burning);
    // Done immediately and not in the next update: what comes off depends on the order of all damage, and the server
    // determines that order.
    if (attacks)
        asServerSees({_lastDamagedByAttackID},
                     [&]
                     {
                         disconnectPartsSetOnFire(*_currentFrame);
                         if (!gone.empty()) // lost by a claim; what they held on the server falls off here too
                             disconnectSegmentsAfterCut(
                                 gone, {_lastDamagedByAttackID, _lastFireDamageOrigin, _lastSourceOfFire}, Vector3(),
                                 false);
                     });
}

} // namespace tarnwick
