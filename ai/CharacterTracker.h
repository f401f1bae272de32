#pragma once
#include "ai/CharacterRegistry.h"
#include "core/foundation/Singleton.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

/// Knows every robot of the running game: the living ones in the order in which they came, and the dead ones that are
/// still there. Robots say themselves that they have come, died and gone; it tells everybody else.
class CharacterTracker : public Singleton<CharacterTracker, CharacterRegistry>
{
public:
    const std::vector<Ref<Character>>& GetAllLivingCharacters() const { return _livingCharacters; }
    const std::vector<Ref<Character>>& GetDeadCharacters() const { return _deadCharacters; }
    int GetNumCharactersAlive() const override { return static_cast<int>(_livingCharacters.size()); }
    Robot* GetCharacterWithNetworkID(NetworkId id) const override;
    Character* GetClosestLivingCharacterWithCollisionRadius(const Character& askingCharacter) const override;

    // The robot of the player of this peer.
    bool HasPlayer() const override { return _player; }
    Character* GetPlayer() const override { return _player; }
    /// None when the player is in another kind of robot.
    FirstPersonMover* GetPlayerRobot() const { return dynamic_cast<FirstPersonMover*>(_player.Get()); }
    void SetPlayer(Character* player) override { _player = player; }
    bool IsAnyPlayerAlive() const override;
    float GetDistanceToPlayer(const Vector3& position) const override;

    bool TrackLivingCharacter(Character& character) override;
    void OnCharacterDied(Character& character) override;
    void StopTrackingCharacter(Character& character) override;

private:
    std::vector<Ref<Character>> _livingCharacters, _deadCharacters;
    Ref<Character> _player;
};

} // namespace tarnwick
