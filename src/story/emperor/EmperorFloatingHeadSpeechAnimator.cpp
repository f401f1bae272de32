/*
 * Scales both eyes and moves the jaw in proportion to the mouth opening passed in, measured from a
 * rest pose that is captured once, when speech first starts.
 */
#include "story/emperor/EmperorFloatingHeadSpeechAnimator.h"

namespace tarnwick
{

void EmperorFloatingHeadSpeechAnimator::Describe(TypeOf<EmperorFloatingHeadSpeechAnimator>& type)
{
    using T = EmperorFloatingHeadSpeechAnimator;
    type.Field("Eye1", &T::Eye1);
    type.Field("Eye2", &T::Eye2);
    type.Field("EyeScaleMultiplier", &T::EyeScaleMultiplier);
    type.Field("JawTransform", &T::JawTransform);
    type.Field("JawOpenOffset", &T::JawOpenOffset);
    type.Field("JawOpenRotation", &T::JawOpenRotation);
}

void EmperorFloatingHeadSpeechAnimator::onStartedSpeaking()
{
    // Later speeches keep the first capture, because a new one could record a jaw that is still
    // open as the rest position.
    if (std::exchange(_hasCapturedStartPositions, true))
        return;
    _jawTransfromStartPosition = JawTransform->LocalPosition();
    _eyeBaseScale = Eye1->LocalScale().X;
}

void EmperorFloatingHeadSpeechAnimator::SetIntensity(float mouthOpenAmount)
{
    if (!_hasCapturedStartPositions)
        return;
    // A base scale of 2 with a multiplier of 0.5 gives 3 at full opening.
    for (const Ref<Object>& eye : {Eye1, Eye2})
        eye->SetLocalScale(Vector3::One() * (_eyeBaseScale * (1 + EyeScaleMultiplier * mouthOpenAmount)));
    JawTransform->SetLocalPosition(_jawTransfromStartPosition + JawOpenOffset * mouthOpenAmount);
    JawTransform->SetLocalEuler(JawOpenRotation * mouthOpenAmount);
}

} // namespace tarnwick
