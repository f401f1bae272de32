#pragma once
#include "engine/base/Colour.h"

namespace tarnwick
{

class CharacterModel;
class FirstPersonMover;
class Object;

/// How to set up a newly created player robot.
struct PlayerSpawnOptions
{
    /// False for a robot that will be assembled in front of the player.
    bool DestroyConstructionProps = true;
    /// False for clones and allies.
    bool AssignMainPlayer = true;
};

/// Where and as which robot the player enters a level. Only for use on the server.
namespace PlayerSpawning
{
/// Spawns the player in the start area for a new run, and in the upgrade room for a saved one. If the level hides the
/// arena, it defines the place itself.
void CreatePlayerAndSetLift();
/// The main player gets the body that their mind has moved into, unless a model is given. All others get the usual one.
FirstPersonMover* SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options, const Colour& favouriteColor,
                              const CharacterModel* characterModelTemplateOverride);
/// Spawns the story's second human in the body of an enemy.
void SpawnAlly(const Object& spawnPoint);
} // namespace PlayerSpawning

} // namespace tarnwick
