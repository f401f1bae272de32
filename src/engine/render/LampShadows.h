#pragma once
#include <array>
#include <span>
#include <vector>

namespace tarnwick
{

class Camera;
class Light;

/// Chooses which lamps cast shadows: the two strongest visible ones that want to, spot lights first.
class LampShadows
{
public:
    struct Caster
    {
        const Light* Lamp = nullptr;
        /// 0 to 1. A shadow fades out before another one takes its place, which fades in at the same speed.
        float Share = 0;
    };

    /// Updates the choice for this camera. Called once per frame.
    void Choose(std::span<Light* const> lamps, const Camera& camera, float seconds);
    const std::array<Caster, 2>& Casters() const { return _casters; }
    /// True if any lamp wants to cast shadows, even if it is out of sight or currently dark.
    bool AreWanted() const { return _areWanted; }

private:
    std::array<Caster, 2> _casters;
    bool _areWanted = false;
    /// The visible lamps that want to cast shadows, strongest first.
    std::vector<const Light*> _wanted;
};

} // namespace tarnwick
