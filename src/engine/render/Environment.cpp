/*
 * Describes the fields of the scene's surroundings and finds the instance in force. Enabling and
 * disabling keep the list in Shown up to date, and Current reads its end at each call, so no
 * separate pointer can go stale.
 */
#include "engine/render/Environment.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void Environment::Describe(TypeOf<Environment>& type)
{
    type.Field("Sky", &Environment::Sky);
    type.Field("AmbientFromSky", &Environment::AmbientFromSky);
    type.Field("AmbientColour", &Environment::AmbientColour).Animatable();
    type.Field("AmbientIntensity", &Environment::AmbientIntensity).Animatable();
    type.Field("FogEnabled", &Environment::FogEnabled);
    type.Field("FogColour", &Environment::FogColour).Animatable();
    type.Field("FogStart", &Environment::FogStart).Animatable();
    type.Field("FogEnd", &Environment::FogEnd).Animatable();
    type.Field("FogDensity", &Environment::FogDensity).Animatable();
    type.Field("FogMode", &Environment::FogMode);
}

Environment* Environment::Current()
{
    const Shown& shown = Shown::Here();
    // back() needs a list that is not empty. If A and then B are enabled, B is returned; after B
    // is disabled, A is again.
    return shown.Environments.empty() ? nullptr : shown.Environments.back();
}

void Environment::OnEnabled() { Enlist(Shown::Here().Environments, *this); }

void Environment::OnDisabled() { Strike(Shown::Here().Environments, *this); }

} // namespace tarnwick
