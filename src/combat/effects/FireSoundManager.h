#pragma once
#include "core/foundation/Singleton.h"
#include <deque>
#include <memory>

namespace tarnwick
{

class BaseBodyPart;
class SoundSource;

/// A burning sound. The reference becomes null when the sound has ended, because its source then plays other sounds.
using IdleFlame = std::shared_ptr<Ref<SoundSource>>;

/// Limits the number of fire sounds. Many robots can burn at once, and three flames sound the same as all of them.
class FireSoundManager : public Singleton<FireSoundManager>
{
public:
    float MaxIdleFlames = 3;
    float MinSecondsBetweenIdleFlameStarts = 0.3f;
    // Lava bubbles play in groups. All lava of a level shares one group.
    float LavaBubbleVolume = 0.6f, LavaBubblePitchVariation = 0.25f;
    float MinSecondsBetweenLavaBubbles = 0.12f, MinSecondsBetweenLavaBubbleGroups = 0.9f;
    /// The maximum is exclusive.
    int MinBubblesInGroup = 2, MaxBubblesInGroup = 5;
    float FireSwordPitchVariation = 0.1f;

    static void Describe(TypeOf<FireSoundManager>& type);
    /// Starts a burning sound that follows the object, or returns null if the last one started too recently. If there
    /// are too many, the oldest fades out.
    IdleFlame RequestStartIdleFlame(Object& at);
    void EnsureRoomForOneMoreFlame();
    IdleFlame StartOneMoreIdleFlame(Object& at);
    void PlayFirstDipInLavaSound(const BaseBodyPart& bodyPart);
    /// Call this for as long as something burns in lava. It only plays a sound now and then.
    void KeepBubbling(const Vector3& transformPosition);
    void BubbleAtPosition(const Vector3& transformPosition);
    /// For a swing of a burning blade, and for a cleave. The sound follows the sword.
    void PlayFireSwordSwing(Object& sword) { playSwing("FireSwordSwing", sword); }
    void PlayFireSwordSwingCleave(Object& sword) { playSwing("SwordSwingAirCleave", sword); }

private:
    void playSwing(const std::string& sound, Object& sword);

    std::deque<IdleFlame> _idleFlameSounds;
    double _lastIdleFlameSoundTime = 0, _lastLavaBubbleSoundTime = 0;
    /// Number of bubbles played in the current group; 0 between groups.
    int _bubbleNum = 0;
};

} // namespace tarnwick
