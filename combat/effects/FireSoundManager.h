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

    static void Describe(TypeOf<FireSoundManager>& type);
    /// A burning sound that follows the object, or none. The oldest fades out where there are too many.
    SoundSource* RequestStartIdleFlame(Object& at);

private:
    std::deque<Ref<SoundSource>> _idleFlameSounds;
    double _lastIdleFlameSoundTime = 0;
};

} // namespace tarnwick
