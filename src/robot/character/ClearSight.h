#pragma once
#include "core/util/DrawnThings.h"
#include "core/util/FadedThings.h"

namespace tarnwick
{

class Camera;

/// Fades out everything that keeps hiding a robot from its camera, or that fills the picture, wherever the camera is.
class ClearSight
{
public:
    /// Call this in every frame, with everything drawn nearby, even if it is faded. Things fade out if they hide half
    /// of the robot's `parts`, from here or from `next`, where the camera will be in a moment. Set `isBehindWall` while
    /// the camera looks through something on purpose. Then everything in the way fades at once, and stays faded.
    void Keep(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts, bool isBehindWall,
              const Vector3& next);
    /// Finds out itself what is drawn near the line from the camera to `target`. `except` and its children never fade.
    void Keep(const Camera& camera, const Vector3& target, float near, const Object& except,
              std::span<const Vector3> parts);
    void Restore() { _faded.Restore(); }

    /// False for very large things, such as floors and whole halls: without them, a place would be confusing.
    static bool MayFade(const MeshRenderer& thing);

private:
    void addWhatStaysFaded(const Vector3& eye, const Vector3& robot);
    void leaveTheFloor(const DrawnThings& drawn, const Vector3& eye, std::span<const Vector3> parts);
    /// Returns true if the robot is hidden.
    bool findWhatDisturbs(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts,
                          bool isBehindWall, const Vector3& next);

    FadedThings _faded;
    std::vector<MeshRenderer*> _inTheWay; // in this frame
    /// What covered much of the picture at the last look.
    std::vector<MeshRenderer*> _filling;
    float _disturbedFor = 0, _hiddenFor = 0, _sinceLastLook = 0;
    /// In seconds, so that players with few frames a second do not wait longer.
    float _timeToNextLook = 0, _timeToNextSurvey = 0;
    /// The result of the last survey.
    DrawnThings _surveyed;
};

} // namespace tarnwick
