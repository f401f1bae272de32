#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Ref.h"
#include "twitch/ChatMessage.h"
#include <memory>
#include <optional>

namespace tarnwick
{

class Character;
struct ExtensionQueuedEnemy;

/// A robot that viewers have paid for and that has not come yet, as it is saved.
struct TwitchWaitingRobot
{
    std::string UserName;
    EnemyType Enemy = EnemyType::None;
    /// None for most.
    EnemyType Rider = EnemyType::None;
    bool IsAlliedWithPlayer = false, IsArmored = false, IsCheerBot = false;

    static void Describe(TypeOf<TwitchWaitingRobot>& type);
};

/// A robot that a viewer, a cheer or the game itself sends into the arena.
struct TwitchSpawnRequestData
{
    /// As the chat writes it; empty for those of the game.
    std::string UserName;
    Ref<Character> EnemyTemplate;
    /// None for most.
    Ref<Character> RiderTemplate;
    bool IsAlliedWithPlayer = false, IsArmored = false;
    /// Through the extension; whoever has spent more comes earlier.
    int BitsSpent = 0;
    bool IsCheerBot = false, AutoSpawnedByGame = false;
    /// Anywhere, if not above 0.
    float MaxDistanceFromPlayer = -1;
    std::optional<ChatEmote> EmoteData;
    /// It is, or was, in the arena.
    bool HasArrived = false;

    /// As the extension shows it.
    ExtensionQueuedEnemy ExtensionEnemyFromSpawnData() const;
    TwitchWaitingRobot ForSave() const;
    void MarkSpawned() { _hasBeenSpawned = true; }
    bool HasBeenSpawned() const { return _hasBeenSpawned; }

private:
    bool _hasBeenSpawned = false;
};

/// The queue, the round and the robot itself know it.
using TwitchSpawnRequest = std::shared_ptr<TwitchSpawnRequestData>;

} // namespace tarnwick
