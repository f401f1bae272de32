#include "level/hazards/MovingPlatform.h"
#include "core/util/NumberUtils.h"
#include "engine/session/Session.h"
#include "level/hazards/MovingPlatforms.h"

namespace tarnwick
{

void MovingPlatform::Describe(TypeOf<MovingPlatform>& type)
{
    type.Field("TravelX", &MovingPlatform::TravelX).IncludeInLevelEditor();
    type.Field("TravelY", &MovingPlatform::TravelY).IncludeInLevelEditor();
    type.Field("TravelZ", &MovingPlatform::TravelZ).IncludeInLevelEditor();
    type.Field("TimeToTravel", &MovingPlatform::TimeToTravel).IncludeInLevelEditor({.MinValue = 0.1f});
    type.Field("EaseInOut", &MovingPlatform::EaseInOut).IncludeInLevelEditor();
}

void MovingPlatform::OnEnabled() { App::Current().Get<MovingPlatforms>().Add(*this); }

void MovingPlatform::OnDisabled() { App::Current().Get<MovingPlatforms>().Remove(*this); }

void MovingPlatform::OnStarted()
{
    _startPosition = Position();
    _endPosition = Self().PointToWorld({TravelX, TravelY, TravelZ});
}

bool MovingPlatform::IsCurrentlyMoving() const
{
    return HasStarted() && TheSession().IsRunning() && TheSession().IsConnected();
}

Vector3 MovingPlatform::getPositionAtServerTime(float time) const
{
    const float lengths = time / TimeToTravel;
    const float completed = std::floor(lengths);
    float part = lengths - completed;
    if (EaseInOut)
        part = NumberUtils::EaseInOutQuad(0, 1, part);
    const bool isMovingTowardsEnd = static_cast<int64_t>(completed) % 2 == 0;
    return Lerp(_startPosition, _endPosition, isMovingTowardsEnd ? part : 1 - part);
}

void MovingPlatform::StandAsInFrame(int serverFrame)
{
    // Platforms move before robots, so they are already where the tick ends.
    Self().SetPosition(getPositionAtServerTime(static_cast<float>((serverFrame + 1) * double{Time().Step})));
}

Vector3 MovingPlatform::GetPositionDiff(float startTime, float endTime) const
{
    return getPositionAtServerTime(endTime) - getPositionAtServerTime(startTime);
}

Vector3 MovingPlatform::GetMoveVelocityPerFrameDelta(float velocityAtTime) const
{
    return GetPositionDiff(velocityAtTime, velocityAtTime + Time().Step);
}

void MovingPlatform::OnPhysicsStep()
{
    if (IsCurrentlyMoving())
        StandAsInFrame(Time().ServerFrame);
}

} // namespace tarnwick
