#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Collider;

// What levels place to say where robots of viewers land. Only the editor shows it.

/// One place for certain kinds of robots.
class TwitchSpawnPoint : public Component
{
public:
    static constexpr const char* AllEnemyToggleFields[] = {
        "KickBots",          "Vozadizaras",   "FleetCommanders", "FleetAnalysisBots", "Raptors",
        "StationaryArchers", "MovingArchers", "SwordBots",       "HammerBots",        "SpearBots"};

    /// Of those that were used equally often, the highest comes first.
    int SpawnPriority = 0;
    /// In a level.
    bool SpawnOnlyOnce = false;
    bool KickBots = true, Vozadizaras = true, FleetCommanders = true, FleetAnalysisBots = true, Raptors = true,
         StationaryArchers = true, MovingArchers = true, SwordBots = true, HammerBots = true, SpearBots = true;

    static void Describe(TypeOf<TwitchSpawnPoint>& type);
    /// That of the present level which such a robot is to use now; or none.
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

/// Ground on which they may land anywhere: below the box of its collider.
class TwitchSpawnArea : public Component
{
public:
    void OnCreated() override;

    /// In any of the level's areas, or else in `fallback`. None when no place was found.
    /// Above 0, `maxDistanceFromPlayer` keeps it that near to him on both axes, if that can be.
    static std::optional<Vector3> RandomPlace(const Collider* fallback, float maxDistanceFromPlayer);
};

/// Nothing lands on what is in or below its colliders. Hazards have it, too.
class TwitchNoSpawnArea : public Component
{
};

} // namespace tarnwick
