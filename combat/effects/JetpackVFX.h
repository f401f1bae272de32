#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class ParticleSystem;
class WorldAudioSource;

/// What is seen and heard of a robot's jetpack. It is off at first.
class JetpackVFX : public Component
{
public:
    // Played, and shown, while it flies.
    std::vector<Ref<ParticleSystem>> ParticleSystems;
    std::vector<Ref<Object>> EnabledObjects;
    /// Only players dash with a flame.
    bool DisableVFXForEnemies = false;

    static void Describe(TypeOf<JetpackVFX>& type);

    void SetVFXActive(bool active);

    void OnEnabled() override { show(); }
    /// It may be cut off, or cleared away, in flight.
    void OnDisabled() override;

private:
    void show();
    void stopLoop();

    bool _isActive = false;
    Ref<WorldAudioSource> _jetpackSoundLoop;
};

} // namespace tarnwick
