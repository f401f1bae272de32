#include "ui/settings/SettingsMenu.h"

#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/LocalizedTextField.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsData.h"
#include "core/settings/SettingsManager.h"
#include "core/util/StringUtils.h"
#include "engine/input/Window.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/session/Session.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/world/App.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "match/MultiplayerMatchManager.h"
#include "online/matchmaking/RegionPing.h"
#include "ui/GameUIRoot.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/match/EmoteSettingsUI.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsGroup.h"
#include "ui/settings/SettingsMenuTabButton.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
SettingsManager& settings() { return *SettingsManager::Instance(); }

void fillDropdown(Dropdown& dropdown, std::vector<DropdownOption> options, int value)
{
    dropdown.Options = std::move(options);
    dropdown.SetValue(value);
    dropdown.RefreshShownValue();
}

/// With an option for each of `all`; where `chosen` is none of them, the choice stays.
template <class List, class Value, class Name>
void fillDropdown(Dropdown& dropdown, const List& all, const Value& chosen, Name nameOf)
{
    std::vector<DropdownOption> options;
    for (const auto& each : all)
        options.push_back({.Text = nameOf(each)});
    const auto found = std::ranges::find(all, chosen);
    fillDropdown(dropdown, std::move(options),
                 found == all.end() ? dropdown.Value() : static_cast<int>(found - all.begin()));
}
} // namespace

void SettingsMenu::Describe(TypeOf<SettingsMenu>& type)
{
    using T = SettingsMenu;
    type.Field("RootContainer", &T::RootContainer);
    type.Field("TabButtons", &T::TabButtons);
    type.Field("LanguageTabButton", &T::LanguageTabButton);
    type.Field("ItemVisibilityController", &T::ItemVisibilityController);
    type.Field("TabNavigationSetter", &T::TabNavigationSetter);
    type.Field("SettingsGroups", &T::SettingsGroups);
    type.Field("MouseSensitivitySlider", &T::MouseSensitivitySlider);
    type.Field("ControllerSensitivitySlider", &T::ControllerSensitivitySlider);
    type.Field("GyroSensitivitySlider", &T::GyroSensitivitySlider);
    type.Field("InvertMouseToggle", &T::InvertMouseToggle);
    type.Field("InvertControllerToggle", &T::InvertControllerToggle);
    type.Field("InvertGyroToggle", &T::InvertGyroToggle);
    type.Field("EqualLookRatioToggle", &T::EqualLookRatioToggle);
    type.Field("GyroscopeWrokModeDropDown", &T::GyroscopeWrokModeDropDown);
    type.Field("ScreenResolutionDropDown", &T::ScreenResolutionDropDown);
    type.Field("QualityDropDown", &T::QualityDropDown);
    type.Field("FullScreenToggle", &T::FullScreenToggle);
    type.Field("VsyncOnToggle", &T::VsyncOnToggle);
    type.Field("HideGameUIToggle", &T::HideGameUIToggle);
    type.Field("SoundVolume", &T::SoundVolume);
    type.Field("MusicVolume", &T::MusicVolume);
    type.Field("CommentatorsVolume", &T::CommentatorsVolume);
    type.Field("SubtitlesToggle", &T::SubtitlesToggle);
    type.Field("MinWaitBetweenSoundTests", &T::MinWaitBetweenSoundTests);
    type.Field("StoryModeDifficultyDropDown", &T::StoryModeDifficultyDropDown);
    type.Field("WorkshopLevelPolicyDropdown", &T::WorkshopLevelPolicyDropdown);
    type.Field("GarbageSettingsDropdown", &T::GarbageSettingsDropdown);
    type.Field("PlayerPushesGarbageToggle", &T::PlayerPushesGarbageToggle);
    type.Field("DevIsLiveEnabledToggle", &T::DevIsLiveEnabledToggle);
    type.Field("MuteEmotesToggle", &T::MuteEmotesToggle);
    type.Field("AchievementsButton", &T::AchievementsButton);
    type.Field("RegionDropdown", &T::RegionDropdown);
    type.Field("MultiplayerCharacterModelDropdown", &T::MultiplayerCharacterModelDropdown);
    type.Field("MultiplayerFavoriteColorDropdown", &T::MultiplayerFavoriteColorDropdown);
    type.Field("VoiceChatToggle", &T::VoiceChatToggle);
    type.Field("RelayToggle", &T::RelayToggle);
    type.Field("MultiplayerCrossNetworkPlayToggle", &T::MultiplayerCrossNetworkPlayToggle);
    type.Field("MultiplayerCrossNetworkConsoleInfoLabel", &T::MultiplayerCrossNetworkConsoleInfoLabel);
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
    bindControls();
    // The list of resolutions names the window's size, which full screen or a pull at its corner changes.
    for (std::string_view event : {GlobalEvents::UILanguageChanged, GlobalEvents::ScreenDimensionsChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this, &SettingsMenu::populateSettings);
}

void SettingsMenu::Show()
{
    Self().SetActive(true);
    RootContainer->SetActive(true);
    populateSettings();
    SettingsMenuTabButton* tab = GetCurrentlySelectedTabButton();
    for (const Ref<SettingsMenuTabButton>& each : TabButtons)
        if (!tab && each->Self().IsActive())
            tab = each;
    ShowContentsForTab(*tab);
    focusSelectedTab();
    GameUIRoot::Instance()->RefreshCursorEnabled();
}

void SettingsMenu::populateSettings()
{
    if (!IsOpen())
        return;
    _hasPopulatedSettings = false;
    const SettingsManager& all = settings();
    auto range = [](Slider& slider, float least, float most) { slider.Minimum = least, slider.Maximum = most; };
    range(*MouseSensitivitySlider, all.MinMouseSensitivity, all.MaxMouseSensitivity);
    range(*ControllerSensitivitySlider, all.MinControllerSensitivity, all.MaxControllerSensitivity);
    range(*GyroSensitivitySlider, all.MinGyroSensitivity, all.MaxGyroSensitivity);
    MouseSensitivitySlider->SetValue(all.GetMouseSensitivity());
    ControllerSensitivitySlider->SetValue(all.GetControllerSensitivity());
    GyroSensitivitySlider->SetValue(all.GetGyroSensitivity());
    InvertMouseToggle->SetOn(all.GetInvertMouse());
    InvertControllerToggle->SetOn(all.GetInvertController());
    InvertGyroToggle->SetOn(all.IsGyroInverted());
    EqualLookRatioToggle->SetOn(all.GetEqualLookRatio());
    VsyncOnToggle->SetOn(all.GetVsyncOn());
    HideGameUIToggle->SetOn(all.ShouldHideGameUI());
    SoundVolume->SetValue(all.GetSoundVolume());
    MusicVolume->SetValue(all.GetMusicVolume());
    CommentatorsVolume->SetValue(all.GetCommentatorVolume());
    SubtitlesToggle->SetOn(all.ShouldShowSubtitles());
    PlayerPushesGarbageToggle->SetOn(all.GetPlayerPushesGarbage());
    DevIsLiveEnabledToggle->SetOn(all.AreDevLiveNotificationsEnabled());
    MuteEmotesToggle->SetOn(all.AreEmotesMuted());
    VoiceChatToggle->SetOn(all.IsVoiceChatEnabled());
    RelayToggle->SetOn(all.GetForceRelayConnection());
    fillDropdown(*GyroscopeWrokModeDropDown, all.GetGyroSensitivityOptions(),
                 static_cast<int>(all.GetGyroscopeWorkMode()));
    populatePicture();
    populateGame();
    populateMultiplayer();
    _lastSoundVolumeTime = Time().RealNow();
    _hasPopulatedSettings = true;
}

void SettingsMenu::populatePicture()
{
    const Window* window = App::Current().Find<Window>();
    const Screen& screen = App::Current().Kept<Screen>();
    const SettingsResolution present{screen.Width, screen.Height};
    auto& sizes = _uniqueResolutionOptions;
    sizes.clear();
    for (const Resolution& offered : window ? window->Resolutions() : std::vector<Resolution>())
        sizes.push_back({offered.Width, offered.Height});
    sizes.erase(std::unique(sizes.begin(), sizes.end()), sizes.end());
    if (std::ranges::find(sizes, present) == sizes.end()) // a window may have any
        sizes.push_back(present);
    fillDropdown(*ScreenResolutionDropDown, sizes, present, std::mem_fn(&SettingsResolution::Description));

    std::vector<DropdownOption> qualities;
    for (const QualityLevel& level : Renderer::QualityLevels())
        qualities.push_back({.Text = GameVersionManager::IsConsoleBuild() ? level.Name : Translated(level.Name)});
    const Renderer* renderer = App::Current().Find<Renderer>();
    fillDropdown(*QualityDropDown, qualities, renderer ? renderer->Quality() : settings().GetSavedQualityIndex());
    FullScreenToggle->SetOn(window && window->FullScreen());
}

void SettingsMenu::populateGame()
{
    const SettingsManager& all = settings();
    fillDropdown(*WorkshopLevelPolicyDropdown, workshopPolicies, all.GetWorkshopInEndlessPolicy(),
                 [](WorkshopinEndlessPolicy policy)
                 { return Translated(StringUtils::AddSpacesToCamelCasedString(EnumName(policy))); });
    fillDropdown(*StoryModeDifficultyDropDown, all.GetDifficultyOptions(), all.GetStoryDifficultyIndex());
    const bool hasChosen = App::Current().Preferences.Int(garbagePreference) != 0;
    fillDropdown(*GarbageSettingsDropdown,
                 LocalizationManager::Instance()->GetTranslatedOptionData(*GarbageSettingsDropdown),
                 static_cast<int>(hasChosen ? all.GetGarbageSettings() : GarbageSettings::RemoveAllGarbage));
}

void SettingsMenu::populateMultiplayer()
{
    const SettingsManager& all = settings();
    fillDropdown(*RegionDropdown, PreferredRegionUtils::GetAvailableRegions(), all.GetPreferredRegion(),
                 [](PreferredRegion region) { return std::string(EnumName(region)); });
    const MultiplayerCharacterCustomizationManager& looks = *MultiplayerCharacterCustomizationManager::Instance();
    fillDropdown(*MultiplayerCharacterModelDropdown, looks.GetCharacterModelDropdownOptions(),
                 looks.GetDropdownIndex());
    fillDropdown(*MultiplayerFavoriteColorDropdown, looks.GetColorDropdownOptions(), all.GetMultiplayerFavColorIndex());
    if (GameVersionManager::IsXboxOneBuild()) // its own settings decide
        return;
    MultiplayerCrossNetworkPlayToggle->Interactable = true;
    MultiplayerCrossNetworkConsoleInfoLabel->Self().SetActive(false);
    MultiplayerCrossNetworkPlayToggle->SetOn(all.GetCachedMultiplayerCrossNetworkPlayEnabled() ==
                                             CrossNetworkEnabledState::Enabled);
}

void SettingsMenu::Hide()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    if (DataRepository* store = DataRepository::Instance(); store && IsOpen())
    {
        store->SaveDataContainer();
        App::Current().FlushSaves();
    }
    Self().SetActive(false);
    root.ControlMapperUI->Close(true);
    root.RefreshCursorEnabled();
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
}

void SettingsMenu::OnResetGameDataClicked()
{
    GameFlowManager::Instance()->ResetMetagameProgress();
    Hide();
}

} // namespace tarnwick
