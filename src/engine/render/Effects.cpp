/*
 * Describes the fields of the effect components and decides which cameras show lens flares.
 * Enabled flares are listed in Shown, while the batch is kept with the current App, so ShinesInto
 * needs no instance.
 */
#include "engine/render/Effects.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Camera.h"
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

void FlareBatch::SwitchCamera(Camera& camera) { _camera = camera; }

// Takes the place of a batch enabled earlier. Disabling does not undo this, so ShinesInto checks
// the batch's state at each call.
void FlareBatch::OnEnabled() { App::Current().Kept<Ref<FlareBatch>>() = this; }

bool FlareBatch::ShinesInto(const Camera& camera)
{
    const FlareBatch* batch = App::Current().Kept<Ref<FlareBatch>>();
    // Null means no restriction. If camera A is chosen, B gets false, but once A is inactive, both
    // get true.
    const Camera* chosen = batch && batch->IsActiveAndEnabled() ? batch->_camera.Get() : nullptr;
    return !chosen || !chosen->IsActiveAndEnabled() || chosen == &camera;
}

} // namespace tarnwick
