#pragma once
#include "engine/base/Vector.h"
#include "engine/session/NetworkId.h"

namespace tarnwick
{

class Character;
class Robot;

/// What lower folders ask of the registry of characters. Ask through Neighbour<CharacterRegistry>(); the answers here
/// hold while there is none.
class CharacterRegistry
{
public:
    virtual ~CharacterRegistry() = default;
    virtual bool HasPlayer() const { return false; }
    /// The robot that the player of this peer is in.
    virtual Character* GetPlayer() const { return nullptr; }
    /// None with null.
    virtual void SetPlayer(Character* /*player*/) {}
    virtual bool IsAnyPlayerAlive() const { return false; }
    /// -1 without a player.
    virtual float GetDistanceToPlayer(const Vector3& /*position*/) const { return -1; }
    virtual int GetNumCharactersAlive() const { return 0; }
    /// A living one first, then a dead one; or none.
    virtual Robot* GetCharacterWithNetworkID(NetworkId /*id*/) const { return nullptr; }
    /// Of the others that keep their distance.
    virtual Character* GetClosestLivingCharacterWithCollisionRadius(const Character& /*askingCharacter*/) const
    {
        return nullptr;
    }

    // Robots say it themselves.
    /// Harmless when repeated. False when nobody keeps a registry.
    virtual bool TrackLivingCharacter(Character& /*character*/) { return false; }
    virtual void OnCharacterDied(Character& /*character*/) {}
    virtual void StopTrackingCharacter(Character& /*character*/) {}
};

} // namespace tarnwick
