#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class TwoPositionMover;

/// The gate through which garbage leaves the arena, and the belt behind it, which slides in and out with the door. In
/// co-op, the server's state tells the clients that it is open.
class GarbageShute : public Component
{
public:
    /// Shown only while the chute is open or moving.
    Ref<TwoPositionMover> DoorMover;
    /// Shown only while it is closed.
    Ref<Object> StaticDoor;
    Ref<TwoPositionMover> ConveyorBeltMover;

    static void Describe(TypeOf<GarbageShute>& type);

    void OpenShute();
    /// The callback is called once the door has closed. It is not called if the door opens again first.
    void CloseShute(Callback<> onShuteClosed = {});
    /// At once.
    void ResetDoorsToClosed();
    bool IsOpen() const;
    /// The gate is narrow. Returns the point that a flight from the arena to the area behind the gate, or back, has to
    /// pass first. Empty for all other flights.
    std::optional<Vector3> GetWayThroughGate(const Vector3& from, const Vector3& to) const;

    void OnStarted() override { ResetDoorsToClosed(); }

private:
    void onDoorClosed();

    Callback<> _shuteClosedCallback;
};

/// In the chute. From here on, the player can see the city.
class GarbageShuteEnterTrigger : public Component
{
public:
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
