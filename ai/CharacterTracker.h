#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "engine/session/NetworkId.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Knows every robot of the running game: the living ones in the order in which they came, and the dead ones that are
/// still there. Robots say themselves that they have come, died and gone; it tells everybody else.
///
/// Questions are about the living. An enemy is neither on the player's team nor neutral. Of two that are equally near
/// the one that came first is the answer; where nobody fits it is null, false, 0 or an empty list.
class CharacterTracker : public Singleton<CharacterTracker>
{
public:
    // What robots say.
    /// Harmless when repeated. "CharacterAdded" follows.
    void TrackLivingCharacter(Character& character);
    /// "CharacterKilled" follows, if it was living.
    void OnCharacterDied(Character& character);
    void StopTrackingCharacter(Character& character);
    /// On a client: it has died, and leaves the session. What burns on it is told for some seconds more, so its id
    /// still finds it.
    void RememberDeadCharacter(Character& character, NetworkId id);

    // Everybody.
    const std::vector<Ref<Character>>& GetAllLivingCharacters() const { return _livingCharacters; }
    const std::vector<Ref<Character>>& GetDeadCharacters() const { return _deadCharacters; }
    int GetNumCharactersAlive() const { return static_cast<int>(_livingCharacters.size()); }
    std::vector<Character*> GetAllLivingCharactersOfType(EnemyType characterType) const;
    /// A living one first, then one that is dead, or was a few seconds ago.
    Character* GetCharacterWithNetworkID(NetworkId ownerID) const;

    // The robot of the player of this peer. It stays that when it dies.
    /// None with null.
    void SetPlayer(Character* player);
    bool HasPlayer() const { return _player; }
    Character* GetPlayer() const { return _player; }
    /// None when the player is in another kind of robot.
    FirstPersonMover* GetPlayerRobot() const { return _playerFirstPersonMover; }
    Object* GetPlayerTransform() const;
    /// -1 without a player.
    float GetDistanceToPlayer(const Vector3& position) const;

    // Players and their side.
    std::vector<FirstPersonMover*> GetAllPlayers() const;
    bool IsAnyPlayerAlive() const;
    /// Also when there are none.
    bool AreAllPlayersBelowTheArenaFloor() const;
    /// Without the clones.
    std::vector<Character*> GetAllPlayersAndAllies() const;
    /// The first who is neither the main player nor a clone.
    Character* GetPlayerAlly() const;
    int GetNumNonPlayerAlliesAlive() const;
    /// On the player's team and not the main player.
    FirstPersonMover* GetClosestPlayerAllyRobot(const Vector3& targetPosition) const;

    // Those that people drive, on whichever team.
    int GetNumPlayerCharactersAlive() const;
    FirstPersonMover* GetFirstLivingPlayerCharacter() const;
    Character* GetLivingCharacterClosestToPoint(const Vector3& position) const;
    Character* GetNearestAliveMultiplayerPlayer(const Object& startingTransform) const;
    Character* TryGetLivingCharacterWithPlayFabID(const std::string& playFabID) const;
    bool IsLocalMultiplayerCharacterAlive() const;
    /// Alive, built, and in nobody's grip.
    bool IsLocalMyltiplayerCharacterInControlOfPlayer() const;

    // Enemies.
    void ResetEnemySpawnedCount() { _enemiesSpawned = 0; }
    int GetEnemiesSpawnedCount() const { return _enemiesSpawned; }
    std::vector<Character*> GetEnemyCharacters() const;
    int GetNumEnemyCharactersAlive() const;
    /// Of those that keep a level from being won.
    bool HasLivingEnemies() const;
    /// The same, and active.
    bool HasLivingEnabledEnemies() const;
    /// Active, and with their AI switched on.
    bool HasLivingEnabledAIAwareEnemies() const;
    /// False when there are none at all.
    bool OnlyEnemiesOfTypeRemains(EnemyType enemyType) const;
    /// Of the active ones.
    Character* GetClosestLivingEnemyCharacter(const Vector3& targetPosition) const;
    FirstPersonMover* GetClosestLivingEnemyMindTransferTarget(const Vector3& targetPosition) const;

    // As one robot sees the others. Allies are of its team and as neutral as it is.
    int GetAlliedCharacterCount(const Character& askingCharacter, EnemyType enemyType) const;
    /// A type of None filters nothing.
    Character* GetClosestLivingAllyTo(const Character& askingCharacter, EnemyType filterByType = EnemyType::None,
                                      EnemyType excludeType = EnemyType::None) const;
    /// Nobody neutral, and no robot whose AI sleeps or is to be ignored.
    Character* GetClosestLivingActiveOpponentOf(const Character& askingCharacter, bool excludePlayer) const;
    /// Of the others that keep their distance.
    Character* GetClosestLivingCharacterWithCollisionRadius(const Character& askingCharacter) const;
    FirstPersonMover* GetClosestRidableCharacterThatCanBeMounted(const FirstPersonMover& rider) const;
    /// Of the other team: the one that `targetTransform` faces best, by less than so many degrees to the side.
    Character* GetEnemyAtClosestAngleYInDirection(const Character& askingCharacter, const Object& targetTransform,
                                                  float maxAngle) const;
    /// The same to the side and in height.
    Character* GetEnemyAtClosestAngleInDirection(const Character& askingCharacter, const Object& targetTransform,
                                                 float maxAngle) const;
    /// Whom a robot that is thrown that way would hit best.
    FirstPersonMover* GetLivingUprightEnemyInDirection(const FirstPersonMover& originCharacter,
                                                       const FirstPersonMover* ignoreCharacter2,
                                                       const Vector3& directionOfOriginForce, float maxDistance,
                                                       float maxAngleFromOriginDirection) const;

    // Round a point.
    /// No farther than `range`.
    std::vector<FirstPersonMover*> GetLivingUprightNonRiderCharactersAround(const Vector3& position, float range) const;
    /// Nearer than `range`.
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
