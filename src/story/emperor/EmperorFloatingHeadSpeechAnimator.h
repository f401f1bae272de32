#pragma once
#include "engine/describe/TypeOf.h"
#include "presentation/speech/ISpeechAnimator.h"

namespace tarnwick
{

/// A speaking head without a body. Its eyes grow with the volume of the voice, and its jaw drops.
class EmperorFloatingHeadSpeechAnimator : public ISpeechAnimator
{
public:
    Ref<Object> Eye1, Eye2;
    /// How much they grow at full volume.
    float EyeScaleMultiplier = 0;
    Ref<Object> JawTransform;
    /// Position and rotation of the fully open jaw, relative to its rest position. Degrees.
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
