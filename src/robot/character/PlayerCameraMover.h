#pragma once
#include "core/input/TweenMover.h"
#include "robot/character/ClearSight.h"
#include "robot/character/camera/NearestView.h"
#include "robot/character/camera/WreckFollower.h"

namespace tarnwick
{

class CameraShaker;

/// Keeps the player's camera out of walls, and its robot in sight and in the picture. NearestView finds the place for
/// that. Also flies the camera from one body to another.
class PlayerCameraMover : public Component
{
public:
    /// The robot that the camera looks at.
    Ref<Object> CenteredCameraRoot;
    /// The topmost part of the camera rig that tilts.
    Ref<Object> CameraRoot;
    /// Distance between the camera and a wall.
    float ShortenedDistanceAddition = 0;
    /// Has no effect: NearestView chooses the height of the camera.
    float PositionYChangePerDistance = 0;
    /// Minimum distance to the centre of its robot.
    float MinDistanceFromCenter = 0;
    /// How many degrees the field of view widens when the camera is fully pulled in.
    float WideningAtWall = 0;
    /// Created on first use.
    Ref<tarnwick::TweenMover> TweenMover;

    static void Describe(TypeOf<PlayerCameraMover>& type);

    /// Takes one second, regardless of the game's speed.
    void FlyFrom(const PlayerCameraMover& flyFromCamera, Callback<> onComplete);
    /// Gives the camera another parent and moves it there, immediately if `moveTime` is 0. Walls do not pull it in
    /// there.
    void Reparent(Object& newCameraParent, float moveTime, bool updateRotation, Callback<> completeCallback);
    /// Call this when its robot has died and the camera stays in the level. The camera then goes wherever this part of
    /// the wreck is thrown or carried.
    void FollowWreck(Object& part);

    void OnStarted() override;
    void OnLateFrame() override;
    void OnDisabled() override { rest(); }

private:
    void rest();
    /// Its robot, or the mount that carries it.
    const Object& wholeBody() const;
    Vector3 chest() const;
    /// The same, but a dead robot sinks to the ground.
    Vector3 middle() const { return _wreck.Middle(chest(), _size); }
    /// At least one of these must be visible.
    std::array<Vector3, 4> visibleParts(const Vector3& right) const;
    bool isRobotDead() const;
    bool isAiming() const;
    bool isInMovingLift() const;
    bool isInLiftBelow() const;
    void lookAround(const Camera& camera, const Vector3& eye);
    bool isInSmallRoom() const;
    void keepRobotInPicture(const Matrix& boom);
    void widen(float degrees);
    void flyOn(const Matrix& boom);
    void onPlayerGrabbedForUpgrade() { _isPlayerHeldForUpgrade = true; }
    void onPlayerReleasedFromUpgradeGrip() { _isPlayerHeldForUpgrade = false; }

    NearestView _nearest;
    WreckFollower _wreck;
    ClearSight _sight;
    /// Everything drawn near the camera, and the scenery among it.
    DrawnThings _drawn, _scenery;
    float _timeToNextLook = 0;
    Vector3 _lookedFrom;
    /// The scale of its robot.
    float _size = 1;
    /// The pose of `CameraRoot`, and whether the camera was away from its usual pose.
    struct View
    {
        Vector3 Position, Angles;
        bool IsMoved = false;
    };
    /// Of the last frame. Empty if the camera was elsewhere.
    std::optional<View> _lastView;
    bool _isInSmallRoom = false;
    float _inSmallRoomFor = 0;
    /// Rises to 1 while players aim.
    float _aiming = 0;
    float _usualView = 0, _widenedView = 0;
    bool _isPlayerHeldForUpgrade = false;
    /// From one body to another.
    struct Flight
    {
        Vector3 Start;
        Quaternion StartRotation;
        /// The part of the way that lies behind it.
        float Share = 0;
    };
    std::optional<Flight> _flight;
};

} // namespace tarnwick
