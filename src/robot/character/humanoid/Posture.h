#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"
#include <optional>

namespace tarnwick
{

/// Where the robot is shown between its commands: the body on its legs, and the legs on their platform.
class Posture : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelCreated();
    /// Call this after the legs have been animated. It places the upper body on them, and adjusts the height of the
    /// whole robot.
    void FollowLegs();
    /// Call this when the feet have risen by `rise` in one step. The body follows gradually.
    void LagBehind(float rise) { _heightLag -= rise; }

    /// Called when the server's result is about to replace the controller's prediction. The player should see the robot
    /// run to the new position, not jump.
    void OnCorrecting();
    /// Called when that result has been applied, and all later commands have been executed again.
    void OnCorrected();

    // On the server, a player's commands arrive late, so the robot would lag behind a moving platform. Between
    // commands, this moves it to where the platform is now, because others see and hit it there.
    void GoAheadWithPlatform(int serverFrame);
    void GoBackToSimulatedPosition();
    /// Call this when it catches up with its platform in a single step. Others have already seen it there.
    void LoseLead(const Vector3& way) { _platformLead -= way; }

private:
    Vector3 catchUp();

    float _startFloorColliderY = 0;
    /// How far the body is still above its proper height over the feet. Negative if it is below.
    float _heightLag = 0;
    /// The predicted position, until the correction is complete.
    std::optional<Vector3> _foreseen;
    /// From its actual position to where it is still shown, in world space, and the part of this that is contained in
    /// the body's local position.
    Vector3 _lag, _shownLag;
    /// Units per second at which it catches up.
    float _catchUpSpeed = 0;
    /// How far a platform has carried it since the frame of the last command, and its positions without and with that.
    Vector3 _platformLead, _simulatedPosition, _ledPosition;
};

} // namespace tarnwick
