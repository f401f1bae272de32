#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "engine/session/NetworkId.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Keeps track of every robot in the running game: living ones in the order in which they were added, and dead ones
/// that still exist. Robots report when they are created, die and are removed. This class raises the events for
/// everybody else.
///
/// All queries consider only living robots. An enemy is a robot that is neither on the player's team nor neutral. If
/// two robots are equally near, the one that was added first is returned. If none matches, the result is null, false, 0
/// or an empty list.
class CharacterTracker : public Singleton<CharacterTracker>
{
public:
    // Called by robots.
    /// Raises "CharacterAdded". Does nothing if the robot is already tracked.
    void TrackLivingCharacter(Character& character);
    /// Raises "CharacterKilled" if the robot was alive.
    void OnCharacterDied(Character& character);
    void StopTrackingCharacter(Character& character);
    /// Called on a client when a dead robot leaves the session. Messages about fire on the robot may arrive for several
    /// more seconds, so its id can still be looked up.
    void RememberDeadCharacter(Character& character, NetworkId id);

    // All robots.
    const std::vector<Ref<Character>>& GetAllLivingCharacters() const { return _livingCharacters; }
    const std::vector<Ref<Character>>& GetDeadCharacters() const { return _deadCharacters; }
    int GetNumCharactersAlive() const { return static_cast<int>(_livingCharacters.size()); }
    std::vector<Character*> GetAllLivingCharactersOfType(EnemyType characterType) const;
    /// Searches living robots first, then dead ones, then those that were removed within the last few seconds.
    Character* GetCharacterWithNetworkID(NetworkId ownerID) const;

    // The robot of this peer's player. Remains set after the robot has died.
    /// Null means that there is no player.
    void SetPlayer(Character* player);
    bool HasPlayer() const { return _player; }
    Character* GetPlayer() const { return _player; }
    /// Null if the player is in another kind of robot.
    FirstPersonMover* GetPlayerRobot() const { return _playerFirstPersonMover; }
    Object* GetPlayerTransform() const;
    /// -1 if there is no player.
    float GetDistanceToPlayer(const Vector3& position) const;

    // Players and their team.
    std::vector<FirstPersonMover*> GetAllPlayers() const;
    bool IsAnyPlayerAlive() const;
    /// Also true if there are no players.
    bool AreAllPlayersBelowTheArenaFloor() const;
    /// True for players who are preparing for a fight, and for the spare bodies. Nothing in the level may reach them.
    static bool IsInRoomsBelowArena(const Character& robot);
    /// All robots of the player's team, except neutral ones.
    std::vector<Character*> GetAllPlayersAndAllies() const;
    /// The first robot of the team that is neither the main player nor a clone.
    Character* GetPlayerAlly() const;
    int GetNumNonPlayerAlliesAlive() const;
    /// Considers the player's team, except the main player.
    FirstPersonMover* GetClosestPlayerAllyRobot(const Vector3& targetPosition) const;

    // Robots controlled by people, on any team.
    int GetNumPlayerCharactersAlive() const;
    FirstPersonMover* GetFirstLivingPlayerCharacter() const;
    Character* GetLivingCharacterClosestToPoint(const Vector3& position) const;
    Character* GetNearestAliveMultiplayerPlayer(const Object& startingTransform) const;
    Character* TryGetLivingCharacterWithPlayFabID(const std::string& playFabID) const;
    bool IsLocalMultiplayerCharacterAlive() const;
    /// True if the robot is alive, completely built, and not held by a garbage bot.
    bool IsLocalMyltiplayerCharacterInControlOfPlayer() const;

    // Enemies.
    void ResetEnemySpawnedCount() { _enemiesSpawned = 0; }
    int GetEnemiesSpawnedCount() const { return _enemiesSpawned; }
    std::vector<Character*> GetEnemyCharacters() const;
    int GetNumEnemyCharactersAlive() const;
    /// Considers only enemies that prevent a level from being won.
    bool HasLivingEnemies() const;
    /// The same, but for active enemies only.
    bool HasLivingEnabledEnemies() const;
    /// Considers active enemies whose AI is enabled.
    bool HasLivingEnabledAIAwareEnemies() const;
    /// False if there are no enemies at all.
    bool OnlyEnemiesOfTypeRemains(EnemyType enemyType) const;
    /// Considers active enemies only.
    Character* GetClosestLivingEnemyCharacter(const Vector3& targetPosition) const;
    FirstPersonMover* GetClosestLivingEnemyMindTransferTarget(const Vector3& targetPosition) const;

    // Queries relative to one robot. Its allies are on the same team, and neutral only if it is neutral as well.
    int GetAlliedCharacterCount(const Character& askingCharacter, EnemyType enemyType) const;
    /// Considers active robots only. EnemyType::None does not filter anything. Without `excludeFollowers`, robots count
    /// even if they follow the asking one, directly or through others.
    Character* GetClosestLivingAllyTo(const Character& askingCharacter, EnemyType filterByType = EnemyType::None,
                                      EnemyType excludeType = EnemyType::None, bool excludeFollowers = false) const;
    /// Excludes neutral robots, and robots whose AI is asleep or set to be ignored.
    Character* GetClosestLivingActiveOpponentOf(const Character& askingCharacter, bool excludePlayer) const;
    /// Considers other active robots that have a collision radius.
    Character* GetClosestLivingCharacterWithCollisionRadius(const Character& askingCharacter) const;
    FirstPersonMover* GetClosestRidableCharacterThatCanBeMounted(const FirstPersonMover& rider) const;
    /// The robot of the other team that `targetTransform` faces most directly, at most `maxAngle` degrees to the side.
    Character* GetEnemyAtClosestAngleYInDirection(const Character& askingCharacter, const Object& targetTransform,
                                                  float maxAngle) const;
    /// The same, but also taking the vertical angle into account.
    Character* GetEnemyAtClosestAngleInDirection(const Character& askingCharacter, const Object& targetTransform,
                                                 float maxAngle) const;
    /// The active enemy that a robot thrown in that direction is most likely to hit.
    FirstPersonMover* GetLivingUprightEnemyInDirection(const FirstPersonMover& originCharacter,
                                                       const FirstPersonMover* ignoreCharacter2,
                                                       const Vector3& directionOfOriginForce, float maxDistance,
                                                       float maxAngleFromOriginDirection) const;

    // Active robots around a point.
    /// At a distance of `range` or less.
    std::vector<FirstPersonMover*> GetLivingUprightNonRiderCharactersAround(const Vector3& position, float range) const;
    /// At a distance of less than `range`.
    std::vector<Character*> GetAllLivingCharactersInRange(const Vector3& targetPosition, float range) const;

    void DestroyAllLivingCharacters();
    void DestroyExistingPlayer();
    void DestroyExistingPlayerAlly();

private:
    std::vector<Ref<Character>> _livingCharacters, _deadCharacters, _ridableCharacters;
    std::vector<std::pair<NetworkId, Ref<Character>>> _lateCharacters;
    int _enemiesSpawned = 0;
    Ref<Character> _player;
    Ref<FirstPersonMover> _playerFirstPersonMover;
};

} // namespace tarnwick
