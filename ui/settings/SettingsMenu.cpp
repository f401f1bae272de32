#include "ui/settings/SettingsMenu.h"

#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsData.h"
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
#include "presentation/SpeechAudioManager.h"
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

/// Set once the player has chosen for himself.
constexpr const char* garbagePreference = "GarbageSettingsDf";

// In the order of their lists.
constexpr std::array workshopPolicies{WorkshopinEndlessPolicy::BothWorkshopAndNormalLevels,
                                      WorkshopinEndlessPolicy::OnlyWorkshop, WorkshopinEndlessPolicy::NoWorkshop};
constexpr std::array regions{PreferredRegion::Auto,   PreferredRegion::Australia, PreferredRegion::Brazil,
                             PreferredRegion::EUWest, PreferredRegion::Japan,     PreferredRegion::Singapore,
                             PreferredRegion::USEast};

void setControl(Toggle& toggle, bool value) { toggle.SetOn(value); }
void setControl(Slider& slider, float value) { slider.SetValue(value); }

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
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::UILanguageChanged, this,
                                                     &SettingsMenu::populateSettings);
}

template <class Control, class Change>
void SettingsMenu::onChange(const Ref<Control>& control, Change change)
{
    control->Changed.Add({*this, [this, change](auto value)
                          {
                              if (_hasPopulatedSettings)
                                  change(value);
                          }});
}

template <class Control, class Value>
void SettingsMenu::mirror(const Ref<Control>& control, Value (SettingsManager::*get)() const,
                          void (SettingsManager::*set)(Value))
{
    _fillers.push_back([control, get] { setControl(*control, (settings().*get)()); });
    onChange(control, [set](Value value) { (settings().*set)(value); });
}

void SettingsMenu::bindControls()
{
    using S = SettingsManager;
    mirror(MouseSensitivitySlider, &S::GetMouseSensitivity, &S::SetMouseSensitivity);
    mirror(ControllerSensitivitySlider, &S::GetControllerSensitivity, &S::SetControllerSensitivity);
    mirror(GyroSensitivitySlider, &S::GetGyroSensitivity, &S::SetGyroSensitivity);
    mirror(InvertMouseToggle, &S::GetInvertMouse, &S::SetInvertMouse);
    mirror(InvertControllerToggle, &S::GetInvertController, &S::SetInvertController);
    mirror(InvertGyroToggle, &S::IsGyroInverted, &S::SetGyroInverted);
    mirror(EqualLookRatioToggle, &S::GetEqualLookRatio, &S::SetEqualLookRatio);
    onChange(GyroscopeWrokModeDropDown,
             [](int i) { settings().SetGyroscopeWorkMode(static_cast<GyroscopeWorkMode>(i)); });

    mirror(VsyncOnToggle, &S::GetVsyncOn, &S::SetVsyncOn);
    mirror(HideGameUIToggle, &S::ShouldHideGameUI, &S::SetHideGameUI);
    onChange(QualityDropDown, [](int i) { settings().SetQuality(i); });
    onChange(ScreenResolutionDropDown,
             [this](int i)
             {
                 const auto [width, height] = _uniqueResolutionOptions.at(static_cast<size_t>(i));
                 settings().SetResolution(width, height);
             });
    onChange(FullScreenToggle,
             [](bool isOn)
             {
                 if (Window* window = App::Current().Find<Window>())
                     window->SetFullScreen(isOn);
             });

    mirror(SoundVolume, &S::GetSoundVolume, &S::SetSoundVolume);
    mirror(MusicVolume, &S::GetMusicVolume, &S::SetMusicVolume);
    mirror(CommentatorsVolume, &S::GetCommentatorVolume, &S::SetCommentatorVolume);
    mirror(SubtitlesToggle, &S::ShouldShowSubtitles, &S::SetShouldShowSubtitles);
    onChange(SoundVolume,
             [this](float)
             {
                 if (takeTurnForSoundTest())
                     PlayMenuSound("SoundVolumeTest");
             });
    onChange(CommentatorsVolume,
             [this](float)
             {
                 if (takeTurnForSoundTest())
                     SpeechAudioManager::Instance()->PlayOneOffAudioClip("VolumeRobotHello", 0);
             });

    mirror(DevIsLiveEnabledToggle, &S::AreDevLiveNotificationsEnabled, &S::SetDevLiveNotificationsEnabled);
    mirror(MuteEmotesToggle, &S::AreEmotesMuted, &S::SetMuteEmotes);
    mirror(PlayerPushesGarbageToggle, &S::GetPlayerPushesGarbage, &S::SetPlayerPushesGarbage);
    onChange(PlayerPushesGarbageToggle, [](bool) { DispatchEvent(GlobalEvents::PlayerPushesGarbageSettingChanged); });
    onChange(StoryModeDifficultyDropDown, [](int i) { settings().SetStoryDifficultyIndex(i); });
    onChange(WorkshopLevelPolicyDropdown,
             [](int i) { settings().SetWorkshopInEndlessPolicy(workshopPolicies.at(static_cast<size_t>(i))); });
    onChange(GarbageSettingsDropdown,
             [](int i)
             {
                 App::Current().Preferences.Set(garbagePreference, 1);
                 settings().SetGarbageSettings(static_cast<GarbageSettings>(i));
             });

    mirror(VoiceChatToggle, &S::IsVoiceChatEnabled, &S::SetVoiceChatEnabled);
    mirror(RelayToggle, &S::GetForceRelayConnection, &S::SetForceRelayConnection);
    onChange(RegionDropdown, [](int i) { settings().SetPreferredRegion(regions.at(static_cast<size_t>(i))); });
    onChange(MultiplayerCrossNetworkPlayToggle,
             [](bool isOn) { settings().SetMultiplayerCrossNetworkPlayEnabled(isOn); });
    onChange(MultiplayerCharacterModelDropdown,
             [this](int i)
             {
                 MultiplayerCharacterCustomizationManager::Instance()->SetCharacterModelIndexFromDropdownIndex(i);
                 _hasMultiplayerCustomizationChanges = true;
             });
    onChange(MultiplayerFavoriteColorDropdown,
             [this](int i)
             {
                 settings().SetMultiplayerFavColorIndex(i);
                 _hasMultiplayerCustomizationChanges = true;
             });
}

bool SettingsMenu::takeTurnForSoundTest()
{
    const bool isDue = Time().RealNow() > _lastSoundVolumeTime + MinWaitBetweenSoundTests;
    if (isDue)
        _lastSoundVolumeTime = Time().RealNow();
    return isDue;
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
    for (const auto& fill : _fillers)
        fill();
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
    const std::pair present{screen.Width, screen.Height};
    auto& sizes = _uniqueResolutionOptions;
    sizes.clear();
    for (const Resolution& offered : window ? window->Resolutions() : std::vector<Resolution>())
        sizes.emplace_back(offered.Width, offered.Height);
    sizes.erase(std::unique(sizes.begin(), sizes.end()), sizes.end());
    if (std::ranges::find(sizes, present) == sizes.end()) // a window may have any
        sizes.push_back(present);
    fillDropdown(*ScreenResolutionDropDown, sizes, present,
                 [](std::pair<int, int> size)
                 { return std::to_string(size.first) + " x " + std::to_string(size.second); });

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
    fillDropdown(*RegionDropdown, regions, all.GetPreferredRegion(),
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
    if (IsOpen())
        App::Current().FlushSaves();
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
