#pragma once
#include "ai/EnemyType.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

class ConstructionCube;
class VoxelVolumeConstructor;

/// Builds a robot that fights for the summoner. Cubes gather at the summoner's hand. The server then places an empty
/// body in front of the summoner, and the cubes carry its voxels there, starting with the lowest. The robot wakes up
/// when the last voxel is in place.
class SummonAllyAbility : public Ability
{
public:
    // The robots that may be summoned, by difficulty. None of the lists may be empty.
    std::vector<EnemyType> NormalEnemyTypes, HardEnemyTypes, InsaneEnemyTypes, UraniumEnemyTypes;
    /// Seconds between the first and the last voxel.
    float ConstructionTime = 3;
    int NumConstructionCubesToSpawn = 1, VoxelsSpawnedPerCube = 1;
    /// The intensity that each cube adds to the light at the summoner's hand.
    float SpawnLightIntensityPerActiveObject = 0;
    /// The maximum distance from the hand at which they appear.
    Vector3 CubeSpawnOffset;
    /// Seconds that they take to gather.
    float TimeToWarmUpCubes = 1;
    /// Counts all allies of that type towards the limit, not only those that this robot has summoned.
    bool RestrictByGlobalEnemyTypeCount = false;
    EnemyType GlobalEnemyType = EnemyType::None;

    static void Describe(TypeOf<SummonAllyAbility>& type);

    void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner) override;
    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    void OnOwnerKicked() override { abortConstructionIfInProgress(); }
    void ExecuteCommand(const FPMoveCommand& moveCommand) override;
    /// Informs peers other than the server about the robot.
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
    /// The cubes at the hand, and those that are on their way.
    std::vector<Ref<ConstructionCube>> _idleCubes, _activeCubes;
    /// One per body part of the robot.
    std::vector<Ref<VoxelVolumeConstructor>> _constructors;
    Ref<FirstPersonMover> _objectUnderConstruction;
    /// -1 while nothing is being built.
    float _voxelsToSpawnPerSecond = -1;
    /// The number of voxels that the last ticks were short of or, if negative, ahead by.
    int _bonusVoxelsFromLastFrame = 0;
    Ref<const SummonAllyUpgrade> _upgrade;
    std::vector<Ref<Character>> _charactersSpawned;
    bool _shouldDisableMindTransfers = false;
    bool _hasInitializedConstructors = false;
    /// 0 until the time is known.
    double _timeToInitializeConstructors = 0;
};

} // namespace tarnwick
