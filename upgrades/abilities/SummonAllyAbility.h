#pragma once
#include "ai/EnemyType.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

class ConstructionCube;
class VoxelVolumeConstructor;

/// Builds a robot that fights for the summoner. Cubes gather at his hand; then the server puts an empty body before
/// him, and the cubes carry its voxels there, the lowest first. It wakes when the last one is in its place.
class SummonAllyAbility : public Ability
{
public:
    // What may come, by how hard the game is. None of them empty.
    std::vector<EnemyType> NormalEnemyTypes, HardEnemyTypes, InsaneEnemyTypes, UraniumEnemyTypes;
    /// Seconds from the first voxel to the last.
    float ConstructionTime = 3;
    int NumConstructionCubesToSpawn = 1, VoxelsSpawnedPerCube = 1;
    /// Of the light at the summoner's hand, for each cube.
    float SpawnLightIntensityPerActiveObject = 0;
    /// How far around the hand they appear.
    Vector3 CubeSpawnOffset;
    /// Seconds in which they gather.
    float TimeToWarmUpCubes = 1;
    /// All allies of that kind count, not only his own.
    bool RestrictByGlobalEnemyTypeCount = false;
    EnemyType GlobalEnemyType = EnemyType::None;

    static void Describe(TypeOf<SummonAllyAbility>& type);

    void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner) override;
    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    void OnOwnerKicked() override { abortConstructionIfInProgress(); }
    void ExecuteCommand(const FPMoveCommand& moveCommand) override;
    /// How peers other than the server learn of it.
    void SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter) override;
    void OnConstructionCubeDestroyed(ConstructionCube& cube);
    void OnPhysicsStep() override;

private:
    void checkRead();
    bool hasReachedLimit() const;
    const std::vector<EnemyType>& typesForDifficulty() const;
    void spawnCharacter();
    void placeCharacter();

    void initializeConstructors();
    void takeApart();
    void updateLight();
    void gatherCubes();
    void dispatchCubes();
    VoxelVolumeConstructor* lowestUnclaimed() const;
    bool hasUnspawnedVoxels() const;
    void complete();
    ConstructionCube& spawnCube();
    ConstructionCube& takeCube();
    void returnIdleCubes();
    void cleanUpConstructorsAndObjectUnderConstruction();
    void abortConstructionIfInProgress();

    double _timeToStartConstruction = 0, _timeToSpawnCube = 0;
    float _constructionCubeInitialSpawnInterval = 0;
    /// Those at the hand, and those on their way.
    std::vector<Ref<ConstructionCube>> _idleCubes, _activeCubes;
    /// One for each part of the robot.
    std::vector<Ref<VoxelVolumeConstructor>> _constructors;
    Ref<FirstPersonMover> _objectUnderConstruction;
    /// -1 while it is not being built.
    float _voxelsToSpawnPerSecond = -1;
    /// What the last ticks owe, or have overpaid.
    int _bonusVoxelsFromLastFrame = 0;
    Ref<const SummonAllyUpgrade> _upgrade;
    std::vector<Ref<Character>> _charactersSpawned;
    bool _shouldDisableMindTransfers = false;
    bool _hasInitializedConstructors = false;
    /// 0 until it is known.
    double _timeToInitializeConstructors = 0;
};

} // namespace tarnwick
