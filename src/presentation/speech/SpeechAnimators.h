#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/base/Colour.h"
#include "presentation/speech/ISpeechAnimator.h"
#include "presentation/speech/SpeakerNames.h"

namespace tarnwick
{

class Image;
class Material;
class MeshRenderer;
class Volume;

/// Makes a panel light up with the voice.
class PulseMaterialEmissionSpeechAnimator : public ISpeechAnimator
{
public:
    Ref<MeshRenderer> TargetRenderer;
    /// Factors for the normal brightness.
    MinMaxRange IntensityGlowRange;

    static void Describe(TypeOf<PulseMaterialEmissionSpeechAnimator>& type);
    void SetIntensity(float intensity) override;

protected:
    void onStartedSpeaking() override;
    void onStoppedSpeaking() override;

private:
    std::shared_ptr<Material> _materialCopy;
    Colour _baselineEmissionColor;
};

/// Makes the glowing parts of a voxel volume follow the voice.
class CubelithGlowSpeechAnimator : public ISpeechAnimator
{
public:
    float GlowMultiplier = 1;
    std::shared_ptr<Material> GlobalGlowMaterial;
    Ref<Volume> SwapMaterialForVolume;

    static void Describe(TypeOf<CubelithGlowSpeechAnimator>& type);
    void SetIntensity(float amount) override;
    void OnStarted() override;

private:
    std::shared_ptr<Material> _materialCopy;
};

/// Changes the colour of a portrait in a panel.
class ImageColorSpeechAnimator : public ISpeechAnimator
{
public:
    Ref<Image> TargetImage;
    Colour SilentColor, SpeakingColor;

    static void Describe(TypeOf<ImageColorSpeechAnimator>& type);
    void SetIntensity(float amount) override;
};

/// Replaces a speaker's usual animator while it exists.
class OverrideSpeechAnimator : public Component
{
public:
    SpeakerNames Speaker = SpeakerNames::None;
    Ref<ISpeechAnimator> SpeechAnimator;

    static void Describe(TypeOf<OverrideSpeechAnimator>& type);
    void OnStarted() override;
};

} // namespace tarnwick
