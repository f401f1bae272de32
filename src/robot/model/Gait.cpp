#include "robot/model/Gait.h"
#include "core/util/PhysicsManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Physics.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
// What the clips cover per second at speed 1: degrees when turning, and units when running.
constexpr float clipsTurn = 120, clipsRun = 6;
/// Must be longer than it takes another peer's robot to start moving after we have received that it runs.
constexpr float secondsUntilBlocked = 0.2f;
/// Units per second. Below this speed the robot is not falling, so there is no need to search for the ground.
constexpr float slowestFall = 4;
/// The deepest drop that still counts as a step, and the distance to the ground at which a fall is over.
constexpr float deepestStep = 1.25f, landingGap = 0.3f;
/// If the arms are further out of step than this fraction of a round, they swing over to the new step.
constexpr float mostOutOfStep = 0.1f, secondsToFallIntoStep = 0.12f;

bool isAmong(Animator& animator, std::string_view states) { return animator.State().find(states) != std::string::npos; }
} // namespace

void Gait::Follow(const Object& model, Animator& legs, Animator* upper)
{
    const float step = Time().Step, yaw = model.Euler().Y, lastYaw = std::exchange(_lastYaw, yaw);
    const std::optional<Vector3> lastPosition = std::exchange(_lastPosition, model.Position());
    if (!lastPosition)
        return;
    const Vector3 velocity = (model.Position() - *lastPosition) / (step * model.WorldScale().Y);
    followTurn(DeltaAngle(lastYaw, yaw) / step, legs);
    followWay(velocity.Flat(), yaw, legs);
    followFall(model, -velocity.Y, legs.Bool("IsJumping"));
    for (Animator* half : {&legs, upper})
        if (half)
        {
            half->SetBool("IsBlocked", _secondsHeldUp > secondsUntilBlocked);
            half->SetBool("IsInAir", _isInAir);
        }
    if (!upper)
        return;

    // Keep arms and legs in step, no matter which of them started to run first. During a strike, the hips follow the
    // upper body.
    const bool strikes = upper->IsIn("StrikeForward");
    legs.SetBool("IsStriking", strikes);
    if (strikes && legs.IsIn("Lunge"))
        legs.SetProgress(upper->Progress());
    else if (isAmong(*upper, ".Running.") && isAmong(legs, ".Running."))
    {
        // When a robot turns from running ahead to running back, its legs begin with their first step again.
        const float ahead = upper->Progress() - legs.Progress();
        if (ahead > 0 && std::abs(ahead - std::round(ahead)) > mostOutOfStep)
            upper->CrossFade(upper->State(), secondsToFallIntoStep, legs.Progress());
        else
            upper->SetProgress(legs.Progress());
    }
}

void Gait::followTurn(float rate, Animator& legs)
{
    _turning += (rate - _turning) * 0.25f;
    legs.SetFloat("Turning", _turning);
    legs.SetFloat("TurnSpeed", std::clamp(std::abs(_turning) / clipsTurn, 0.3f, 3.0f));
}

void Gait::followWay(const Vector3& velocity, float yaw, Animator& legs)
{
    const float fullPace = legs.Float("RunSpeed"), pace = velocity.Length() / clipsRun;
    const bool isMoving = legs.Bool("IsMoving");
    _pace = isMoving ? Lerp(_pace, InverseLerp(0, fullPace, pace), 0.4f) : 1;
    _secondsHeldUp = _pace < (_secondsHeldUp > 0 ? 0.3f : 0.2f) ? _secondsHeldUp + Time().Step : 0;
    legs.SetFloat("Pace", fullPace * std::max(_pace, 0.3f));
    if (velocity.Length() < 1.7f)
        return;
    const float ahead = yaw + (legs.Bool("IsMovingBack") ? 180 : 0);
    const float heading = std::clamp(DeltaAngle(ahead, YawOf(velocity)), -90.0f, 90.0f);
    _heading += (heading - _heading) * 0.4f;
    legs.SetFloat("Heading", _heading);
}

void Gait::followFall(const Object& model, float sinking, bool isJumping)
{
    if (isJumping || sinking < slowestFall)
    {
        _isInAir = false;
        return;
    }
    const float size = model.WorldScale().Y, gap = _isInAir ? landingGap : deepestStep;
    const Hit ground = PhysicsManager::FindWallOrFloor(
        Cast::Along(model.Position() + Vector3(0, deepestStep * size, 0), -Vector3::Up(), (deepestStep + gap) * size));
    _isInAir = !ground || ground.Normal.Flat().Length() >= ground.Normal.Y; // too steep to stand on
}

} // namespace tarnwick
