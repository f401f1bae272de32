#pragma once
#include "engine/describe/TypeOf.h"
#include "presentation/speech/ISpeechAnimator.h"

namespace tarnwick
{

/// A head without a body that speaks: its eyes grow with the voice, and its jaw drops.
class EmperorFloatingHeadSpeechAnimator : public ISpeechAnimator
{
public:
    Ref<Object> Eye1, Eye2;
    /// By how much they grow at the loudest.
    float EyeScaleMultiplier = 0;
    Ref<Object> JawTransform;
    /// How it stands when it is wide open, counted from how it hangs. Degrees.
    Vector3 JawOpenOffset, JawOpenRotation;

    static void Describe(TypeOf<EmperorFloatingHeadSpeechAnimator>& type);
    void SetIntensity(float mouthOpenAmount) override;

protected:
    void onStartedSpeaking() override;

private:
    Vector3 _jawTransfromStartPosition;
    float _eyeBaseScale = 1;
    bool _hasCapturedStartPositions = false;
};

} // namespace tarnwick
