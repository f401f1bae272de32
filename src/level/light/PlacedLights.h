#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Light;

/// A lamp placed in a level. A renderer on the same object is its bulb, and glows in its colour.
class LevelEditorPointLight : public Component
{
public:
    float Range = 20, Intensity = 1;
    Colour Color = Colour::White();
    bool UseShadows = false;
    Ref<Light> PointLight;
    /// A sphere of diameter 1. The editor shows it for a moment to indicate the range.
    Ref<Object> RangePreviewSphereTemplate;

    static void Describe(TypeOf<LevelEditorPointLight>& type);
    void OnStarted() override;

protected:
    virtual void onAnimatedFloatValueChanged(const std::string& fieldName);
    virtual void updateLightToMatchValues();

private:
    void onSelectionChanged();
    void flashRange();

    std::shared_ptr<Material> _originalMaterial;
    float _lastRenderedRange = 0;
    Ref<Object> _rangePreviewSphere;
};

/// A lamp that shines along its forward axis.
class LevelEditorSpotLight : public LevelEditorPointLight
{
public:
    /// The full angle of the cone, in degrees.
    float SpotAngle = 40;

    static void Describe(TypeOf<LevelEditorSpotLight>& type);

protected:
    void onAnimatedFloatValueChanged(const std::string& fieldName) override;
    void updateLightToMatchValues() override;
};

} // namespace tarnwick
