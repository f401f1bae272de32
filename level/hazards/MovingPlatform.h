#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Travels back and forth between where it stands and the end of its track. Where it is follows from the server's clock
/// alone, so every peer sees the same. Its colliders are its children.
class MovingPlatform : public Component
{
public:
    /// Where the track ends, seen from its start.
    float TravelX = 0, TravelY = 0, TravelZ = 0;
    /// Seconds from one end to the other.
    float TimeToTravel = 1;
    /// It starts and stops softly.
    bool EaseInOut = false;

    static void Describe(TypeOf<MovingPlatform>& type);

    bool IsCurrentlyMoving() const;
    /// Puts it where that tick has it.
    void StandAsInFrame(int serverFrame);
    /// How far it goes between two moments of server time.
    Vector3 GetPositionDiff(float startTime, float endTime) const;
    /// How far it goes in the tick that begins then.
    Vector3 GetMoveVelocityPerFrameDelta(float velocityAtTime) const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    Vector3 getPositionAtServerTime(float time) const;
    Vector3 _startPosition, _endPosition;
};

} // namespace tarnwick
