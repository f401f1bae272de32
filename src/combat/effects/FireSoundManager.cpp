/*
 * Decides when fire, lava and burning swords may make a sound, and varies the sounds so that they
 * do not repeat exactly. Idle flames go through a queue, oldest first, with a minimum time between
 * starts. Lava bubbles share one counter and one clock, so several burning things that call
 * KeepBubbling together produce one common rhythm. The sword swings and the first dip in lava are
 * not limited here.
 */
#include "combat/effects/FireSoundManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/describe/TypeOf.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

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
    // With a variation of 0.1, the pitch lies between 0.9 and 1.1.
    const float pitch = 1 + Chance().Float(-FireSwordPitchVariation, FireSwordPitchVariation);
    AudioManager::Instance()->PlayOn(sound, sword, 1, pitch);
}

IdleFlame FireSoundManager::RequestStartIdleFlame(Object& at)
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
        // An entry whose sound has already ended holds null. It stays in the queue until it
        // reaches the front and is dropped here without a fade.
        if (SoundSource* oldest = *_idleFlameSounds.front())
            oldest->FadeOut(0.1);
        _idleFlameSounds.pop_front();
    }
}

IdleFlame FireSoundManager::StartOneMoreIdleFlame(Object& at)
{
    SoundSource* source = AudioManager::Instance()->PlayOn("FirePersonOnFireSounds", at, 0.5f);
    if (!source)
        return nullptr;
    // A random starting point and pitch keep several flames from sounding like one clip played in
    // unison.
    source->SetClipTime(Chance().Float(0, 1));
    source->Pitch = Chance().Float(0.9f, 1.1f);
    const IdleFlame flame = std::make_shared<Ref<SoundSource>>(source);
    // The callback owns a share of the handle, so it can still clear it after the queue has
    // dropped the entry. Everyone who holds the handle then sees null.
    source->Find<WorldAudioSource>()->SetDoneCallback([flame] { *flame = nullptr; });
    _idleFlameSounds.push_back(flame);
    // Only a sound that really started sets the time, so a failed attempt does not delay the next
    // one.
    _lastIdleFlameSoundTime = Time().Now;
    return flame;
}

void FireSoundManager::PlayFirstDipInLavaSound(const BaseBodyPart& bodyPart)
{
    AudioManager& sounds = *AudioManager::Instance();
    sounds.PlayAt("LavaEnemyPlop", bodyPart.Position());
    sounds.PlayAt("FireSwordImpactsSecondary", bodyPart.Position());
}

// The counter selects the pause: by default 0.9 seconds before a new group, and 0.12 seconds
// between the bubbles of a group.
void FireSoundManager::KeepBubbling(const Vector3& transformPosition)
{
    const double silence = Time().Now - _lastLavaBubbleSoundTime;
    if (_bubbleNum == 0 ? silence <= MinSecondsBetweenLavaBubbleGroups : silence < MinSecondsBetweenLavaBubbles)
        return;
    // The length is rolled anew before each further bubble. With the limits 2 and 5 the rolls are
    // 2 to 4: after two bubbles only a 2 ends the group, after three a 2 or 3, and after four
    // every roll does.
    if (_bubbleNum > 0 && _bubbleNum >= Chance().Int(MinBubblesInGroup, MaxBubblesInGroup))
    {
        // The time is left as it is, so the long pause counts from the last bubble and not from
        // this moment.
        _bubbleNum = 0;
        return;
    }
    ++_bubbleNum;
    BubbleAtPosition(transformPosition);
}

void FireSoundManager::BubbleAtPosition(const Vector3& transformPosition)
{
    // Set before the sound is known to play, so a bubble that fails also has to wait for the next
    // one.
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
