#pragma once
#include "core/input/TweenHash.h"
#include "core/util/MinMaxRange.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

class Camera;
class Label;

/// The station beside the arena, with the robots that fly to it and the counter of stored humans.
class CentauriStationScene : public Component
{
public:
    PooledTemplate CentauriJetpackerTemplate;
    /// Spawn points are used in turn, destinations are chosen at random.
    std::vector<Ref<Object>> JetpackSpawnPoints, JetpackDestinationPoints;
    /// Seconds between two robots, at first and later on.
    MinMaxRange TimeBetweenInitialJetpackSpawns, TimeBetweenJetpackSpawns;
    float TimeToTransitionToSlowerSpawns = 0;
    /// Drawn slightly below its actual place and apparently equally large, but closer to the camera, so that fog never
    /// hides it.
    Ref<Object> HumansInStorageCanvas;
    Ref<Label> NumHumansStoredLabel, NumHumansDescriptionLabel, HarvestCompleteLabel;
    /// Seconds for which the last label is shown.
    float WaitBeforeExplodingStation = 0;
    /// Films the station for the arena's screens.
    Ref<Camera> ScreenCamera;
    /// The point that the player looks at when the station appears.
    Ref<Object> Sight;

    static void Describe(TypeOf<CentauriStationScene>& type);

    /// "Intro" or "IdleFight".
    void Play(const char* state);
    void BeginSpawningJetpackBots();
    void StopSpawningJetpackBots() { _nextJetpackSpawnTime = -1; }
    void TransitionToHarvestInProgressIfNotAlreadyThere();
    void ExplodeStation();

    void OnCreated() override;
    void OnFrame() override;

private:
    void launchJetpackBot();
    void holdCounterBeforeEye();

    Vector3 _counterPlace, _counterScale;
    double _nextJetpackSpawnTime = -1, _timeToTransitionToSlowSpawning = 0;
    size_t _spawnIndex = 0;
    double _nextPictureTime = 0;
    bool _isShowingHarvestInProgress = false;
};

/// A robot on its way from the ship to the station.
class CentauriJetpackMover : public Component
{
public:
    /// The first move, which takes it clear of the ship.
    Vector3 MoveFromShip;
    TweenHash MoveFromShipHash, MoveToStationHash, ScaleDownHash;
    /// Its flame.
    Ref<Object> ParticleSystemGO;
    Vector3 TargetScale;

    static void Describe(TypeOf<CentauriJetpackMover>& type);
    void LaunchFromShipAndMoveTo(const Vector3& position);

private:
    void flyToStation();
    void onArrived();

    Vector3 _targetDestination;
};

} // namespace tarnwick
