#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class TwoPositionMover;

/// The gate by which garbage leaves the arena, and the belt behind it that slides in and out with its door. In co-op
/// the server's state tells the clients that it is open.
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
    /// The callback comes once the door has closed, and not at all if it opens again before.
    void CloseShute(Callback<> onShuteClosed = {});
    /// At once.
    void ResetDoorsToClosed();
    bool IsOpen() const;
    /// The gate is narrow: where a flight from the arena to behind it, or back, has to pass first. None for others.
    std::optional<Vector3> GetWayThroughGate(const Vector3& from, const Vector3& to) const;

    void OnStarted() override { ResetDoorsToClosed(); }

private:
    void onDoorClosed();

    Callback<> _shuteClosedCallback;
};

/// In the chute: from here the player sees the city.
class GarbageShuteEnterTrigger : public Component
{
public:
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
