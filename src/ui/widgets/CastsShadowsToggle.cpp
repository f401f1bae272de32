#include "ui/widgets/CastsShadowsToggle.h"

#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void CastsShadowsToggle::Describe(TypeOf<CastsShadowsToggle>& type)
{
    type.Field("CastsShadows", &CastsShadowsToggle::CastsShadows).IncludeInLevelEditor();
    type.Field("Renderers", &CastsShadowsToggle::Renderers);
}

void CastsShadowsToggle::OnStarted()
{
    apply();
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && GameModeManager::IsInLevelEditor())
        placed->AddValueChangedListener({*this, [this](const std::string&) { apply(); }});
}

void CastsShadowsToggle::apply()
{
    for (const Ref<MeshRenderer>& renderer : Renderers)
        if (renderer)
            renderer->CastsShadows = CastsShadows;
}

} // namespace tarnwick
