#pragma once
#include "core/util/DrawnThings.h"
#include "engine/base/Matrix.h"
#include <optional>

namespace tarnwick
{

/// Finds the place for a camera that is nearest to its usual place and sees its robot, and leads the camera there on a
/// spring. Does not turn the camera.
class NearestView
{
public:
    struct Subject
    {
        /// What the camera must see: its robot's hips, or a wreck. The rest is above.
        Vector3 Target;
        /// The camera's parent. Its origin is the usual place.
        Matrix Boom;
        /// What the camera's rig is attached to: its robot, or a mount.
        const Object* Carrier = nullptr;
        /// Everything drawn nearby, even if it is faded.
        const DrawnThings* Scenery = nullptr;
        /// On a ride in the arena's lift, the camera stays in the shaft.
        bool IsInShaft = false;
        /// True if the camera may stay behind a wall that fades out.
        bool MayLookThroughWalls = true;
        /// True if players aim at the middle of the picture. The camera then stays on its line of sight if it can.
        bool IsAiming = false;
        /// How far the target reaches to all sides. The camera goes where nothing covers that. A robot is narrow enough
        /// to be 0.
        float Reach = 0;
        /// The distance that the camera keeps from a wall, and from its target if there is room.
        float Gap = 0, Nearest = 0;
    };
    /// Moves the camera and returns its distance from its usual place, along the axes of its parent. In the open, it is
    /// exactly 0.
    Vector3 Follow(const Subject& subject, float seconds);
    void Reset() { *this = {}; }
    /// Where the camera will be in a moment.
    const Vector3& Next() const { return _next; }
    /// Players who aim look past the right side of their head, and their arrows fly along this line. Next to a wall, it
    /// is closer to the head, and higher. Returns where a point of the usual line is then.
    static Vector3 AwayFromWall(const Vector3& point, const Vector3& head, const Vector3& right);
    /// True while something hides the robot that should fade out at once.
    bool LooksThrough() const { return _looksThrough; }

private:
    struct Place
    {
        Vector3 At;
        bool IsBehindWall = false;
    };
    void changeCarrier(const Subject& subject);
    Subject lookAhead(const Subject& subject, float seconds);
    Place choose(const Subject& subject, const Vector3& wanted) const;
    static std::optional<Place> chooseInLine(const Subject& subject, const Vector3& wanted);
    void glideTo(const Vector3& goal, float seconds);

    Vector3 _offset, _velocity, _next;
    /// Of the last frame. Empty if the camera was elsewhere.
    std::optional<Subject> _last;
    bool _looksThrough = false;
    float _hiddenFor = 0;
};

} // namespace tarnwick
