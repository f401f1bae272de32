#include "story/Story3_IntroCutScene.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/light/SkyBoxManager.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/StoryModeMusicMonitor.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
void playOn(const FirstPersonMover* robot, const char* state)
{
    CharacterModel* model = robot ? robot->GetCharacterModel() : nullptr;
    if (!model)
        return;
    model->PlayUpper(state);
    model->PlayLegs(state);
}

/// The run now contains this human's upgrades. Humans of old saves have none.
void countSkillPoints()
{
    UpgradeManager& shop = *UpgradeManager::Instance();
    shop.AddStartUpgradesIfMissing(GameDataManager::Instance()->GetPlayerUpgradeDictionary());
    GameDataManager::Instance()->SetDirty();
    shop.SetAvailableSkillPoints(std::max(0, shop.Chapter3SkillPoints - shop.GetNumNonCloneUpgrades()));
}

void buildSecondHuman()
{
    if (PlayerAllyManager& allies = *PlayerAllyManager::Instance();
        GameModeManager::IsStoryChapter3() && !allies.IsSecondHumanAlive())
        allies.BuildAlly(false, nullptr);
}
} // namespace

void Story3_IntroCutScene::Describe(TypeOf<Story3_IntroCutScene>& type)
{
    using T = Story3_IntroCutScene;
    type.Field("Camera", &T::Camera);
    type.Field("FirstHumanContainer", &T::FirstHumanContainer);
    type.Field("SecondHumanContainer", &T::SecondHumanContainer);
    type.Method("StartIntroMusic", &T::StartIntroMusic).ClipsMayCall();
    type.Method("SetCitySkybox", &T::SetCitySkybox).ClipsMayCall();
    type.Method("SetIndoorSkybox", &T::SetIndoorSkybox).ClipsMayCall();
    type.Method("RefreshHideoutRobotAnimations", &T::RefreshHideoutRobotAnimations).ClipsMayCall();
    type.Method("StartUpgradeSequenceForHuman1", &T::StartUpgradeSequenceForHuman1).ClipsMayCall();
}

// --- Start or skip ---

void Story3_IntroCutScene::OnStarted()
{
    setStaged(false);
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::GameRestarted, this,
                                                         &Story3_IntroCutScene::onGameRestarted);
}

void Story3_IntroCutScene::OnDestroyed()
{
    if (!_isStaged)
        return;
    if (CutSceneManager* cutscenes = CutSceneManager::Instance())
        cutscenes->SetIsInCutscene(false);
    if (PhotoManager* photos = PhotoManager::Instance())
        photos->SetPhotoModeActivatable(true);
}

/// The run stores which sections were shown as soon as a player has set out.
bool Story3_IntroCutScene::shouldSkip() const
{
    return MetagameProgressManager::Instance()->CurrentProgressHasReached(MetagameProgress::P6_EnteredFleetBeacon) ||
           !GameDataManager::Instance()->GetSectionsVisible().empty();
}

/// Called twice when a level is restarted.
void Story3_IntroCutScene::onGameRestarted()
{
    if (!GameFlowManager::Instance()->IsStoryMode() || Self().IsDoomed())
        return;
    if (_isStaged)
        return GameUIRoot::Instance()->SetPlayerHUDVisible(false);
    if (!shouldSkip())
        return begin();
    PlayerAllyManager::Instance()->SetHumansFree();
    Self().Destroy();
}

void Story3_IntroCutScene::setStaged(bool value)
{
    _isStaged = value;
    if (Camera)
        Camera->SetActive(value);
    if (Animator* cutscene = Find<Animator>())
        cutscene->SetEnabled(value);
}

// --- The hideout ---

void Story3_IntroCutScene::begin()
{
    setStaged(true);
    PhotoManager::Instance()->SetPhotoModeActivatable(false);
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
    CharacterTracker::Instance()->DestroyExistingPlayer();
    PlayerAllyManager::Instance()->DestroyAllPlayerAllies();
    CutSceneManager& cutscenes = *CutSceneManager::Instance();
    cutscenes.SetIsInCutscene(true);
    SpeechAudioManager::Instance()->PlaySequence("StoryC3Intro", false, 1);
    const MetagameProgressManager& story = *MetagameProgressManager::Instance();
    if (FirstHumanContainer)
        _firstHumanRobot =
            cutscenes.SpawnPreviousHumanForCutscene(*FirstHumanContainer, story.GetFirstEscapedHumanData());
    if (SecondHumanContainer)
        _secondHumanRobot =
            cutscenes.SpawnPreviousHumanForCutscene(*SecondHumanContainer, story.GetSecondEscapedHumanData());
    RefreshHideoutRobotAnimations(); // the cutscene would do so after their first frame
    if (Animator* cutscene = Find<Animator>())
        cutscene->Play("Intro");
    else
        StartUpgradeSequenceForHuman1();
}

void Story3_IntroCutScene::StartIntroMusic()
{
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->Chapter3IntroMusic);
}

void Story3_IntroCutScene::SetCitySkybox() { SkyBoxManager::Instance()->SetChapter3IntroSkybox(); }
void Story3_IntroCutScene::SetIndoorSkybox() { SkyBoxManager::Instance()->SetSkyboxToChapter3Indoors(); }

void Story3_IntroCutScene::RefreshHideoutRobotAnimations()
{
    if (_firstHumanRobot)
        _firstHumanRobot->SetEquippedWeaponType(WeaponType::None, false);
    playOn(_firstHumanRobot, "Chapter3Intro_Idle1");
    playOn(_secondHumanRobot, "Chapter3Intro_Idle2");
}

// --- Their upgrades ---

void Story3_IntroCutScene::StartUpgradeSequenceForHuman1()
{
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    const bool comesBack = std::exchange(_isSelectingUpgradesForHuman2, false);
    if (comesBack)
        story.SaveSecondEscapedHumanData();
    story.CopyFirstEscapedHumanDataToCurrentData();
    choose(comesBack ? 1 : 0);
}

void Story3_IntroCutScene::startUpgradeSequenceForHuman2()
{
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    story.SaveFirstEscapedHumanData();
    _isSelectingUpgradesForHuman2 = true;
    story.CopySecondEscapedHumanDataToCurrentData();
    choose(1);
}

void Story3_IntroCutScene::choose(double delay)
{
    if (Animator* cutscene = Find<Animator>())
        cutscene->SetBool("UpgradingSecondRobot", _isSelectingUpgradesForHuman2);
    countSkillPoints();
    if (delay > 0)
        DelegateScheduler::Instance()->Schedule(this, &Story3_IntroCutScene::showUpgrades, delay);
    else
        showUpgrades();
}

void Story3_IntroCutScene::showUpgrades() { UpgradeUI::OfScene()->Show({.IsStoryCutsceneMode = true}); }

void Story3_IntroCutScene::OnUpgradeConfirmButtonClicked()
{
    _isSelectingUpgradesForHuman2 ? startMission() : startUpgradeSequenceForHuman2();
}

// --- The mission ---

void Story3_IntroCutScene::startMission()
{
    constexpr double waitForSecond = 5;
    MetagameProgressManager::Instance()->SaveSecondEscapedHumanData();
    GameDataManager::Instance()->SetAvailableSkillPoints(0); // remaining points cannot be spent anywhere
    setStaged(false);
    CutSceneManager& cutscenes = *CutSceneManager::Instance();
    cutscenes.SetIsInCutscene(false);
    PhotoManager::Instance()->SetPhotoModeActivatable(true);
    if (FirstPersonMover* player =
            PlayerAllyManager::Instance()->SpawnPreviousHuman({.IsFirstHuman = true, .IsMainPlayer = true}))
    {
        player->DisableMainPlayerInput();
        player->SetCameraHolderEnabled(true);
        cutscenes.StartConstructionSequence(*player, true);
    }
    GameUIRoot::Instance()->SetPlayerHUDVisible(true);
    DelegateScheduler::Instance()->Schedule(Callback<>(&buildSecondHuman), waitForSecond);
    StoryModeMusicMonitor::Instance()->PlayChapter3NonElevatorMusic();
    Self().Destroy();
}

} // namespace tarnwick
