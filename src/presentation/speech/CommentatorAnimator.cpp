#include "presentation/speech/CommentatorAnimator.h"
#include "ai/CharacterTracker.h"
#include "engine/render/Material.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void CommentatorJawAnimator::SetTargetPosition(const Vector3& targetPosition, float targetRotationX, float tweenTime)
{
    _positionChangeSpeed = (targetPosition - Self().LocalPosition()) / tweenTime;
    const float turn = DeltaAngle(Self().LocalEuler().X, targetRotationX);
    _eulerChangeSpeed = Vector3(turn, 0, 0) / tweenTime;
    _totalSecondsToChange = tweenTime;
}

void CommentatorJawAnimator::OnFrame()
{
    if (_totalSecondsToChange <= 0)
        return;
    const float passed = std::min(_totalSecondsToChange, Time().Delta);
    Self().SetLocalPosition(Self().LocalPosition() + _positionChangeSpeed * passed);
    Self().SetLocalEuler(Self().LocalEuler() + _eulerChangeSpeed * passed);
    _totalSecondsToChange -= passed;
}

void CommentatorAnimator::Describe(TypeOf<CommentatorAnimator>& type)
{
    using T = CommentatorAnimator;
    type.Field("HeadTransform", &T::HeadTransform);
    type.Field("MaxHeadXRotation", &T::MaxHeadXRotation);
    type.Field("JawAnimator", &T::JawAnimator);
    type.Field("EyeGlowMaterial", &T::EyeGlowMaterial);
    type.Field("EyeGlowBase", &T::EyeGlowBase);
    type.Field("EyeGlowMultiplier", &T::EyeGlowMultiplier);
    type.Field("JawRotationRange", &T::JawRotationRange);
    type.Field("JawStartPos", &T::JawStartPos);
    type.Field("JawOpenPos", &T::JawOpenPos);
    type.Field("AnimatorOverride", &T::AnimatorOverride);
    type.Field("DontLookAtPlayer", &T::DontLookAtPlayer);
}

void CommentatorAnimator::OnCreated()
{
    _animator = AnimatorOverride ? AnimatorOverride : Ref<Animator>(Find<Animator>());
    if (_animator)
        _maxSpeechVariants = _animator->Int("MaxSpeechVariants");
}

void CommentatorAnimator::OnStarted()
{
    _character = FindAbove<Character>();
    if (_character)
        _character->AddDeathListener(Callback<>(this, &CommentatorAnimator::onCharacterDied));
}

void CommentatorAnimator::onStartedSpeaking()
{
    ++_startedSpeakingCount;
    if (_character)
        _character->SetIsSpeaking(true);
}

void CommentatorAnimator::onStoppedSpeaking()
{
    if (--_startedSpeakingCount == 0 && _character)
        _character->SetIsSpeaking(false);
}

void CommentatorAnimator::OnDisabled()
{
    // When the object is deactivated its speeches end, but there is no notification about that.
    if (!Self().IsActive() && std::exchange(_startedSpeakingCount, 0) > 0 && _character)
        _character->SetIsSpeaking(false);
}

void CommentatorAnimator::PlaySpeechAnimation(float speechLength)
{
    if (!_animator)
        return;
    _animator->SetFloat("SentenceLength", speechLength);
    _animator->SetInt("RandomSpeechValue", _maxSpeechVariants > 0 ? Chance().Int(1, _maxSpeechVariants + 1) : 1);
    _animator->Play("Speak");
}

void CommentatorAnimator::SetIntensity(float mouthOpenAmount)
{
    if (EyeGlowMaterial)
        EyeGlowMaterial->SetNumber("_GlowAmount", EyeGlowBase + EyeGlowMultiplier * mouthOpenAmount);
    if (JawAnimator)
        JawAnimator->SetTargetPosition(LerpUnclamped(JawStartPos, JawOpenPos, mouthOpenAmount),
                                       LerpUnclamped(JawRotationRange.Min, JawRotationRange.Max, mouthOpenAmount),
                                       0.1f);
}

void CommentatorAnimator::SetRuntimeAnimatorController(std::shared_ptr<AnimatorController> controller)
{
    if (_animator)
        _animator->Controller = std::move(controller);
}

void CommentatorAnimator::OnFrame()
{
    if (!HeadTransform)
        return;
    Object& head = *HeadTransform;
    if (!_isLookAtPlayerEnabled || DontLookAtPlayer)
    {
        head.SetLocalRotation({});
        return;
    }
    const CharacterTracker* characters = CharacterTracker::Instance();
    const FirstPersonMover* player = characters ? characters->GetPlayerRobot() : nullptr;
    if (!player)
        return;
    const Vector3 away = player->Position() - Position();
    head.SetRotation(Quaternion::Look(away.Unit() * 0.1f + head.Forward() * 0.9f));
    const Vector3 angles = head.LocalRotation().Euler();
    if (away.Y < -5 && DeltaAngle(0, angles.X) > MaxHeadXRotation)
        head.SetLocalRotation(Quaternion::FromEuler({MaxHeadXRotation, angles.Y, angles.Z}));
}

} // namespace tarnwick
