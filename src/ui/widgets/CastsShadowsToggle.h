#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class MeshRenderer;

/// Lets level authors choose whether a placed object casts shadows.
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
