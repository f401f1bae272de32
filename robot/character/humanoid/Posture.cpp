#include "robot/character/humanoid/Posture.h"
#include "level/hazards/MovingPlatforms.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// The share of the way that the model slides aside in a second.
constexpr float modelSlideSpeed = 5;
/// The share of its lag behind the feet that the body makes up for in a second.
constexpr float heightLagLoss = 14;
/// Units a second at which a robot's lead comes and goes when it steps on or off a platform.
constexpr float leadChange = 20;
} // namespace

void Posture::OnModelCreated()
{
    if (const Object* floor = model()->FloorCollider)
        _startFloorColliderY = floor->LocalPosition().Y;
}

void Posture::FollowLegs()
{
    CharacterModel& body = *model();
    _heightLag *= 1 - Time().Step * heightLagLoss;
    if (std::abs(_heightLag) < 0.001f)
        _heightLag = 0;
    float x = body.Self().LocalPosition().X, y = _heightLag;
    x += (_its.Ranged.GetModelTargetX() - x) * Time().Step * modelSlideSpeed;
    if (const Object* floor = body.FloorCollider)
        y += (_startFloorColliderY - floor->LocalPosition().Y) * _robot.FloorColliderOffserMultiplier;
    if (!body.IsBalancedOnFourLegs())
        body.Self().SetLocalPosition({x, y, 0});
    if (body.SpineTransform && body.LegsTransform)
    {
        Object& spine = *body.SpineTransform;
        const Object& legs = *body.LegsTransform;
        spine.SetLocalPose(legs.LocalPosition(),
                           _robot.IsGrabbedByGarbageBot() ? spine.LocalRotation() : legs.LocalRotation());
    }
}

void Posture::GoAheadWithPlatform(int serverFrame)
{
    Vector3 lead;
    if (const MovingPlatform* platform = _its.Locomotion.GetPlatform())
    {
        const double tick = Time().Step;
        lead = platform->GetPositionDiff(static_cast<float>((MovingPlatforms::BelievedFrame(serverFrame) + 1) * tick),
                                         static_cast<float>((Time().ServerFrame + 1) * tick));
    }
    _platformLead = MoveTowards(_platformLead, lead, leadChange * Time().Step);
    if (_platformLead == Vector3())
        return;
    _simulatedPosition = _robot.Position();
    _robot.Self().SetPosition(_simulatedPosition + _platformLead);
    _ledPosition = _robot.Position();
}

void Posture::GoBackToSimulatedPosition()
{
    if (_platformLead == Vector3())
        return;
    if (_robot.Position() == _ledPosition && !_robot.HasLocalControl())
        _robot.Self().SetPosition(_simulatedPosition);
    else
        _platformLead = {}; // it was put elsewhere, or the server has taken it over
}

} // namespace tarnwick
