#include "flow/ArenaLiftManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/physics/Collider.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "net/schema/MatchEvents.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void ArenaLiftManager::Describe(TypeOf<ArenaLiftManager>& type)
{
    type.Field("Lift", &ArenaLiftManager::Lift);
    type.Field("MoveEnemiesOutOfLiftVelocity", &ArenaLiftManager::MoveEnemiesOutOfLiftVelocity);
}

void ArenaLiftManager::SetToStartArea()
{
    if (Lift)
        Lift->SetToStartArea();
}
void ArenaLiftManager::SetToUpgradeRoom()
{
    if (Lift)
        Lift->SetToUpgradeRoom();
    if (GameModeManager::IsCoop())
        _hasPlayerExitedTheLiftAfterItMoved = false; // the team is back in the lift and must spend its points first
}
void ArenaLiftManager::SetToArena()
{
    if (Lift)
        Lift->SetToArena();
}
void ArenaLiftManager::SendLiftToArena() { Lift->GoToArena(); }
void ArenaLiftManager::SendLiftToUpgradeRoom() { Lift->GoToUpgradeRoom(); }

ArenaLiftPosition ArenaLiftManager::GetLiftTarget() const
{
    return Lift ? Lift->GetTargetPosition() : ArenaLiftPosition::StartArea;
}
bool ArenaLiftManager::IsEnRouteToArena() const
{
    return GetLiftTarget() == ArenaLiftPosition::Arena && Lift->IsMoving();
}
bool ArenaLiftManager::IsLiftWaitingBelow() const
{
    constexpr float depth = 5;
    // Clients do not know the target of a lift that has been placed somewhere.
    return !Lift || (Lift->PlayerSpawnPoint->Position().Y < -depth && !Lift->IsCurrentlyMoving());
}
Vector3 ArenaLiftManager::GetLiftPosition() const { return Lift ? Lift->Position() : Vector3(); }
bool ArenaLiftManager::AreAllPlayersInTheLift() const { return Lift && Lift->AreAllPlayersInTheLift(); }
bool ArenaLiftManager::IsAnyoneInTheLift() const { return Lift && Lift->IsAnyoneInTheLift(); }
bool ArenaLiftManager::IsPlayerTransformInsideElevatorXZ() const
{
    return Lift && Lift->IsMainPlayerTransformInsideElevatorXZ(0);
}
bool ArenaLiftManager::IsPositionInsideElevatorXZ(const Vector3& position, float padding) const
{
    return Lift && Lift->IsPositionInsideElevatorXZ(position, padding);
}

/// The lift's floor is that much wider than the area that counts as inside.
float ArenaLiftManager::rimOfLift() const
{
    return Lift->LiftFloorCollider->Box().Max.X - Lift->Position().X - Lift->RestrictPlayerToLocalPosX;
}

/// Enemies on the lift would fall down the shaft. Those beside it would strike the player's next body as soon as it
/// comes up, because enemies wait where its last one fell.
void ArenaLiftManager::PushEnemiesAwayFromLift()
{
    if (!Lift)
        return;
    constexpr float reach = 8, highest = 3; // archers keep their posts
    const float rim = rimOfLift();
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
    {
        const Vector3 at = enemy->Position(), offset = at - Lift->UpPosition->Position();
        const bool isOnLift = IsPositionInsideElevatorXZ(at, rim),
                   isBesideLift = !isOnLift && IsPositionInsideElevatorXZ(at, reach) && offset.Y < highest;
        if (!enemy->IsAlive() || !enemy->Self().IsActive() || !(isOnLift || isBesideLift))
            continue;
        const Vector3 velocity = MoveEnemiesOutOfLiftVelocity;
        const bool wouldLandInShaft =
            isBesideLift && offset.Z < 0 && std::abs(offset.X) < Lift->RestrictPlayerToLocalPosX + 1;
        enemy->AddVelocity(wouldLandInShaft ? Vector3(std::copysign(velocity.Z, offset.X), velocity.Y, 0) : velocity);
    }
}

void ArenaLiftManager::ProcessArenaLiftStartedEvent(const ArenaLiftStartedEvent& arenaLiftStartedEvent)
{
    Lift->FollowServerRide(arenaLiftStartedEvent.TargetIsArena);
}

void ArenaLiftManager::ProcessArenaLiftArrivedEvent(const ArenaLiftArrivedEvent&)
{
    GameFlowManager::Instance()->OnLiftArrived();
}

void ArenaLiftManager::OnFrame()
{
    constexpr double betweenChecks = 0.2;
    if (Lift && Lift->IsMoving())
        _hasPlayerExitedTheLiftAfterItMoved = false; // even if it has left with only some of the players, or by itself
    if (!Lift || Time().Now < _timeToCheckIfEveryoneIsInLift || SceneTransitionManager::Instance()->IsDisconnecting() ||
        GameModeManager::IsInLevelEditor() || GameModeManager::IsCurrentLevelHidingTheArena() || Lift->IsMoving())
        return;
    _timeToCheckIfEveryoneIsInLift = Time().Now + betweenChecks;

    if (!Lift->AreAllPlayersInTheLift(rimOfLift())) // passengers who lean on a wall have not left the lift
    {
        if (std::exchange(_wereAllPlayersInLiftAtLastCheck, false))
            DispatchEvent(GlobalEvents::PlayerExitedLift);
        // If no player is alive, anyone who comes back starts in the lift and has not left it yet.
        _hasPlayerExitedTheLiftAfterItMoved =
            !GameModeManager::IsCoop() || CharacterTracker::Instance()->IsAnyPlayerAlive();
    }
    if (!LevelManager::Instance()->HasAnyLevelLoaded())
        return; // the lift waits for the next level, but players can already step out and back in
    GameFlowManager& game = *GameFlowManager::Instance();
    if (IsAnyoneInTheLift())
        game.OnAnyoneIsInLiftThatsNotMoving();
    if (AreAllPlayersInTheLift())
    {
        _wereAllPlayersInLiftAtLastCheck = true;
        game.OnAllPlayersInLiftThatsNotMoving();
    }
    if (_allPlayersInUpgradeRoomCallback && CharacterTracker::Instance()->AreAllPlayersBelowTheArenaFloor())
    {
        // A player who was left behind in the arena has jumped down the shaft, usually into the lift. It must not take
        // them up again before they can buy upgrades.
        _hasPlayerExitedTheLiftAfterItMoved = false;
        std::exchange(_allPlayersInUpgradeRoomCallback, {})();
    }
}

} // namespace tarnwick
