#pragma once
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// An arrow on the floor, lit or dim.
class GroundArrow : public Component
{
public:
    std::shared_ptr<Material> ActiveMaterial, NotActiveMaterial;
    Ref<MeshRenderer> ArrowRenderer;

    static void Describe(TypeOf<GroundArrow>& type);
    void SetActiveMaterial(bool isActive) { ArrowRenderer->Material = isActive ? ActiveMaterial : NotActiveMaterial; }
};

/// Lets light run along a row of arrows, towards the first of them.
class ArrowBlinker : public Component
{
public:
    /// One of so many is lit.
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
