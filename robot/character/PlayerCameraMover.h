#pragma once
#include "core/input/TweenMover.h"
#include "robot/character/ClearSight.h"

namespace tarnwick
{

class CameraShaker;

/// Keeps the player's camera in front of walls, and its robot in sight. The camera is pulled in immediately, and glides
/// back. Also flies the camera from one body to another.
class PlayerCameraMover : public Component
{
public:
    /// The robot that the camera looks at.
    Ref<Object> CenteredCameraRoot;
    /// The topmost part of the camera rig that tilts.
    Ref<Object> CameraRoot;
    /// Distance between the camera and a wall.
    float ShortenedDistanceAddition = 0;
    /// How far the camera rises for each unit that it is pulled in.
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
    void OnDisabled() override
    {
        _lastView.reset();
        _sight.Restore();
    }
    void OnDestroyed() override;

private:
    /// How the camera is carried. `Eye` is its normal position, and `Anchor` is above its robot. `Pull` is how far it
    /// is pulled in from one towards the other.
    struct Arm
    {
        Vector3 Anchor, Eye;
        float Pull = 0;
        /// Its step over the shoulder; 1 is the normal one.
        float Side = 1;
    };
    enum class Height
    {
        Usual,
        OfHead,
        /// At least as high as when the player looks straight ahead.
        Raised
    };
    /// The same for an arm that ends behind a wall.
    struct Way
    {
        float Side;
        Height At;
        /// The fraction by which it is pulled in.
        float Part;
        bool operator==(const Way&) const = default;
    };
    Vector3 chest() const;
    /// The same, but a dead robot sinks to the ground.
    Vector3 body() const;
    /// At least one of these must be visible.
    std::array<Vector3, 4> visibleParts(const Vector3& right) const;
    bool isRobotDead() const;
    void followWreck();
    float avoidWhatComes(const Arm& usual) const;
    static Vector3 placeOn(const Arm& arm, const Vector3& aside);
    Vector3 findAnchor(const Vector3& eye) const;
    float findWallBelow(const Vector3& anchor, const Vector3& eye) const;
    Arm reach(const Vector3& anchor, const Vector3& eye) const;
    /// Empty if the camera could not see further from there.
    std::optional<Arm> findLowArm(const Arm& usual);
    void lookAround(const Camera& camera, const Vector3& eye);
    float findWayOutOfScenery(const Arm& arm, const Vector3& aside);
    std::optional<Arm> findWayThroughWalls(const Arm& usual, const Arm& arm, const Vector3& aside);
    bool isInMovingLift() const;
    Arm findArmInLift(const Arm& usual);
    float skipNeck(const Arm& arm, const Vector3& aside) const;
    float glideDown(const Vector3& low, float drop);
    float findSqueeze(const Vector3& from, const Vector3& aside) const;
    void swing(const Matrix& boom, const Vector3& place);
    bool isSwinging() const { return _swing != Vector3(); }
    bool looksThroughWalls() const { return _wayThrough || isSwinging(); }
    void keepRobotInPicture(float partDrawnIn, const Matrix& boom);
    void widen(float degrees);
    void onPlayerGrabbedForUpgrade() { _isPlayerHeldForUpgrade = true; }
    void onPlayerReleasedFromUpgradeGrip() { _isPlayerHeldForUpgrade = false; }

    /// How far the camera is pulled in now, and the fraction of its sideways step that it has given up.
    float _pull = 0, _squeeze = 0;
    /// How far it has moved down to look under a lintel.
    float _drop = 0;
    /// True while it looks under a lintel.
    bool _looksLow = false;
    /// Everything drawn near the camera, and the scenery among it.
    DrawnThings _drawn, _scenery;
    ClearSight _sight;
    float _timeToNextLook = 0;
    int _framesToNextWay = 0, _framesWithoutLowArm = 0;
    float _hiddenFor = 0;
    /// From 0 for a living robot to 1 for a wreck on the ground.
    float _fallen = 0;
    Ref<Object> _wreck;
    /// The pose of `CameraRoot`, and the camera's position in its parent's space without any shaking.
    struct View
    {
        Vector3 Position, Angles, Eye;
    };
    /// Of the last frame. Empty if the camera was elsewhere.
    std::optional<View> _lastView;
    /// Only set while the camera looks through walls.
    std::optional<Way> _wayThrough;
    bool _ridesLift = false;
    /// How far it still is from its place, in its parent's space, after that place has moved behind a wall or back.
    Vector3 _swing;
    float _widening = 0; // in degrees
    float _crampedFor = 0, _freeFor = 0, _blockedFor = 0;
    float _usualView = 0, _widenedView = 0;
    bool _isPlayerHeldForUpgrade = false;
    bool _isConsciousnessTransferInProgress = false;
};

} // namespace tarnwick
