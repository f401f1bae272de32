// Hammers.
#include "core/foundation/Singleton.h"
#include "engine/session/Session.h"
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
    if (!mayDamage(blow, true))
        return;
    Frame& frame = *_currentFrame;
    const CubelithPoint from =
        closestPoint ? *closestPoint : GetPositionWithVoxelClosestTo(frame, impactCenterPointPosition);
    const Session* session = App::Current().Find<Session>();
    if (const Character* owner = attachedOwner();
        owner && session && session->IsRunning() && !session->IsSinglePlayer())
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
            match.TrackClientHammerEventWaitingToBeProcessed(*claim);
            claim->Send();
        }
    }
    crackVolumeAround(frame, from, impactCenterPointPosition, impactDirection, blow, numPieces, fireSpreadDefinition,
                      environmentMeleeAreaID);
}

void MechBodyPart::crackVolumeAround(Frame& frame, const CubelithPoint& closestPoint,
                                     const Vector3& impactCenterPointPosition, const Vector3& impactDirection,
                                     const Blow& blow, int numPieces, const FireSpreadDefinition* fireSpreadDefinition,
                                     int environmentMeleeAreaID)
{
    CubelithPoint firstPoint = closestPoint;
    if (ReduceHammerDamage && !ParentConnection.HasBeenSevered() && _numDestroyedOrSeparatedVoxels == 0)
        for (int index : ParentConnection.PositionsInChild)
            if (HasVoxelAtPosition(index))
            {
                firstPoint = frame.GetVoxelArrayPosition(index);
                break;
            }
    if (!frame.Grid().Contains(firstPoint.X, firstPoint.Y, firstPoint.Z))
        return;
    VoxelCrack crack(frame);
    crack.Grow(firstPoint, numPieces, ReduceHammerDamage);
    ++_numTimesCut;

    constexpr size_t seamStep = 10, mostParticles = 20;
    std::vector<Points> islands;
    for (const VoxelCrack::Piece& piece : crack.Pieces)
    {
        islands.push_back(piece.Positions);
        for (size_t i = 0; i < piece.Seam.size() && i < seamStep * mostParticles; i += seamStep)
            VoxelParticleSystem::SpawnSingle(
                frame.GetVoxelWorldPosition(piece.Seam[i]), frame.GetVoxelAtArrayPosition(piece.Seam[i])->Color,
                getVoxelParticleSize(), impactDirection * 7 + Chance().Vector(-Vector3::One(), Vector3::One()));
    }
    const LooseParts loose = disconnectSegmentsAfterCut(islands, blow, impactDirection, true);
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
    MechBodyPart* parent = ParentConnection.ParentBodyPart;
    if ((crack.HadSmallPieces || !IsAnyParentOrChildDisconnected()) && !DisableHammerPropagation &&
        !ParentConnection.HasBeenSevered() && parent && parent->_currentFrame &&
        parent->_lastDamagedByAttackID != blow.AttackID)
        parent->CrackVolumeAround(impactCenterPointPosition, impactDirection, blow, numPieces, fireSpreadDefinition,
                                  environmentMeleeAreaID,
                                  GetPositionWithVoxelClosestTo(*parent->_currentFrame, impactCenterPointPosition));
}

} // namespace tarnwick
