#pragma once
#include "engine/base/Vector.h"
#include "engine/session/NetworkId.h"

namespace tarnwick
{

class Robot;

/// What lower folders ask of the registry of characters. Ask through Neighbour<CharacterRegistry>(); the answers here
/// hold while there is none.
class CharacterRegistry
{
public:
    virtual ~CharacterRegistry() = default;
    virtual bool HasPlayer() const { return false; }
    /// -1 without a player.
    virtual float GetDistanceToPlayer(const Vector3& /*position*/) const { return -1; }
    virtual int GetNumCharactersAlive() const { return 0; }
    /// A living one first, then a dead one; or none.
    virtual Robot* GetCharacterWithNetworkID(NetworkId /*id*/) const { return nullptr; }
};

} // namespace tarnwick
