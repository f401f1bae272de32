#include "ai/AllyKeeper.h"
#include "ai/AIController.h"
#include "ai/AIManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "level/movers/LevelEditorElevator.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
constexpr float step = 3;
constexpr size_t longestTrail = 16;
/// Beyond the first distance, the ally should be on its way to the player. Beyond the second, this applies even if it
/// was told to wait somewhere.
constexpr float tooFar = 26, muchTooFar = 70;
constexpr float deepBelow = 30;

bool isSeen(const Vector3& feet)
{
    const Camera* eye = Camera::Main();
    return eye && eye->Sees(Bounds::Around(feet + Vector3(0, 2, 0), {3, 5, 3}));
}

bool hasGround(const Vector3& place)
{
    return static_cast<bool>(PhysicsManager::FindWallOrFloor(Cast::Along(place + Vector3::Up(), -Vector3::Up(), 3)));
}

LevelEditorElevator* elevatorUnder(const FirstPersonMover& player)
{
    // The elevator's floor may overlap with that of the level, so all hits are checked.
    std::array<Hit, 4> below;
    for (const Hit& hit :
         PhysicsManager::FindWallsAndFloors(Cast::Along(player.Position() + Vector3::Up(), -Vector3::Up(), 3), below))
        if (LevelEditorElevator* elevator = hit.Who->FindAbove<LevelEditorElevator>())
            return elevator;
    return nullptr;
}

bool isFighting(const FirstPersonMover& ally)
{
    constexpr float near = 18;
    const Character* opponent = ally.GetAIController()->GetTargetOpponentCharacter();
    return opponent && opponent->IsAlive() && Distance(opponent->Position(), ally.Position()) < near;
}
} // namespace

void AllyKeeper::Forget()
{
    _trail.clear();
    _elevator = nullptr;
    _timeOfProgress = Time().Now;
}

void AllyKeeper::Keep(FirstPersonMover& player, FirstPersonMover& ally)
{
    noteWhere(player);
    callIntoElevator(player);
    if (!ally.IsAIEnabled())
        _timeOfProgress = Time().Now;
    else if (isLost(player, ally))
        bringAfter(player, ally);
}

void AllyKeeper::noteWhere(const FirstPersonMover& player)
{
    if (!player.WasOnGroundLastMove() || (!_trail.empty() && Distance(_trail.back(), player.Position()) < step))
        return;
    _trail.push_back(player.Position());
    if (_trail.size() > longestTrail)
        _trail.pop_front();
}

void AllyKeeper::callIntoElevator(const FirstPersonMover& player)
{
    AIManager& manager = *AIManager::Instance();
    if (_elevator && !_elevator->IsWaitingForOthersThan(player))
    {
        if (manager.GetPlayerTeamOverrideMoveTarget() == &_elevator->Self())
            manager.ClearPlayerTeamOverrideMoveTarget();
        _elevator = nullptr;
    }
    if (_elevator || manager.HasPlayerTeamOverrideMoveTarget())
        return;
    if (LevelEditorElevator* elevator = elevatorUnder(player); elevator && elevator->IsWaitingForOthersThan(player))
    {
        _elevator = elevator;
        manager.SetPlayerTeamOverrideMoveTarget(&elevator->Self());
    }
}

bool AllyKeeper::isAllySentElsewhere() const
{
    return !_elevator && AIManager::Instance()->HasPlayerTeamOverrideMoveTarget();
}

/// True if the ally has not come closer for a while. It gets more time while the player can see it.
bool AllyKeeper::isLost(const FirstPersonMover& player, const FirstPersonMover& ally)
{
    const float distance = Distance(player.Position(), ally.Position());
    const bool hasFallen = ally.Position().Y < player.Position().Y - deepBelow;
    const bool shouldCome = distance > (_elevator ? 5 : isAllySentElsewhere() ? muchTooFar : tooFar);
    if (!hasFallen && (!shouldCome || isFighting(ally) || distance < _nearest - 2))
    {
        _nearest = distance;
        _timeOfProgress = Time().Now;
    }
    const double patience = hasFallen ? 2 : _elevator || isSeen(ally.Position()) ? 9 : 4;
    return Time().Now - _timeOfProgress > patience;
}

void AllyKeeper::bringAfter(const FirstPersonMover& player, FirstPersonMover& ally)
{
    const Vector3* place = nullptr;
    for (const Vector3& candidate : _trail)
        if (const float distance = Distance(candidate, player.Position());
            distance < tooFar && hasGround(candidate) && (!place || (distance > 2 * step && !isSeen(candidate))))
            place = &candidate;
    _nearest = std::numeric_limits<float>::max();
    _timeOfProgress = Time().Now;
    if (!place)
        return;
    if (isAllySentElsewhere())
        AIManager::Instance()->ClearPlayerTeamOverrideMoveTarget();
    ally.SetVelocity({});
    ally.Self().SetPosition(*place + Vector3(0, 0.2f, 0));
    ally.InstantlyOrientTowards(player.Position());
}

} // namespace tarnwick
