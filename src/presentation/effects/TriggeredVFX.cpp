#include "presentation/effects/TriggeredVFX.h"
#include "engine/ui/FollowWorldPosition.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void TriggeredVFX::Describe(TypeOf<TriggeredVFX>& type)
{
    type.Field("ActivationTriggers", &TriggeredVFX::ActivationTriggers).IncludeInLevelEditor();
    type.Field("OnlyTriggerOnce", &TriggeredVFX::OnlyTriggerOnce).IncludeInLevelEditor();
    type.Field("WaitBetweenActivations", &TriggeredVFX::WaitBetweenActivations).IncludeInLevelEditor();
    type.Field("Particles", &TriggeredVFX::Particles);
    type.Method("Test", &TriggeredVFX::PlayParticleSystem).IncludeInLevelEditor();
    type.Method("PlayParticleSystem", &TriggeredVFX::PlayParticleSystem).CallFromAnimation();
    type.Method("StopParticleSystem", &TriggeredVFX::StopParticleSystem).CallFromAnimation();
}

void TriggeredVFX::OnStarted()
{
    _lastTimeTriggered = -1;
    bindToZonesInPlay(ActivationTriggers);
}

void TriggeredVFX::ActivateFromTrigger(const std::string&)
{
    if ((OnlyTriggerOnce && _lastTimeTriggered > 0) || Time().Now < _lastTimeTriggered + WaitBetweenActivations)
        return;
    PlayParticleSystem();
    _lastTimeTriggered = Time().Now;
}

void TriggeredVFX::PlayParticleSystem()
{
    for (ParticleSystem* particles : Particles->Self().AllBelow<ParticleSystem>())
        particles->Play();
}

void TriggeredVFX::StopParticleSystem()
{
    for (ParticleSystem* particles : Particles->Self().AllBelow<ParticleSystem>())
        particles->Stop();
}

void UIVFXSpawner::Describe(TypeOf<UIVFXSpawner>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("ScaleMultiplier", &UIVFXSpawner::ScaleMultiplier).IncludeInLevelEditor();
    type.Field("UITemplate", &UIVFXSpawner::UITemplate);
    type.Method("TestVFX", &UIVFXSpawner::SpawnVFX).IncludeInLevelEditor();
    type.Method("SpawnVFX", &UIVFXSpawner::SpawnVFX).CallFromAnimation();
}

void UIVFXSpawner::SpawnVFX()
{
    const double now = Time().UnscaledNow;
    if (_lastTimeSpawned >= 0 && now - _lastTimeSpawned < 0.2)
        return;
    _lastTimeSpawned = now;
    FollowWorldTransform& effect =
        App::Current().World.Instantiate(*UITemplate, *GameUIRoot::Instance()->InstantiatedUIObject);
    effect.Self().MakeFirst();
    effect.TargetTransform = Self();
    effect.BaseScaleMultiplier = ScaleMultiplier;
}

} // namespace tarnwick
