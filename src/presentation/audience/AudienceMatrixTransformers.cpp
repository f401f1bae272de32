/*
 * Works out how far members of the audience are moved and turned, from noise, a passing wave, a
 * point to look at or an animated object. What changes over time is updated in OnFrame, and the
 * offset methods merely read it, so one instance can serve many robots. The two classes that watch
 * a character just choose the point, which their base class turns into angles. AudienceManager
 * makes new instances for a reaction, so timers and targets start afresh with it.
 */
#include "presentation/audience/AudienceMatrixTransformers.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "engine/base/Noise.h"
#include "engine/render/Shown.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AudienceMatrixTransformer::Describe(TypeOf<AudienceMatrixTransformer>& type)
{
    type.Field("IsOffsetSameForEveryRobot", &AudienceMatrixTransformer::IsOffsetSameForEveryRobot);
}

void PerlinNoiseAudienceMatrixTransformer::Describe(TypeOf<PerlinNoiseAudienceMatrixTransformer>& type)
{
    using T = PerlinNoiseAudienceMatrixTransformer;
    type.Base<AudienceMatrixTransformer>();
    type.Field("MinRotationX", &T::MinRotationX);
    type.Field("RotationSpanX", &T::RotationSpanX);
    type.Field("MinRotationY", &T::MinRotationY);
    type.Field("RotationSpanY", &T::RotationSpanY);
    type.Field("MinRotationZ", &T::MinRotationZ);
    type.Field("RotationSpanZ", &T::RotationSpanZ);
    type.Field("RotationMultiplierX", &T::RotationMultiplierX);
    type.Field("RotationMultiplierY", &T::RotationMultiplierY);
    type.Field("RotationMultiplierZ", &T::RotationMultiplierZ);
}

Quaternion PerlinNoiseAudienceMatrixTransformer::GetRotationOffset(int botIndex, const AudienceSeat&)
{
    // The robot's index selects its own row of the noise, and time moves along that row. The
    // fractions added per axis keep the three angles from changing in step.
    const float now = static_cast<float>(Time().Now), robot = static_cast<float>(botIndex);
    // With a least angle of -10, a span of 20 and a noise value of 0.75, the angle is 5 degrees. A
    // span of 0 gives a fixed angle and saves the noise.
    const auto angle = [&](float least, float span, float speed, float row)
    { return span == 0 ? least : least + span * Noise(now * speed, robot + row); };
    return Quaternion::FromEuler({angle(MinRotationX, RotationSpanX, RotationMultiplierX, 0.25f),
                                  angle(MinRotationY, RotationSpanY, RotationMultiplierY, 0.5f),
                                  angle(MinRotationZ, RotationSpanZ, RotationMultiplierZ, 0)});
}

void WaveAudienceMatrixTransformer::Describe(TypeOf<WaveAudienceMatrixTransformer>& type)
{
    type.Base<PerlinNoiseAudienceMatrixTransformer>();
    type.Field("WaveMaxHeight", &WaveAudienceMatrixTransformer::WaveMaxHeight);
    // The width is a divisor in GetPositionOffset, so it must not reach 0.
    type.Field("WaveMaxWidth", &WaveAudienceMatrixTransformer::WaveMaxWidth).AtLeast(0.01);
    type.Field("WaveStartPositionX", &WaveAudienceMatrixTransformer::WaveStartPositionX);
    type.Field("WaveEndPositionX", &WaveAudienceMatrixTransformer::WaveEndPositionX);
    type.Field("WaveTravelSpeed", &WaveAudienceMatrixTransformer::WaveTravelSpeed);
}

Vector3 WaveAudienceMatrixTransformer::GetPositionOffset(int, const AudienceSeat& seat)
{
    // The share of the wave that lies before this seat, from 0 to 1. Half a sine lifts the seats
    // in between: for a wave at x = 10 with width 4 and height 2, a seat at x = 11 has 0.25 and
    // rises by about 1.41. Both ends stay at 0, so robots don't jump when the wave arrives or
    // leaves.
    const float into = (seat.Position.X - _currentWavePositionX) / WaveMaxWidth;
    return into < 0 || into > 1 ? Vector3() : Vector3(0, WaveMaxHeight * std::sin(Pi * into), 0);
}

void WaveAudienceMatrixTransformer::OnFrame()
{
    _timeElapsed += Time().Delta;
    _currentWavePositionX = WaveStartPositionX + _timeElapsed * WaveTravelSpeed;
    // The wave starts over in the next frame. This needs a positive WaveTravelSpeed: from -20 to
    // 20 at a speed of 10, one pass takes 4 seconds.
    if (_currentWavePositionX > WaveEndPositionX)
        _timeElapsed = 0;
}

void LookAtPointAudienceTransformMatrix::Describe(TypeOf<LookAtPointAudienceTransformMatrix>& type)
{
    type.Base<AudienceMatrixTransformer>();
    type.Field("MaxLeanAngle", &LookAtPointAudienceTransformMatrix::MaxLeanAngle);
}

Quaternion LookAtPointAudienceTransformMatrix::GetRotationOffset(int, const AudienceSeat& seat)
{
    if (!_pointToLookAt)
        return {};
    // The offset is relative to the seat, so the seat's angles are subtracted. For a point towards
    // +x, yaw is 90, and 90 more makes the half turn that a robot facing -x needs. The lean is
    // limited before the seat's angle is subtracted, so MaxLeanAngle applies to the final pose.
    const Vector3 way = *_pointToLookAt - seat.Position;
    // This runs for three thousand robots in each frame, so angles are only normalized where the rotation needs it.
    const float yaw = std::atan2(way.X, way.Z) * RadiansToDegrees,
                pitch = -std::atan2(way.Y, std::sqrt(way.X * way.X + way.Z * way.Z)) * RadiansToDegrees;
    // Their front faces -x.
    return Quaternion::FromEuler(
        {0, yaw + 90 - seat.Angles.Y, std::clamp(pitch, -MaxLeanAngle, MaxLeanAngle) - seat.Angles.Z});
}

void LookAtPlayerAudienceMatrixTransformer::Describe(TypeOf<LookAtPlayerAudienceMatrixTransformer>& type)
{
    type.Base<LookAtPointAudienceTransformMatrix>();
    type.Field("WaitBetweenPointRefreshes", &LookAtPlayerAudienceMatrixTransformer::WaitBetweenPointRefreshes);
}

void LookAtPlayerAudienceMatrixTransformer::OnFrame()
{
    if (Time().Now <= _timeOfNextRefresh)
        return;
    // Between refreshes the audience keeps looking at the old position, even if the player moves
    // or dies meanwhile.
    _timeOfNextRefresh = Time().Now + WaitBetweenPointRefreshes;
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    _pointToLookAt = player && player->IsAlive() ? std::optional(player->Position()) : std::nullopt;
}

void LookAtRandomRobotAudienceMatrixTransformer::Describe(TypeOf<LookAtRandomRobotAudienceMatrixTransformer>& type)
{
    type.Base<LookAtPointAudienceTransformMatrix>();
}

void LookAtRandomRobotAudienceMatrixTransformer::OnFrame()
{
    // The point follows the enemy in every frame. A newly picked enemy takes effect in the next
    // frame, when this branch is reached with it.
    if (_followingCharacter && _followingCharacter->IsAlive())
    {
        _pointToLookAt = _followingCharacter->Position();
        return;
    }
    std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
    // Enemies of later acts wait in the arena unseen.
    std::erase_if(enemies, [](const Character* enemy) { return !enemy->Self().IsActive(); });
    std::vector<Character*> fighting;
    // Enemies without this controller count as standing still. They are picked only if nobody
    // fights, but are then watched until they die, even if others start to fight.
    for (Character* enemy : enemies)
        if (const AISwordsmanController* ai = enemy->Find<AISwordsmanController>(); ai && ai->AllowMovingTowardsPlayer)
            fighting.push_back(enemy);
    if (enemies.empty())
        _pointToLookAt = std::nullopt;
    else
        _followingCharacter = Shown::Here().Chance.Pick(fighting.empty() ? enemies : fighting);
}

void AnimationAudienceMatrixTransformer::Describe(TypeOf<AnimationAudienceMatrixTransformer>& type)
{
    type.Base<AudienceMatrixTransformer>();
    type.Field("AnimationToPlay", &AnimationAudienceMatrixTransformer::AnimationToPlay);
    type.Field("StartAtRandomPosition", &AnimationAudienceMatrixTransformer::StartAtRandomPosition);
}

void AnimationAudienceMatrixTransformer::OnStarted()
{
    // The random start keeps several objects with the same clip out of step. Robots that share one
    // object still move alike, because its own pose is their offset.
    Find<Animator>()->Play(AnimationToPlay, StartAtRandomPosition ? Shown::Here().Chance.Float(0, 1) : 0);
}

} // namespace tarnwick
