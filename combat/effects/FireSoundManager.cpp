#include "combat/effects/FireSoundManager.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

void FireSoundManager::Describe(TypeOf<FireSoundManager>& type)
{
    type.Field("MaxIdleFlames", &FireSoundManager::MaxIdleFlames);
    type.Field("MinSecondsBetweenIdleFlameStarts", &FireSoundManager::MinSecondsBetweenIdleFlameStarts);
    type.Field("FireSwordPitchVariation", &FireSoundManager::FireSwordPitchVariation).Range(0, 1);
}

void FireSoundManager::playSwing(const std::string& sound, Object& sword)
{
    const float pitch = 1 + Chance().Float(-FireSwordPitchVariation, FireSwordPitchVariation);
    AudioManager::Instance()->PlayOn(sound, sword, 1, pitch);
}

SoundSource* FireSoundManager::RequestStartIdleFlame(Object& at)
{
    const double now = Time().Now;
    if (MinSecondsBetweenIdleFlameStarts > now - _lastIdleFlameSoundTime)
        return nullptr;
    while (static_cast<float>(_idleFlameSounds.size()) > MaxIdleFlames)
    {
        if (SoundSource* oldest = _idleFlameSounds.front())
            oldest->FadeOut(0.1);
        _idleFlameSounds.pop_front();
    }
    SoundSource* flame = AudioManager::Instance()->PlayOn("FirePersonOnFireSounds", at, 0.5f);
    if (!flame)
        return nullptr;
    flame->SetClipTime(Chance().Float(0, 1));
    flame->Pitch = Chance().Float(0.9f, 1.1f);
    _idleFlameSounds.emplace_back(flame);
    _lastIdleFlameSoundTime = now;
    return flame;
}

} // namespace tarnwick
