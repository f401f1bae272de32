#pragma once
#include "core/input/TweenHash.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A flash: fades out the light on its object, and then deactivates the object.
class LightExplosion : public Component
{
public:
    float StartIntensity = 0, EndIntensity = 0;
    TweenHash LightAnimationHash;
    bool AutoPlayOnStart = true;

    static void Describe(TypeOf<LightExplosion>& type);
    void PlayExplosion();
    void OnStarted() override;

private:
    void onFaded() { Self().SetActive(false); }
};

} // namespace tarnwick
