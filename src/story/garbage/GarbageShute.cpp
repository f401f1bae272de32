#include "story/garbage/GarbageShute.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "level/movers/TwoPositionMover.h"
#include "level/triggers/WhoEntered.h"
#include "modes/ArenaCoopManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

namespace
{
void tellCoopClients(bool isOpen)
{
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance(); coop && TheSession().IsServer())
        coop->SetIsGarbageDoorOpen(isOpen);
}
} // namespace

void GarbageShute::Describe(TypeOf<GarbageShute>& type)
{
    type.Field("DoorMover", &GarbageShute::DoorMover);
    type.Field("StaticDoor", &GarbageShute::StaticDoor);
    type.Field("ConveyorBeltMover", &GarbageShute::ConveyorBeltMover);
}

bool GarbageShute::IsOpen() const { return DoorMover->Self().IsActive(); }

std::optional<Vector3> GarbageShute::GetWayThroughGate(const Vector3& from, const Vector3& to) const
{
    constexpr float mostAside = 3.4f, beforeGate = 4.5f;
    const Vector3 start = Self().PointToLocal(from), end = Self().PointToLocal(to);
    if ((start.Z > 0) == (end.Z > 0))
        return {};
    const Vector3 behind = start.Z > 0 ? start : end;
    return Self().PointToWorld({std::clamp(behind.X, -mostAside, mostAside), behind.Y, -beforeGate});
}

void GarbageShute::OpenShute()
{
    _shuteClosedCallback = {};
    StaticDoor->SetActive(false);
    DoorMover->Self().SetActive(true);
    DoorMover->MoveToEndPosition();
    ConveyorBeltMover->MoveToEndPosition();
    tellCoopClients(true);
}

void GarbageShute::CloseShute(Callback<> onShuteClosed)
{
    _shuteClosedCallback = std::move(onShuteClosed);
    if (IsOpen())
        DoorMover->MoveToStartPosition(Callback<>(this, &GarbageShute::onDoorClosed));
    else
        onDoorClosed();
    ConveyorBeltMover->MoveToStartPosition();
    tellCoopClients(false);
}

void GarbageShute::ResetDoorsToClosed()
{
    DoorMover->SetToStartPosition();
    ConveyorBeltMover->SetToStartPosition();
    onDoorClosed();
    tellCoopClients(false);
}

void GarbageShute::onDoorClosed()
{
    StaticDoor->SetActive(true);
    DoorMover->Self().SetActive(false);
    std::exchange(_shuteClosedCallback, {})();
}

void GarbageShuteEnterTrigger::OnTriggerEnter(Collider& other)
{
    if (const FirstPersonMover* robot = HumanoidOf(other); robot && robot->IsMainPlayer() && robot->IsAlive())
        CutSceneManager::Instance()->ShowCityEscapeArea();
}

} // namespace tarnwick
