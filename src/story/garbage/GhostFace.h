#pragma once
#include "core/util/MinMaxRange.h"
#include "presentation/speech/ISpeechAnimator.h"

namespace tarnwick
{

/// A face of floating pieces that never quite hold together.
class GhostFace : public Component
{
public:
    std::vector<Ref<Object>> FacePoints, HairPoints;
    /// Degrees per second, about the axes of each piece.
    Vector3 FaceRotationSpeed, HairRotationSpeed;
    /// Units per second, chosen at random for each axis and frame.
    MinMaxRange FaceMoveRange, HairMoveRange;

    static void Describe(TypeOf<GhostFace>& type);

    /// Makes the face fall apart, a few pieces at a time.
    void PlayDestroyLoop(float timeToDestroyFace);

    void OnFrame() override;

private:
    Routine fallApart(float timeToDestroyFace);

    bool _isDestroyingFace = false;
};

/// Makes the eyes grow with the volume of the voice.
class GhostFaceAnimator : public ISpeechAnimator
{
public:
    Ref<Object> Eye1, Eye2;
    float EyeScaleMultiplier = 0, EyeBaseScale = 1;

    static void Describe(TypeOf<GhostFaceAnimator>& type);
    void SetIntensity(float mouthOpenAmount) override;
};

} // namespace tarnwick
