#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Plays particles whenever its object appears.
class PlayPS_OnEnable : public Component
{
public:
    Ref<ParticleSystem> ExplosionParticleSystem;

    static void Describe(TypeOf<PlayPS_OnEnable>& type);
    void OnEnabled() override { ExplosionParticleSystem->Play(); }
};

/// Lets the particles on its object come the faster the more ground another object covers at the start.
class PS_Emission_ParentScale : public Component
{
public:
    float EmissionRatePerArea = 5;
    Ref<Object> ScaleTarget;

    static void Describe(TypeOf<PS_Emission_ParentScale>& type);
    void OnStarted() override;
};

/// Switches objects on at its start.
class ActivateObjectsOnStart : public Component
{
public:
    std::vector<Ref<Object>> Objects;

    static void Describe(TypeOf<ActivateObjectsOnStart>& type);
    void OnStarted() override;
};

/// Lets a clip switch its object off.
class HideObjectAnimatorCallback : public Component
{
public:
    static void Describe(TypeOf<HideObjectAnimatorCallback>& type);
    void HideThis() { Self().SetActive(false); }
};

/// Marks a floor; it does nothing.
class Floor : public Component
{
};

} // namespace tarnwick
