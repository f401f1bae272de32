/*
 * Gives the lift manager's methods their bodies, each of which calls NotYet(). Those that return
 * something follow the call with an empty value: StartArea for the lift's target and false for the
 * yes-or-no questions. None of them reads or changes the fields.
 */
#include "flow/ArenaLiftManager.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

void ArenaLiftManager::Describe(TypeOf<ArenaLiftManager>&) { NotYet(); }
void ArenaLiftManager::SetToStartArea() { NotYet(); }
void ArenaLiftManager::SetToUpgradeRoom() { NotYet(); }
void ArenaLiftManager::SetToArena() { NotYet(); }
void ArenaLiftManager::SendLiftToArena() { NotYet(); }
void ArenaLiftManager::SendLiftToUpgradeRoom() { NotYet(); }
ArenaLiftPosition ArenaLiftManager::GetLiftTarget() const
{
    NotYet();
    // StartArea is the first enumerator and so the zero value that empty braces give; putting
    // another one before it would change this result.
    return {};
}
bool ArenaLiftManager::IsEnRouteToArena() const
{
    NotYet();
    return {};
}
Vector3 ArenaLiftManager::GetLiftPosition() const
{
    NotYet();
    return {};
}
bool ArenaLiftManager::AreAllPlayersInTheLift() const
{
    NotYet();
    return {};
}
bool ArenaLiftManager::IsAnyoneInTheLift() const
{
    NotYet();
    return {};
}
bool ArenaLiftManager::IsPlayerTransformInsideElevatorXZ() const
{
    NotYet();
    return {};
}
bool ArenaLiftManager::IsPositionInsideElevatorXZ(const Vector3&, float) const
{
    NotYet();
    return {};
}
void ArenaLiftManager::PushEnemiesAwayFromLift() { NotYet(); }
void ArenaLiftManager::ProcessArenaLiftStartedEvent(const ArenaLiftStartedEvent&) { NotYet(); }
void ArenaLiftManager::ProcessArenaLiftArrivedEvent(const ArenaLiftArrivedEvent&) { NotYet(); }
void ArenaLiftManager::OnFrame() { NotYet(); }

} // namespace tarnwick
