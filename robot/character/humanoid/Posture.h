#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"
#include <optional>

namespace tarnwick
{

/// Where the robot is shown between its commands: the body on the legs, and the legs on their platform.
class Posture : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelCreated();
    /// After the legs have moved: the upper body sits on them, and the whole robot is as high as they say.
    void FollowLegs();
    /// The feet have risen by so much at once.
    void LagBehind(float rise) { _heightLag -= rise; }

    /// The server's result is about to take the place of what its controller has foreseen. The player sees his robot
    /// run there, not jump.
    void OnCorrecting();
    /// That result and all later commands have been executed.
    void OnCorrected();

    // On the server a player's commands are late. Between them his robot stands on its platform as that is now, where
    // blades and observers look for it.
    void GoAheadWithPlatform(int serverFrame);
    void GoBackToSimulatedPosition();

private:
    Vector3 catchUp();

    float _startFloorColliderY = 0;
    /// How much higher than its feet say its body still is.
    float _heightLag = 0;
    /// Where it was foreseen to be, until the correction is complete.
    std::optional<Vector3> _foreseen;
    /// From where it is to where it is still shown, in the world; and what of that the body's own place holds.
    Vector3 _lag, _shownLag;
    /// Units a second at which it makes up for that.
    float _catchUpSpeed = 0;
    /// How far a platform has carried it since the frame of the last command, from where, and to where.
    Vector3 _platformLead, _simulatedPosition, _ledPosition;
};

} // namespace tarnwick
