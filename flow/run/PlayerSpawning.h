#pragma once
#include "engine/base/Colour.h"

namespace tarnwick
{

class CharacterModel;
class FirstPersonMover;
class Object;

/// What becomes of a player's robot once it is made.
struct PlayerSpawnOptions
{
    /// Not for one that is still to be built before everybody's eyes.
    bool DestroyConstructionProps = true;
    /// Not for spare bodies and allies.
    bool AssignMainPlayer = true;
};

/// Where and as what the player comes into a level. All of it is for the server.
namespace PlayerSpawning
{
/// In the start area for a new run, in the upgrade room for one that goes on, and where the level says when it hides
/// the arena.
void CreatePlayerAndSetLift();
/// In the body that his mind has moved into, unless a model is asked for.
FirstPersonMover* SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options, const Colour& favouriteColor,
                              const CharacterModel* characterModelTemplateOverride);
/// The story's second human, in an enemy's body.
void SpawnAlly(const Object& spawnPoint);
} // namespace PlayerSpawning

} // namespace tarnwick
