#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Texture.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Camera;

/// Placed next to a Camera that draws to the screen: makes bright things glow beyond their edges.
class Glow : public Component
{
public:
    float Intensity = 1;
    Colour Multiplier = Colour::White();

    static void Describe(TypeOf<Glow>& type);
};

/// Placed next to a Camera that draws to the screen: replaces colours using a lookup texture with n slices of n × n
/// pixels side by side (256 × 16).
class ColourGrading : public Component
{
public:
    std::shared_ptr<Texture> Lookup;
    /// 0 applies the lookup fully; 1 leaves the colours unchanged.
    float Blend = 0;
    float Exposure = 1;

    static void Describe(TypeOf<ColourGrading>& type);
};

/// A bright light source that causes a lens flare in each camera that sees it.
class LensFlare : public Component
{
public:
    tarnwick::Colour Colour{1, 0.9f, 0.7f};
    /// As a fraction of the picture's height.
    float Size = 0.5f;
    float Brightness = 1;

    static void Describe(TypeOf<LensFlare>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Restricts all lens flares to one camera, and thus to its part of the screen. Without a batch, or while its camera is
/// inactive, they appear in all cameras.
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
