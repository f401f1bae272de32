#pragma once
#include <string>

namespace tarnwick
{

class Character;

/// What comes of the moments of a round, mode by mode: rewards, panels, speeches and music. RoundLoop says when.
namespace RoundShow
{
void IntroduceLevel(float delayBeforeStart);
/// Of the speech that IntroduceLevel plays.
std::string GetIntroSequenceName();
// At the arrival in the arena, each where it is due.
void ExplainControlsOnce();
void AnnounceNewTier();

/// The level counts as won, the next one is chosen, and the player gets his reward and his applause.
void CelebrateVictoryAndStartReturnToElevator();
void PlayVictorySound(bool announceVictory);
void CompleteChallenge();
void StartGarbageBotEscapeScene();
/// In the later chapters, which have no rounds: the last enemy about has fallen.
void MarkEndOfSkirmish();

void MarkDeathOfPlayer();
/// Seconds until the player goes on in a clone. The killer may be none.
float SettleBetsBeforeNextClone(const Character* killer);
/// Its result is shown, and it begins anew where the mode says so. Nothing once a challenge has been completed.
void LoseRun(const Character* killer);
} // namespace RoundShow

} // namespace tarnwick
