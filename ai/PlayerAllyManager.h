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

/// Which of the two humans who got away, and what he is now.
struct HumanToSpawn
{
    bool IsFirstHuman = false;
    /// Otherwise he is the player's ally.
    bool IsMainPlayer = false;
    /// None: the one that the level has for him.
    OutsideArenaSpawnPoint* SpawnPoint = nullptr;
};

/// Spawns the two humans who got away, and knows which robot is which. The player is in one of them, in the story's
/// third chapter; the other one is his ally, who is built anew when it dies. Also hangs names over all who fight on his
/// side.
class PlayerAllyManager : public Singleton<PlayerAllyManager>
{
public:
    /// Of StoryAllyNameTag.
    PooledTemplate StoryAllyNameTagPool;
    /// Seconds.
    float TimeBeforeAllyRespawn = 0;
    Colour LevelEditorAllyNameTagColor = Colour::White();

    static void Describe(TypeOf<PlayerAllyManager>& type);
    void Initialize();

    /// Null where there is no place for an ally; the player always gets one.
    FirstPersonMover* SpawnPreviousHuman(const HumanToSpawn& wanted);
    /// As the player's ally, who is built there first.
    void BuildAlly(bool isFirstHuman, OutsideArenaSpawnPoint* spawnPoint);
    void ScheduleRespawnOfAlly();
    /// Nothing unless exactly one of the two is missing.
    void RespawnAllyAt(OutsideArenaSpawnPoint& outsideArenaSpawnPoint);
    /// Without being built first: they stand before their booths, and get control.
    void SetHumansFree();
    void DestroyAllPlayerAllies();

    /// A mind has moved.
    void SetSecondHumanAndCreateNametag(FirstPersonMover& firstPersonMover);
    /// Those of its human.
    void RefreshPlayerUpgrades(FirstPersonMover& humanCharacter) const;
    void CreateStoryAllyNameTag(Character& playerCharacter, const HumanFactSet& humanFacts);
    /// Over a robot that a level, or an ability, has put on the player's side.
    void CreateLevelEditorAllyNameTag(Character& playerCharacter);

    bool IsFirstEscapedHuman(const Character& character) const;
    bool IsSecondHumanAlive() const;
    /// One of the two, and not the player himself.
    bool IsStoryModeAlly(const Character& character) const;
    std::string GetHumanFullName(const Character& playerCharacter) const;

    void OnFrame() override;

private:
    void createNameTag(Character& character, const std::string& name, const Colour& color);
    void onCharacterPlayedEmote(FirstPersonMover* character);
    void onCharacterKilled(Character* character);
    void onGameRestarted();
    /// None unless exactly one of them is missing: true for the first.
    std::optional<bool> missingHuman() const;

    static constexpr double NotScheduled = -1;
    double _timeToRespawnAlly = NotScheduled;
    Ref<FirstPersonMover> _firstHuman, _secondHuman;
    bool _hasAddedEventListeners = false;
    AllyKeeper _keeper;
};

} // namespace tarnwick
