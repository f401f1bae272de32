/*
 * Plays clips from the audio library by name, at this object or globally, and remembers the latest
 * source so that an animation can stop it. In the editor, it also ties AudioClipName to the sound
 * keys of the selected animation. A new frame or selection writes the key's name into the field,
 * while a choice in the inspector writes a key and plays the clip. onValueChanged tells the two
 * apart, so that showing a key does not create one.
 */
#include "level/staging/LevelEditorPlaySound.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

void LevelEditorPlaySound::Describe(TypeOf<LevelEditorPlaySound>& type)
{
    using Self = LevelEditorPlaySound;
    type.Field("AudioClipName", &Self::AudioClipName).IncludeInLevelEditor();
    type.Field("IsGlobal", &Self::IsGlobal).IncludeInLevelEditor();
    type.Field("MaxDistanceMultiplier", &Self::MaxDistanceMultiplier).IncludeInLevelEditor();
    type.Field("Pitch", &Self::Pitch).IncludeInLevelEditor({.MinValue = 0.1f, .MaxValue = 100, .CanBeAnimated = true});
    type.Method("StopLastSoundPlayed", &Self::StopLastSoundPlayed).CallFromAnimation();
}

void LevelEditorPlaySound::PlaySound(const std::string& audioClipName, float startTime)
{
    const AudioLibrary& library = *AudioLibrary::Instance();
    AudioManager& sounds = *AudioManager::Instance();
    WorldAudioSource* started = nullptr;
    // The name is tried as a single clip first and then as a list of clips. If neither exists,
    // nothing starts, and StopLastSoundPlayed has nothing to stop.
    if (const AudioClipDefinition* clip = library.GetAudioClip(audioClipName))
        started = IsGlobal
                      ? sounds.PlayClipGlobal(*clip, 0, false, Pitch, startTime)
                      : sounds.PlayClipAtTransform(*clip, Self(), 0, false, MaxDistanceMultiplier, Pitch, startTime);
    else if (const std::vector<AudioClipDefinition>* clips = library.GetAudioClips(audioClipName))
        started = IsGlobal
                      ? sounds.PlayClipGlobal(*clips, 0, Pitch, startTime)
                      : sounds.PlayClipAtTransform(*clips, Self(), 0, false, MaxDistanceMultiplier, Pitch, startTime);
    // Remembers the newest sound only. An earlier one is not stopped here.
    _latestSoundPlayed = started;
    if (started) // afterwards, the source plays sounds of other objects
        started->SetDoneCallback(
            [self = Ref<LevelEditorPlaySound>(*this), started = Ref<WorldAudioSource>(*started)]
            {
                // A newer sound may have started before this one ended, and its source must not be
                // forgotten. Both are held as Refs, since either can be gone by then.
                if (self && self->_latestSoundPlayed == started)
                    self->_latestSoundPlayed = nullptr;
            });
}

void LevelEditorPlaySound::StopLastSoundPlayed()
{
    // Forgets the source before stopping it, so a second call does nothing, and a done callback
    // finds nothing left to clear.
    if (WorldAudioSource* sound = std::exchange(_latestSoundPlayed, nullptr))
        sound->StopPlaying();
}

// --- In the editor ---

void LevelEditorPlaySound::OnStarted()
{
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    // The listeners below serve the inspector, so the game needs none of them. They are added only
    // if there is a placed object, which lets the handlers use it without a test.
    if (!placed || !GameModeManager::IsInLevelEditor())
        return;
    placed->AddValueChangedListener({this, &LevelEditorPlaySound::onValueChanged});
    placed->AddAnimationStoppedListener({this, &LevelEditorPlaySound::onAnimationStopped});
    for (Event<> changed :
         {GlobalEvents::LevelEditorAnimationCurrentFrameChanged, GlobalEvents::LevelEditorSelectionChanged})
        GlobalEventManager::Instance()->AddEventListener(changed, this, &LevelEditorPlaySound::showKeyOfFrame);
}

void LevelEditorPlaySound::showKeyOfFrame()
{
    const LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    if (!animations.HasSelectedAnimation())
        return;
    ObjectPlacedInLevel& placed = *Find<ObjectPlacedInLevel>();
    placed.SetStringValueFromAnimation(
        "LevelEditorPlaySound", "AudioClipName",
        animations.GetStringValueForSelectedAnimation(placed, AnimatedPropertyType::PlaySound));
    DispatchEvent(GlobalEvents::LevelEditorAnimationPreviewInspectorValuesChanged);
}

void LevelEditorPlaySound::onValueChanged(const std::string& fieldName)
{
    ObjectPlacedInLevel& placed = *Find<ObjectPlacedInLevel>();
    // A name that comes from the animation is no edit, so it must neither write a key nor make a
    // sound while the frames go by. An empty name has no clip to play.
    if (placed.IsTakingValuesFromAnimation() || fieldName != "AudioClipName" || AudioClipName.empty())
        return;
    // Writes the key for the chosen name first and then plays the clip from its start, so the
    // choice can be heard.
    LevelEditorAnimationManager::Instance()->AddOrUpdateStringKeyframe(placed, AudioClipName,
                                                                       AnimatedPropertyType::PlaySound);
    PlaySound(AudioClipName, 0);
}

std::vector<DropdownOptionData> LevelEditorPlaySound::GetDropdownOptions(const std::string& fieldName)
{
    // This component has one field with a dropdown, so any other name is a mistake of the caller
    // and throws.
    if (fieldName != "AudioClipName")
        throw std::logic_error("Unknown fieldName: " + fieldName);
    std::vector<DropdownOptionData> options;
    for (const std::string& name : AudioLibrary::Instance()->GetAudioClipNames())
        options.push_back(DropdownStringOptionData(name, name));
    return options;
}

bool LevelEditorPlaySound::ShouldShowDropdownOptions(const std::string&)
{
    // The same condition under which showKeyOfFrame fills the field: a choice becomes a key, and a
    // key needs an animation.
    return LevelEditorAnimationManager::Instance()->HasSelectedAnimation();
}

} // namespace tarnwick
