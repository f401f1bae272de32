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

/// The saved form of a robot that viewers have paid for and that is still waiting or fighting.
struct TwitchWaitingRobot
{
    std::string UserName;
    EnemyType Enemy = EnemyType::None;
    /// `None` for most robots.
    EnemyType Rider = EnemyType::None;
    bool IsAlliedWithPlayer = false, IsArmored = false, IsCheerBot = false;
    int BitsSpent = 0;

    static void Describe(TypeOf<TwitchWaitingRobot>& type);
};

/// A request to send a robot into the arena. It comes from a viewer, a cheer, or the game itself.
struct TwitchSpawnRequestData
{
    /// With the capitalization that the chat uses. Empty for the game's own robots.
    std::string UserName;
    Ref<Character> EnemyTemplate;
    /// Null for most robots.
    Ref<Character> RiderTemplate;
    bool IsAlliedWithPlayer = false, IsArmored = false;
    /// In the extension. Requests with more bits come earlier.
    int BitsSpent = 0;
    /// The first request in the queue had 1, the next one 2, and so on.
    int64_t QueueNumber = 0;
    bool IsCheerBot = false, AutoSpawnedByGame = false;
    /// No limit unless it is above 0.
    float MaxDistanceFromPlayer = -1;
    std::optional<ChatEmote> EmoteData;
    /// True if the robot is, or has been, in the arena.
    bool HasArrived = false;
    /// Includes its rider.
    int RobotsAlive = 0;

    /// The form in which the extension shows it.
    ExtensionQueuedEnemy ExtensionEnemyFromSpawnData() const;
    TwitchWaitingRobot ForSave() const;
    /// Returns the same request for another robot, which has yet to come.
    std::shared_ptr<TwitchSpawnRequestData> ForAnotherFight() const;
    bool HasFallen() const { return HasArrived && RobotsAlive == 0; }
    void MarkSpawned() { _hasBeenSpawned = true; }
    bool HasBeenSpawned() const { return _hasBeenSpawned; }

private:
    bool _hasBeenSpawned = false;
};

/// Shared by the queue, the round and the robot itself.
using TwitchSpawnRequest = std::shared_ptr<TwitchSpawnRequestData>;

} // namespace tarnwick
