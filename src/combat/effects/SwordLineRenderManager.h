#pragma once
#include "combat/effects/SwordLineRenderer.h"
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Assigns trails to swings.
class SwordLineRenderManager : public Singleton<SwordLineRenderManager>
{
public:
    /// At least one. If all are in use, a new swing shares the first.
    std::vector<Ref<SwordLineRenderer>> Renderers;

    static void Describe(TypeOf<SwordLineRenderManager>& type);
    /// The points are the ends of the blade in world space.
    void AddPoints(int attackID, const Vector3& point1, const Vector3& point2);
};

} // namespace tarnwick
