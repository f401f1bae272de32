#pragma once
#include "combat/effects/SwordLineRenderer.h"
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Lends trails to swings.
class SwordLineRenderManager : public Singleton<SwordLineRenderManager>
{
public:
    /// At least one. A swing that finds all taken shares the first.
    std::vector<Ref<SwordLineRenderer>> Renderers;

    static void Describe(TypeOf<SwordLineRenderManager>& type);
    /// The ends of a blade, in the world.
    void AddPoints(int attackID, const Vector3& point1, const Vector3& point2);
};

} // namespace tarnwick
