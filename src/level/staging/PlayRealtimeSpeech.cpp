/*
 * Speaks lines of text through the RealtimeSpeechManager, with the robot of this object as the
 * speaker. Speak looks the robot up for each line and stays silent if it may not talk. In the
 * editor, an edited text becomes a Speak key, and moving the timeline loads the key's text back
 * into the field and speaks it as a preview.
 */
#include "level/staging/PlayRealtimeSpeech.h"
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ICharacterReference.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void PlayRealtimeSpeech::Describe(TypeOf<PlayRealtimeSpeech>& type)
{
    type.Field("SpeechText", &PlayRealtimeSpeech::SpeechText).IncludeInLevelEditor({.DisableValidation = true});
    // Described without IncludeInLevelEditor, unlike the text above.
    type.Field("VoiceSettings", &PlayRealtimeSpeech::VoiceSettings);
}

// Returns null if nobody may speak. A character that is not a FirstPersonMover may speak once it
// passes the first test; a FirstPersonMover must also be attached, except in the editor.
Character* PlayRealtimeSpeech::speaker() const
{
    ICharacterReference* reference = Find<ICharacterReference>();
    Character* robot = reference ? reference->GetCharacter() : nullptr;
    // A player who has taken over an enemy does not say what was written for that enemy.
    if (!robot || !robot->IsAlive() || (robot->IsMainPlayer() && Find<LevelEnemySpawner>()))
        return nullptr;
    // The reference cannot be null here, since a robot was obtained from it.
    const FirstPersonMover* humanoid = reference->GetFirstPersonMover();
    return humanoid && humanoid->IsDetached() && !GameModeManager::IsInLevelEditor() ? nullptr : robot;
}

void PlayRealtimeSpeech::Speak(const std::string& speechText)
{
    constexpr size_t longest = 1000; // no honest level has longer lines
    // A text of 1000 bytes is still spoken and one of 1001 is dropped whole, not shortened.
    if (Character* robot = speechText.size() <= longest ? speaker() : nullptr)
        RealtimeSpeechManager::Instance()->PlayRealtimeSentenceAtTransform(speechText, *robot, VoiceSettings);
}

float PlayRealtimeSpeech::GetSoundLength(const std::string& speechText) const
{
    return RealtimeSpeechManager::Instance()->GetRealtimeSpeechLength(speechText, VoiceSettings);
}

// --- In the editor ---

void PlayRealtimeSpeech::OnStarted()
{
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (!placed || !GameModeManager::IsInLevelEditor())
        return;
    placed->AddValueChangedListener({this, &PlayRealtimeSpeech::onValueChanged});
    for (Event<> changed :
         {GlobalEvents::LevelEditorAnimationCurrentFrameChanged, GlobalEvents::LevelEditorSelectionChanged})
        GlobalEventManager::Instance()->AddEventListener(changed, this, &PlayRealtimeSpeech::showKeyOfFrame);
}

void PlayRealtimeSpeech::showKeyOfFrame()
{
    const LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    const LevelEditorAnimation* animation = animations.GetSelectedAnimation();
    if (!animation)
        return;
    ObjectPlacedInLevel& placed = *Find<ObjectPlacedInLevel>();
    const std::string text = animations.GetStringValueForSelectedAnimation(placed, AnimatedPropertyType::Speak);
    placed.SetStringValueFromAnimation("PlayRealtimeSpeech", "SpeechText", text);
    const int frame = animation->GetCurrentFrame();
    // The exchange comes first so that the frame is recorded even while playing or without text.
    // Going from frame 10 to 12 speaks the line; a selection event at 12 then compares 12 with 12
    // and stays silent.
    if (std::exchange(_shownFrame, frame) != frame && !animation->IsPlaying() && !text.empty())
        Speak(text);
    DispatchEvent(GlobalEvents::LevelEditorAnimationPreviewInspectorValuesChanged);
}

void PlayRealtimeSpeech::onValueChanged(const std::string& fieldName)
{
    ObjectPlacedInLevel& placed = *Find<ObjectPlacedInLevel>();
    // Text set by showKeyOfFrame is skipped, or showing a key would write one.
    if (!placed.IsTakingValuesFromAnimation() && fieldName == "SpeechText")
        LevelEditorAnimationManager::Instance()->AddOrUpdateStringKeyframe(placed, SpeechText,
                                                                           AnimatedPropertyType::Speak);
}

bool PlayRealtimeSpeech::ShouldHideField(const std::string&)
{
    return !LevelEditorAnimationManager::Instance()->HasSelectedAnimation();
}

} // namespace tarnwick
