#include "combat/effects/FireSoundManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/describe/TypeOf.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

namespace
{
bool playsAFlame(const SoundSource& source)
{
    return std::ranges::any_of(AudioLibrary::Instance()->FirePersonOnFireSounds,
                               [&](const AudioClipDefinition& flame) { return flame.Clip == source.Clip; });
}
} // namespace

void FireSoundManager::Describe(TypeOf<FireSoundManager>& type)
{
    type.Field("MaxIdleFlames", &FireSoundManager::MaxIdleFlames);
    type.Field("MinSecondsBetweenIdleFlameStarts", &FireSoundManager::MinSecondsBetweenIdleFlameStarts);
    type.Field("LavaBubbleVolume", &FireSoundManager::LavaBubbleVolume).AtLeast(0);
    type.Field("LavaBubblePitchVariation", &FireSoundManager::LavaBubblePitchVariation).AtLeast(0);
    type.Field("MinSecondsBetweenLavaBubbles", &FireSoundManager::MinSecondsBetweenLavaBubbles).AtLeast(0);
    type.Field("MinSecondsBetweenLavaBubbleGroups", &FireSoundManager::MinSecondsBetweenLavaBubbleGroups).AtLeast(0);
    type.Field("MinBubblesInGroup", &FireSoundManager::MinBubblesInGroup).AtLeast(0);
    type.Field("MaxBubblesInGroup", &FireSoundManager::MaxBubblesInGroup).AtLeast(0);
    type.Field("FireSwordPitchVariation", &FireSoundManager::FireSwordPitchVariation).Range(0, 1);
}

void FireSoundManager::playSwing(const std::string& sound, Object& sword)
{
    const float pitch = 1 + Chance().Float(-FireSwordPitchVariation, FireSwordPitchVariation);
    AudioManager::Instance()->PlayOn(sound, sword, 1, pitch);
}

SoundSource* FireSoundManager::RequestStartIdleFlame(Object& at)
{
    if (MinSecondsBetweenIdleFlameStarts > Time().Now - _lastIdleFlameSoundTime)
        return nullptr;
    EnsureRoomForOneMoreFlame();
    return StartOneMoreIdleFlame(at);
}

void FireSoundManager::EnsureRoomForOneMoreFlame()
{
    while (static_cast<float>(_idleFlameSounds.size()) > MaxIdleFlames)
    {
        // If the flame has ended, its source may now play another sound, which must not be silenced.
        if (SoundSource* oldest = _idleFlameSounds.front(); oldest && playsAFlame(*oldest))
            oldest->FadeOut(0.1);
        _idleFlameSounds.pop_front();
    }
}

SoundSource* FireSoundManager::StartOneMoreIdleFlame(Object& at)
{
    SoundSource* flame = AudioManager::Instance()->PlayOn("FirePersonOnFireSounds", at, 0.5f);
    if (!flame)
        return nullptr;
    flame->SetClipTime(Chance().Float(0, 1));
    flame->Pitch = Chance().Float(0.9f, 1.1f);
    _idleFlameSounds.emplace_back(flame);
    _lastIdleFlameSoundTime = Time().Now;
    return flame;
}

void FireSoundManager::PlayFirstDipInLavaSound(const BaseBodyPart& bodyPart)
{
    AudioManager& sounds = *AudioManager::Instance();
    sounds.PlayAt("LavaEnemyPlop", bodyPart.Position());
    sounds.PlayAt("FireSwordImpactsSecondary", bodyPart.Position());
}

void FireSoundManager::KeepBubbling(const Vector3& transformPosition)
{
    const double silence = Time().Now - _lastLavaBubbleSoundTime;
    if (_bubbleNum == 0 ? silence <= MinSecondsBetweenLavaBubbleGroups : silence < MinSecondsBetweenLavaBubbles)
        return;
    if (_bubbleNum > 0 && _bubbleNum >= Chance().Int(MinBubblesInGroup, MaxBubblesInGroup))
    {
        _bubbleNum = 0;
        return;
    }
    ++_bubbleNum;
    BubbleAtPosition(transformPosition);
}

void FireSoundManager::BubbleAtPosition(const Vector3& transformPosition)
{
    _lastLavaBubbleSoundTime = Time().Now;
    WorldAudioSource* bubble =
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->LavaEnemyPlop, transformPosition);
    if (!bubble)
        return;
    bubble->Find<SoundSource>()->Priority = 1;
    bubble->VaryPitch(LavaBubblePitchVariation);
    bubble->SetVolume(LavaBubbleVolume);
}

} // namespace tarnwick
