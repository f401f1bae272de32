#pragma once
#include "core/util/DrawnThings.h"
#include "core/util/FadedThings.h"

namespace tarnwick
{

class Camera;

/// Fades out what goes on hiding a robot from its camera, or fills the picture, wherever that one stands.
class ClearSight
{
public:
    /// In every frame, with what is drawn around, even faded. The robot is hidden when all its `parts` but one are.
    /// `atOnce`: the camera has gone behind something.
    void Keep(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts, bool atOnce);
    void Restore() { _faded.Restore(); }

    /// Nobody would know what to think of an arena without its wall.
    static bool MayFade(const MeshRenderer& thing);

private:
    /// Whether the robot is hidden.
    bool findWhatDisturbs(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts);

    FadedThings _faded;
    std::vector<MeshRenderer*> _inTheWay; // of this frame
    int _framesToNextLook = 0;
    float _disturbedFor = 0, _hiddenFor = 0, _sinceLastLook = 0;
};

} // namespace tarnwick
