// Cuts by blades, stabs by points, and the dying voxels that they leave.
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "core/util/PhysicsManager.h"
#include "engine/session/Session.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

namespace
{
/// The section of a path that is inside a box. The whole path goes from 0 to 1, and the parts outside are clipped off.
struct Stretch
{
    float First = 0, Last = 1;

    /// Clips a straight path on one axis.
    void Clip(float from, float along, float low, float high)
    {
        if (along == 0)
        {
            if (from < low || from > high)
                Last = -1;
            return;
        }
        const float one = (low - from) / along, other = (high - from) / along;
        First = std::max(First, std::min(one, other));
        Last = std::min(Last, std::max(one, other));
    }
    /// The first and last of `count` steps, with one more on either side to make up for rounding.
    std::pair<int, int> Steps(int count) const
    {
        if (First > Last)
            return {0, -1};
        const float all = static_cast<float>(count);
        return {std::max(0, static_cast<int>(First * all) - 1), std::min(count, static_cast<int>(Last * all) + 2)};
    }
};

/// When an edge whose ends move in straight lines can touch the box. It cannot while both ends are beyond the same
/// side.
Stretch clipRows(const Vector3& from1, const Vector3& way1, const Vector3& from2, const Vector3& way2,
                 const Vector3& low, const Vector3& high)
{
    Stretch rows;
    for (bool goesOn = true; std::exchange(goesOn, false) && rows.First <= rows.Last;)
        for (float Vector3::*axis : {&Vector3::X, &Vector3::Y, &Vector3::Z})
            for (const bool isAbove : {false, true})
            {
                const float wall = isAbove ? high.*axis : low.*axis, outwards = isAbove ? 1.0f : -1.0f;
                Stretch beyond;
                for (const auto& [from, way] : {std::pair(from1.*axis, way1.*axis), {from2.*axis, way2.*axis}})
                    beyond.Clip(outwards * (from - wall), outwards * way, 0, std::numeric_limits<float>::infinity());
                if (beyond.First > beyond.Last)
                    continue;
                if (beyond.First <= rows.First && beyond.Last > rows.First)
                    rows.First = beyond.Last >= 1 ? 2 : beyond.Last, goesOn = true;
                else if (beyond.Last >= rows.Last && beyond.First < rows.Last)
                    rows.Last = beyond.First, goesOn = true;
            }
    return rows;
}

/// Calls `touch` with points on the surface that an edge swept, at most `step` apart, until it returns false. The
/// points are in the frame's local space. Points far outside its voxels are skipped.
template <class Touch>
void sweep(const Frame& frame, const SweptEdge& edge, float step, Touch&& touch)
{
    const Matrix toLocal = frame.Self().ToWorld().Inverse();
    const Vector3 last1 = toLocal.Point(edge.Last1), last2 = toLocal.Point(edge.Last2);
    const Vector3 way1 = toLocal.Point(edge.New1) - last1, way2 = toLocal.Point(edge.New2) - last2;
    const float longest = std::max(way1.Length(), way2.Length());
    constexpr float beyondReason = 1000; // a blade that was moved elsewhere cuts nothing on the way
    if (!(longest > 0) || !(longest < beyondReason) || !((last2 - last1).Length() < beyondReason))
        return;
    const float voxel = frame.ParentVolume->VoxelSize;
    const Vector3 low = Vector3::One() * -voxel, high = frame.Size().ToVector3() * voxel;
    const int rows = static_cast<int>(std::ceil(longest / step));
    const auto [firstRow, lastRow] = clipRows(last1, way1, last2, way2, low, high).Steps(rows);
    for (int i = firstRow; i <= lastRow; ++i)
    {
        const float t = static_cast<float>(i) / static_cast<float>(rows);
        const Vector3 from = last1 + way1 * t, along = last2 + way2 * t - from;
        const int columns = static_cast<int>(std::ceil(along.Length() / step));
        Stretch inside;
        for (float Vector3::*axis : {&Vector3::X, &Vector3::Y, &Vector3::Z})
            inside.Clip(from.*axis, along.*axis, low.*axis, high.*axis);
        const auto [first, last] = inside.Steps(columns);
        for (int j = first; j <= last; ++j)
            if (!touch(from + along * (columns > 0 ? static_cast<float>(j) / static_cast<float>(columns) : 0)))
                return;
    }
}

NetworkId idOf(const Character* robot) { return robot && !robot->IsDetached() ? robot->GetNetworkID() : NetworkId(); }
} // namespace

bool MechBodyPart::mayDamage(const Blow& blow, bool allowClientForAliveCharacter) const
{
    const bool isFirstPersonMover = blow.DamageOrigin && blow.DamageOrigin->As<FirstPersonMover>();
    return CanBeDamaged && _currentFrame &&
           IsAllowedToCalculateDamage(isFirstPersonMover ? blow.DamageOrigin : nullptr, allowClientForAliveCharacter);
}

Character* MechBodyPart::attachedOwner() const
{
    Character* owner = GetOwner();
    return owner && !owner->IsDetached() ? owner : nullptr;
}

// Blades.

bool MechBodyPart::TryCutVolume(const SweptEdge& edge, const Blow& blow, bool knockbackOnImpact,
                                const FireSpreadDefinition* fireSpreadDefinition, bool allowClientSimulation)
{
    // The size of a voxel divided by the square root of two. With larger steps, a slanting blade would miss voxels that
    // then still hold the limb.
    constexpr float step = 0.07f;
    if (!mayDamage(blow, allowClientSimulation))
        return false;
    Frame& frame = *_currentFrame;
    const std::vector<Voxel> before = mustClaim() ? frame.Voxels.All() : std::vector<Voxel>();
    const int destroyedBefore = _numDestroyedOrSeparatedVoxels;
    const Vector3 impactDirection = (edge.New1 - edge.Last1 + edge.New2 - edge.Last2).Unit();
    const Vector3 centre = GetVolumeWorldCenterPosition();
    Points pointsCut;
    sweep(frame, edge, step,
          [&](const Vector3& at)
          {
              const CubelithPoint point = frame.GetVoxelArrayPositionFromLocalPos(at);
              if (const std::optional<Voxel> voxel = unharmedAt(frame, point))
              {
                  pointsCut.push_back(point);
                  destroyVoxelAtPositionFromCut(frame, point, *voxel, at, centre, impactDirection,
                                                fireSpreadDefinition);
              }
              return true;
          });
    if (pointsCut.empty())
        return false;
    // The owner before the cut, since the peers of that robot must be notified.
    const Character* owner = attachedOwner();
    const NetworkId ownerID = idOf(owner);
    ++_numTimesCut;
    const LooseParts loose = disconnectSegmentsAfterCut(pointsCut, blow, impactDirection, knockbackOnImpact);
    frame.UpdateChunks(); // so that the wound glows while the blade is still in it
    if (fireSpreadDefinition)
    {
        _lastSourceOfFire = blow.DamageSourceType;
        _lastFireDamageOrigin = blow.DamageOrigin;
        for (const Ref<MechBodyPart>& part : loose)
            if (part && AdaptivePerformanceManager::Instance()->ShouldSetFireToGarbageFromWeaponImpact(
                            part, blow.DamageOrigin, blow.DamageSourceType))
                part->setFireIfNextTo(pointsCut, *fireSpreadDefinition);
    }
    const Session* session = App::Current().Find<Session>();
    if (!owner || !session || !session->IsRunning() || session->IsSinglePlayer())
        return true;
    auto describe = [&](auto& event)
    {
        event.BodyPartName = _bodyPartID.Name;
        event.BodyPartType = _bodyPartID.Type;
        event.OwnerID = ownerID;
        event.AttackID = blow.AttackID;
        event.ImpactDirection = impactDirection;
        event.VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(pointsCut, frame);
        event.DamageOriginID = idOf(blow.DamageOrigin);
        event.KnockBack = knockbackOnImpact;
        event.FireType = fireSpreadDefinition ? fireSpreadDefinition->FireType : FireType::None;
        event.IsCuttingDamage = true;
        event.DamageSourceType = blow.DamageSourceType;
    };
    if (session->IsServer())
    {
        MultiplayerDamageManager::Instance()->SendFireNow();
        auto event = BodyPartDamageEvent::Create(GlobalTargets::AllClients);
        describe(*event);
        event->Send();
        return true;
    }
    MultiplayerDamageManager& match = *MultiplayerDamageManager::Instance();
    auto claim = BodyPartDamageClientEvent::Create(GlobalTargets::OnlyServer);
    describe(*claim);
    claim->ClientEventID = match.GetRandomClientEventID();
    rememberClaim(claim->ClientEventID, before, destroyedBefore);
    match.TrackClientDamageEventWaitingToBeProcessed(*claim);
    claim->Send();
    return true;
}

bool MechBodyPart::WouldCutVolume(const SweptEdge& edge) const
{
    constexpr float step = 0.03f;
    bool would = false;
    if (_currentFrame)
        sweep(*_currentFrame, edge, step,
              [&](const Vector3& at)
              {
                  would = unharmedAt(*_currentFrame, _currentFrame->GetVoxelArrayPositionFromLocalPos(at)).has_value();
                  return !would;
              });
    return would;
}

void MechBodyPart::destroyVoxelAtPositionFromCut(Frame& frame, const CubelithPoint& point, const Voxel& voxel,
                                                 const Vector3& localPosition, const Vector3& volumeWorldCenter,
                                                 const Vector3& impactDirectionWorld,
                                                 const FireSpreadDefinition* fireSpreadDefinition)
{
    const AttackManager& attacks = *AttackManager::Instance();
    const Vector3 at = frame.Self().PointToWorld(localPosition);
    const Vector3 slow = (at - volumeWorldCenter).Unit() + impactDirectionWorld, fast = impactDirectionWorld * 3 + slow;
    for (const Vector3& velocity : {slow, fast})
        if (fireSpreadDefinition)
            GlobalFireParticleSystem::SpawnSingleBig(at, velocity, 1);
        else
            VoxelParticleSystem::SpawnSingle(at, voxel.Color, 0.75f * getVoxelParticleSize(), velocity);
    frame.SetVoxelAtArrayPosition(
        point, {VoxelState::Active, 1, (fireSpreadDefinition ? attacks.BodyOnFireColor : attacks.HitColor).Bytes()});
    destroyVoxelAfterWait(point, fireSpreadDefinition);
}

// Stabs.

bool MechBodyPart::TryStabVolume(const Vector3& lastWorldPosition, const Vector3& newWorldPosition, const Blow& blow,
                                 int voxelDestructionRadius, FireType fireType, bool knockBackOnCut)
{
    constexpr float step = 0.03f;
    if (!mayDamage(blow, false))
        return false;
    Frame& frame = *_currentFrame;
    const FireManager* fires = FireManager::Instance();
    const FireSpreadDefinition* fire = fires ? fires->GetFireSpreadDefinition(fireType) : nullptr;
    const Vector3 impactDirection = (newWorldPosition - lastWorldPosition).Unit();
    const Matrix toLocal = frame.Self().ToWorld().Inverse();
    const Vector3 from = toLocal.Point(lastWorldPosition), way = toLocal.Point(newWorldPosition) - from;
    const Vector3 centre = GetVolumeWorldCenterPosition();
    constexpr float beyondReason = 1000;
    const int steps = way.Length() < beyondReason ? static_cast<int>(std::ceil(way.Length() / step)) : -1;
    Points pointsCut;
    bool hit = false;
    for (int j = 0; j <= steps && !hit; ++j)
    {
        const CubelithPoint at = frame.GetVoxelArrayPositionFromLocalPos(
            from + way * (steps > 0 ? static_cast<float>(j) / static_cast<float>(steps) : 0));
        hit = unharmedAt(frame, at).has_value();
        const int r = voxelDestructionRadius;
        for (int dx = -r; dx <= r && hit; ++dx)
            for (int dy = -r; dy <= r; ++dy)
                for (int dz = -r; dz <= r; ++dz)
                    tryDestroyVoxel(frame, at + CubelithPoint(dx, dy, dz), centre, impactDirection, pointsCut, fire);
    }
    const Session* session = App::Current().Find<Session>();
    if (const Character* owner = attachedOwner(); owner && session && session->IsServer() && !session->IsSinglePlayer())
    {
        MultiplayerDamageManager::Instance()->SendFireNow();
        auto event = BodyPartDamageEvent::Create(GlobalTargets::AllClients);
        event->BodyPartName = _bodyPartID.Name;
        event->BodyPartType = _bodyPartID.Type;
        event->OwnerID = owner->GetNetworkID();
        event->AttackID = blow.AttackID;
        event->ImpactDirection = impactDirection;
        event->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(pointsCut, frame);
        event->DamageOriginID = idOf(blow.DamageOrigin);
        event->KnockBack = knockBackOnCut;
        event->FireType = fireType;
        event->IsCuttingDamage = false;
        event->DamageSourceType = blow.DamageSourceType;
        event->Send();
        if (hit)
            MultiplayerDamageManager::Instance()->NoteHit(*owner, blow.DamageOrigin);
    }
    if (!hit)
        return false;
    if (fire)
    {
        _lastSourceOfFire = blow.DamageSourceType;
        _lastFireDamageOrigin = blow.DamageOrigin;
    }
    const AttackManager& attacks = *AttackManager::Instance();
    if (fireType == FireType::NoDamageDarkenAroundImpact || fireType == FireType::NoDamageDarkenAroundImpactWeak)
        for (const CubelithPoint& point : pointsCut)
            tryBurnColorsAround(frame, point,
                                fireType == FireType::NoDamageDarkenAroundImpact
                                    ? attacks.NoDamageBurnColorMultiplier
                                    : attacks.NoDamageBurnColorMultiplierWeak);
    disconnectSegmentsAfterCut(pointsCut, blow, impactDirection, knockBackOnCut);
    frame.UpdateChunks();
    return true;
}

void MechBodyPart::tryDestroyVoxel(Frame& frame, const CubelithPoint& point, const Vector3& volumeWorldCenter,
                                   const Vector3& impactDirection, Points& pointsCut,
                                   const FireSpreadDefinition* fireSpreadDefinition)
{
    const std::optional<Voxel> voxel = unharmedAt(frame, point);
    if (!voxel)
        return;
    destroyVoxelAfterWait(point, fireSpreadDefinition);
    const Vector3 at = frame.GetVoxelWorldPosition(point);
    Vector3 velocity = ((at - volumeWorldCenter).Unit() + impactDirection) * 3;
    constexpr float chanceToDrift = 0.15f, drift = 7;
    const PhysicsManager* physics = PhysicsManager::Instance();
    if (physics && physics->HasGravityOverride() && Chance().Value() < chanceToDrift)
        velocity = Chance().Vector(Vector3::One() * -drift, Vector3::One() * drift);
    VoxelParticleSystem::SpawnSingle(at, voxel->Color, getVoxelParticleSize(), velocity);
    pointsCut.push_back(point);
    const AttackManager& attacks = *AttackManager::Instance();
    frame.SetVoxelAtArrayPosition(
        point, {VoxelState::Active, 1, (fireSpreadDefinition ? attacks.BodyOnFireColor : attacks.HitColor).Bytes()});
}

// Dying voxels.

void MechBodyPart::destroyVoxelAfterWait(const CubelithPoint& point, const FireSpreadDefinition* fireSpreadDefinition)
{
    trackVoxelToBeDestroyed(createNewVoxelBeingDestroyed(
        point, fireSpreadDefinition, fireSpreadDefinition ? fireSpreadDefinition->StartSpreadProbability : -1));
}

VoxelBeingDestroyed MechBodyPart::createNewVoxelBeingDestroyed(const CubelithPoint& point,
                                                               const FireSpreadDefinition* fireSpreadDefinition,
                                                               float probabilityOfSpread)
{
    const AttackManager& attacks = *AttackManager::Instance();
    const float now = static_cast<float>(Time().Now);
    float wait = attacks.VoxelCutDuration;
    VoxelBeingDestroyed voxel{.VoxelPoint = point};
    if (fireSpreadDefinition)
    {
        const float spread = fireSpreadDefinition->WaitBetweenSpreads;
        voxel.FireSpreadDefinition = fireSpreadDefinition;
        voxel.TimeToSpreadFire = now + spread + attacks.GetFireSpreadTimingOffset() * spread * 0.5f;
        voxel.ProbabilityOfSpread = probabilityOfSpread;
        if (fireSpreadDefinition->WaitBeforeDestroy > 0)
            wait = fireSpreadDefinition->WaitBeforeDestroy;
    }
    voxel.TimeToDestroy = now + wait;
    return voxel;
}

bool MechBodyPart::IsVoxelWaitingToBeDestroyed(const CubelithPoint& point) const
{
    return !_voxelsToDestroy.empty() && _currentFrame->Grid().Contains(point.X, point.Y, point.Z) &&
           _isWaiting[static_cast<size_t>(_currentFrame->GetArrayIndex(point))];
}

void MechBodyPart::trackVoxelToBeDestroyed(const VoxelBeingDestroyed& voxel)
{
    ++_numDestroyedOrSeparatedVoxels;
    if (_isWaiting.size() != _currentFrame->Voxels.size())
        _isWaiting.assign(_currentFrame->Voxels.size(), false);
    const size_t index = static_cast<size_t>(_currentFrame->GetArrayIndex(voxel.VoxelPoint));
    if (!_isWaiting[index])
        _voxelsToDestroy.push_back(voxel);
    else
        *std::find_if(_voxelsToDestroy.begin(), _voxelsToDestroy.end(),
                      [&](const VoxelBeingDestroyed& waiting) { return waiting.VoxelPoint == voxel.VoxelPoint; }) =
            voxel;
    _isWaiting[index] = true;
}

void MechBodyPart::averageDestroyTimes()
{
    double sum = 0;
    for (const VoxelBeingDestroyed& voxel : _voxelsToDestroy)
        sum += voxel.TimeToDestroy;
    for (VoxelBeingDestroyed& voxel : _voxelsToDestroy)
        voxel.TimeToDestroy = static_cast<float>(sum / static_cast<double>(_voxelsToDestroy.size()));
}

void MechBodyPart::hideVoxelAndSaveHidden(Frame& frame, const CubelithPoint& point, Character* owner)
{
    frame.SetVoxelStateAtArrayPosition(point, VoxelState::Hidden);
    if (owner)
        DamageSerializationManager::Instance()->AddDamagePointToPlayerData(*owner, _bodyPartID, point);
}

void MechBodyPart::updateDyingVoxels(Frame& frame)
{
    const bool maySpread = CanBeDamaged && IsAllowedToCalculateDamage(nullptr, false);
    const float now = static_cast<float>(Time().Now);
    const AttackManager* attacks = AttackManager::Instance();
    Character* owner = GetOwner();
    if (AverageVoxelDestroyTime)
        averageDestroyTimes();
    size_t kept = 0;
    for (size_t i = 0; i < _voxelsToDestroy.size(); ++i)
    {
        VoxelBeingDestroyed& voxel = _voxelsToDestroy[i];
        // Fire reported by the server has no definition here, only the time of its next flame.
        if ((voxel.FireSpreadDefinition || voxel.TimeToEmitParticle > 0) && now > voxel.TimeToEmitParticle && attacks)
        {
            voxel.TimeToEmitParticle = now + attacks->GetTimeBetweenFireParticlesWithRandomOffset();
            GlobalFireParticleSystem::SpawnSingleBig(frame.GetVoxelWorldPosition(voxel.VoxelPoint));
        }
        if (maySpread && voxel.TimeToSpreadFire > 0 && now >= voxel.TimeToSpreadFire)
        {
            spreadFire(frame, voxel);
            voxel.TimeToSpreadFire = -1;
        }
        if (now >= voxel.TimeToDestroy)
        {
            hideVoxelAndSaveHidden(frame, voxel.VoxelPoint, owner);
            _isWaiting[static_cast<size_t>(frame.GetArrayIndex(voxel.VoxelPoint))] = false;
        }
        else
            _voxelsToDestroy[kept++] = voxel;
    }
    _voxelsToDestroy.resize(kept);
    disconnectPartsSetOnFire(frame);
}

} // namespace tarnwick
