// Applies damage that another peer has calculated, without checking its decisions.
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/NonMovingHammerMeleeArea.h"
#include "flow/LevelManager.h"
#include "net/schema/DamageEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
// Null stands for damage without fire; it is also the answer when there is no FireManager.
const FireSpreadDefinition* fireOf(FireType type)
{
    const FireManager* fires = FireManager::Instance();
    return fires ? fires->GetFireSpreadDefinition(type) : nullptr;
}

// The callers ask this as the last condition before playing a sound, so it is reached only for a
// blow that has something to play it.
bool isHeard(const Blow& blow, const MechBodyPart& part)
{
    return AttackManager::Instance()->IsFirstReportOfHit(blow, part.GetOwner());
}
} // namespace

// The event names voxels by their index in the frame. Without a frame or a token nothing happens,
// and an index outside the frame is skipped.
void MechBodyPart::ProcessDamageEvent(const BodyPartDamageEvent& damageEvent)
{
    const auto token = damageEvent.VoxelPositionsToken.Get();
    if (!_currentFrame || !token)
        return;
    Frame& frame = *_currentFrame;
    const Vector3 centre = GetVolumeWorldCenterPosition(), impactDirection = damageEvent.ImpactDirection;
    const FireSpreadDefinition* fire = fireOf(damageEvent.FireType.As<FireType>());
    Points pointsCut;
    for (int32_t index : token->VoxelPositions)
    {
        const std::optional<Voxel> voxel = frame.GetVoxelAtArrayPosition(index);
        if (!voxel)
            continue;
        const CubelithPoint point = frame.GetVoxelArrayPosition(index);
        // Added before the state is checked, so voxels that are already gone still count as part
        // of the cut. If indices 5 and 9 arrive and 9 is no longer active, only 5 is destroyed
        // here, but the search for loose segments starts around both.
        pointsCut.push_back(point);
        if (!voxel->Active())
            continue; // something else has destroyed it in the meantime
        destroyVoxelAtPositionFromCut(frame, point, *voxel, frame.GetLocalPostion(point.X, point.Y, point.Z), centre,
                                      impactDirection, fire);
    }
    forgetClaimed(pointsCut);
    Character* attacker = CharacterTracker::Instance()->GetCharacterWithNetworkID(damageEvent.DamageOriginID);
    const Blow blow{damageEvent.AttackID, attacker, damageEvent.DamageSourceType.As<DamageSourceType>()};
    // The listed sources play a general cut sound at this part. For the rest the sound comes from
    // the attacker's weapon, which needs a FirstPersonMover and cutting damage.
    switch (blow.DamageSourceType)
    {
    case DamageSourceType::Arrow:
    case DamageSourceType::SawBlade:
    case DamageSourceType::SpikeTrap:
    case DamageSourceType::DeflectedArrow:
        if (isHeard(blow, *this))
            AttackManager::Instance()->PlayCutDamageSoundForNewtworkCutEvent(fire != nullptr, Self());
        break;
    default:
        if (auto* wielder = dynamic_cast<FirstPersonMover*>(attacker);
            wielder && damageEvent.IsCuttingDamage && isHeard(blow, *this))
            wielder->TryPlayImpactSoundForCurrentWeapon(blow.AttackID, *this);
    }
    // Filled inside the callback and read by the fire loop at the end, so asServerSees has to run
    // the callback before it returns.
    LooseParts loose;
    asServerSees(
        blow,
        [&] { loose = disconnectSegmentsAfterCut(pointsCut, blow, impactDirection.Unit(), damageEvent.KnockBack); });
    // disconnectSegmentsAfterCut refreshes the chunks only if something came loose; this call also
    // covers a cut that detaches nothing.
    frame.UpdateChunks();
    if (!fire || !damageEvent.IsCuttingDamage)
        return;
    _lastFireDamageOrigin = attacker;
    _lastSourceOfFire = blow.DamageSourceType;
    // Fire is carried over to the pieces that came off beside the cut. A reference may be empty by
    // now, hence the check.
    for (const Ref<MechBodyPart>& part : loose)
        if (part)
            part->setFireIfNextTo(pointsCut, *fire);
}

// An impact point outside the grid is dropped before anything is heard or cracked. Sounds come
// before the check for claimed voxels, so an impact that is not cracked here can still be heard.
void MechBodyPart::ProcessHammerImpactEvent(const HammerImpactEvent& hammerImpactEvent)
{
    const HammerImpactEvent& event = hammerImpactEvent;
    const CubelithPoint from(event.ImpactPointX, event.ImpactPointY, event.ImpactPointZ);
    if (!_currentFrame || !_currentFrame->Grid().Contains(from.X, from.Y, from.Z))
        return;
    Character* attacker = CharacterTracker::Instance()->GetCharacterWithNetworkID(event.DamageOriginID);
    const Blow blow{event.AttackID, attacker, event.DamageSourceType.As<DamageSourceType>()};
    // -1 means that no hammer of the level is involved, and the attacker's weapon makes the sound
    // instead. For a level hammer the visual effect appears only if its sound was played.
    if (event.EnvironmentMeleeAreaID != -1)
    {
        auto* hammer = dynamic_cast<NonMovingHammerMeleeArea*>(
            LevelManager::Instance()->GetNonMovingMeleeImpactAreaWithID(event.EnvironmentMeleeAreaID));
        if (hammer && isHeard(blow, *this) && hammer->TryPlayImpactSoundForAttackID(event.AttackID, *this, GetOwner()))
            hammer->TryCreateImpactVFX(event.VFXImpactPosition);
    }
    else if (auto* wielder = dynamic_cast<FirstPersonMover*>(attacker); wielder && isHeard(blow, *this))
        wielder->TryPlayImpactSoundForCurrentWeapon(event.AttackID, *this);
    if (event.OriginatedOnClient && !_claimed.empty())
        return; // it would crack differently here; the server sends the lost voxels separately
    asServerSees(blow,
                 [&]
                 {
                     crackVolumeAround(*_currentFrame, from, event.ImpactDirection, blow, event.NumPieces,
                                       fireOf(event.FireType.As<FireType>()));
                 });
}

// Returns the indices of voxels that are neither Inactive nor live, in ascending order, in the
// form that LoseSilently takes. Without a frame the list is empty.
std::vector<int32_t> MechBodyPart::GetLostVoxels() const
{
    std::vector<int32_t> lost;
    for (size_t i = 0; _currentFrame && i < _currentFrame->Voxels.size(); ++i)
        if (const Voxel& voxel = _currentFrame->Voxels[i]; voxel.State != VoxelState::Inactive && !IsLive(voxel))
            lost.push_back(static_cast<int32_t>(i));
    return lost;
}

// Hides voxels and cut-off children without sound, debris or new objects. Only active voxels are
// counted, so a repeated index counts once: for 7, 7 the second pass finds the voxel already
// hidden. The part itself is only reported if it has lost its parent, whereas loose children are
// hidden together with their descendants. A current frame is required.
std::vector<Ref<MechBodyPart>> MechBodyPart::LoseSilently(const std::vector<int32_t>& voxels)
{
    Frame& frame = *_currentFrame;
    for (int32_t index : voxels)
        if (const std::optional<Voxel> voxel = frame.GetVoxelAtArrayPosition(index); voxel && voxel->Active())
        {
            frame.SetVoxelStateAtArrayPosition(frame.GetVoxelArrayPosition(index), VoxelState::Hidden);
            ++_numDestroyedOrSeparatedVoxels;
        }
    frame.UpdateChunks();
    LooseParts lost;
    if (HasLostAllConnectionPointsToParent())
        lost.emplace_back(*this);
    for (const Ref<MechBodyPart>& child : unseveredChildren())
        if (child->ParentConnection.AreAllConnenctionPointsInParentDestroyed(frame))
        {
            lost.push_back(child);
            const LooseParts descendants = silentlyHideChildBodyParts({child});
            lost.insert(lost.end(), descendants.begin(), descendants.end());
        }
    return lost;
}

// Changes voxel states only: it does not look for loose parts or refresh the chunks. It needs a
// current frame.
void MechBodyPart::ApplyDamage(const std::vector<CubelithPoint>& points)
{
    for (const CubelithPoint& point : points)
        _currentFrame->SetVoxelStateAtArrayPosition(point, VoxelState::Hidden);
}

} // namespace tarnwick
