#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Collider;

// Objects in levels that determine where viewers' robots land. They are visible only in the editor.

/// A landing place for certain kinds of robots.
class TwitchSpawnPoint : public Component
{
public:
    static constexpr const char* AllEnemyToggleFields[] = {
        "KickBots",          "Vozadizaras",   "FleetCommanders", "FleetAnalysisBots", "Raptors",
        "StationaryArchers", "MovingArchers", "SwordBots",       "HammerBots",        "SpearBots"};

    /// Among the points that were used equally often, the one with the highest priority is next.
    int SpawnPriority = 0;
    /// Applies to each level.
    bool SpawnOnlyOnce = false;
    bool KickBots = true, Vozadizaras = true, FleetCommanders = true, FleetAnalysisBots = true, Raptors = true,
         StationaryArchers = true, MovingArchers = true, SwordBots = true, HammerBots = true, SpearBots = true;

    static void Describe(TypeOf<TwitchSpawnPoint>& type);
    /// The point in the current level that such a robot should use next, or null.
    static TwitchSpawnPoint* Next(EnemyCategory category);

    bool IsCompatible(EnemyCategory category) const;
    int GetNumSpawns() const { return _numEnemiesSpawnedHere; }
    void MarkAsSpawned() { ++_numEnemiesSpawnedHere; }

    // For the editor's inspector.
    void AllEnemyTypes() { setAll(true); }
    void NoEnemyTypes() { setAll(false); }

    void OnCreated() override;

private:
    void setAll(bool value);

    int _numEnemiesSpawnedHere = 0;
};

/// An area in which robots may land anywhere. It is the ground below its collider's bounds.
class TwitchSpawnArea : public Component
{
public:
    void OnCreated() override;

    /// A random place in one of the level's areas or, if it has none, in `fallback`. Empty if no place was found.
    /// If `maxDistanceFromPlayer` is above 0, the place is at most that far from the player on both axes, if possible.
    static std::optional<Vector3> RandomPlace(const Collider* fallback, float maxDistanceFromPlayer);
};

/// Robots do not land in its colliders or below them. It is also used on hazards.
class TwitchNoSpawnArea : public Component
{
};

} // namespace tarnwick
