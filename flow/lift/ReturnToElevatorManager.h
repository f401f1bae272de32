#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Reminds a new player who has won that the lift waits for him, until he is in it. Now and then the commentators join
/// in.
class ReturnToElevatorManager : public Singleton<ReturnToElevatorManager>
{
public:
    /// Seconds before the first reminder, and between the others.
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
