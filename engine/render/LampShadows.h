#pragma once
#include <array>
#include <span>
#include <vector>

namespace tarnwick
{

class Camera;
class Light;

/// Which lamps cast shadows: of those that want to, the two strongest in sight, spot lights first.
class LampShadows
{
public:
    struct Caster
    {
        const Light* Lamp = nullptr;
        /// 0 to 1: a shadow fades before it gives its place to another, and the other one comes as slowly.
        float Share = 0;
    };

    /// Follows the camera, once a frame.
    void Choose(std::span<Light* const> lamps, const Camera& camera, float seconds);
    const std::array<Caster, 2>& Casters() const { return _casters; }
    /// Whether any lamp wants to, even if it is out of sight, or dark for now.
    bool AreWanted() const { return _areWanted; }

private:
    std::array<Caster, 2> _casters;
    bool _areWanted = false;
    /// Those in sight that want to, the strongest first.
    std::vector<const Light*> _wanted;
};

} // namespace tarnwick
