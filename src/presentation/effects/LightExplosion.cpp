/*
 * Sets the light to StartIntensity and leaves the fade to a TweenMover, which is added if the
 * object has none; its callback then deactivates the object. PlayExplosion activates the object
 * first, so a flash that has ended can be played again.
 */
#include "presentation/effects/LightExplosion.h"
#include "core/input/TweenMover.h"
#include "engine/render/Light.h"
#include "engine/world/App.h"

namespace tarnwick
{

void LightExplosion::Describe(TypeOf<LightExplosion>& type)
{
    type.Field("StartIntensity", &LightExplosion::StartIntensity);
    type.Field("EndIntensity", &LightExplosion::EndIntensity);
    type.Field("LightAnimationHash", &LightExplosion::LightAnimationHash);
    type.Field("AutoPlayOnStart", &LightExplosion::AutoPlayOnStart);
}

void LightExplosion::OnStarted()
{
    if (AutoPlayOnStart)
        PlayExplosion();
}

void LightExplosion::PlayExplosion()
{
    Self().SetActive(true);
    Find<Light>()->Intensity = StartIntensity;
    TweenMover* tweens = Find<TweenMover>();
    (tweens ? *tweens : Self().Add<TweenMover>())
        .LightIntensityTo(EndIntensity, LightAnimationHash, {this, &LightExplosion::onFaded});
}

} // namespace tarnwick
