// Blows by hammers.
#include "core/foundation/Singleton.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/VoxelCrack.h"
#include "robot/character/Character.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

void MechBodyPart::CrackVolumeAround(const Vector3& impactCenterPointPosition, const Vector3& impactDirection,
                                     const Blow& blow, int numPieces, const FireSpreadDefinition* fireSpreadDefinition,
                                     int environmentMeleeAreaID, std::optional<CubelithPoint> closestPoint)
{
    // In other modes, the victim's client and the server would both crack it, each into different pieces.
    const bool mayClientsCrack = GameModeManager::IsCoop();
    if (!mayDamage(blow, mayClientsCrack))
        return;
    Frame& frame = *_currentFrame;
    const CubelithPoint from =
        closestPoint ? *closestPoint : GetPositionWithVoxelClosestTo(frame, impactCenterPointPosition);
    const Session* session = App::Current().Find<Session>();
    std::vector<Voxel> before;
    const int destroyedBefore = _numDestroyedOrSeparatedVoxels;
    std::vector<int32_t> lived;
    std::optional<Hold<HammerImpactClientEvent>> claimed;
    const Character* owner = attachedOwner();
    if (owner && session && session->IsRunning() && !session->IsSinglePlayer())
    {
        auto describe = [&](auto& event)
        {
            event.BodyPartName = _bodyPartID.Name;
            event.BodyPartType = _bodyPartID.Type;
            event.OwnerID = owner->GetNetworkID();
            event.AttackID = blow.AttackID;
            event.ImpactDirection = impactDirection;
            event.DamageOriginID = blow.DamageOrigin ? blow.DamageOrigin->GetNetworkID() : NetworkId();
            event.NumPieces = numPieces;
            event.ImpactPointX = from.X;
            event.ImpactPointY = from.Y;
            event.ImpactPointZ = from.Z;
            event.FireType = fireSpreadDefinition ? fireSpreadDefinition->FireType : FireType::None;
            event.VFXImpactPosition = Position();
            event.EnvironmentMeleeAreaID = environmentMeleeAreaID;
            event.DamageSourceType = blow.DamageSourceType;
        };
        if (session->IsServer())
        {
            MultiplayerDamageManager::Instance()->SendFireNow();
            auto event = HammerImpactEvent::Create(GlobalTargets::AllClients);
            describe(*event);
            event->Send();
        }
        else
        {
            MultiplayerDamageManager& match = *MultiplayerDamageManager::Instance();
            auto claim = HammerImpactClientEvent::Create(GlobalTargets::OnlyServer);
            describe(*claim);
            claim->ClientEventID = match.GetRandomClientEventID();
            before = frame.Voxels;
            lived = GetLivingVoxels();
            match.TrackClientHammerEventWaitingToBeProcessed(*claim);
            claim->Send();
            claimed = claim;
        }
    }
    std::vector<Claimed> earlier = std::exchange(_claimed, {}); // the server processes these before this one
    const bool goesOn = crackVolumeAround(frame, from, impactDirection, blow, numPieces, fireSpreadDefinition);
    _claimed.insert(_claimed.begin(), std::make_move_iterator(earlier.begin()), std::make_move_iterator(earlier.end()));
    if (claimed)
    {
        rememberClaim((*claimed)->ClientEventID, before, destroyedBefore);
        MultiplayerDamageManager::Instance()->RememberHammerBlow(**claimed, lived);
    }
    if (MechBodyPart* parent = goesOn ? ParentConnection.ParentBodyPart.Get() : nullptr)
        parent->CrackVolumeAround(impactCenterPointPosition, impactDirection, blow, numPieces, fireSpreadDefinition,
                                  environmentMeleeAreaID,
                                  GetPositionWithVoxelClosestTo(*parent->_currentFrame, impactCenterPointPosition));
}

bool MechBodyPart::crackVolumeAround(Frame& frame, const CubelithPoint& closestPoint, const Vector3& impactDirection,
                                     const Blow& blow, int numPieces, const FireSpreadDefinition* fireSpreadDefinition)
{
    // Uses the voxels as they are on the peer that calculates the blow.
    std::vector<Voxel> voxels;
    Points claimed;
    int destroyed = _numDestroyedOrSeparatedVoxels;
    if (!_claimed.empty())
        voxels = frame.Voxels;
    for (const Claimed& claim : _claimed)
    {
        destroyed -= claim.Destroyed;
        for (size_t index : claim.Voxels)
        {
            voxels[index] = {VoxelState::Active, Voxel::UsualValue, voxels[index].Color};
            claimed.push_back(frame.GetVoxelArrayPosition(static_cast<int>(index)));
        }
    }
    const VoxelGrid grid = voxels.empty() ? frame.Grid() : VoxelGrid{voxels.data(), frame.Size()};

    CubelithPoint firstPoint = closestPoint;
    if (ReduceHammerDamage && !ParentConnection.HasBeenSevered() && destroyed == 0)
        for (int index : ParentConnection.PositionsInChild)
            if (static_cast<size_t>(index) < frame.Voxels.size() && IsLive(grid.Voxels[index]))
            {
                firstPoint = frame.GetVoxelArrayPosition(index);
                break;
            }
    // The voxel that a client has hit may already be gone on the server. The client then claims the voxels that the
    // blow has destroyed there.
    if (!grid.Contains(firstPoint.X, firstPoint.Y, firstPoint.Z) ||
        !IsLive(grid.At(firstPoint.X, firstPoint.Y, firstPoint.Z)))
        return false;
    VoxelCrack crack(grid);
    crack.Grow(firstPoint, numPieces, ReduceHammerDamage);
    ++_numTimesCut;

    constexpr size_t seamStep = 10, mostParticles = 20;
    std::vector<Points> islands;
    for (const ExpandingVoxelGroup& piece : crack.Pieces)
    {
        islands.push_back(piece.GetPositionsExpandedTo());
        const Points& seam = piece.GetPositionsNextToNeighbours();
        for (size_t i = 0; i < seam.size() && i < seamStep * mostParticles; i += seamStep)
            VoxelParticleSystem::SpawnSingle(frame.GetVoxelWorldPosition(seam[i]),
                                             frame.GetVoxelAtArrayPosition(seam[i])->Color, getVoxelParticleSize(),
                                             impactDirection * 7 + Chance().Vector(-Vector3::One(), Vector3::One()));
    }
    const LooseParts loose = disconnectSegmentsAfterCut(islands, blow, impactDirection, true);
    if (!claimed.empty()) // voxels that are gone here may have connected a piece
        disconnectSegmentsAfterCut(claimed, blow, impactDirection, true);
    if (fireSpreadDefinition)
    {
        for (const Points& island : islands)
            for (size_t i = 0; i < island.size() && static_cast<int>(i) < fireSpreadDefinition->ImpactVoxelCount; ++i)
            {
                for (const Ref<MechBodyPart>& part : loose)
                    if (part && AdaptivePerformanceManager::Instance()->ShouldSetFireToGarbageFromWeaponImpact(
                                    part, blow.DamageOrigin, blow.DamageSourceType))
                        part->TrySetOnFire(island[i], fireSpreadDefinition, blow.DamageSourceType);
                TrySetOnFire(island[i], fireSpreadDefinition, blow.DamageSourceType);
            }
        _lastFireDamageOrigin = blow.DamageOrigin;
        _lastSourceOfFire = blow.DamageSourceType;
    }
    const MechBodyPart* parent = ParentConnection.ParentBodyPart;
    return (crack.HadSmallPieces || !IsAnyParentOrChildDisconnected()) && !DisableHammerPropagation &&
           !ParentConnection.HasBeenSevered() && parent && parent->_currentFrame &&
           parent->_lastDamagedByAttackID != blow.AttackID;
}

// Claims.

bool MechBodyPart::mustClaim()
{
    const Session* session = App::Current().Find<Session>();
    return session && session->IsRunning() && !session->IsServer();
}

void MechBodyPart::rememberClaim(int clientEventID, const std::vector<Voxel>& before, int destroyedBefore)
{
    Claimed claim{clientEventID, {}, _numDestroyedOrSeparatedVoxels - destroyedBefore};
    const std::vector<Voxel>& now = _currentFrame->Voxels;
    for (size_t i = 0; i < now.size() && i < before.size(); ++i)
        if (IsLive(before[i]) && !IsLive(now[i]))
            claim.Voxels.push_back(i);
    _claimed.push_back(std::move(claim));
}

void MechBodyPart::forgetClaimed(const Points& points)
{
    for (Claimed& claim : _claimed)
        for (const CubelithPoint& point : points)
            claim.Destroyed -=
                static_cast<int>(std::erase(claim.Voxels, static_cast<size_t>(_currentFrame->GetArrayIndex(point))));
}

void MechBodyPart::asServerSees(const Blow& blow, const std::function<void()>& apply)
{
    struct Wound
    {
        Ref<MechBodyPart> Part;
        Points Voxels;
        std::vector<Voxel> Now;
    };
    std::vector<Wound> wounds;
    const auto heal = [&](MechBodyPart& part)
    {
        Wound wound{part, {}, {}};
        for (const Claimed& claim : part._claimed)
            for (size_t index : claim.Voxels)
            {
                Voxel& voxel = part._currentFrame->Voxels.Own()[index];
                wound.Voxels.push_back(part._currentFrame->GetVoxelArrayPosition(static_cast<int>(index)));
                wound.Now.push_back(voxel);
                voxel = {VoxelState::Active, Voxel::UsualValue, voxel.Color};
            }
        if (!wound.Voxels.empty())
            wounds.push_back(std::move(wound));
    };
    if (IsConnectedToParent() && ParentConnection.ParentBodyPart)
        heal(*ParentConnection.ParentBodyPart);
    for (const Ref<MechBodyPart>& child : unseveredChildren())
        heal(*child);
    apply();
    for (const Wound& wound : wounds)
        if (wound.Part)
        {
            Frame& frame = *wound.Part->_currentFrame;
            for (size_t i = wound.Now.size(); i-- > 0;)
                frame.Voxels.Own()[static_cast<size_t>(frame.GetArrayIndex(wound.Voxels[i]))] = wound.Now[i];
            // On the server, voxels that are gone here may have held a piece of a child. It falls off together with the
            // claimed damage. No piece of the parent hangs on this part. Another search there would also find pieces
            // that the server has left on, and could kill the robot on this peer only.
            if (wound.Part->GetOwner() != GetOwner())
                continue;
            const bool isChild = wound.Part->ParentConnection.ParentBodyPart == this;
            const std::vector<Voxel> before = frame.Voxels;
            const int destroyedBefore = wound.Part->_numDestroyedOrSeparatedVoxels;
            wound.Part->disconnectSegmentsAfterCut(isChild ? wound.Voxels : Points(), blow, Vector3(), false);
            if (!wound.Part->_claimed.empty())
                wound.Part->rememberClaim(wound.Part->_claimed.back().ClientEventID, before, destroyedBefore);
        }
}

void MechBodyPart::OnClaimAnswered(int clientEventID)
{
    std::erase_if(_claimed, [&](const Claimed& claim) { return claim.ClientEventID == clientEventID; });
}

void MechBodyPart::ExpectLoss(int clientEventID, const std::vector<int32_t>& voxels)
{
    Claimed claim{clientEventID, {}, 0};
    for (int32_t voxel : voxels) // skips those that the server has since lost to other damage
        if (std::ranges::any_of(_claimed, [index = static_cast<size_t>(voxel)](const Claimed& earlier)
                                { return std::ranges::count(earlier.Voxels, index) > 0; }))
            claim.Voxels.push_back(static_cast<size_t>(voxel));
    claim.Destroyed = static_cast<int>(claim.Voxels.size());
    _claimed.push_back(std::move(claim));
}

std::vector<int32_t> MechBodyPart::GetLivingVoxels() const
{
    std::vector<int32_t> living;
    for (size_t i = 0; _currentFrame && i < _currentFrame->Voxels.size(); ++i)
        if (IsLive(_currentFrame->Voxels[i]))
            living.push_back(static_cast<int32_t>(i));
    return living;
}

void MechBodyPart::Lose(const std::vector<int32_t>& voxels, const Blow& blow, const Vector3& impactDirection)
{
    const Vector3 centre = GetVolumeWorldCenterPosition();
    Points told, lost;
    for (int32_t index : voxels)
        if (_currentFrame->GetVoxelAtArrayPosition(index))
        {
            told.push_back(_currentFrame->GetVoxelArrayPosition(index));
            tryDestroyVoxel(*_currentFrame, told.back(), centre, impactDirection, lost, nullptr);
        }
    forgetClaimed(told);
    // If the server has lost nothing more than this peer, nothing more comes off here either. Another search would also
    // find pieces that the server has left on, and could kill the robot on this peer only.
    if (lost.empty())
        return;
    asServerSees(blow, [&] { disconnectSegmentsAfterCut(told, blow, impactDirection, false); });
    _currentFrame->UpdateChunks();
}

} // namespace tarnwick
