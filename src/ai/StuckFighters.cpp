#include "ai/StuckFighters.h"
#include "ai/CharacterTracker.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/Physics.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
constexpr double longestStandstill = 180;
constexpr float farthestStagger = 2;

bool isWayFree(const Vector3& feet, const Character& enemy)
{
    constexpr float highest = 8, width = 0.5f, itsSize = 2;
    const Vector3 waist = feet + Vector3(0, 2, 0), way = enemy.GetPositionForAIToAimAt(false) - waist;
    return std::abs(way.Y) < highest &&
           !PhysicsManager::FindWallOrFloor(
               Cast::Along(waist, way, std::max(0.0f, way.Length() - itsSize)).Ball(width));
}

/// True if the player can get to the enemy, even if they are hiding from it, or if there is no player to try it.
bool canPlayerReach(const Character& enemy, const Vector3& middle)
{
    const Character* player = CharacterTracker::Instance()->GetPlayer();
    if (!player || !player->IsAlive())
        return true;
    const Vector3 feet = player->Position();
    return isWayFree(feet, enemy) || isWayFree({middle.X, feet.Y, middle.Z}, enemy);
}
} // namespace

bool StuckFighters::IsStuck(Character& enemy, const Vector3& middle)
{
    const double now = Time().Now;
    Wait& wait = _waits.try_emplace(enemy, enemy.Position(), now).first->second;
    if (!enemy.IsAIEnabled() || Distance(wait.Place, enemy.Position()) > farthestStagger ||
        canPlayerReach(enemy, middle))
        wait = {enemy.Position(), now};
    return now - wait.Since > longestStandstill;
}

} // namespace tarnwick
