#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/animation/Animator.h"
#include "presentation/speech/ISpeechAnimator.h"

namespace tarnwick
{

class Character;
class Material;

/// A robot's lower jaw. It moves to its target at constant speed.
class CommentatorJawAnimator : public Component
{
public:
    static void Describe(TypeOf<CommentatorJawAnimator>&) {}
    /// The position is relative to the parent. The rotation is in degrees around x.
    void SetTargetPosition(const Vector3& targetPosition, float targetRotationX, float tweenTime);
    void OnFrame() override;

private:
    Vector3 _positionChangeSpeed, _eulerChangeSpeed;
    float _totalSecondsToChange = -1;
};

/// A robot that speaks with its body: it gestures, its jaw moves, and its eyes glow. While it is silent, its head
/// follows the player.
class CommentatorAnimator : public ISpeechAnimator
{
public:
    Ref<Object> HeadTransform;
    /// How far the head may tilt downwards.
    float MaxHeadXRotation = 0;
    Ref<CommentatorJawAnimator> JawAnimator;
    /// Shared by all objects that use it.
    std::shared_ptr<Material> EyeGlowMaterial;
    float EyeGlowBase = 0, EyeGlowMultiplier = 0;
    MinMaxRange JawRotationRange;
    Vector3 JawStartPos, JawOpenPos;
    /// If null, the Animator on the same object is used.
    Ref<Animator> AnimatorOverride;
    bool DontLookAtPlayer = false;

    static void Describe(TypeOf<CommentatorAnimator>& type);

    void PlaySpeechAnimation(float speechLength) override;
    void SetIntensity(float mouthOpenAmount) override;
    void SetRuntimeAnimatorController(std::shared_ptr<AnimatorController> controller);
    void SetLookAtPlayerEnabled(bool isEnabled) { _isLookAtPlayerEnabled = isEnabled; }

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;

protected:
    void onStartedSpeaking() override;
    void onStoppedSpeaking() override;

private:
    void onCharacterDied() { SetEnabled(false); }

    Ref<Animator> _animator;
    int _maxSpeechVariants = 0;
    bool _isLookAtPlayerEnabled = true;
    Ref<Character> _character;
    int _startedSpeakingCount = 0;
};

} // namespace tarnwick
