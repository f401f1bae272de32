#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// After a victory, reminds a new player that the lift is waiting, until they are in it. Sometimes the commentators
/// join in.
class ReturnToElevatorManager : public Singleton<ReturnToElevatorManager>
{
public:
    /// Seconds until the first reminder, and between the following ones.
    float StartBetweenElevatorReturnAudio = 0, WaitBetweenElevatorReturnAudio = 0;
    int NumAnnouncementsToStartNagging = 0;

    static void Describe(TypeOf<ReturnToElevatorManager>& type);
    void StartReturnSpeechTimer();
    void StopReturnSpeech() { _isInAnnounceMode = false; }

    void OnFrame() override;

private:
    void nag();

    double _timeToPlayReturnAudio = 0;
    int _elevatorAnnouncementsMade = 0;
    bool _isInAnnounceMode = false;
};

} // namespace tarnwick
