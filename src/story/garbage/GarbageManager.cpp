/*
 * Keeps the registry of pieces and decides which of them are removed or moved. Pieces enter and
 * leave through OnGarbageCreated and OnGarbageDestroyed; removals filter the registry by state
 * into a separate list and destroy from that. OnFrame does the timed work: each connected peer
 * tidies up its own pieces, while the server alone starts a collection. The other methods act when
 * called, for example to empty the level or to fill the garbage room.
 */
#include "story/garbage/GarbageManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/ShuffleUtils.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/hazards/ConveyorBelt.h"
#include "robot/character/PlayerCameraManager.h"
#include "story/garbage/GarbageForceField.h"
#include "story/garbage/GarbageShute.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"

namespace tarnwick
{

namespace
{
/// `moment` is in game time, or negative for never. Returns true once after it has passed.
bool hasCome(double& moment)
{
    // The moment itself does not count yet. If StartGarbageCollection stores 12.0, this returns
    // false while the time is still 12.0 and true in the next frame, after which -1 prevents a
    // repetition. Zero also means never.
    if (moment <= 0 || Time().Now <= moment)
        return false;
    moment = -1;
    return true;
}

// The wider of the two tests: it also accepts pieces that are marked for destruction, while
// liesAbout accepts the single state ReadyToCollect.
bool isGarbage(const GarbageTarget* piece) { return piece->State != GarbageState::NotGarbage; }
bool liesAbout(const GarbageTarget* piece) { return piece->State == GarbageState::ReadyToCollect; }

// Returns a new list in registry order, so callers can destroy its pieces while they go through
// it.
template <class Fits>
std::vector<GarbageTarget*> those(const std::vector<GarbageTarget*>& all, Fits fits)
{
    std::vector<GarbageTarget*> found;
    std::ranges::copy_if(all, std::back_inserter(found), fits);
    return found;
}

/// Works on a copy, because a piece that returns to its pool leaves the registry immediately.
void destroyAll(const std::vector<GarbageTarget*>& pieces)
{
    for (GarbageTarget* piece : pieces)
        piece->DestroyInstance();
}
} // namespace

void GarbageManager::Describe(TypeOf<GarbageManager>& type)
{
    type.Field("Shute", &GarbageManager::Shute);
    type.Field("GarbageForceField", &GarbageManager::GarbageForceField);
    type.Field("GarbageConveyorBelts", &GarbageManager::GarbageConveyorBelts);
    type.Field("EndLevelWaitBeforeCollecting", &GarbageManager::EndLevelWaitBeforeCollecting);
    type.Field("GarbageRobotSpawnLocations", &GarbageManager::GarbageRobotSpawnLocations);
    type.Field("MinNumGarbageRobots", &GarbageManager::MinNumGarbageRobots);
    type.Field("MaxNumGarbageRobots", &GarbageManager::MaxNumGarbageRobots);
    type.Field("GarbageDropPoints", &GarbageManager::GarbageDropPoints);
    type.Field("DoorClosedDropPoints", &GarbageManager::DoorClosedDropPoints);
    type.Field("RemoveSomeGarbageMaxGarbage", &GarbageManager::RemoveSomeGarbageMaxGarbage);
    type.Field("MaxAmountOfGarbageToAutoMoveToGarbageRoom", &GarbageManager::MaxAmountOfGarbageToAutoMoveToGarbageRoom);
}

void GarbageManager::OnCreated()
{
    Singleton::OnCreated();
    // Replaces the initial 0, with which the first check would run in the first frame.
    _timeToTryToRemoveGarbageOutOfSight = Time().Now + 5;
}

void GarbageManager::OnStarted() { listenToPlayers(); }

void GarbageManager::OnFrame()
{
    const Session& session = TheSession();
    // The stored times are kept meanwhile, so work that became due is done in the first frame
    // after the connection is back.
    if (!session.IsRunning() || !session.IsConnected())
        return;
    const double now = Time().Now;
    if (hasCome(_timeToTryAutoRemovingGarbage))
        tryAutoRemoveOldGarbage();
    if (now > _timeToTryToRemoveGarbageOutOfSight)
    {
        // Counted from now and not from the missed time, so a long pause leads to one check
        // instead of several.
        _timeToTryToRemoveGarbageOutOfSight = now + 2;
        tryToRemoveGarbageOutOfSight();
    }
    if (now > _timeToAutoRemoveGarbageThatHasFallenOffMap)
    {
        _timeToAutoRemoveGarbageThatHasFallenOffMap = now + 5;
        tryRemoveGarbageThatHasFallenOffMap();
    }
    if (session.IsServer() && hasCome(_timeToStartGarbageCollection))
    {
        // The chute has to open first. If no robot could be spawned, spawnGarbageRobots closes it
        // again, and in the opposite order it would stay open with nobody to close it.
        OpenGarbageShute();
        spawnGarbageRobots();
    }
    askClientsForGarbage();
}

// --- The registry ---

void GarbageManager::OnGarbageCreated(GarbageTarget& garbageTarget) { _garbageTargets.push_back(&garbageTarget); }
void GarbageManager::OnGarbageDestroyed(GarbageTarget& garbageTarget) { std::erase(_garbageTargets, &garbageTarget); }
// Each new piece postpones the check, so a burst is handled in one go: pieces that become ready at
// 10, 11 and 11.5 lead to one check after 13.5.
void GarbageManager::OnGarbageBecameReadyToCollect() { _timeToTryAutoRemovingGarbage = Time().Now + 2; }

std::vector<GarbageTarget*> GarbageManager::GetAllGarbageReadyForCollection() const
{
    return those(_garbageTargets, isGarbage);
}

std::vector<GarbageTarget*> GarbageManager::GetUnclaimedGarbageAround(const Vector3& position, float radius) const
{
    return those(_garbageTargets,
                 [&](const GarbageTarget* piece)
                 {
                     // Pieces that wait to be removed out of sight still lie in the level, so a
                     // shockwave has to move them too.
                     return (liesAbout(piece) || piece->State == GarbageState::DestroyWhenOutOfSight) &&
                            Distance(piece->Position(), position) <= radius;
                 });
}

// --- Automatic removal ---

int GarbageManager::getMaxGarbageToKeep() const
{
    // The result is a number of pieces to keep. Zero is a real limit that removes everything lying
    // about, while -1 means that there is no limit.
    switch (SettingsManager::Instance()->GetGarbageSettings())
    {
    case GarbageSettings::RemoveAllGarbage:
        return 0;
    case GarbageSettings::RemoveSomeGarbage:
        return RemoveSomeGarbageMaxGarbage;
    default:
        return -1;
    }
}

void GarbageManager::tryAutoRemoveOldGarbage()
{
    const int keep = getMaxGarbageToKeep();
    std::vector<GarbageTarget*> pieces = those(_garbageTargets, liesAbout);
    // Besides skipping needless work, this protects the unsigned subtraction below, which would
    // wrap around if there were fewer pieces than the limit.
    if (keep < 0 || static_cast<int>(pieces.size()) <= keep)
        return;
    std::ranges::stable_sort(pieces, [](const GarbageTarget* a, const GarbageTarget* b)
                             { return GarbageTarget::CompareByReadyToCollectTime(*a, *b) < 0; });
    // The list is sorted by the time of becoming ready, and what remains in it is destroyed. With
    // 42 pieces and a limit of 30, the first 12 go and the last 30 stay.
    pieces.resize(pieces.size() - static_cast<size_t>(keep));
    destroyAll(pieces);
}

void GarbageManager::tryToRemoveGarbageOutOfSight()
{
    const Camera* camera = PlayerCameraManager::Instance()->GetMainCamera();
    const auto isSeen = [camera](const GarbageTarget* piece)
    {
        // Without a camera nobody can be looking, so the marked pieces are removed.
        if (!camera)
            return false;
        const Vector3 at = camera->ToViewport(piece->Position());
        // The view spans 0 to 1 on both axes, and a negative Z lies behind the camera. A piece at
        // (1.2, 0.5, 8) is therefore unseen. Walls are not considered: a piece hidden behind one
        // counts as seen.
        return at.X >= 0 && at.X <= 1 && at.Y >= 0 && at.Y <= 1 && at.Z >= 0;
    };
    destroyAll(those(_garbageTargets, [&](const GarbageTarget* piece)
                     { return piece->State == GarbageState::DestroyWhenOutOfSight && !isSeen(piece); }));
}

void GarbageManager::tryRemoveGarbageThatHasFallenOffMap()
{
    constexpr float lowest = -2000;
    destroyAll(those(_garbageTargets,
                     [](const GarbageTarget* piece) { return liesAbout(piece) && piece->Position().Y < lowest; }));
}

// --- Removal and moving on request ---

void GarbageManager::destroyGarbageWaitingForDestruction()
{
    // Here pieces marked for removal out of sight go even if the player can see them, so that they
    // are not in the way of the collection.
    destroyAll(those(_garbageTargets,
                     [](const GarbageTarget* piece)
                     {
                         return piece->State == GarbageState::DestroyOnCollectStart ||
                                piece->State == GarbageState::DestroyWhenOutOfSight;
                     }));
}

void GarbageManager::DestroyAllGarbage()
{
    destroyAll(those(_garbageTargets, isGarbage));
    DispatchEvent(GlobalEvents::AllGarbageDestroyed);
}

void GarbageManager::DestroyAllGarbageExceedingCount(int garbageCountToKeepAround)
{
    std::vector<GarbageTarget*> pieces = those(_garbageTargets, isGarbage);
    // Counts every registered target, including those that are not garbage, though just garbage is
    // removed. With 50 registered, 45 of them garbage, and 20 to keep, the first 30 pieces of
    // garbage go. With 3 to keep, 47 exceeds the 45 available, so all 45 go.
    const int tooMany = static_cast<int>(_garbageTargets.size()) - garbageCountToKeepAround;
    if (tooMany < static_cast<int>(pieces.size()))
        pieces.resize(static_cast<size_t>(std::max(tooMany, 0)));
    destroyAll(pieces);
}

void GarbageManager::MoveUnclaimedGarbageToGarbageRoom()
{
    std::vector<GarbageTarget*> pieces = _garbageTargets;
    // Shuffled so that chance decides which ordinary pieces are given up, and not their age.
    ShuffleUtils::ShuffleList(pieces);
    // The first `surplus` places of the shuffled list are to be removed. With 25 pieces and room
    // for 20 these are places 0 to 4. If place 2 holds an interesting piece, it is kept and the
    // range grows to include place 5.
    size_t surplus =
        static_cast<size_t>(std::max(0, static_cast<int>(pieces.size()) - MaxAmountOfGarbageToAutoMoveToGarbageRoom));
    GarbageWorldRoot* room = GarbageWorldRoot::Instance();
    for (size_t i = 0; i < pieces.size(); ++i)
    {
        GarbageTarget& piece = *pieces[i];
        if (!liesAbout(&piece))
            continue;
        if (i < surplus && !piece.IsInterestingGarbage)
        {
            piece.DestroyInstance();
            continue;
        }
        surplus += i < surplus; // the next ordinary piece is removed instead
        // Without a room or drop points the surplus is still removed, but the remaining pieces
        // stay where they are.
        if (!room || DoorClosedDropPoints.empty())
            continue;
        piece.Self().SetParent(&room->Self());
        piece.Self().SetPosition(DoorClosedDropPoints[i % DoorClosedDropPoints.size()]->Position());
        // Robots are not sent to a piece that has a carrier, so the link must not outlast the
        // move.
        piece.SetCarrier(nullptr);
    }
}

void GarbageManager::UnparentTransformAndMakeIntoGarbage(Object& transform)
{
    transform.SetParent(LevelSpecificWorldRoot::Root());
    RigidBody& body = transform.Add<RigidBody>();
    body.SetKinematic(false);
    body.SetGravity(true);
    transform.Add<GarbageTarget>().MarkReadyToCollect();
}

void GarbageManager::SendGarbageFlyingAround(const Vector3& shockwavePosition, float garbagePushRange,
                                             float flyVelocity)
{
    for (const GarbageTarget* piece : GetUnclaimedGarbageAround(shockwavePosition, garbagePushRange))
    {
        // The upward share makes pieces fly in an arc, and it counts towards the distance. With
        // range 10 and velocity 20, a piece 3 away on level ground gives (3, 4), length 5 and
        // strength 0.5, so it flies at speed 10. Near the edge the length can exceed the range,
        // and without the lower limit of 0 the piece would be pulled inwards.
        const Vector3 away = piece->Position() - shockwavePosition + Vector3(0, flyVelocity / 5, 0);
        const float strength = std::max(0.0f, 1 - away.Length() / garbagePushRange);
        if (RigidBody* body = piece->Find<RigidBody>())
            body->SetVelocity(away.Unit() * (strength * flyVelocity));
    }
}

} // namespace tarnwick
