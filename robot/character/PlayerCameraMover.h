#pragma once
#include "core/input/TweenMover.h"
#include "robot/character/ClearSight.h"

namespace tarnwick
{

class CameraShaker;

/// Keeps the player's camera in front of walls: it is drawn in at once, and glides back, and never loses its robot from
/// sight. Also lets it fly from one body to another.
class PlayerCameraMover : public Component
{
public:
    /// The robot that it looks at.
    Ref<Object> CenteredCameraRoot;
    /// The highest part of the rig that tilts.
    Ref<Object> CameraRoot;
    /// How far the camera stays away from a wall.
    float ShortenedDistanceAddition = 0;
    /// By how much it rises for each unit that it is drawn in.
    float PositionYChangePerDistance = 0;
    /// Never nearer than this to the middle of its robot.
    float MinDistanceFromCenter = 0;
    /// Degrees that it sees more when it is drawn in all the way.
    float WideningAtWall = 0;
    /// Made when it is first needed.
    Ref<tarnwick::TweenMover> TweenMover;

    static void Describe(TypeOf<PlayerCameraMover>& type);

    /// In a second, whatever the game's speed.
    void FlyFrom(const PlayerCameraMover& flyFromCamera, Callback<> onComplete);
    /// Gives the camera another parent and moves it there, at once when `moveTime` is 0. It is not drawn in by walls
    /// there.
    void Reparent(Object& newCameraParent, float moveTime, bool updateRotation, Callback<> completeCallback);

    void OnStarted() override;
    void OnLateFrame() override;
    void OnDisabled() override { _sight.Restore(); }
    void OnDestroyed() override;

private:
    /// How it is carried: by how much it is drawn in on its way from where it would be to above its robot.
    struct Arm
    {
        Vector3 Anchor, Eye;
        float Pull = 0;
        /// Its step over the shoulder, in usual ones.
        float Side = 1;
    };
    /// The same for an arm that ends behind a wall.
    struct Way
    {
        float Side;
        /// At the height of its robot's head.
        bool IsLevel;
        /// By which it is drawn in.
        float Part;
        bool operator==(const Way&) const = default;
    };
    Vector3 chest() const;
    static Vector3 placeOn(const Arm& arm, const Vector3& aside);
    Vector3 findAnchor(const Vector3& eye) const;
    Arm reach(const Vector3& anchor, const Vector3& eye) const;
    /// Empty where it sees no farther from there.
    std::optional<Arm> findLowArm(const Arm& usual);
    void lookAround(const Camera& camera, const Vector3& eye);
    float findWayOutOfScenery(const Arm& arm, const Vector3& aside);
    std::optional<Arm> findWayThroughWalls(const Arm& usual, const Arm& arm, const Vector3& aside);
    float glideDown(const Vector3& low, float drop);
    float findSqueeze(const Vector3& from, const Vector3& aside) const;
    void keepRobotInPicture(float partDrawnIn, const Matrix& boom);
    void widen(float degrees);
    void onPlayerGrabbedForUpgrade() { _isPlayerHeldForUpgrade = true; }
    void onPlayerReleasedFromUpgradeGrip() { _isPlayerHeldForUpgrade = false; }

    /// How far the camera is drawn in now, and the share of its step to the side that it has given up.
    float _pull = 0, _squeeze = 0;
    /// How far it has come down to look through below a lintel.
    float _drop = 0;
    /// All that the camera may see around, and what of it stands about.
    DrawnThings _drawn, _scenery;
    ClearSight _sight;
    int _framesToNextLook = 0;
    int _framesToNextWay = 0, _framesWithoutLowArm = 0;
    float _hiddenFor = 0;
    /// While it looks through walls.
    std::optional<Way> _wayThrough;
    float _crampedFor = 0, _freeFor = 0, _blockedFor = 0;
    float _usualView = 0, _widenedView = 0;
    bool _isPlayerHeldForUpgrade = false;
    bool _isConsciousnessTransferInProgress = false;
};

} // namespace tarnwick
