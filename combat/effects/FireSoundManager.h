#pragma once
#include "core/foundation/Singleton.h"
#include <deque>

namespace tarnwick
{

class SoundSource;

/// Rations the sounds of fire: many robots may burn, and three flames sound like all of them.
class FireSoundManager : public Singleton<FireSoundManager>
{
public:
    float MaxIdleFlames = 3;
    float MinSecondsBetweenIdleFlameStarts = 0.3f;

    float FireSwordPitchVariation = 0.1f;

    static void Describe(TypeOf<FireSoundManager>& type);
    /// A burning sound that follows the object, or none. The oldest fades out where there are too many.
    SoundSource* RequestStartIdleFlame(Object& at);
    /// Of a burning blade, and of a cleave; they follow the sword.
    void PlayFireSwordSwing(Object& sword) { playSwing("FireSwordSwing", sword); }
    void PlayFireSwordSwingCleave(Object& sword) { playSwing("SwordSwingAirCleave", sword); }

private:
    void playSwing(const std::string& sound, Object& sword);

    std::deque<Ref<SoundSource>> _idleFlameSounds;
    double _lastIdleFlameSoundTime = 0;
};

} // namespace tarnwick
