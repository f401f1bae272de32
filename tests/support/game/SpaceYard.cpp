/*
 * Opens the space scene with the player in a ship, and adds enemy ships on request. The
 * constructor works in stages, since the ship is requested only once the player's robot is ready,
 * and it throws with the first logged error if a stage does not complete.
 */
#include "tests/support/game/SpaceYard.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "tests/support/game/yard/YardTypes.h"

namespace tarnwick
{

SpaceYard::SpaceYard(EngineOptions options) : TestApp(options)
{
    AddGameAndYard(*this);
    World.LoadScene("Space");
    const auto isRobotReady = []
    {
        const CharacterTracker* everybody = CharacterTracker::Instance();
        // While the scene loads, the tracker and the robot may not exist yet, so each is tested
        // before it is used.
        return everybody && everybody->GetPlayerRobot() && everybody->GetPlayerRobot()->IsInitialized();
    };
    if (!RunUntil(isRobotReady))
        throw std::runtime_error("The player does not appear. " + (Errors.empty() ? "" : Errors[0]));
    SpaceCombatManager::Instance()->SpawnPlayerBattleCruiser(World.Create("Berth"), true);
    Player = SpaceCombatManager::Instance()->GetLastPlayerShipSpawned();
    if (!Player || !RunUntil([this] { return Player->HasInitializedCharacterModel(); }))
        throw std::runtime_error("There is no ship. " + (Errors.empty() ? "" : Errors[0]));
    RunFor(0.6); // until the ship accepts input
}

BattleCruiserController& SpaceYard::Spawn(EnemyType type, const Vector3& position, bool awake)
{
    // Turns the enemy towards the origin: at (0, 0, 50) it looks along (0, 0, -50). The position
    // must not be the origin itself, which would give no direction.
    const Found<Object> enemy(
        EnemyFactory::Instance()->SpawnEnemyWithRotation(type, position, Quaternion::Look(-position).Euler()));
    // Set before the next frame runs, so an enemy that is not awake does not get a frame to act
    // in.
    enemy->Find<AIController>()->SetEnabled(awake);
    Frames(2);
    return *enemy->Find<BattleCruiserController>();
}

} // namespace tarnwick
