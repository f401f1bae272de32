#pragma once
#include <string>

namespace tarnwick
{

class Character;

/// What the player sees, hears and gets at each moment of a round, depending on the game mode: rewards, panels,
/// speeches and music. RoundLoop decides when.
namespace RoundShow
{
void IntroduceLevel(float delayBeforeStart);
/// Returns the name of the speech that IntroduceLevel plays.
std::string GetIntroSequenceName();
// Called on arrival in the arena. Each function checks whether it is needed.
void ExplainControlsOnce();
void AnnounceNewTier();

/// Marks the level as won, chooses the next one, and gives the player their reward and applause.
void CelebrateVictoryAndStartReturnToElevator();
void PlayVictorySound(bool announceVictory);
void CompleteChallenge();
void StartGarbageBotEscapeScene();
/// For the later chapters, which have no rounds. Called when the last enemy nearby has died.
void MarkEndOfSkirmish();

void MarkDeathOfPlayer();
/// Returns the seconds until the player continues in a clone. `killer` can be null.
float SettleBetsBeforeNextClone(const Character* killer);
/// Shows the run's result, and resets the run if the mode requires it. Does nothing if a challenge has been completed.
void LoseRun(const Character* killer);
} // namespace RoundShow

} // namespace tarnwick
