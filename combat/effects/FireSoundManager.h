#pragma once
#include "core/foundation/Singleton.h"
#include <deque>

namespace tarnwick
{

class BaseBodyPart;
class SoundSource;

/// Rations the sounds of fire: many robots may burn, and three flames sound like all of them.
class FireSoundManager : public Singleton<FireSoundManager>
{
public:
    float MaxIdleFlames = 3;
    float MinSecondsBetweenIdleFlameStarts = 0.3f;
    // Lava bubbles in groups, all of a level's together.
    float LavaBubbleVolume = 0.6f, LavaBubblePitchVariation = 0.25f;
    float MinSecondsBetweenLavaBubbles = 0.12f, MinSecondsBetweenLavaBubbleGroups = 0.9f;
    /// The upper end is never drawn.
    int MinBubblesInGroup = 2, MaxBubblesInGroup = 5;
    float FireSwordPitchVariation = 0.1f;

    static void Describe(TypeOf<FireSoundManager>& type);
    /// A burning sound that follows the object, or none. The oldest fades out where there are too many.
    SoundSource* RequestStartIdleFlame(Object& at);
    void EnsureRoomForOneMoreFlame();
    SoundSource* StartOneMoreIdleFlame(Object& at);
    void PlayFirstDipInLavaSound(const BaseBodyPart& bodyPart);
    /// For as long as something burns in lava; it is heard only now and then.
    void KeepBubbling(const Vector3& transformPosition);
    void BubbleAtPosition(const Vector3& transformPosition);
    /// Of a burning blade, and of a cleave; they follow the sword.
    void PlayFireSwordSwing(Object& sword) { playSwing("FireSwordSwing", sword); }
    void PlayFireSwordSwingCleave(Object& sword) { playSwing("SwordSwingAirCleave", sword); }

private:
    void playSwing(const std::string& sound, Object& sword);

    std::deque<Ref<SoundSource>> _idleFlameSounds;
    double _lastIdleFlameSoundTime = 0, _lastLavaBubbleSoundTime = 0;
    /// Of the group that is under way; 0 between two.
    int _bubbleNum = 0;
};

} // namespace tarnwick
