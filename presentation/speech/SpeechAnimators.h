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

/// A panel that lights up with the voice.
class PulseMaterialEmissionSpeechAnimator : public ISpeechAnimator
{
public:
    Ref<MeshRenderer> TargetRenderer;
    /// How many times as bright as usual.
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

/// A volume of voxels whose glowing parts follow the voice.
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

/// A portrait in a panel.
class ImageColorSpeechAnimator : public ISpeechAnimator
{
public:
    Ref<Image> TargetImage;
    Colour SilentColor, SpeakingColor;

    static void Describe(TypeOf<ImageColorSpeechAnimator>& type);
    void SetIntensity(float amount) override;
};

/// Speaks for a speaker as long as it exists.
class OverrideSpeechAnimator : public Component
{
public:
    SpeakerNames Speaker = SpeakerNames::None;
    Ref<ISpeechAnimator> SpeechAnimator;

    static void Describe(TypeOf<OverrideSpeechAnimator>& type);
    void OnStarted() override;
};

} // namespace tarnwick
