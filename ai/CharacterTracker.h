#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/session/NetworkId.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Knows every robot of the running game: the living ones in the order in which they came, and the dead ones that are
/// still there. Robots say themselves that they have come, died and gone; it tells everybody else.
class CharacterTracker : public Singleton<CharacterTracker>
{
public:
    const std::vector<Ref<Character>>& GetAllLivingCharacters() const { return _livingCharacters; }
    const std::vector<Ref<Character>>& GetDeadCharacters() const { return _deadCharacters; }
    std::vector<Character*> GetAllPlayersAndAllies() const;
    int GetNumCharactersAlive() const { return static_cast<int>(_livingCharacters.size()); }
    /// A living one first, then a dead one; or none.
    Character* GetCharacterWithNetworkID(NetworkId id) const;
    Character* TryGetLivingCharacterWithPlayFabID(const std::string& /*playFabID*/) const
    {
        NotYet();
        return nullptr;
    }
    /// Of the others that keep their distance.
    Character* GetClosestLivingCharacterWithCollisionRadius(const Character& askingCharacter) const;

    // The robot of the player of this peer.
    bool HasPlayer() const { return _player; }
    Character* GetPlayer() const { return _player; }
    /// None when the player is in another kind of robot.
    FirstPersonMover* GetPlayerRobot() const;
    /// None with null.
    void SetPlayer(Character* player);
    bool IsAnyPlayerAlive() const;
    /// -1 without a player.
    float GetDistanceToPlayer(const Vector3& position) const;

    Character* GetPlayerAlly() const
    {
        NotYet();
        return nullptr;
    }
    FirstPersonMover* GetClosestLivingEnemyMindTransferTarget(const Vector3&) const
    {
        NotYet();
        return nullptr;
    }
    FirstPersonMover* GetLivingUprightEnemyInDirection(const FirstPersonMover&, const FirstPersonMover*, const Vector3&,
                                                       float, float) const
    {
        NotYet();
        return nullptr;
    }
    std::vector<Character*> GetAllLivingCharactersInRange(const Vector3&, float) const
    {
        NotYet();
        return {};
    }

    /// Harmless when repeated.
    void TrackLivingCharacter(Character& character);
    void OnCharacterDied(Character& character);
    void StopTrackingCharacter(Character& character);

private:
    std::vector<Ref<Character>> _livingCharacters, _deadCharacters;
    Ref<Character> _player;
};

} // namespace tarnwick
