#include "combat/effects/SwordLineRenderManager.h"
#include <algorithm>

namespace tarnwick
{

void SwordLineRenderManager::Describe(TypeOf<SwordLineRenderManager>& type)
{
    type.Field("Renderers", &SwordLineRenderManager::Renderers);
}

void SwordLineRenderManager::AddPoints(int attackID, const Vector3& point1, const Vector3& point2)
{
    auto chosen = std::ranges::find_if(Renderers, [&](const auto& trail) { return trail->AttackID == attackID; });
    if (chosen == Renderers.end())
        chosen = std::ranges::find_if(Renderers, [](const auto& trail) { return trail->AttackID < 1; });
    if (chosen == Renderers.end())
        chosen = Renderers.begin();
    (*chosen)->AttackID = attackID;
    (*chosen)->AddPoints(point1, point2);
}

} // namespace tarnwick
