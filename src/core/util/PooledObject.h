#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Light;
class ParticleSystem;
class SoundSource;

/// Switches a pooled instance on and off while its object stays active. Its components keep running, so they must check
/// IsActivated.
class PooledObject : public Component
{
public:
    // These play, shine or are active only while the instance is activated.
    std::vector<Ref<ParticleSystem>> ParticlesToStop;
    std::vector<Ref<SoundSource>> AudioToStop;
    std::vector<Ref<Light>> LightToDisable;
    std::vector<Ref<Object>> ObjectsToDisable;

    /// Called on every switch, with the new state.
    Signal<bool> OnActivate;

    static void Describe(TypeOf<PooledObject>& type);

    /// Also true for new instances.
    bool IsActivated() const { return _isActivated; }
    void Activate();
    void Deactivate();

private:
    void switchTo(bool activated);

    bool _isActivated = true;
};

} // namespace tarnwick
