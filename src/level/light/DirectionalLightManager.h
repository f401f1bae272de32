#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/TweenHash.h"

namespace tarnwick
{

class LevelLightSettings;
class Light;
class TweenMover;

/// Owns the sun.
class DirectionalLightManager : public Singleton<DirectionalLightManager>
{
public:
    Ref<Light> DirectionalLight;
    /// On the same object.
    Ref<TweenMover> DirectionalLightTweener;

    static void Describe(TypeOf<DirectionalLightManager>& type);

    void RefreshDirectionalLight(const LevelLightSettings& levelLightSettings);
    void SetShadowStrengthTo(float shadowStrength);
    void TweenArenaLightIntensityTo(float value, const TweenHash& tweenHash);
    void TweenArenaShadowStrengthTo(float value, const TweenHash& tweenHash);
};

} // namespace tarnwick
