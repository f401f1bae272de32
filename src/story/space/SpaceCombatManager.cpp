/*
 * Puts the player into a ship and back into a robot, and answers what ships and missiles ask about
 * the battle around them. A spawn remembers the new ship and its starting point. If the old player
 * was kept, ActivateSpawnedPlayerShip later hands over that remembered ship, and the starting
 * point is the centre that GetPullTowardsBattle pulls towards. Missiles and lock indicators come
 * from pools, while asteroids and planets are kept in lists of references that may become empty,
 * which is why the searches check each entry.
 */
#include "story/space/SpaceCombatManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EscortSlotTracker.h"
#include "core/util/CacheManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/WorldQueries.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/Asteroid.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/PlanetCollider.h"
#include "story/space/SpaceRepairRobot.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
// Compares addresses, not contents: each Ref is reduced to its raw pointer before the comparison
// with `one`.
template <class T>
void addOnce(std::vector<Ref<T>>& list, T& one)
{
    if (std::ranges::find(list, &one, &Ref<T>::Get) == list.end())
        list.emplace_back(one);
}
/// Also destroys the player's camera, even if something has borrowed it. Otherwise, it would remain, and be mistaken
/// for the next player's.
void destroyPlayer()
{
    CharacterTracker& robots = *CharacterTracker::Instance();
    Character* player = robots.GetPlayer();
    // This has to come before the destruction, because the camera is only destroyed along with the
    // player if it is back in its place.
    if (player)
        player->MovePlayerCameraBack(0);
    robots.DestroyExistingPlayer();
    // It is gone only at the end of the frame. Until then, it would push the next player away.
    if (player && player->Self().IsDoomed())
        player->Self().SetActive(false);
}

// Also drops the references that have become empty, so that objects which vanished without being
// removed don't pile up in the list.
template <class T>
void removeFrom(std::vector<Ref<T>>& list, const T& one)
{
    std::erase_if(list, [&](const Ref<T>& there) { return there.Get() == &one || !there; });
}
} // namespace

void SpaceCombatManager::Describe(TypeOf<SpaceCombatManager>& type)
{
    using Self = SpaceCombatManager;
    type.Field("PlayerTemplate", &Self::PlayerTemplate);
    type.Field("RepairRobotTemplate", &Self::RepairRobotTemplate);
    type.Field("BattleCruiserMissilePool", &Self::BattleCruiserMissilePool);
    type.Field("BattleCruiserMissileLockIndicatorPool", &Self::BattleCruiserMissileLockIndicatorPool);
    type.Field("MissileExplosionVFXPool", &Self::MissileExplosionVFXPool);
    // A negative radius would make `beyond` positive in GetPullTowardsBattle even at the centre,
    // so ships would be pulled wherever they are.
    type.Field("BattleRadius", &Self::BattleRadius).AtLeast(0);
    type.Field("ShieldDamageMultiplierNormalStoryMode", &Self::ShieldDamageMultiplierNormalStoryMode);
    type.Field("ShieldDamageMultiplierOutsideNormalDifficulty", &Self::ShieldDamageMultiplierOutsideNormalDifficulty);
    type.Field("EnemyRotationMultiplierForNormalStoryMode", &Self::EnemyRotationMultiplierForNormalStoryMode);
    type.Field("EnemyRotationMultiplierForInsaneStoryMode", &Self::EnemyRotationMultiplierForInsaneStoryMode);
}

// --- Switching bodies ---

void SpaceCombatManager::SpawnPlayerBattleCruiser(const Object& spawnPosition, bool shouldDestroyExistingPlayer)
{
    // Stays in force until SpawnPlayerRobotAndStopSpaceCombat restores it. A client gets this far
    // too, although it creates no ship below.
    PhysicsManager::Instance()->OverrideRigidbodyGravity({});
    if (shouldDestroyExistingPlayer)
        destroyPlayer();
    // Cleared first, so that a call which creates nothing leaves null here instead of the ship
    // from an earlier battle.
    _lastPlayerShipSpawned = nullptr;

    const Placement place(spawnPosition.Position(), spawnPosition.Rotation());
    // Set before it is known whether a ship will be created, so GetPullTowardsBattle has the right
    // centre on a client as well.
    _battleCentre = spawnPosition.Position();
    Entity* entity = nullptr;
    // On this path `entity` stays null, so nothing takes control through the session at the end.
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots() || GameModeManager::IsOnTitleScreen())
        _lastPlayerShipSpawned = App::Current().World.Instantiate(*PlayerTemplate, place);
    else if (TheSession().IsServer())
    {
        entity = &TheSession().Instantiate(PlayerTemplate->Self(), place);
        _lastPlayerShipSpawned = entity->Find<BattleCruiserController>();
    }
    if (!_lastPlayerShipSpawned)
        return;
    // The old player is still in charge. The new ship must not react to input or show its camera
    // until ActivateSpawnedPlayerShip.
    if (!shouldDestroyExistingPlayer)
    {
        _lastPlayerShipSpawned->DisableInput();
        _lastPlayerShipSpawned->SetPlayerCameraEnabled(false);
        return;
    }
    CharacterTracker::Instance()->SetPlayer(_lastPlayerShipSpawned);
    if (entity)
        entity->TakeControl();
}

// The second half of a spawn that kept the old player. It gives the ship the input and camera that
// the spawn had switched off, and makes it the tracked player. The old player is not destroyed
// here.
void SpaceCombatManager::ActivateSpawnedPlayerShip(float reparentCameraTime)
{
    BattleCruiserController* ship = _lastPlayerShipSpawned;
    if (!ship || !ship->IsAlive())
        return;
    CharacterTracker::Instance()->SetPlayer(ship);
    ship->DisableAnyMainCameraAndMovePlayerCameraBack(reparentCameraTime);
    ship->EnablePlayerInput();
    // Calling this again for a ship that is already under local control does not take control a
    // second time.
    if (!ship->IsDetached() && !ship->HasLocalControl())
        ship->Find<Entity>()->TakeControl();
}

// If the ship is not destroyed, it stays in the world, and `_lastPlayerShipSpawned` goes on
// referring to it.
void SpaceCombatManager::SpawnPlayerRobotAndStopSpaceCombat(const Object& spawnPosition,
                                                            bool shouldDestroyExistingPlayer)
{
    PhysicsManager::Instance()->RestoreRigidBodyGravity();
    if (shouldDestroyExistingPlayer)
        destroyPlayer();
    GameFlowManager::Instance()->SpawnPlayer(spawnPosition);
}

// The pull grows over the first 150 units beyond the radius and then stays at 90. Outward speed
// adds 0.8 of itself as a brake. With a radius of 800, a ship at 875 is 75 too far out and gets 75
// / 150 * 90 = 45. If it is also flying outwards at 50, another 40 makes 85. Sideways or homeward
// speed adds nothing.
Vector3 SpaceCombatManager::GetPullTowardsBattle(const Vector3& position, const Vector3& velocity) const
{
    constexpr float softness = 150, pull = 90;
    const Vector3 back = _battleCentre - position;
    const float beyond = back.Length() - BattleRadius;
    // As the radius is not negative, this also catches a ship exactly at the centre, where `back`
    // has no direction.
    if (beyond <= 0)
        return {};
    const Vector3 home = back.Unit();
    const float leaving = std::max(0.0f, -Dot(velocity, home)); // only until it has turned back
    return home * (std::min(beyond / softness, 1.0f) * pull + leaving * 0.8f);
}

// --- Missiles ---

BattleCruiserMissile& SpaceCombatManager::SpawnMissile(BattleCruiserController& owner, Object& spawnAtTransform)
{
    // An object from the pool may have been used before, so its owner and launcher have to be set
    // each time.
    BattleCruiserMissile& missile = *BattleCruiserMissilePool.InstantiateNewObject()->Find<BattleCruiserMissile>();
    missile.Initialize(owner, spawnAtTransform);
    return missile;
}

Object& SpaceCombatManager::SpawnMissileLockIndicator()
{
    Object& indicator = *BattleCruiserMissileLockIndicatorPool.InstantiateNewObject();
    // Keep::LocalPose applies the indicator's own offset relative to the UI root, instead of
    // preserving its place in the world.
    indicator.SetParent(GameUIRoot::Instance()->InstantiatedUIObject, Keep::LocalPose);
    return indicator;
}

BattleCruiserMissile* SpaceCombatManager::GetActiveMissileClosestTo(const Vector3& worldPosition,
                                                                    bool missileFiredByPlayerTeam, float maxRange) const
{
    BattleCruiserMissile* closest = nullptr;
    float closestDistance = 0;
    for (const Object* object : BattleCruiserMissilePool.GetAllActiveObjects())
    {
        BattleCruiserMissile* missile = CacheManager::GetBattlecruiserMissile(*object);
        // SpawnMissile takes missiles from the pool before they are launched, so the active
        // objects can include some that are still on a launcher.
        if (!missile || !missile->HasBeenLaunched() || missile->IsFiredByPlayerTeam() != missileFiredByPlayerTeam)
            continue;
        const float distance = Distance(missile->Position(), worldPosition);
        // The initial distance of 0 is never compared, because a null `closest` accepts the first
        // candidate. On a tie, the earlier one stays.
        if (distance <= maxRange && (!closest || distance < closestDistance))
            closest = missile, closestDistance = distance;
    }
    return closest;
}

void SpaceCombatManager::AddAsteroidThatCanBeTargeted(Asteroid& asteroid)
{
    addOnce(_asteroidsThatCanBeTargeted, asteroid);
}

void SpaceCombatManager::RemoveAsteroidThatCanBeTargeted(const Asteroid& asteroid)
{
    removeFrom(_asteroidsThatCanBeTargeted, asteroid);
}

// Yaw and pitch must each be within the limit, and the smallest sum wins. With a `maxAngle` of 20,
// an asteroid that is off by 10 and 5 (sum 15) beats one that is off by 2 and 16 (sum 18). One
// that is off by 1 and 25 is skipped.
Asteroid* SpaceCombatManager::GetTargetableAsteroidAtClosestAngleInDirection(const Object& targetTransform,
                                                                             float maxAngle) const
{
    const Vector3 facing = targetTransform.Euler();
    Asteroid* best = nullptr;
    // Larger than any sum of two angle differences, so the first asteroid within the limits is
    // accepted.
    float smallestSum = 721;
    for (Asteroid* asteroid : _asteroidsThatCanBeTargeted)
    {
        if (!asteroid || !asteroid->Self().IsActive())
            continue;
        const Vector3 way = asteroid->Position() - targetTransform.Position();
        // DeltaAngle takes the short way around the circle: 350 and 10 degrees differ by 20, not
        // by 340.
        const float yaw = std::abs(DeltaAngle(WorldQueries::GetRotationYFromDirection(way), facing.Y));
        const float pitch = std::abs(DeltaAngle(WorldQueries::GetRotationXFromDirection(way), facing.X));
        if (yaw < maxAngle && pitch < maxAngle && yaw + pitch < smallestSum)
            best = asteroid, smallestSum = yaw + pitch;
    }
    return best;
}

// --- Ships ---

BattleCruiserController* SpaceCombatManager::GetClosestAllyWorthEscortingTo(const Character& askingCharacter) const
{
    BattleCruiserController* closest = nullptr;
    float closestDistance = 0;
    for (Character* character : CharacterTracker::Instance()->GetAllLivingCharacters())
    {
        // The asking ship is left out because, at distance 0, it would be its own closest ally.
        // Characters that are not ships become null here.
        auto* ship = character && character != &askingCharacter ? character->As<BattleCruiserController>() : nullptr;
        if (!ship || !ship->Self().IsActive() || !ship->IsOnSameTeamAndNeutrality(askingCharacter) ||
            !ship->HasEscortSlotOpen())
            continue;
        const float distance = Distance(ship->Position(), askingCharacter.Position());
        if (!closest || distance < closestDistance)
            closest = ship, closestDistance = distance;
    }
    return closest;
}

// GetPlanetColliders hands out this list directly, so its readers may meet empty references until
// the next UntrackPlanet clears them out.
void SpaceCombatManager::TrackPlanet(PlanetCollider& planet) { addOnce(_planets, planet); }
void SpaceCombatManager::UntrackPlanet(const PlanetCollider& planet) { removeFrom(_planets, planet); }

} // namespace tarnwick
