#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class MeshRenderer;

/// Lets whoever builds a level say whether a placed object casts shadows.
class CastsShadowsToggle : public Component
{
public:
    bool CastsShadows = true;
    std::vector<Ref<MeshRenderer>> Renderers;

    static void Describe(TypeOf<CastsShadowsToggle>& type);

    void OnStarted() override;

private:
    void apply();
};

} // namespace tarnwick
