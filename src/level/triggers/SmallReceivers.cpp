/*
 * Lets zones kill robots, play music, shake the camera and start speech. For the first three, an
 * activation arrives at activateFromTrigger, which calls a public method that is also registered
 * for animations; the speech class takes ActivateFromTrigger directly. Killing is limited to the
 * server, while the others have no such check and act wherever they are called.
 */
#include "level/triggers/SmallReceivers.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/session/Session.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/Character.h"
#include "robot/character/PlayerCameraManager.h"

namespace tarnwick
{

void KillAllRobots::Describe(TypeOf<KillAllRobots>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("KillEnemies", &KillAllRobots::KillEnemies).IncludeInLevelEditor();
    type.Field("KillAllies", &KillAllRobots::KillAllies).IncludeInLevelEditor();
    type.Field("KillClones", &KillAllRobots::KillClones).IncludeInLevelEditor();
    type.Field("KillPlayers", &KillAllRobots::KillPlayers).IncludeInLevelEditor();
    type.Field("IgnoreAIDisabledBots", &KillAllRobots::IgnoreAIDisabledBots).IncludeInLevelEditor();
    type.Field("ExplodeTargets", &KillAllRobots::ExplodeTargets).IncludeInLevelEditor();
    type.Method("KillThem", &KillAllRobots::KillThem).CallFromAnimation();
}

bool KillAllRobots::isTarget(const Character& robot) const
{
    // Players pass the AI test whatever the state of their AI, so IgnoreAIDisabledBots never
    // spares a player.
    if (!robot.Self().IsActive() || (IgnoreAIDisabledBots && !robot.IsPlayer() && !robot.IsAIEnabled()))
        return false;
    // One matching kind is enough, and the kinds overlap: a clone on the player's team falls under
    // KillClones and, unless it is neutral or a player, also under KillAllies. A player who is not
    // on that team falls under KillEnemies even when KillPlayers is false.
    return (KillEnemies && !robot.IsPlayerTeam) || (KillClones && robot.IsClone()) ||
           (KillPlayers && robot.IsPlayer()) ||
           (KillAllies && robot.IsPlayerTeam && !robot.IsNeutral && !robot.IsPlayer());
}

void KillAllRobots::KillThem()
{
    if (!TheSession().IsServer())
        return;
    // Iterates over a copy, because a kill may change the tracker's list of living characters
    // during the loop.
    for (Character* robot : std::vector(CharacterTracker::Instance()->GetAllLivingCharacters()))
    {
        if (!robot || !isTarget(*robot))
            continue;
        if (ExplodeTargets)
            robot->ExplodeCharacter();
        else
            robot->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
    }
}

void LevelEditorPlayMusic::Describe(TypeOf<LevelEditorPlayMusic>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("MusicTrack", &LevelEditorPlayMusic::MusicTrack).IncludeInLevelEditor();
    type.Field("LoopMusic", &LevelEditorPlayMusic::LoopMusic).IncludeInLevelEditor();
    type.Field("FadeInDuration", &LevelEditorPlayMusic::FadeInDuration).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("FadeOutDuration", &LevelEditorPlayMusic::FadeOutDuration).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Method("PlayMusic", &LevelEditorPlayMusic::PlayMusic).CallFromAnimation();
    type.Method("FadeOutMusic", &LevelEditorPlayMusic::FadeOutMusic).CallFromAnimation();
    type.Method("StopAllMusic", &LevelEditorPlayMusic::StopAllMusic).CallFromAnimation();
    // The editor gets its own names for the methods: TestMusic runs PlayMusic, and StopMusic runs
    // StopAllMusic.
    type.Method("TestMusic", &LevelEditorPlayMusic::PlayMusic).IncludeInLevelEditor();
    type.Method("StopMusic", &LevelEditorPlayMusic::StopAllMusic).IncludeInLevelEditor();
}

void LevelEditorPlayMusic::PlayMusic()
{
    const AudioClipDefinition* clip = AudioLibrary::Instance()->GetAudioClip(MusicTrack);
    // A track that the library does not find leaves the current music as it is.
    if (!clip)
        return;
    AudioManager::Instance()->PlayMusicClip(*clip, true, LoopMusic);
    // The fade is meant for the track just started, so it has to follow PlayMusicClip.
    if (FadeInDuration > 0)
        AudioManager::Instance()->FadeInMusic(FadeInDuration);
}

void LevelEditorPlayMusic::FadeOutMusic()
{
    // With a duration of 0 no fade is requested, and this method leaves the music alone.
    if (FadeOutDuration > 0)
        AudioManager::Instance()->FadeOutMusic(FadeOutDuration);
}

void LevelEditorPlayMusic::StopAllMusic() { AudioManager::Instance()->StopMusic(); }

std::vector<DropdownOptionData> LevelEditorPlayMusic::GetDropdownOptions(const std::string& fieldName)
{
    // Callers have to ask HasDropDownForValue first, since a field other than MusicTrack throws.
    if (!HasDropDownForValue(fieldName))
        throw std::logic_error("Unknown fieldName: " + fieldName);
    std::vector<DropdownOptionData> options;
    // Text and value are the same name, the one that PlayMusic later looks up in the library.
    for (const std::string& name : AudioLibrary::Instance()->GetMusicClipNames())
        options.push_back({.Text = name, .StringValue = name});
    return options;
}

void LevelEditorScreenShaker::Describe(TypeOf<LevelEditorScreenShaker>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("ShakeAmount", &LevelEditorScreenShaker::ShakeAmount).IncludeInLevelEditor();
    type.Field("ShakeDuration", &LevelEditorScreenShaker::ShakeDuration).IncludeInLevelEditor();
    type.Method("ShakeScreen", &LevelEditorScreenShaker::ShakeScreen).CallFromAnimation();
}

void LevelEditorScreenShaker::ShakeScreen()
{
    PlayerCameraManager::Instance()->ShakeCamera(ShakeAmount, ShakeDuration);
}

void TriggeredSpeechSequence::Describe(TypeOf<TriggeredSpeechSequence>& type)
{
    type.Field("StartTriggers", &TriggeredSpeechSequence::StartTriggers).IncludeInLevelEditor();
    type.Field("DialogueID", &TriggeredSpeechSequence::DialogueID).IncludeInLevelEditor({.DisableValidation = true});
    type.Field("QueueIfTalking", &TriggeredSpeechSequence::QueueIfTalking).IncludeInLevelEditor();
    type.Field("Delay", &TriggeredSpeechSequence::Delay).IncludeInLevelEditor();
}

void TriggeredSpeechSequence::ActivateFromTrigger(const std::string&)
{
    // Each activation asks for the sequence again; waiting and queueing are left to the audio
    // manager.
    SpeechAudioManager::Instance()->PlaySequence(DialogueID, QueueIfTalking, Delay);
}

} // namespace tarnwick
