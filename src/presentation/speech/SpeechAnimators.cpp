#include "presentation/speech/SpeechAnimators.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Image.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "voxel/Volume.h"

namespace tarnwick
{

void PulseMaterialEmissionSpeechAnimator::Describe(TypeOf<PulseMaterialEmissionSpeechAnimator>& type)
{
    type.Field("TargetRenderer", &PulseMaterialEmissionSpeechAnimator::TargetRenderer);
    type.Field("IntensityGlowRange", &PulseMaterialEmissionSpeechAnimator::IntensityGlowRange);
}

void PulseMaterialEmissionSpeechAnimator::onStartedSpeaking()
{
    if (_materialCopy)
        return;
    _materialCopy = TargetRenderer->Material->Copy();
    TargetRenderer->Material = _materialCopy;
    _baselineEmissionColor = _materialCopy->Colour("_EmissionColor");
}

void PulseMaterialEmissionSpeechAnimator::SetIntensity(float intensity)
{
    if (_materialCopy)
        _materialCopy->SetColour("_EmissionColor",
                                 _baselineEmissionColor *
                                     LerpUnclamped(IntensityGlowRange.Min, IntensityGlowRange.Max, intensity));
}

void PulseMaterialEmissionSpeechAnimator::onStoppedSpeaking()
{
    _materialCopy->SetColour("_EmissionColor", _baselineEmissionColor);
}

void CubelithGlowSpeechAnimator::Describe(TypeOf<CubelithGlowSpeechAnimator>& type)
{
    type.Field("GlowMultiplier", &CubelithGlowSpeechAnimator::GlowMultiplier);
    type.Field("GlobalGlowMaterial", &CubelithGlowSpeechAnimator::GlobalGlowMaterial);
    type.Field("SwapMaterialForVolume", &CubelithGlowSpeechAnimator::SwapMaterialForVolume);
}

void CubelithGlowSpeechAnimator::OnStarted()
{
    _materialCopy = GlobalGlowMaterial->Copy();
    SwapMaterialForVolume->Material = _materialCopy;
    SwapMaterialForVolume->RefreshMaterial();
    SetIntensity(0);
}

void CubelithGlowSpeechAnimator::SetIntensity(float amount)
{
    if (_materialCopy) // the speech may begin before this component has started
        _materialCopy->SetNumber("_GlowAmount", GlowMultiplier * amount);
}

void ImageColorSpeechAnimator::Describe(TypeOf<ImageColorSpeechAnimator>& type)
{
    type.Field("TargetImage", &ImageColorSpeechAnimator::TargetImage);
    type.Field("SilentColor", &ImageColorSpeechAnimator::SilentColor);
    type.Field("SpeakingColor", &ImageColorSpeechAnimator::SpeakingColor);
}

void ImageColorSpeechAnimator::SetIntensity(float amount)
{
    TargetImage->Tint = Lerp(SilentColor, SpeakingColor, amount);
}

void OverrideSpeechAnimator::Describe(TypeOf<OverrideSpeechAnimator>& type)
{
    type.Field("Speaker", &OverrideSpeechAnimator::Speaker);
    type.Field("SpeechAnimator", &OverrideSpeechAnimator::SpeechAnimator);
}

void OverrideSpeechAnimator::OnStarted() { SpeechAudioManager::Instance()->SetSpeechAnimator(Speaker, SpeechAnimator); }

} // namespace tarnwick
