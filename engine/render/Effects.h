#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Texture.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Camera;

/// Beside a Camera that draws on the screen: bright things shine beyond their edges.
class Glow : public Component
{
public:
    float Intensity = 1;
    Colour Multiplier = Colour::White();

    static void Describe(TypeOf<Glow>& type);
};

/// Beside a Camera that draws on the screen: colours pass through a look-up picture, n slices of n × n side by side
/// (256 × 16).
class ColourGrading : public Component
{
public:
    std::shared_ptr<Texture> Lookup;
    /// 0 shows the look in full, 1 the colours as they are.
    float Blend = 0;
    float Exposure = 1;

    static void Describe(TypeOf<ColourGrading>& type);
};

/// A bright source that shines into the lens of each camera that sees it.
class LensFlare : public Component
{
public:
    tarnwick::Colour Colour{1, 0.9f, 0.7f};
    /// Part of the picture's height.
    float Size = 0.5f;
    float Brightness = 1;

    static void Describe(TypeOf<LensFlare>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Keeps all flares to one camera, and to its part of the screen. Without one, or while that camera is off, they shine
/// into every camera.
class FlareBatch : public Component
{
public:
    void SwitchCamera(Camera& camera);
    static bool ShinesInto(const Camera& camera);
    void OnEnabled() override;

private:
    Ref<Camera> _camera;
};

} // namespace tarnwick
