#include "ui/GameUIRoot.h"

#include "ai/CharacterTracker.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/navigation/SelectableUI.h"
#include "core/settings/SettingsManager.h"
#include "editor/LevelEditorUI.h"
#include "engine/input/Input.h"
#include "engine/input/Window.h"
#include "engine/render/Camera.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Selectable.h"
#include "engine/world/App.h"
#include "engine/world/FramePace.h"
#include "engine/world/Ref.h"
#include "flow/GameModeManager.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/Character.h"
#include "ui/ErrorWindow.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/SaveIndicator.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/community/DevStreamTimeline.h"
#include "ui/debug/DebugMenu.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/editor/PlaytestSuccessScreen.h"
#include "ui/editor/RateLastLevelUI.h"
#include "ui/editor/WorkshopChallengeCompleteScreen.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/hud/LoadingScreen.h"
#include "ui/hud/PhotoModeControlsDisplay.h"
#include "ui/hud/TimeAttackUI.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/CoopUpgradeTimerUI.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/match/EmoteSelectionUI.h"
#include "ui/match/EmoteSettingsUI.h"
#include "ui/match/KillFeedUI.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/RewardPrompt.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/online/SteamInitFailedDialog.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/story/Chapter4BluescreenMessageUI.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/story/EndChapter2Panel.h"
#include "ui/story/EndChapter3Panel.h"
#include "ui/story/EndChapterPanel.h"
#include "ui/story/GhostWinUI.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/CheerProgressPanel.h"
#include "ui/twitch/TwitchBetPoolDisplay.h"
#include "ui/twitch/TwitchBetWinUI.h"
#include "ui/twitch/TwitchCloneCreatedUI.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchModeSidebar.h"
#include "ui/twitch/TwitchRoundSpawnInfo.h"
#include "ui/twitch/TwitchSkipCurrentLevelHint.h"
#include "ui/twitch/TwitchWorkshopSuggestionUI.h"
#include "ui/upgrades/CloneUI.h"
#include "ui/upgrades/CrosshairsUI.h"
#include "ui/upgrades/EnergyUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include <ranges>

namespace tarnwick
{

namespace
{
constexpr int cancelAction = 24, pauseAction = 29;
/// Real seconds that a fighting player needs to notice that a panel has opened.
constexpr float surprise = 1;

/// Which input the player uses, kept from one scene to the next.
struct PlayersHands
{
    /// Real time of the last frame in which the player was looking at a panel instead of a fight.
    double LastMenuAt = -1;
    bool UsesFingers = false;
};

/// The sibling indices on the way from the root to the object. An object that is drawn later compares greater.
std::vector<int> placeOf(const Object& object)
{
    std::vector<int> place;
    for (const Object* branch = &object; branch->Parent(); branch = branch->Parent())
        place.push_back(branch->SiblingIndex());
    std::ranges::reverse(place);
    return place;
}

/// True if a level's camera shows the scene and the player cannot act. Other cameras may film players while they fight.
bool isPlayerWatching()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    const Character* player = everybody ? everybody->GetPlayer() : nullptr;
    if (!player || !player->GetPlayerCamera())
        return false;
    const LevelEditorCinematicCamera* film = player->GetPlayerCamera()->FindAbove<LevelEditorCinematicCamera>();
    return film && film->DisablePlayerInput && film->HasTakenOverPlayerCamera();
}
} // namespace

void GameUIRoot::Describe(TypeOf<GameUIRoot>& type)
{
    using T = GameUIRoot;
    type.Field("TitleScreenUI", &T::TitleScreenUI);
    type.Field("EscMenu", &T::EscMenu);
    type.Field("SettingsMenu", &T::SettingsMenu);
    type.Field("ControlMapperUI", &T::ControlMapperUI);
    type.Field("DebugMenu", &T::DebugMenu);
    type.Field("AchievementProgressUI", &T::AchievementProgressUI);
    type.Field("MessageMenu", &T::MessageMenu);
    type.Field("EulaMenu", &T::EulaMenu);
    type.Field("ErrorWindow", &T::ErrorWindow);
    type.Field("SaveDataResetDialog", &T::SaveDataResetDialog);
    type.Field("SaveIndicator", &T::SaveIndicator);
    type.Field("CannotSaveNotice", &T::CannotSaveNotice);
    type.Field("RewardPrompt", &T::RewardPrompt);
    type.Field("UpgradeUI", &T::UpgradeUI);
    type.Field("EnergyUI", &T::EnergyUI);
    type.Field("CloneUI", &T::CloneUI);
    type.Field("CrosshairsUI", &T::CrosshairsUI);
    type.Field("DifficultyShiftUI", &T::DifficultyShiftUI);
    type.Field("LoadingScreen", &T::LoadingScreen);
    type.Field("ChapterLoadingScreen", &T::ChapterLoadingScreen);
    type.Field("TimeAttackUI", &T::TimeAttackUI);
    type.Field("PhotoModeControlsDisplay", &T::PhotoModeControlsDisplay);
    type.Field("TutorialOverlay", &T::TutorialOverlay);
    type.Field("TutorialOverlayBow", &T::TutorialOverlayBow);
    type.Field("TutorialOverlayJetpack", &T::TutorialOverlayJetpack);
    type.Field("TutorialOverlayKick", &T::TutorialOverlayKick);
    type.Field("TutorialOverlayHammer", &T::TutorialOverlayHammer);
    type.Field("TutorialOverlayFlameBreath", &T::TutorialOverlayFlameBreath);
    type.Field("TutorialOverlayAimTime", &T::TutorialOverlayAimTime);
    type.Field("WinLoseDialog", &T::WinLoseDialog);
    type.Field("EndlessResultScreen", &T::EndlessResultScreen);
    type.Field("EndlessCoopResultScreen", &T::EndlessCoopResultScreen);
    type.Field("InstantiatedUIObject", &T::InstantiatedUIObject);
    type.Field("GhostWinUI", &T::GhostWinUI);
    type.Field("EndChapter2Panel", &T::EndChapter2Panel);
    type.Field("EndChapter3Panel", &T::EndChapter3Panel);
    type.Field("EndChapter4Panel", &T::EndChapter4Panel);
    type.Field("Chapter4BluescreenMessageUI", &T::Chapter4BluescreenMessageUI);
    type.Field("CreditsCrawl", &T::CreditsCrawl);
    type.Field("LevelEditorUI", &T::LevelEditorUI);
    type.Field("RateLastLevelUI", &T::RateLastLevelUI);
    type.Field("ChallengeCompleteScreen", &T::ChallengeCompleteScreen);
    type.Field("WorkshopChallengeCompleteScreen", &T::WorkshopChallengeCompleteScreen);
    type.Field("PlaytestSuccessScreen", &T::PlaytestSuccessScreen);
    type.Field("ChallengePlaytestSuccessScreen", &T::ChallengePlaytestSuccessScreen);
    type.Field("SteamInitFailedDialog", &T::SteamInitFailedDialog);
    type.Field("ServerDisconnectedScreen", &T::ServerDisconnectedScreen);
    type.Field("MultiplayerConnectingScreen", &T::MultiplayerConnectingScreen);
    type.Field("MultiplayerInviteCodeUI", &T::MultiplayerInviteCodeUI);
    type.Field("BlockListSettingsUI", &T::BlockListSettingsUI);
    type.Field("Multiplayer1v1UI", &T::Multiplayer1v1UI);
    type.Field("BattleRoyaleUI", &T::BattleRoyaleUI);
    type.Field("CoopUpgradeTimerUI", &T::CoopUpgradeTimerUI);
    type.Field("CoopWaiting", &T::CoopWaiting);
    type.Field("MultiplayerPlayerList", &T::MultiplayerPlayerList);
    type.Field("KillFeedUI", &T::KillFeedUI);
    type.Field("CurrentlySpectatingUI", &T::CurrentlySpectatingUI);
    type.Field("EmoteSelectionUI", &T::EmoteSelectionUI);
    type.Field("EmoteSettingsUI", &T::EmoteSettingsUI);
    type.Field("TwitchEnemySettingsMenu", &T::TwitchEnemySettingsMenu);
    type.Field("TwitchKillerBetPoolDisplay", &T::TwitchKillerBetPoolDisplay);
    type.Field("TwitchGameOverBetPoolDisplay", &T::TwitchGameOverBetPoolDisplay);
    type.Field("TwitchModeSidebar", &T::TwitchModeSidebar);
    type.Field("TwitchKillerBetWinUI", &T::TwitchKillerBetWinUI);
    type.Field("TwitchGameOverBetWinUI", &T::TwitchGameOverBetWinUI);
    type.Field("TwitchCloneCreatedUI", &T::TwitchCloneCreatedUI);
    type.Field("TwitchWorkshopSuggestionUI", &T::TwitchWorkshopSuggestionUI);
    type.Field("TwitchSkipCurrentLevelHint", &T::TwitchSkipCurrentLevelHint);
    type.Field("TwitchCheerProgressPanel", &T::TwitchCheerProgressPanel);
    type.Field("TwitchEnemyVoteUI", &T::TwitchEnemyVoteUI);
    type.Field("TwitchRoundSpawnInfo", &T::TwitchRoundSpawnInfo);
    type.Field("DevStreamTimeline", &T::DevStreamTimeline);
}

void GameUIRoot::OnStarted() { SaveIndicator->ShouldShowSaveUIIconOnStart(); }

void GameUIRoot::InitializeUI()
{
    for (Object* child : Self().Children() | std::views::reverse)
        if (GamePanel* panel = child->Find<GamePanel>())
            panel->InitializeUI();

    if (!std::exchange(_isInitialized, true))
    {
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::GameRestarted, this,
                                                         &GameUIRoot::RefreshCursorEnabled);
        if (Window* window = App::Current().Find<Window>())
            for (Signal<>* notice : {&window->FocusGained, &window->FocusLost, &window->Suspended, &window->Resumed})
                notice->Add(this, &GameUIRoot::RefreshCursorEnabled);
    }
    RefreshCursorEnabled();
}

void GameUIRoot::OnFrame()
{
    if (const ErrorManager* errors = ErrorManager::Instance(); errors && errors->HasCrashed())
        return;
    App& app = App::Current();
    Input& input = app.Get<Input>();
    const Interface& toolkit = app.Get<Interface>();
    const bool pause = !toolkit.TookKeys() && input.Player().WentDown(pauseAction);
    // If it is not mapped to pause as well, the cancel button also has a function in fights.
    bool cancel = !toolkit.TookKeys() && input.Player().WentDown(cancelAction) &&
                  (pause || !(toolkit.IgnoresCancel() || toolkit.IgnoresController()));
    MobileCtrLib* controls = MobileCtrLib::Instance();
    const bool button = controls && std::exchange(controls->isPause, false);
    // Escape and the back key of phones are mapped to both. They go back if there is anything to go back to, and pause
    // otherwise.
    if (cancel && pause)
    {
        if (stepBack({.Cancel = true}))
            return;
        cancel = false;
    }
    if (cancel || pause || button)
        CloseCurrentMenu(cancel, pause, false);
    else if (input.WentDown(Key::F1) && app.Settings.Arguments.contains("debug"))
        DebugMenu->Show();
}

void GameUIRoot::OnLateFrame()
{
    App& app = App::Current();
    if (!TitleScreenUI->IsOpen() && !LoadingScreen->IsOpen() && !ChapterLoadingScreen->IsOpen() &&
        !MultiplayerConnectingScreen->IsOpen())
        app.Kept<FramePace>().NotePlay();
    PlayersHands& player = app.Kept<PlayersHands>();
    const Input& devices = app.Get<Input>();
    if (!devices.Touches().empty() || devices.MouseIsFinger)
        player.UsesFingers = true;
    else if (devices.AnyKeyWentDown() || devices.MouseMovement() != Vector2())
        player.UsesFingers = false;
    if (isCursorWanted())
        player.LastMenuAt = Time().UnscaledNow;

    InputManager* input = InputManager::Instance();
    Interface& toolkit = app.Get<Interface>();
    toolkit.PointerSelects = !GameModeManager::IsInLevelEditor();
    if (!input || !input->IsCursorEnabled() || ErrorWindow->IsActiveAndEnabled() ||
        (player.UsesFingers && !input->IsControllerActive()))
        return;
    auto takesPresses = [](const Object* element)
    {
        const Selectable* control = element ? element->Find<Selectable>() : Found<Selectable>();
        return control && control->IsInteractable();
    };
    const Object* selected = toolkit.Selected();
    const bool isWaiting =
        selected && !Cover::Covers(*selected) &&
        std::ranges::any_of(_openPanels, [&](const GamePanel* panel) { return panel->IsWaitingOn(*selected); });
    if (takesPresses(selected) || isWaiting)
        return;
    // Next to the editor's tools, keys have other meanings.
    const auto isMeant = [&](const Object& element)
    { return toolkit.PointerSelects || input->IsControllerActive() || element.FindAbove<Cover>(); };
    Object* best = input->GetCurrentControllerTarget();
    if (!takesPresses(best) || !isMeant(*best) || best->Find<Selectable>()->Navigation == NavigationMode::None)
        best = nullptr;
    for (bool mustBeFirst : {true, false})
        for (const Selectable* control : toolkit.Selectables())
            if (!best && (control->TakesFirstFocus || !mustBeFirst) && control->Navigation != NavigationMode::None &&
                control->IsInteractable() && isMeant(control->Self()))
                best = &control->Self();
    if (!best)
        return;
    input->SetControllerSelectTarget(best);
    toolkit.Offer(best);
}

// --- The way back ---

void GameUIRoot::CloseCurrentMenu(bool uiCancelDown, bool pauseDown, bool force)
{
    if (stepBack({.Cancel = uiCancelDown, .Pause = pauseDown, .Force = force}) || uiCancelDown)
        return;
    if (!GameModeManager::IsOnTitleScreen())
    {
        if (!_isEscMenuDisabled)
            EscMenu->Show();
    }
    else if (!pauseDown)
        TitleScreenUI->OnOptionsButtonClicked();
}

bool GameUIRoot::stepBack(const BackPress& press)
{
    if (closeDropdown() && press.Cancel)
        return true;
    if (PhotoManager* photos = PhotoManager::Instance(); photos && photos->IsInPhotoMode())
    {
        photos->TriggerPhotoModeOnOff(false);
        if (press.Pause && !photos->IsInPhotoMode()) // it cannot be left right after it was entered
            EscMenu->Show();
        return true;
    }
    // StepBack may open and close other panels.
    for (const Ref<GamePanel>& panel : std::vector(_openPanels) | std::views::reverse)
        if (!Cover::Covers(panel->Self()) && panel->StepBack(press))
            return true;
    return false;
}

/// Also returns true for a list that this very press has already closed.
bool GameUIRoot::closeDropdown()
{
    const Interface& toolkit = App::Current().Get<Interface>();
    const Object* selected = toolkit.Selected();
    if (ControllerDropdownItem* item =
            selected ? selected->Find<ControllerDropdownItem>() : Found<ControllerDropdownItem>())
        return item->CloseParentDropdown(), true;
    for (Selectable* control : toolkit.Selectables())
        if (auto* dropdown = control->As<Dropdown>(); dropdown && dropdown->Self().ChildNamed("Dropdown List"))
            return dropdown->Hide(), true;
    return false;
}

// --- The pointer ---

void GameUIRoot::CountPanel(GamePanel& panel, bool isOpen)
{
    std::erase(_openPanels, &panel);
    if (isOpen)
        _openPanels.insert(std::ranges::upper_bound(_openPanels, placeOf(panel.Self()), {},
                                                    [](const Ref<GamePanel>& open) { return placeOf(open->Self()); }),
                           panel);
    if (Self().IsActive()) // the scene may be ending
        RefreshCursorEnabled();
}

bool GameUIRoot::isCursorWanted() const
{
    return _isCursorEnabledLockedOn || GameModeManager::IsInLevelEditor() ||
           std::ranges::any_of(_openPanels, [](const Ref<GamePanel>& panel) { return panel->NeedsPointer(); });
}

void GameUIRoot::RefreshCursorEnabled()
{
    bool isShown = false;
    try
    {
        const PhotoManager* photos = PhotoManager::Instance();
        isShown = isCursorWanted() && !(photos && photos->IsInPhotoMode());
    }
    catch (const MissingReference&)
    {
        return TheLog().Message("we have nullpoint");
    }
    App& app = App::Current();
    if (InputManager* input = InputManager::Instance())
    {
        if (isShown && !input->IsCursorEnabled() && Time().UnscaledNow - app.Kept<PlayersHands>().LastMenuAt > 0.1)
            IgnorePressesOfFight();
        input->SetCursorEnabled(isShown);
    }
    else if (isShown) // the error window must be usable whatever has failed
        app.Get<Input>().Cursor = CursorMode::Shown;
}

void GameUIRoot::IgnorePressesOfFight()
{
    float ofController = 0;
    for (const GamePanel* panel : _openPanels)
        ofController = std::max(ofController, panel->ControllerSelectDelayTime);
    App::Current().Get<Interface>().IgnorePresses(surprise, ofController);
}

void GameUIRoot::SetCursorEnabledLockedOn(bool value)
{
    _isCursorEnabledLockedOn = value;
    RefreshCursorEnabled();
}

void GameUIRoot::TryToShowEscapeMenu()
{
    // Only this console requires the licence to be accepted, so it can be unread only there.
    const bool awaitsLicence = GameVersionManager::IsPS4Build() && !SettingsManager::Instance()->GetReadEULA();
    if (awaitsLicence || TitleScreenUI->IsActiveAndEnabled() || _isEscMenuDisabled)
        return;
    if (PhotoManager& photos = *PhotoManager::Instance(); photos.IsInPhotoMode())
        photos.TriggerPhotoModeOnOff(false);
    EscMenu->Show();
}

bool GameUIRoot::IsUpgradeOrEscapeMenuEnabled()
{
    const GameUIRoot* root = Instance();
    return root && (root->EscMenu->IsActiveAndEnabled() || root->UpgradeUI->IsActiveAndEnabled());
}

TutorialOverlay* GameUIRoot::OpenTutorial() const
{
    for (const Ref<GamePanel>& panel : _openPanels | std::views::reverse)
        if (auto* tutorial = panel->As<tarnwick::TutorialOverlay>())
            return tutorial;
    return nullptr;
}

void GameUIRoot::SetPlayerHUDVisible(bool visible)
{
    _isPlayerHUDWanted = visible;
    visible = visible && !isPlayerWatching() && !SettingsManager::Instance()->ShouldHideGameUI();
    if (visible)
    {
        EnergyUI->Show();
        CloneUI->Show();
    }
    else
    {
        EnergyUI->Hide();
        CloneUI->Hide();
    }
    CrosshairsUI->SetCanBeVisible(visible);
}

void GameUIRoot::ShowError(const std::string& errorMessage)
{
    if (ErrorWindow)
        ErrorWindow->Show(errorMessage);
}

void GameUIRoot::ShowCannotSave() { Start(showCannotSave()); }

Routine GameUIRoot::showCannotSave()
{
    CannotSaveNotice->SetActive(true);
    co_await RealSeconds(10);
    CannotSaveNotice->SetActive(false);
}

void GameUIRoot::ShowSaveIndicator(float duration)
{
    if (const GameUIRoot* root = Instance())
        root->SaveIndicator->Show(duration);
}

void GameUIRoot::HideSaveIndicator(float duration)
{
    if (const GameUIRoot* root = Instance())
        root->SaveIndicator->Hide(duration);
}

} // namespace tarnwick
