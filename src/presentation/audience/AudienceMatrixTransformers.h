#pragma once
#include "engine/animation/Animator.h"
#include "presentation/audience/AudienceBotMatrixList.h"

namespace tarnwick
{

class Character;

/// Determines how the audience moves in its seats. This base class keeps it still.
class AudienceMatrixTransformer : public Component
{
public:
    /// If true, all robots move like the first one.
    bool IsOffsetSameForEveryRobot = false;

    static void Describe(TypeOf<AudienceMatrixTransformer>& type);
    virtual Vector3 GetPositionOffset(int, const AudienceSeat&) { return {}; }
    /// Relative to the robot's own rotation.
    virtual Quaternion GetRotationOffset(int, const AudienceSeat&) { return {}; }
};

/// Each robot sways differently.
class PerlinNoiseAudienceMatrixTransformer : public AudienceMatrixTransformer
{
public:
    /// Degrees.
    float MinRotationX = 0, RotationSpanX = 0, MinRotationY = 0, RotationSpanY = 0, MinRotationZ = 0, RotationSpanZ = 0;
    /// Speed of the rotation.
    float RotationMultiplierX = 0, RotationMultiplierY = 0, RotationMultiplierZ = 0;

    static void Describe(TypeOf<PerlinNoiseAudienceMatrixTransformer>& type);
    Quaternion GetRotationOffset(int botIndex, const AudienceSeat& seat) override;
};

/// The same, with a wave that runs through the stands along x.
class WaveAudienceMatrixTransformer : public PerlinNoiseAudienceMatrixTransformer
{
public:
    float WaveMaxHeight = 0, WaveMaxWidth = 0, WaveStartPositionX = 0, WaveEndPositionX = 0;
    float WaveTravelSpeed = 0;

    static void Describe(TypeOf<WaveAudienceMatrixTransformer>& type);
    Vector3 GetPositionOffset(int botIndex, const AudienceSeat& seat) override;
    void OnFrame() override;

private:
    float _timeElapsed = 0, _currentWavePositionX = 0;
};

/// All robots look at a point, and lean towards it.
class LookAtPointAudienceTransformMatrix : public AudienceMatrixTransformer
{
public:
    float MaxLeanAngle = 0;

    static void Describe(TypeOf<LookAtPointAudienceTransformMatrix>& type);
    Quaternion GetRotationOffset(int botIndex, const AudienceSeat& seat) override;

protected:
    /// If empty, they look straight ahead.
    std::optional<Vector3> _pointToLookAt;
};

class LookAtPlayerAudienceMatrixTransformer : public LookAtPointAudienceTransformMatrix
{
public:
    float WaitBetweenPointRefreshes = 0;

    static void Describe(TypeOf<LookAtPlayerAudienceMatrixTransformer>& type);
    void OnFrame() override;

private:
    double _timeOfNextRefresh = 0;
};

/// Looks at one enemy until it dies. Prefers enemies that fight to those that stand still.
class LookAtRandomRobotAudienceMatrixTransformer : public LookAtPointAudienceTransformMatrix
{
public:
    static void Describe(TypeOf<LookAtRandomRobotAudienceMatrixTransformer>& type);
    void OnFrame() override;

private:
    Ref<Character> _followingCharacter;
};

/// All robots move like this object, which plays an animation clip.
class AnimationAudienceMatrixTransformer : public AudienceMatrixTransformer
{
public:
    std::string AnimationToPlay;
    bool StartAtRandomPosition = true;

    static void Describe(TypeOf<AnimationAudienceMatrixTransformer>& type);
    Vector3 GetPositionOffset(int, const AudienceSeat&) override { return Self().LocalPosition(); }
    Quaternion GetRotationOffset(int, const AudienceSeat&) override { return Self().LocalRotation(); }
    void OnStarted() override;
};

} // namespace tarnwick
