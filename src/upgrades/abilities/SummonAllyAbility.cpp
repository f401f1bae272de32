/*
 * Takes a summoning from the payment to the finished robot. OnStartedUsingAbility sets the timers,
 * and OnPhysicsStep then gathers cubes at the hand. After the warm-up, ExecuteCommand spawns the
 * robot far away, and placeCharacter brings it in front of the summoner. takeApart gives its body
 * parts a VoxelVolumeConstructor, and dispatchCubes claims voxels from these at a steady rate.
 * _constructors and _objectUnderConstruction hold the progress: complete() releases both once
 * nothing is left to spawn, and a robot that dies or vanishes earlier ends the ability.
 */
#include "upgrades/abilities/SummonAllyAbility.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "ai/PlayerAllyManager.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/settings/SettingsManager.h"
#include "core/util/PhysicsManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/abilities/ConstructionCube.h"
#include "upgrades/abilities/VoxelVolumeConstructor.h"

namespace tarnwick
{

namespace
{
/// An offset to a place where nobody sees the robot before it is taken apart.
constexpr Vector3 outOfSight{2000, 2000, 2000};
// The first is the delay between spawnCharacter and placeCharacter. The second is how long
// initializeConstructors waits once the robot has a model.
constexpr double secondsOutOfSight = 0.1, secondsUntilTakenApart = 0.1;
// How far ahead of the summoner the robot stands if no wall is in the way.
constexpr float farthestPlace = 5;
} // namespace

void SummonAllyAbility::Describe(TypeOf<SummonAllyAbility>& type)
{
    type.Base<Ability>();
    type.Field("NormalEnemyTypes", &SummonAllyAbility::NormalEnemyTypes);
    type.Field("HardEnemyTypes", &SummonAllyAbility::HardEnemyTypes);
    type.Field("InsaneEnemyTypes", &SummonAllyAbility::InsaneEnemyTypes);
    type.Field("UraniumEnemyTypes", &SummonAllyAbility::UraniumEnemyTypes);
    // takeApart divides by this time, so it must stay above 0.
    type.Field("ConstructionTime", &SummonAllyAbility::ConstructionTime).AtLeast(0.01);
    // Divides the warm-up time into intervals, so 0 is not allowed.
    type.Field("NumConstructionCubesToSpawn", &SummonAllyAbility::NumConstructionCubesToSpawn).AtLeast(1);
    // dispatchCubes divides by this number.
    type.Field("VoxelsSpawnedPerCube", &SummonAllyAbility::VoxelsSpawnedPerCube).AtLeast(1);
    type.Field("SpawnLightIntensityPerActiveObject", &SummonAllyAbility::SpawnLightIntensityPerActiveObject);
    type.Field("CubeSpawnOffset", &SummonAllyAbility::CubeSpawnOffset);
    type.Field("TimeToWarmUpCubes", &SummonAllyAbility::TimeToWarmUpCubes);
    type.Field("RestrictByGlobalEnemyTypeCount", &SummonAllyAbility::RestrictByGlobalEnemyTypeCount);
    type.Field("GlobalEnemyType", &SummonAllyAbility::GlobalEnemyType);
    type.AfterReading(&SummonAllyAbility::checkRead);
}

void SummonAllyAbility::checkRead()
{
    // spawnCharacter picks at random from one of these lists and relies on it having an entry.
    for (const auto* types : {&NormalEnemyTypes, &HardEnemyTypes, &InsaneEnemyTypes, &UraniumEnemyTypes})
        if (types->empty())
            throw std::runtime_error("one of the difficulties has no ally to summon");
}

void SummonAllyAbility::Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner)
{
    Ability::Initialize(abilityUpgrade, owner);
    // The cast gives null for any other kind of upgrade, and the upgrade is used without a check
    // later. The ability must therefore belong to a SummonAllyUpgrade.
    _upgrade = dynamic_cast<const SummonAllyUpgrade*>(&abilityUpgrade);
    // A summoner that dies takes its unfinished robot along. Finished ones are no longer
    // referenced as under construction and live on.
    owner.AddDeathListener(Callback<>(this, &SummonAllyAbility::abortConstructionIfInProgress));
    if (EnemyFactory* robots = EnemyFactory::Instance())
        robots->ReadInBackground(typesForDifficulty());
}

// --- Start and end ---

void SummonAllyAbility::TryActivateAbility(int serverFrame)
{
    // An earlier robot that still lacks voxels blocks a new start, because OnStartedUsingAbility
    // would blow it up.
    if (_owner->IsOnFloorFromKick() || (_objectUnderConstruction && hasUnspawnedVoxels()) ||
        !canPay(_upgrade->EnergyCost))
        return;
    pay(_upgrade->EnergyCost);
    if (!hasReachedLimit())
        SetIsUsingAbility(true, serverFrame);
}

// Robots that died or no longer exist stay in the list but do not count. With MaxEnemies at 2 and
// three robots summoned, one of them dead, the count is 2 and the limit is reached.
bool SummonAllyAbility::hasReachedLimit() const
{
    const auto own = std::ranges::count_if(_charactersSpawned,
                                           [](const Character* robot) { return robot && robot->IsAttachedAndAlive(); });
    return own >= _upgrade->MaxEnemies ||
           (RestrictByGlobalEnemyTypeCount &&
            CharacterTracker::Instance()->GetAlliedCharacterCount(*_owner, GlobalEnemyType) >= _upgrade->MaxEnemies);
}

void SummonAllyAbility::OnStartedUsingAbility(int)
{
    // Clears leftovers first, because ExecuteCommand spawns a robot only while there is neither a
    // robot nor a constructor.
    abortConstructionIfInProgress();
    const double now = Time().Now;
    // Holds dispatchCubes back until takeApart knows the number of voxels.
    _voxelsToSpawnPerSecond = -1;
    _timeToStartConstruction = now + TimeToWarmUpCubes;
    // The first cube waits for one interval too. With 2 seconds and 4 cubes, one is due every 0.5
    // seconds, and the last is due just as the robot may be spawned.
    _constructionCubeInitialSpawnInterval = TimeToWarmUpCubes / static_cast<float>(NumConstructionCubesToSpawn);
    _timeToSpawnCube = now + _constructionCubeInitialSpawnInterval;
    _bonusVoxelsFromLastFrame = 0;
    _hasInitializedConstructors = false;
    _timeToInitializeConstructors = 0;
    CharacterModel& model = *_owner->GetCharacterModel();
    if (model.SummonSpawnLight)
        model.SummonSpawnLight->Self().SetActive(true);
    model.PlayUpper("SummonAlly_Windup");
    model.SetUpperBool("IsSummoningAlly", true);
    AudioManager::Instance()->PlayOn("SummonAllyStart", _owner->Self());
}

void SummonAllyAbility::OnStoppedUsingAbility()
{
    // Stays null if the summoner is dead or detached. Animation and light are then left as they
    // are, but the cubes still go back.
    CharacterModel* model = _owner && _owner->IsAttachedAndAlive() ? _owner->GetCharacterModel() : nullptr;
    if (model)
        model->SetUpperBool("IsSummoningAlly", false);
    if (model && model->SummonSpawnLight)
        model->SummonSpawnLight->Self().SetActive(false);
    // Cubes already in flight are not in this list and carry on.
    returnIdleCubes();

    // Every peer builds the robot at its own pace. One that lags behind the server puts on the rest at once. Otherwise,
    // the robot would fight half-built, and explode at the next summoning.
    const FirstPersonMover* robot = _objectUnderConstruction;
    if (!robot || robot->IsOwner() || !robot->IsAttachedAndAlive() || robot->GetState()->HasBeenKilled)
        return;
    // Asks for the full number although some voxels may be in place already. SpawnVoxels stops at
    // the end of its list, so a half-built part gets just the rest.
    for (VoxelVolumeConstructor* part : _constructors)
        if (part)
            part->SpawnVoxels(part->GetNumVoxelsToSpawn());
    complete();
}

// Removes the helper components and forgets the robot, but does not harm it. That is why both a
// finished and a failed summoning can end here.
void SummonAllyAbility::cleanUpConstructorsAndObjectUnderConstruction()
{
    for (VoxelVolumeConstructor* constructor : _constructors)
        if (constructor)
            constructor->Destroy();
    _constructors.clear();
    _objectUnderConstruction = nullptr;
}

void SummonAllyAbility::abortConstructionIfInProgress()
{
    returnIdleCubes();
    // Checks the owner of the unfinished robot, because a dead summoner no longer belongs to any peer.
    if (_objectUnderConstruction && (_objectUnderConstruction->IsOwner() || GameModeManager::IsCoop()))
    {
        // The reference is cleared before the robot dies. If its death leads back to this method,
        // there is nothing left to kill a second time.
        const Ref<FirstPersonMover> unfinished = std::exchange(_objectUnderConstruction, nullptr);
        unfinished->ExplodeAllBodyParts();
        unfinished->Kill(nullptr, DamageSourceType::None, -1);
    }
    // Without constructors, OnPhysicsStep can no longer take this construction for a finished one.
    _constructors.clear();
}

// --- The robot, on the server ---

void SummonAllyAbility::ExecuteCommand(const FPMoveCommand& moveCommand)
{
    // Restricted to the first execution, so that a command that is executed again does not spawn
    // another robot.
    if (!_owner->IsOwner() || !moveCommand.IsFirstExecution() || !_owner->IsAlive())
        return;
    // Constructors without a robot mean that it vanished during construction. That case ends the
    // ability below instead of spawning a replacement.
    if (Time().Now > _timeToStartConstruction && !_objectUnderConstruction && _constructors.empty())
        spawnCharacter();
    // A robot can be lost in two ways: it is still there but dead, or its reference has become
    // null while its constructors remain.
    const bool isDead = _objectUnderConstruction && !_objectUnderConstruction->IsAlive();
    const bool isGone = !_constructors.empty() && !_objectUnderConstruction;
    if (!isDead && !isGone)
        return;
    SetIsUsingAbility(false, moveCommand.ServerFrame());
    cleanUpConstructorsAndObjectUnderConstruction();
}

// Story mode goes by the difficulty setting, endless levels go by the current tier, and everything
// else uses the normal list. The tier and list names do not match one to one: the Uranium tier
// draws from InsaneEnemyTypes, and UraniumEnemyTypes belongs to Insanium.
const std::vector<EnemyType>& SummonAllyAbility::typesForDifficulty() const
{
    if (GameModeManager::Is(GameMode::Story))
        switch (SettingsManager::Instance()->GetStoryDifficultyLevel())
        {
        case DifficultyLevel::Hard:
            return HardEnemyTypes;
        case DifficultyLevel::Insane:
            return InsaneEnemyTypes;
        default:
            return NormalEnemyTypes;
        }
    if (!GameModeManager::UsesEndlessModeLevels() && !GameModeManager::UsesEndlessLevelEditorPlaytestLevel())
        return NormalEnemyTypes;
    switch (EndlessModeManager::Instance()->GetCurrentDifficultyTier())
    {
    case DifficultyTier::Gold:
    case DifficultyTier::Diamond:
        return HardEnemyTypes;
    case DifficultyTier::Titanium:
    case DifficultyTier::Uranium:
        return InsaneEnemyTypes;
    case DifficultyTier::Insanium:
        return UraniumEnemyTypes;
    default:
        return NormalEnemyTypes;
    }
}

void SummonAllyAbility::spawnCharacter()
{
    const std::vector<EnemyType>& types = typesForDifficulty();
    const EnemyType type = Chance().Pick(types);
    const Object* robot =
        EnemyFactory::Instance()->SpawnEnemyWithRotation(type, Position() + outOfSight, Self().LocalEuler());
    FirstPersonMover* summoned = robot ? robot->Find<FirstPersonMover>() : Found<FirstPersonMover>();
    if (!summoned)
        return stop(); // there is no such type
    _objectUnderConstruction = summoned;
    // Keeps the robot's own setting, which complete() restores, and blocks mind transfers into it
    // while it is being built.
    _shouldDisableMindTransfers = std::exchange(summoned->DisableMindTransfers, true);
    if (_owner->IsPlayerTeam)
    {
        summoned->IsPlayerTeam = true;
        PlayerAllyManager::Instance()->CreateLevelEditorAllyNameTag(*summoned);
    }
    // Counts towards the limit from now on, not just when it is finished.
    _charactersSpawned.emplace_back(*summoned);
    summoned->GetState()->BeingSummonedBy = _owner->GetNetworkID();
    // The delay gives the robot time to get its model, so that placeCharacter can empty it before
    // anybody sees it.
    DelegateScheduler::Instance()->Schedule(this, &SummonAllyAbility::placeCharacter, secondsOutOfSight);
}

void SummonAllyAbility::placeCharacter()
{
    // The robot may have been aborted or destroyed during the delay.
    if (!_objectUnderConstruction)
        return;
    if (!_hasInitializedConstructors && _objectUnderConstruction->HasCharacterModel())
        takeApart(); // otherwise, the whole robot would be visible for a moment
    const Vector3 from = Position() + Vector3::Up(), ahead = Forward();
    const Hit wall = PhysicsManager::FindWallOrFloor(Cast::Along(from, ahead, farthestPlace));
    // Keeps the body clear of the wall without pushing it behind the summoner. With a radius of 1,
    // a wall 3 ahead puts it 2 ahead. A wall 0.4 ahead limits the step back to 0.4, so it ends up
    // at the start of the cast.
    const float room = std::min(wall.Distance, _objectUnderConstruction->CollisionRadius);
    _objectUnderConstruction->Self().SetPosition(wall ? wall.Point - ahead * room : from + ahead * farthestPlace);
    // The robot must not act while it is incomplete. complete() switches the AI on again.
    if (AIController* ai = _objectUnderConstruction->GetAIController())
        ai->SetEnabled(false);
}

void SummonAllyAbility::SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter)
{
    if (_owner->IsOwner())
        return; // this peer has created it
    _objectUnderConstruction = summonedCharacter;
    // Otherwise, a client would start again although the server refuses, and never finish.
    _charactersSpawned.emplace_back(summonedCharacter);
}

// --- The cubes, on every peer ---

void SummonAllyAbility::OnPhysicsStep()
{
    if (!_owner || !_owner->IsAlive())
        return;
    if (IsUsingAbility())
    {
        // Comes before dispatchCubes, which does nothing until takeApart has set the rate.
        initializeConstructors();
        updateLight();
        gatherCubes();
        dispatchCubes();
    }
    // The check for constructors matters: before takeApart there are none, so hasUnspawnedVoxels()
    // is false and the robot would pass as finished before it was begun.
    if (!_constructors.empty() && _objectUnderConstruction && !hasUnspawnedVoxels())
        complete();
}

// Takes the robot apart where placeCharacter has not done so, for instance on a peer that merely
// received it. The wait starts at the first step that finds a model, and
// _hasInitializedConstructors prevents a second round, which would record the emptied volumes.
void SummonAllyAbility::initializeConstructors()
{
    if (!_objectUnderConstruction || !_objectUnderConstruction->HasCharacterModel() || _hasInitializedConstructors)
        return;
    const double now = Time().Now;
    if (_timeToInitializeConstructors <= 0)
        _timeToInitializeConstructors = now + secondsUntilTakenApart;
    if (now > _timeToInitializeConstructors)
        takeApart();
}

void SummonAllyAbility::takeApart()
{
    _hasInitializedConstructors = true;
    // They stay hidden until complete() shows them, as they would otherwise float beside an empty
    // body.
    _objectUnderConstruction->TemporarilyHideWeaponModels();
    int voxels = 0;
    for (const Volume* volume : _objectUnderConstruction->Self().AllBelow<Volume>())
    {
        // Volumes that are not body parts get no constructor and keep their voxels.
        if (!volume->Find<MechBodyPart>())
            continue;
        auto& constructor = volume->Self().Add<VoxelVolumeConstructor>();
        // Must precede the count, because it fills the list that is counted.
        constructor.HideVolumeAndSetupSpawnData();
        voxels += constructor.GetNumVoxelsToSpawn();
        _constructors.emplace_back(constructor);
    }
    // 3000 voxels in 3 seconds make 1000 per second.
    _voxelsToSpawnPerSecond = static_cast<float>(voxels) / ConstructionTime;
}

// Counts cubes at the hand as well as those in flight. With 4 idle and 2 active cubes at 0.5 each,
// the intensity is 3.
void SummonAllyAbility::updateLight()
{
    Light* light = _owner->HasCharacterModel() ? _owner->GetCharacterModel()->SummonSpawnLight.Get() : nullptr;
    if (light && light->Self().IsActive())
        light->Intensity =
            SpawnLightIntensityPerActiveObject * static_cast<float>(_idleCubes.size() + _activeCubes.size());
}

void SummonAllyAbility::gatherCubes()
{
    const auto wanted = static_cast<size_t>(NumConstructionCubesToSpawn);
    // Gathering ends as soon as the robot exists. From then on, takeCube uses up the idle cubes.
    if (Time().Now <= _timeToSpawnCube || _objectUnderConstruction || _idleCubes.size() >= wanted)
        return;
    ConstructionCube& cube = spawnCube();
    cube.EnterIdleMode(*_owner->GetCharacterModel()->SummonAllySpawnPoint);
    _idleCubes.emplace_back(cube);
    _timeToSpawnCube = Time().Now + _constructionCubeInitialSpawnInterval;
    // The more cubes there are, the faster they move.
    const float part = static_cast<float>(_idleCubes.size()) / static_cast<float>(wanted);
    // With 1 of 4 cubes the factor is 0.33 + 5 * 0.125, about 0.96. With all 4 it is 5.33.
    for (ConstructionCube* one : _idleCubes)
        one->SetAccelerationMultiplier(0.33f + 5 * std::pow(part, 1.5f));
}

void SummonAllyAbility::dispatchCubes()
{
    if (_voxelsToSpawnPerSecond <= 0 || !lowestUnclaimed())
        return;
    // Whole cubes rarely match the voxels that are due, so the difference carries over. At 1000
    // voxels per second, a step of 0.02 seconds and 7 voxels per cube, 20 are due, 3 cubes take
    // 21, and -1 remains. The next step starts from 19.
    const int owed = RoundToInt(Time().Step * _voxelsToSpawnPerSecond) + _bonusVoxelsFromLastFrame;
    const int cubes = RoundToInt(static_cast<float>(owed) / static_cast<float>(VoxelsSpawnedPerCube));
    _bonusVoxelsFromLastFrame = owed - cubes * VoxelsSpawnedPerCube;
    for (int i = 0; i < cubes; ++i)
    {
        // Looked up again for each cube, because the claim of the previous one may have made
        // another part the lowest.
        VoxelVolumeConstructor* part = lowestUnclaimed();
        if (!part)
            return;
        ConstructionCube& cube = takeCube();
        _activeCubes.emplace_back(cube);
        // Must be read before the claim, which moves on to the voxels after these.
        const Vector3 target = part->GetUnclaimedSpawnTarget(VoxelsSpawnedPerCube);
        part->ClaimVoxelsToSpawn(VoxelsSpawnedPerCube);
        cube.FlyToPositionAndSpawnVoxels(*this, target, *part, VoxelsSpawnedPerCube);
    }
}

// Compares the parts by the centre of their next load, not by their own position, so the body
// grows evenly from the ground up. A foot whose next load is at height 0.2 goes before a hand at
// 0.9.
VoxelVolumeConstructor* SummonAllyAbility::lowestUnclaimed() const
{
    VoxelVolumeConstructor* lowest = nullptr;
    float lowestHeight = 0;
    for (VoxelVolumeConstructor* part : _constructors)
    {
        if (!part || !part->HasUnclaimedVoxels())
            continue;
        const float height = part->GetUnclaimedSpawnTarget(VoxelsSpawnedPerCube).Y;
        if (!lowest || height < lowestHeight)
            lowest = part, lowestHeight = height;
    }
    return lowest;
}

// Voxels that are claimed but still on their way count as unspawned, so the robot is not finished
// before they arrive.
bool SummonAllyAbility::hasUnspawnedVoxels() const
{
    return std::ranges::any_of(_constructors,
                               [](const VoxelVolumeConstructor* part) { return part && part->HasUnspawnedVoxels(); });
}

// Needs a robot under construction, which both callers check. The part that wakes the robot runs
// just for the summoner's owner, while the weapons reappear on other peers too.
void SummonAllyAbility::complete()
{
    FirstPersonMover& robot = *_objectUnderConstruction;
    if (_owner->IsOwner() && IsUsingAbility())
    {
        if (AIController* ai = robot.GetAIController())
            ai->SetEnabled(true);
        robot.DisableMindTransfers = _shouldDisableMindTransfers;
        SetIsUsingAbility(false, 0);
    }
    if (robot.HasCharacterModel())
        robot.ShowTemporarilyHiddenWeaponModels();
    _voxelsToSpawnPerSecond = -1;
    // Comes last, as it drops the reference to the robot. The robot stays in _charactersSpawned
    // and so still counts towards the limit.
    cleanUpConstructorsAndObjectUnderConstruction();
}

ConstructionCube& SummonAllyAbility::spawnCube()
{
    Object& cube = *AttackManager::Instance()->ConstructionCubePool.InstantiateNewObject();
    const Vector3 hand = _owner->GetCharacterModel()->SummonAllySpawnPoint->Position();
    // Picks a random place in a box around the hand that reaches CubeSpawnOffset to either side.
    cube.SetPosition(hand + Chance().Vector(CubeSpawnOffset * -1, CubeSpawnOffset));
    return *cube.Find<ConstructionCube>();
}

ConstructionCube& SummonAllyAbility::takeCube()
{
    const auto idle =
        std::ranges::find_if(_idleCubes, [](const ConstructionCube* cube) { return cube && cube->IsIdle(); });
    // Construction does not wait for idle cubes. When they run out, new ones start from the hand.
    if (idle == _idleCubes.end())
        return spawnCube();
    // Taken before the erase, which invalidates the iterator.
    ConstructionCube& cube = **idle;
    _idleCubes.erase(idle);
    return cube;
}

void SummonAllyAbility::OnConstructionCubeDestroyed(ConstructionCube& cube)
{
    std::erase(_activeCubes, Ref<ConstructionCube>(cube));
}

void SummonAllyAbility::returnIdleCubes()
{
    // Empties the list before the cubes go back, so nothing that happens on their return can
    // change the list during the loop. A second call finds no cubes and does nothing.
    for (ConstructionCube* cube : std::exchange(_idleCubes, {}))
        if (cube)
            cube->DisableAndReturnToPool();
}

} // namespace tarnwick
