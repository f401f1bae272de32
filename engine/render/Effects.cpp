/*
 * Describes the fields of three effect components, by name, to their types, and marks those that
 * may be animated. Lens flares also enter Shown's list of flares when enabled and leave it when
 * disabled.
 */
#include "engine/render/Effects.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void Glow::Describe(TypeOf<Glow>& type)
{
    type.Field("Intensity", &Glow::Intensity).Animatable();
    type.Field("Multiplier", &Glow::Multiplier).Animatable();
}

void ColourGrading::Describe(TypeOf<ColourGrading>& type)
{
    // The only field here without Animatable: it is a shared picture, not a number or colour.
    type.Field("Lookup", &ColourGrading::Lookup);
    type.Field("Blend", &ColourGrading::Blend).Range(0, 1).Animatable();
    type.Field("Exposure", &ColourGrading::Exposure).Animatable();
}

void LensFlare::Describe(TypeOf<LensFlare>& type)
{
    type.Field("Colour", &LensFlare::Colour).Animatable();
    type.Field("Size", &LensFlare::Size).Animatable();
    type.Field("Brightness", &LensFlare::Brightness).Animatable();
}

void LensFlare::OnEnabled() { Enlist(Shown::Here().Flares, *this); }

void LensFlare::OnDisabled() { Strike(Shown::Here().Flares, *this); }

} // namespace tarnwick
