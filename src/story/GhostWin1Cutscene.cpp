/*
 * Runs in two steps: StartCutscene starts the speech and its animation, and the end of the speech
 * brings up the UI for continuing. That end is noticed either by the event or by the test in each
 * frame, and _isSpeaking lets only the first of them act.
 */
#include "story/GhostWin1Cutscene.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"
#include "ui/story/GhostWinUI.h"

namespace tarnwick
{

void GhostWin1Cutscene::Describe(TypeOf<GhostWin1Cutscene>& type)
{
    type.Field("DelayBeforeSpeech", &GhostWin1Cutscene::DelayBeforeSpeech);
}

void GhostWin1Cutscene::StartCutscene()
{
    Self().SetActive(true);
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    // The queue is cleared first, so that stopping the current sequence leaves none waiting to
    // follow it.
    speech.ClearQueuedSequences();
    speech.StopCurrentSequence();
    speech.PlaySequence("GhostVictory1", true, DelayBeforeSpeech);
    _isSpeaking = true;
    Find<Animator>()->Play("Cutscene");
    GameUIRoot::Instance()->GhostWinUI->ShowSubtitles();
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::SpeechSequenceFinished, this,
                                                         &GhostWin1Cutscene::onSpeechFinished);
}

void GhostWin1Cutscene::OnFrame()
{
    // A speech that could not start or was interrupted never sends its event.
    if (_isSpeaking && !SpeechAudioManager::Instance()->IsAnyoneSpeaking())
        onSpeechFinished();
}

void GhostWin1Cutscene::onSpeechFinished()
{
    // The flag is cleared even if the object is inactive, so a later notice of the same speech has
    // no effect.
    if (!std::exchange(_isSpeaking, false) || !Self().IsActive())
        return;
    Find<Animator>()->Play("ShowUI");
    GameUIRoot::Instance()->GhostWinUI->ShowContinue();
}

} // namespace tarnwick
