#pragma once
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// An arrow on the floor that can be lit or dim.
class GroundArrow : public Component
{
public:
    std::shared_ptr<Material> ActiveMaterial, NotActiveMaterial;
    Ref<MeshRenderer> ArrowRenderer;

    static void Describe(TypeOf<GroundArrow>& type);
    void SetActiveMaterial(bool isActive) { ArrowRenderer->Material = isActive ? ActiveMaterial : NotActiveMaterial; }
};

/// Makes light run along a row of arrows, towards the first one.
class ArrowBlinker : public Component
{
public:
    /// Number of dim arrows between two lit ones.
    int NumNotActiveBetweenActives = 3;
    float TimeToGlowChange = 0.2f;
    std::vector<Ref<GroundArrow>> Arrows;

    static void Describe(TypeOf<ArrowBlinker>& type);
    void OnFrame() override;

private:
    int _glowOffset = 0;
    double _timeToChangeGlow = 0;
};

} // namespace tarnwick
