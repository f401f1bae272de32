#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Light;
class ParticleSystem;
class SoundSource;

/// Switches a pooled instance on and off while its object stays active: its components go on stepping, and ask
/// IsActivated.
class PooledObject : public Component
{
public:
    // What plays and shines while it is activated.
    std::vector<Ref<ParticleSystem>> ParticlesToStop;
    std::vector<Ref<SoundSource>> AudioToStop;
    std::vector<Ref<Light>> LightToDisable;
    std::vector<Ref<Object>> ObjectsToDisable;

    /// Hears of every switch.
    Signal<bool> OnActivate;

    static void Describe(TypeOf<PooledObject>& type);

    /// A new instance is activated.
    bool IsActivated() const { return _isActivated; }
    void Activate();
    void Deactivate();

private:
    void switchTo(bool activated);

    bool _isActivated = true;
};

} // namespace tarnwick
