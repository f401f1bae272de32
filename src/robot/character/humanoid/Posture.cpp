#include "robot/character/humanoid/Posture.h"
#include "level/hazards/MovingPlatforms.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// Fraction of the way that the model slides to the side per second.
constexpr float modelSlideSpeed = 5;
/// Fraction of its lag behind the feet that the body makes up for per second.
constexpr float heightLagLoss = 14;
/// How quickly the lead of a robot changes when it steps on or off a platform, in units per second.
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
    const Vector3 lagBefore = std::exchange(_shownLag, catchUp());
    float x = body.Self().LocalPosition().X - lagBefore.X, y = _heightLag;
    x += (_its.Ranged.GetModelTargetX() - x) * Time().Step * modelSlideSpeed;
    if (const Object* floor = body.FloorCollider)
        y += (_startFloorColliderY - floor->LocalPosition().Y) * _robot.FloorColliderOffserMultiplier;
    if (!body.IsBalancedOnFourLegs())
        body.Self().SetLocalPosition(Vector3(x, y, 0) + _shownLag);
    if (body.SpineTransform && body.LegsTransform)
    {
        Object& spine = *body.SpineTransform;
        const Object& legs = *body.LegsTransform;
        spine.SetLocalPose(legs.LocalPosition(),
                           _robot.IsGrabbedByGarbageBot() ? spine.LocalRotation() : legs.LocalRotation());
    }
}

void Posture::OnCorrecting()
{
    if (!_foreseen)
        _foreseen = _robot.Position();
}

void Posture::OnCorrected()
{
    constexpr float secondsToCatchUp = 0.15f, farthest = 15; // beyond this, it was moved elsewhere
    const std::optional<Vector3> foreseen = std::exchange(_foreseen, std::nullopt);
    if (!foreseen || *foreseen == _robot.Position())
        return;
    _lag += *foreseen - _robot.Position();
    if (_lag.Length() > farthest)
        _lag = {};
    _catchUpSpeed = std::max(_catchUpSpeed, _lag.Length() / secondsToCatchUp);
}

/// Returns the current lag of body and camera, relative to the robot.
Vector3 Posture::catchUp()
{
    OnCorrected(); // in case no command has followed
    if (_lag == Vector3())
        return {};
    _lag = MoveTowards(_lag, Vector3(), _catchUpSpeed * Time().Step);
    if (_lag == Vector3())
        _catchUpSpeed = 0;
    const Vector3 lag = _robot.Self().PointToLocal(_robot.Position() + _lag);
    if (Object* camera = cameraHolder(); camera && camera->Parent() == &_robot.Self())
        camera->SetLocalPosition(camera->LocalPosition() + lag.Flat()); // its height is smoothed separately
    return lag;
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
    constexpr float farthestPush = 1;
    const Vector3 push = _robot.Position() - _ledPosition;
    if (push.Length() < farthestPush && !_robot.HasLocalControl())
        return _robot.Self().SetPosition(_simulatedPosition + push);
    _platformLead = {}; // it was moved elsewhere, or the server now controls it
    _its.Locomotion.LeavePlatform();
}

} // namespace tarnwick
