#include "flow/run/RoundShow.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/lift/ReturnToElevatorManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "modes/ArenaCoopManager.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "story/garbage/GarbageManager.h"
#include "twitch/TwitchBettingManager.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/editor/PlaytestSuccessScreen.h"
#include "ui/editor/WorkshopChallengeCompleteScreen.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/results/EndlessResultScreen.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
constexpr float slowMotion = 0.1f;
/// While game footage is being recorded, panels wait this many seconds.
constexpr float waitForFootage = 5;

bool isFilmed() { return CutSceneManager::Instance()->IsCapturingGameFootage; }
bool hasSpeech(const std::string& sequence)
{
    return SpeechAudioManager::Instance()->HasSpeechWithNameVariant(sequence);
}
bool isPlayerBeingRepaired() { return UpgradeManager::Instance()->IsRepairInProgress(); }

void comment(const std::string& sequence, float delay = GameFlowManager::Instance()->CommentatorDelayAfterRoundEnd)
{
    SpeechAudioManager::Instance()->PlaySequence(sequence, false, delay);
}

void announce(const char* clip)
{
    DelegateScheduler::Instance()->Schedule([clip] { SpeechAudioManager::Instance()->PlayOneOffAudioClip(clip, 0); },
                                            GameFlowManager::Instance()->AnnouncerDelayAfterRoundEnd);
}

std::string tierOfLastLevel()
{
    const LevelDescription* level = LevelManager::Instance()->GetLastSpawnedLevelDescription();
    return EnumName(level ? level->DifficultyTier : DifficultyTier::None);
}

void letCameraCircleWinner()
{
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->SetCameraCinematicRotationSpeed(ChallengeManager::Instance()->ChallengeVictoryCameraRotationSpeed);
}

void completeChallengePlaytest()
{
    GameUIRoot::Instance()->ChallengePlaytestSuccessScreen->Show();
    WorkshopChallengeManager::Instance()->MarkChallengePlaytestAsCompleted();
    letCameraCircleWinner();
}

void completeLevelPlaytest()
{
    const auto showSuccess = [] { GameUIRoot::Instance()->PlaytestSuccessScreen->Show(); };
    if (isFilmed())
        DelegateScheduler::Instance()->Schedule(showSuccess, waitForFootage);
    else
        showSuccess();
    WorkshopLevelManager::Instance()->MarkPlaytestComplete();
    letCameraCircleWinner();
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->ResetInputKeys();
}

std::string victorySequenceName()
{
    if (GameModeManager::UsesEndlessLevelVictorySpeeches())
        return "EndlessVictory" + tierOfLastLevel();
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    const std::string own = "LevelVictory-" + LevelManager::Instance()->GetLastSpawnedLevelID(),
                      generic = "GenericVictory";
    return hasSpeech(own) && speech.GetMinListenCountOfSequence(own) < speech.GetMinListenCountOfSequence(generic)
               ? own
               : generic;
}

void commentOnDefeat()
{
    using Mode = GameModeManager;
    constexpr float soon = 0.5f;
    if (Mode::IsStoryChapter5())
        return;
    if (Mode::IsChapter3Or4())
        comment(Mode::IsStoryChapter4() ? "DefeatStoryChapter4" : "DefeatStoryChapter3", soon);
    else if (Mode::IsStoryChapter1() && LevelManager::Instance()->GetCurrentLevelID().ends_with(LevelLists::DemoEnding))
        comment("DefeatDemoVersion", soon);
    else
        comment(Mode::UsesEndlessTierSpecificDefeatSpeeches() ? "EndlessDefeat" + tierOfLastLevel() : "GenericDefeat");
}

/// Returns the seconds for which the winners are shown.
float settleKillerBet(const Character* killer)
{
    return GameModeManager::IsTwitchMode() ? TwitchBettingManager::Instance()->SettleKillerBetAndGetUIWaitTime(killer)
                                           : 0;
}
} // namespace

// --- Before the fight ---

std::string RoundShow::GetIntroSequenceName()
{
    const LevelManager& levels = *LevelManager::Instance();
    if (std::string ofStory = MetagameProgressManager::Instance()->GetLevelIntroOverrideForCurrentLevel();
        !ofStory.empty())
        return ofStory;
    if (!levels.HasPassedFirstLevel() &&
        (GameModeManager::UsesChallengeIntroSpeeches() || GameModeManager::UsesEndlessIntroSpeech()))
    {
        const std::string ofChallenge =
            "FirstChallengeIntro_" + ChallengeManager::Instance()->GetCurrentChallengeIDOrEmpty();
        return GameModeManager::UsesChallengeIntroSpeeches() && hasSpeech(ofChallenge) ? ofChallenge
                                                                                       : "FirstEndlessLevelIntro";
    }
    if (!levels.GetCurrentLevelIntroDialogueTag().empty())
        return "LevelIntro-tag_" + levels.GetCurrentLevelIntroDialogueTag();
    const std::string plain = "LevelIntro-" + levels.GetCurrentLevelID();
    const std::string byDifficulty = plain + "_" + SettingsManager::Instance()->GetStoryDifficultyString();
    return GameModeManager::UsesStoryModeDifficultySettings() && hasSpeech(byDifficulty) ? byDifficulty : plain;
}

void RoundShow::IntroduceLevel(float delayBeforeStart)
{
    // Levels made by players may have no intro speech.
    const std::string sequence = GetIntroSequenceName();
    if (!LevelManager::Instance()->IsWorkshopLevel() || hasSpeech(sequence))
        SpeechAudioManager::Instance()->PlaySequence(sequence, true, delayBeforeStart);
}

void RoundShow::ExplainControlsOnce()
{
    SettingsManager& settings = *SettingsManager::Instance();
    if (settings.HasSeenTutorialOverlay())
        return;
    settings.MarkTutorialOverlaySeen();
    tarnwick::TutorialOverlay& panel = *GameUIRoot::Instance()->TutorialOverlay;
    const UpgradeManager& upgrades = *UpgradeManager::Instance();
    if (upgrades.GetPlayerUpgradeLevel(UpgradeType::SwordUnlock) == 0) // some challenges remove it
    {
        const Object& window = *panel.Self().ChildNamed("Window");
        window.ChildNamed("Text")->Find<LocalizedTextField>()->ChangeIDAndTryLocalize("tutorialControlsUnarmedText");
        const Object& hints = *window.ChildNamed("Hints");
        const bool onlyKicks = upgrades.GetPlayerUpgradeLevel(UpgradeType::KickUnlock) > 0;
        hints.ChildNamed("Attack")->SetActive(!onlyKicks);
        hints.ChildNamed("SecondAttack")->SetActive(onlyKicks);
    }
    panel.Show();
}

void RoundShow::AnnounceNewTier()
{
    if (GameModeManager::HasDifficultyTiers() && EndlessModeManager::Instance()->IsCurrentLevelFirstInDifficultyTier())
        GameUIRoot::Instance()->DifficultyShiftUI->ShowDifficultyShift();
}

// --- Victory ---

void RoundShow::CelebrateVictoryAndStartReturnToElevator()
{
    LevelManager& levels = *LevelManager::Instance();
    levels.MarkCurrentLevelAsWon();
    levels.PickNextLevel();
    if (GameModeManager::IsCoop())
        ArenaCoopManager::Instance()->OnLevelDefeatedServer();
    else
    {
        if (!isFilmed())
            PlayVictorySound(true);
        UpgradeManager::Instance()->IncreaseSkillPoints();
        TimeManager::Instance()->SetTimeScaleForSeconds(slowMotion, 1);
    }
    if (!levels.IsCurrentLevelHidingTheArena())
        AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::VictoryCheer);

    const bool endsChallenge =
        GameModeManager::IsChallenge() && ChallengeManager::Instance()->HasJustCompletedChallenge();
    if (endsChallenge && GameModeManager::UsesChallengePlaytestWinLogic())
        completeChallengePlaytest();
    else if (GameModeManager::UsesEndlessLevelEditorPlaytestWinLogic() && levels.GetNumberOfLevelsWon() == 1)
        completeLevelPlaytest();
    else if (endsChallenge)
    {
        CompleteChallenge();
        // Challenges made by players have no speech of their own.
        const std::string own = "ChallengeVictory" + ChallengeManager::Instance()->GetCurrentChallengeID();
        comment(hasSpeech(own) ? own : victorySequenceName());
    }
    else
        comment(victorySequenceName());

    if (GameModeManager::PlaysReturnToElevatorSpeech() && levels.GetNumberOfLevelsWon() <= 2)
        ReturnToElevatorManager::Instance()->StartReturnSpeechTimer();
    GarbageManager::Instance()->ScheduleGarbageCollection();
}

void RoundShow::PlayVictorySound(bool announceVictory)
{
    AudioManager::Instance()->StopMusic();
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RoundVictory);
    if (announceVictory)
        announce("AnnounceVictory");
    DelegateScheduler::Instance()->Schedule(
        []
        {
            // The next level may be there already, or the player has died after all.
            if (const GameFlowManager& game = *GameFlowManager::Instance(); game.HasWonRound() && !game.HasLostRound())
                AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->VictoryMusic);
        },
        GameFlowManager::Instance()->VictoryMusicDelayAfterRoundEnd);
}

void RoundShow::CompleteChallenge()
{
    ChallengeManager& challenges = *ChallengeManager::Instance();
    const bool wasBeatenBefore = challenges.HasCompletedCurrentChallenge();
    challenges.MarkChallengeComplete();
    if (GameModeManager::ResetsChallengeGameDataAfterVictory())
        GameFlowManager::Instance()->ResetGameDataToStart();
    GameUIRoot& panels = *GameUIRoot::Instance();
    if (GameModeManager::UsesWorkshopChallengeCompleteScreen())
        panels.WorkshopChallengeCompleteScreen->Show(
            WorkshopChallengeManager::Instance()->GetCurrentChallengeWorkshopItem(), wasBeatenBefore);
    else
        panels.ChallengeCompleteScreen->Show(wasBeatenBefore);
    letCameraCircleWinner();
}

void RoundShow::StartGarbageBotEscapeScene()
{
    CutSceneManager::Instance()->StartChapter2EscapeSequence();
    GarbageManager::Instance()->ScheduleGarbageCollection();
    comment("LevelVictory-Story20");
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RoundVictory);
    announce("AnnounceVictory");
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->Chapter2GarbageChaseMusic);
}

void RoundShow::MarkEndOfSkirmish()
{
    if (CutSceneManager& cutscenes = *CutSceneManager::Instance(); !cutscenes.IsInCutscene())
    {
        AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RoundVictory);
        TimeManager::Instance()->SetTimeScaleForSeconds(slowMotion, 2.5f);
        // Friends still finish their last blows, and one of them may stand behind the player.
        if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
            player->SetImmuneToDamageForASecond();
        cutscenes.PanToAnyDoorJustOpened();
    }
    if (GameModeManager::ShouldRefreshChapter3MusicWhenEnemiesActiveOrDead())
        AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->Chapter3NonCombatMusic);
}

// --- Defeat ---

void RoundShow::MarkDeathOfPlayer()
{
    if (isPlayerBeingRepaired())
        return;
    if (!isFilmed())
        AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RoundDefeat);
    TimeManager::Instance()->SetTimeScaleForSeconds(slowMotion, 2);
}

float RoundShow::SettleBetsBeforeNextClone(const Character* killer)
{
    const float winnersShown = isPlayerBeingRepaired() ? 0 : settleKillerBet(killer);
    return winnersShown > 0 ? winnersShown + 1 : 2;
}

void RoundShow::LoseRun(const Character* killer)
{
    GameUIRoot& panels = *GameUIRoot::Instance();
    // A platform can still crush a player who has already won.
    if (panels.ChallengeCompleteScreen->IsOpen() || panels.WorkshopChallengeCompleteScreen->IsOpen() ||
        panels.PlaytestSuccessScreen->IsOpen() || panels.ChallengePlaytestSuccessScreen->IsOpen())
        return;
    if (!GameModeManager::IsStoryChapter3() && !isFilmed())
        announce("AnnounceDefeat");
    if (GameModeManager::UsesEndlessResultScreen())
    {
        const float wait = settleKillerBet(killer) + (isFilmed() ? waitForFootage : 0);
        panels.EndlessResultScreen->Show(*GameDataManager::Instance()->SaveCurrentEndlessOrTwitchDataAsHighScore(),
                                         wait);
    }
    else
        panels.WinLoseDialog->ShowLoss();
    DispatchEvent(GlobalEvents::PlayerKilledWithNoClones);
    if (GameModeManager::ShouldResetGameDataOnLoss())
        GameFlowManager::Instance()->ResetGameDataToStart();
    commentOnDefeat();
    AudioManager::Instance()->StopMusic();
}

} // namespace tarnwick
