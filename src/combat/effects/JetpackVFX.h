#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class ParticleSystem;
class WorldAudioSource;

/// The visual effects and sounds of a robot's jetpack. It starts switched off.
class JetpackVFX : public Component
{
public:
    // Active while the jetpack is on.
    std::vector<Ref<ParticleSystem>> ParticleSystems;
    std::vector<Ref<Object>> EnabledObjects;
    /// If set, only players' jetpacks show flames during a dash.
    bool DisableVFXForEnemies = false;

    static void Describe(TypeOf<JetpackVFX>& type);

    void SetVFXActive(bool active);

    void OnEnabled() override { show(); }
    /// The jetpack can be cut off or removed in flight.
    void OnDisabled() override;

private:
    void show();
    void stopLoop();

    bool _isActive = false;
    Ref<WorldAudioSource> _jetpackSoundLoop;
};

} // namespace tarnwick
