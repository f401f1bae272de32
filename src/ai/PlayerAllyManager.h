#pragma once
#include "ai/AllyKeeper.h"
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
struct HumanFactSet;
class OutsideArenaSpawnPoint;

/// Selects one of the two escaped humans, and their role.
struct HumanToSpawn
{
    bool IsFirstHuman = false;
    /// If false, the human is the player's ally.
    bool IsMainPlayer = false;
    /// Null selects the spawn point that the level has for this human.
    OutsideArenaSpawnPoint* SpawnPoint = nullptr;
};

/// Spawns the two escaped humans, and keeps track of their robots. In the third chapter of the story, the player is one
/// of them. The other one is the player's ally, who is rebuilt after dying. Also shows name tags above everybody on the
/// player's side.
class PlayerAllyManager : public Singleton<PlayerAllyManager>
{
public:
    /// Holds objects with a StoryAllyNameTag.
    PooledTemplate StoryAllyNameTagPool;
    /// Seconds.
    float TimeBeforeAllyRespawn = 0;
    Colour LevelEditorAllyNameTagColor = Colour::White();

    static void Describe(TypeOf<PlayerAllyManager>& type);
    void Initialize();

    /// Returns null if there is no place for an ally. The player always gets one.
    FirstPersonMover* SpawnPreviousHuman(const HumanToSpawn& wanted);
    /// Spawns the human as the player's ally, starting with the construction sequence.
    void BuildAlly(bool isFirstHuman, OutsideArenaSpawnPoint* spawnPoint);
    void ScheduleRespawnOfAlly();
    /// Does nothing unless exactly one of the two humans is missing.
    void RespawnAllyAt(OutsideArenaSpawnPoint& outsideArenaSpawnPoint);
    /// For a cutscene that shows both humans. A missing ally is there at once, and one that is being built is complete.
    void CompleteAlly();
    /// Skips the construction sequence: places both humans in front of their booths, and gives them control.
    void SetHumansFree();
    void DestroyAllPlayerAllies();

    /// Called after a mind has moved to another robot.
    void SetSecondHumanAndCreateNametag(FirstPersonMover& firstPersonMover);
    /// Gives the robot the upgrades of its human.
    void RefreshPlayerUpgrades(FirstPersonMover& humanCharacter) const;
    void CreateStoryAllyNameTag(Character& playerCharacter, const HumanFactSet& humanFacts);
    /// For a robot that a level or an ability has put on the player's side.
    void CreateLevelEditorAllyNameTag(Character& playerCharacter);

    bool IsFirstEscapedHuman(const Character& character) const;
    bool IsSecondHumanAlive() const;
    /// True for one of the two humans, unless it is the player.
    bool IsStoryModeAlly(const Character& character) const;
    std::string GetHumanFullName(const Character& playerCharacter) const;

    void OnFrame() override;

private:
    void createNameTag(Character& character, const std::string& name, const Colour& color);
    void onCharacterPlayedEmote(FirstPersonMover* character);
    void onCharacterKilled(Character* character);
    void onGameRestarted();
    /// Empty unless exactly one of the two is missing. True if that is the first human.
    std::optional<bool> missingHuman() const;

    static constexpr double NotScheduled = -1;
    double _timeToRespawnAlly = NotScheduled;
    Ref<FirstPersonMover> _firstHuman, _secondHuman;
    bool _hasAddedEventListeners = false;
    AllyKeeper _keeper;
};

} // namespace tarnwick
