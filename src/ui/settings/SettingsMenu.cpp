#include "ui/settings/SettingsMenu.h"

#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/LocalizedTextField.h"
#include "core/persistence/DataRepository.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/world/App.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/match/EmoteSettingsUI.h"
#include "ui/menus/MessageMenu.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsGroup.h"
#include "ui/settings/SettingsMenuTabButton.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void SettingsMenu::Describe(TypeOf<SettingsMenu>& type)
{
    using T = SettingsMenu;
    type.Field("RootContainer", &T::RootContainer);
    type.Field("TabButtons", &T::TabButtons);
    type.Field("LanguageTabButton", &T::LanguageTabButton);
    type.Field("ItemVisibilityController", &T::ItemVisibilityController);
    type.Field("TabNavigationSetter", &T::TabNavigationSetter);
    type.Field("SettingsGroups", &T::SettingsGroups);
    type.Field("MinWaitBetweenSoundTests", &T::MinWaitBetweenSoundTests);
    type.Field("DifficultyNotice", &T::DifficultyNotice);
    type.Field("AchievementsButton", &T::AchievementsButton);
    type.Field("ResetProgressButton", &T::ResetProgressButton);
    type.Field("MultiplayerCrossNetworkConsoleInfoLabel", &T::MultiplayerCrossNetworkConsoleInfoLabel);
    describeRows(type);
    type.Method("OnReturnToGameClicked", &T::OnReturnToGameClicked);
    type.Method("OnEditControlButtonClicked", &T::OnEditControlButtonClicked);
    type.Method("OnEmoteSettingsButtonClicked", &T::OnEmoteSettingsButtonClicked);
    type.Method("OnManageBlockedPlayersButtonClicked", &T::OnManageBlockedPlayersButtonClicked);
    type.Method("OnTwitchEnemyLimitButtonClicked", &T::OnTwitchEnemyLimitButtonClicked);
    type.Method("OnAchievementsButtonPressed", &T::OnAchievementsButtonPressed);
    type.Method("OnResetGameDataClicked", &T::OnResetGameDataClicked);
}

void SettingsMenu::OnCreated()
{
    ItemVisibilityController->SetVisibility();
    TabNavigationSetter->InitializeSetter();
    for (const Ref<SettingsGroup>& group : SettingsGroups)
        group->SetGroupNavigation();
    if (GameVersionManager::IsPS4Build())
        AchievementsButton->ChangeIDAndTryLocalize(LocalizedStrings::ID_TROPHIES_BUTTON);
    bindRows();
    // The list of resolutions contains the window's size, which changes with full screen or when the window is resized.
    for (Event<> event : {GlobalEvents::UILanguageChanged, GlobalEvents::ScreenDimensionsChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this, &SettingsMenu::populateSettings);
}

void SettingsMenu::Show()
{
    Self().SetActive(true);
    RootContainer->SetActive(true);
    populateSettings();
    ResetProgressButton->Interactable = GameModeManager::IsOnTitleScreen() || GameModeManager::Is(GameMode::Story);
    SettingsMenuTabButton* tab = GetCurrentlySelectedTabButton();
    for (const Ref<SettingsMenuTabButton>& each : TabButtons)
        if (!tab && each->Self().IsActive())
            tab = each;
    ShowContentsForTab(*tab);
    focusSelectedTab();
}

void SettingsMenu::Hide()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    if (DataRepository* store = DataRepository::Instance(); store && IsOpen())
    {
        store->SaveDataContainer();
        App::Current().FlushSavesSoon();
    }
    Self().SetActive(false);
    root.ControlMapperUI->Close(true);
    if (TheSession().IsClient() && std::exchange(_hasMultiplayerCustomizationChanges, false))
        MultiplayerMatchManager::Instance()->SendClientCharacterCustomizationEvent();
}

void SettingsMenu::ShowContentsForTab(SettingsMenuTabButton& tabButton)
{
    for (const Ref<SettingsMenuTabButton>& tab : TabButtons)
        if (tab.Get() != &tabButton)
        {
            tab->ContentToShow->SetActive(false);
            tab->SetSelected(false);
        }
    tabButton.ContentToShow->SetActive(true);
    tabButton.SetSelected(true);
}

void SettingsMenu::ShowContentsForLanguageTab()
{
    ShowContentsForTab(*LanguageTabButton);
    focusSelectedTab();
}

SettingsMenuTabButton* SettingsMenu::GetCurrentlySelectedTabButton() const
{
    const auto found = std::ranges::find_if(TabButtons, [](const auto& tab) { return tab->IsSelected(); });
    return found == TabButtons.end() ? nullptr : found->Get();
}

void SettingsMenu::focusSelectedTab()
{
    if (const SettingsMenuTabButton* tab = GetCurrentlySelectedTabButton())
        FocusOn(*tab);
}

Routine SettingsMenu::hideInteractableContentUntilObjectHidden(Ref<Object> screen)
{
    RootContainer->SetActive(false);
    co_await UntilInactive(screen);
    RootContainer->SetActive(true);
    focusSelectedTab();
}

void SettingsMenu::OnEditControlButtonClicked()
{
    ControlMapperUI& mapper = *GameUIRoot::Instance()->ControlMapperUI;
    mapper.Open();
    Start(hideInteractableContentUntilObjectHidden(mapper.Self()));
}

void SettingsMenu::OnEmoteSettingsButtonClicked()
{
    EmoteSettingsUI& emotes = *GameUIRoot::Instance()->EmoteSettingsUI;
    emotes.Show();
    Start(hideInteractableContentUntilObjectHidden(emotes.Self()));
}

void SettingsMenu::OnManageBlockedPlayersButtonClicked()
{
    BlockListSettingsUI& blocked = *GameUIRoot::Instance()->BlockListSettingsUI;
    blocked.Show();
    Start(hideInteractableContentUntilObjectHidden(blocked.Self()));
}

void SettingsMenu::OnTwitchEnemyLimitButtonClicked()
{
    TwitchEnemySettingsMenu& limits = *GameUIRoot::Instance()->TwitchEnemySettingsMenu;
    limits.Show();
}

void SettingsMenu::OnAchievementsButtonPressed()
{
    AchievementProgressUI& achievements = *GameUIRoot::Instance()->AchievementProgressUI;
    achievements.Show();
    Start(hideInteractableContentUntilObjectHidden(achievements.Self()));
}

void SettingsMenu::OnResetGameDataClicked()
{
    GameUIRoot::Instance()->MessageMenu->Show(
        {.Title = Translated("Are you sure?"),
         .Description = Translated("resetStoryQuestion"),
         .LeftButtonText = Translated("Yes"),
         .RightButtonText = Translated("No"),
         .ButtonLayout = MessageMenu::ButtonLayout::EnableDisableButtons,
         .OnButtonPressed = {*this, [this](MessageMenu::PressedButton answer)
                             {
                                 if (answer != MessageMenu::PressedButton::Enable)
                                     return;
                                 GameFlowManager::Instance()->ResetMetagameProgress();
                                 Hide();
                             }}});
}

} // namespace tarnwick
