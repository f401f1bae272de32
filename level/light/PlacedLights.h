#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Light;

/// A lamp that a level has placed. A renderer on the same object is its bulb, and glows in its colour.
class LevelEditorPointLight : public Component
{
public:
    float Range = 20, Intensity = 1;
    Colour Color = Colour::White();
    bool UseShadows = false;
    Ref<Light> PointLight;
    /// A ball of diameter one, by which the editor shows the range for a moment.
    Ref<Object> RangePreviewSphereTemplate;

    static void Describe(TypeOf<LevelEditorPointLight>& type);
    void OnStarted() override;
    void OnDestroyed() override;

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

/// One that shines along its forward direction.
class LevelEditorSpotLight : public LevelEditorPointLight
{
public:
    /// The whole cone, in degrees.
    float SpotAngle = 40;

    static void Describe(TypeOf<LevelEditorSpotLight>& type);

protected:
    void onAnimatedFloatValueChanged(const std::string& fieldName) override;
    void updateLightToMatchValues() override;
};

} // namespace tarnwick
