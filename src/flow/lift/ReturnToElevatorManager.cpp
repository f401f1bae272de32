/*
 * Repeats a spoken reminder at intervals while the announce mode is on. StartReturnSpeechTimer
 * turns the mode on, and StopReturnSpeech or the death of all players turns it off. OnFrame also
 * counts the reminders and schedules nag whenever the count is full.
 */
#include "flow/lift/ReturnToElevatorManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/DelegateScheduler.h"
#include "flow/ArenaLiftManager.h"
#include "presentation/speech/SpeechAudioManager.h"

namespace tarnwick
{

void ReturnToElevatorManager::Describe(TypeOf<ReturnToElevatorManager>& type)
{
    type.Field("StartBetweenElevatorReturnAudio", &ReturnToElevatorManager::StartBetweenElevatorReturnAudio);
    type.Field("WaitBetweenElevatorReturnAudio", &ReturnToElevatorManager::WaitBetweenElevatorReturnAudio);
    type.Field("NumAnnouncementsToStartNagging", &ReturnToElevatorManager::NumAnnouncementsToStartNagging);
}

void ReturnToElevatorManager::StartReturnSpeechTimer()
{
    _elevatorAnnouncementsMade = 0;
    _isInAnnounceMode = true;
    _timeToPlayReturnAudio = Time().Now + StartBetweenElevatorReturnAudio;
}

void ReturnToElevatorManager::OnFrame()
{
    _isInAnnounceMode = _isInAnnounceMode && CharacterTracker::Instance()->IsAnyPlayerAlive();
    if (!_isInAnnounceMode || Time().Now <= _timeToPlayReturnAudio)
        return;
    if (SpeechAudioManager& speech = *SpeechAudioManager::Instance(); !speech.IsAnyoneSpeaking())
        speech.PlayOneOffAudioClip("HelpReturnToElevator", 0);
    // A turn on which someone else is speaking is skipped, but it still counts and the full wait
    // follows. With a limit of 3, nag is scheduled on turns 3, 6 and 9.
    _timeToPlayReturnAudio = Time().Now + WaitBetweenElevatorReturnAudio;
    if (++_elevatorAnnouncementsMade >= NumAnnouncementsToStartNagging)
    {
        _elevatorAnnouncementsMade = 0;
        DelegateScheduler::Instance()->Schedule(this, &ReturnToElevatorManager::nag, 3);
    }
}

void ReturnToElevatorManager::nag()
{
    // The lift may have left in the three seconds since this was scheduled.
    if (ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::Arena)
        SpeechAudioManager::Instance()->PlaySequence("ReturnToElevator", true, 0);
}

} // namespace tarnwick
