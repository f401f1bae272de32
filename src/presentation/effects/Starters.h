#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Plays a particle system whenever its object appears.
class PlayPS_OnEnable : public Component
{
public:
    Ref<ParticleSystem> ExplosionParticleSystem;

    static void Describe(TypeOf<PlayPS_OnEnable>& type);
    void OnEnabled() override { ExplosionParticleSystem->Play(); }
};

/// Sets the emission rate of the particles on its object. The rate is proportional to the area that another object
/// covers at the start.
class PS_Emission_ParentScale : public Component
{
public:
    float EmissionRatePerArea = 5;
    Ref<Object> ScaleTarget;

    static void Describe(TypeOf<PS_Emission_ParentScale>& type);
    void OnStarted() override;
};

/// Activates objects when it starts.
class ActivateObjectsOnStart : public Component
{
public:
    std::vector<Ref<Object>> Objects;

    static void Describe(TypeOf<ActivateObjectsOnStart>& type);
    void OnStarted() override;
};

/// Lets an animation clip deactivate its object.
class HideObjectAnimatorCallback : public Component
{
public:
    static void Describe(TypeOf<HideObjectAnimatorCallback>& type);
    void HideThis() { Self().SetActive(false); }
};

/// Marks a floor. It does nothing.
class Floor : public Component
{
};

} // namespace tarnwick
