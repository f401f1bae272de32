#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsData.h"
#include "core/settings/SettingsManager.h"
#include "core/util/StringUtils.h"
#include "engine/input/Window.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/world/App.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "online/matchmaking/RegionPing.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

/// Each row gives the control's name in the panel's file, its field, what the control shows, and what happens when the
/// player changes it. The third column is a method that returns the value, or one that fills the control itself.
/// Methods belong to the SettingsManager or to this class.
template <class Row>
void SettingsMenu::eachRow(Row row)
{
    using T = SettingsMenu;
    using S = SettingsManager;
    // clang-format off
    row("MouseSensitivitySlider", &T::MouseSensitivitySlider, &S::GetMouseSensitivity, &T::OnMouseSensitivityValueChanged);
    row("InvertMouseToggle", &T::InvertMouseToggle, &S::GetInvertMouse, &T::OnInvertMouseValueChanged);
    row("EqualLookRatioToggle", &T::EqualLookRatioToggle, &S::GetEqualLookRatio, &T::OnEqualLookRatioChanged);
    row("ControllerSensitivitySlider", &T::ControllerSensitivitySlider, &S::GetControllerSensitivity, &T::OnControllerSensitivityValueChanged);
    row("InvertControllerToggle", &T::InvertControllerToggle, &S::GetInvertController, &T::OnInvertControllerValueChanged);
    row("GyroscopeWrokModeDropDown", &T::GyroscopeWrokModeDropDown, &T::showGyroscopeModes, &T::OnGyroscopeWrokModeDropDownValueChanged);
    row("GyroSensitivitySlider", &T::GyroSensitivitySlider, &S::GetGyroSensitivity, &T::OnGyroSensitivityValueChanged);
    row("InvertGyroToggle", &T::InvertGyroToggle, &S::IsGyroInverted, &T::OnInvertGyroValueChanged);

    row("ScreenResolutionDropDown", &T::ScreenResolutionDropDown, &T::showResolutions, &T::OnScreenResolutionChanged);
    row("QualityDropDown", &T::QualityDropDown, &T::showQualities, &T::OnQualityValueChanged);
    row("FullScreenToggle", &T::FullScreenToggle, &T::isFullScreen, &T::OnFullScreenToggleChanged);
    row("VsyncOnToggle", &T::VsyncOnToggle, &S::GetVsyncOn, &T::OnVsyncValueChanged);
    row("HideGameUIToggle", &T::HideGameUIToggle, &S::ShouldHideGameUI, &T::OnHideGameUIToggleChanged);

    row("SoundVolume", &T::SoundVolume, &S::GetSoundVolume, &T::OnSoundVolumeChanged);
    row("MusicVolume", &T::MusicVolume, &S::GetMusicVolume, &T::OnMusicVolumeChanged);
    row("CommentatorsVolume", &T::CommentatorsVolume, &S::GetCommentatorVolume, &T::OnCommentatorsVolumeChanged);
    row("SubtitlesToggle", &T::SubtitlesToggle, &S::ShouldShowSubtitles, &T::OnSubtitleValueChanged);

    row("StoryModeDifficultyDropDown", &T::StoryModeDifficultyDropDown, &T::showDifficulties, &T::OnStoryDifficultyDropdownChanged);
    row("WorkshopLevelPolicyDropdown", &T::WorkshopLevelPolicyDropdown, &T::showWorkshopPolicies, &T::OnWorkshopPolicyDropdownChanged);
    row("GarbageSettingsDropdown", &T::GarbageSettingsDropdown, &T::showGarbageSettings, &T::OnGarbageSettingsDropdownChanged);
    row("PlayerPushesGarbageToggle", &T::PlayerPushesGarbageToggle, &S::GetPlayerPushesGarbage, &T::OnPlayerPushesGarbageToggleChanged);
    row("DevIsLiveEnabledToggle", &T::DevIsLiveEnabledToggle, &S::AreDevLiveNotificationsEnabled, &T::OnDevLiveToggleChanged);
    row("MuteEmotesToggle", &T::MuteEmotesToggle, &S::AreEmotesMuted, &T::OnMuteEmotesToggleChanged);

    row("RegionDropdown", &T::RegionDropdown, &T::showRegions, &T::OnRegionDropdownChanged);
    row("MultiplayerCharacterModelDropdown", &T::MultiplayerCharacterModelDropdown, &T::showCharacterModels, &T::OnMultiplayerCharacterModelDropdownChanged);
    row("MultiplayerFavoriteColorDropdown", &T::MultiplayerFavoriteColorDropdown, &T::showFavoriteColors, &T::OnMultiplayerFavColorDropdownChanged);
    row("VoiceChatToggle", &T::VoiceChatToggle, &S::IsVoiceChatEnabled, &T::OnEnableVoiceChatValueChanged);
    row("RelayToggle", &T::RelayToggle, &S::GetForceRelayConnection, &T::OnRelayToggleChanged);
    row("MultiplayerCrossNetworkPlayToggle", &T::MultiplayerCrossNetworkPlayToggle, &T::showCrossNetworkPlay, &T::OnCrossNetworkPlayToggleChanged);
    // clang-format on
}

namespace
{
SettingsManager& settings() { return *SettingsManager::Instance(); }

/// Calls the method on the object that has it: the menu or the SettingsManager.
template <class Method, class... Arguments>
decltype(auto) callRow(SettingsMenu& menu, Method method, Arguments&&... arguments)
{
    if constexpr (std::is_invocable_v<Method, SettingsManager&, Arguments...>)
        return std::invoke(method, settings(), std::forward<Arguments>(arguments)...);
    else
        return std::invoke(method, menu, std::forward<Arguments>(arguments)...);
}

void showValue(Toggle& toggle, bool isOn) { toggle.SetOn(isOn); }

void showValue(Slider& slider, float value) { slider.SetValue(value); }

void fillDropdown(Dropdown& dropdown, std::vector<DropdownOption> options, int value)
{
    dropdown.Options = std::move(options);
    dropdown.SetValue(value);
    dropdown.RefreshShownValue();
}

/// Adds an option for each element of `all`. If `chosen` is not among them, the selection does not change.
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

void SettingsMenu::describeRows(TypeOf<SettingsMenu>& type)
{
    eachRow([&](std::string_view name, auto field, auto /*shows*/, auto /*changes*/) { type.Field(name, field); });
}

void SettingsMenu::bindRows()
{
    eachRow(
        [this](const std::string& name, auto field, auto /*shows*/, auto changes)
        {
            const auto& control = this->*field;
            if (!control)
                throw MissingReference(("the settings have no control for " + name).c_str());
            control->Changed.Add({*this, [this, changes](auto value)
                                  {
                                      // Ignore the changes that come from filling the controls.
                                      if (_hasPopulatedSettings)
                                          callRow(*this, changes, value);
                                  }});
        });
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
    eachRow(
        [this](std::string_view /*name*/, auto field, auto shows, auto /*changes*/)
        {
            auto& control = *(this->*field);
            if constexpr (std::is_invocable_v<decltype(shows), SettingsMenu&, decltype(control)>)
                (this->*shows)(control);
            else
                showValue(control, callRow(*this, shows));
        });
    _lastSoundVolumeTime = Time().RealNow();
    _hasPopulatedSettings = true;
}

// Fill the drop-down lists and select the current option.

void SettingsMenu::showGyroscopeModes(Dropdown& dropdown)
{
    fillDropdown(dropdown, settings().GetGyroSensitivityOptions(), static_cast<int>(settings().GetGyroscopeWorkMode()));
}

void SettingsMenu::showResolutions(Dropdown& dropdown)
{
    const Window* window = App::Current().Find<Window>();
    const Screen& screen = App::Current().Kept<Screen>();
    const SettingsResolution present{screen.Width, screen.Height};
    auto& sizes = _uniqueResolutionOptions;
    sizes.clear();
    for (const Resolution& offered : window ? window->Resolutions() : std::vector<Resolution>())
        sizes.push_back({offered.Width, offered.Height});
    sizes.erase(std::unique(sizes.begin(), sizes.end()), sizes.end());
    if (std::ranges::find(sizes, present) == sizes.end()) // a window can have any size
        sizes.push_back(present);
    fillDropdown(dropdown, sizes, present, std::mem_fn(&SettingsResolution::Description));
}

void SettingsMenu::showQualities(Dropdown& dropdown)
{
    std::vector<DropdownOption> qualities;
    for (const QualityLevel& level : Renderer::QualityLevels())
        qualities.push_back({.Text = GameVersionManager::IsConsoleBuild() ? level.Name : Translated(level.Name)});
    const Renderer* renderer = App::Current().Find<Renderer>();
    fillDropdown(dropdown, qualities, renderer ? renderer->Quality() : settings().GetSavedQualityIndex());
}

void SettingsMenu::showDifficulties(Dropdown& dropdown)
{
    // Below the arena, the next level has already been built.
    DifficultyNotice->ChangeIDAndTryLocalize(!GameModeManager::Is(GameMode::Story) ? "difficultyOnlyInStory"
                                             : GameFlowManager::Instance()->HasRoundStarted()
                                                 ? "difficultyNotice"
                                                 : "difficultyNoticeBelow");
    fillDropdown(dropdown, settings().GetDifficultyOptions(), settings().GetStoryDifficultyIndex());
}

void SettingsMenu::showWorkshopPolicies(Dropdown& dropdown)
{
    fillDropdown(dropdown, workshopPolicies, settings().GetWorkshopInEndlessPolicy(),
                 [](WorkshopinEndlessPolicy policy)
                 { return Translated(StringUtils::AddSpacesToCamelCasedString(EnumName(policy))); });
}

void SettingsMenu::showGarbageSettings(Dropdown& dropdown)
{
    fillDropdown(dropdown, LocalizationManager::Instance()->GetTranslatedOptionData(dropdown),
                 static_cast<int>(settings().GetGarbageSettings()));
}

void SettingsMenu::showRegions(Dropdown& dropdown)
{
    fillDropdown(dropdown, PreferredRegionUtils::GetAvailableRegions(), settings().GetPreferredRegion(),
                 [](PreferredRegion region) { return std::string(EnumName(region)); });
}

void SettingsMenu::showCharacterModels(Dropdown& dropdown)
{
    const MultiplayerCharacterCustomizationManager& looks = *MultiplayerCharacterCustomizationManager::Instance();
    fillDropdown(dropdown, looks.GetCharacterModelDropdownOptions(), looks.GetDropdownIndex());
}

void SettingsMenu::showFavoriteColors(Dropdown& dropdown)
{
    const MultiplayerCharacterCustomizationManager& looks = *MultiplayerCharacterCustomizationManager::Instance();
    fillDropdown(dropdown, looks.GetColorDropdownOptions(), settings().GetMultiplayerFavColorIndex());
}

void SettingsMenu::showCrossNetworkPlay(Toggle& toggle)
{
    if (GameVersionManager::IsXboxOneBuild()) // the console's own settings decide
        return;
    toggle.Interactable = true;
    MultiplayerCrossNetworkConsoleInfoLabel->Self().SetActive(false);
    toggle.SetOn(settings().GetCachedMultiplayerCrossNetworkPlayEnabled() == CrossNetworkEnabledState::Enabled);
}

bool SettingsMenu::isFullScreen() const
{
    const Window* window = App::Current().Find<Window>();
    return window && window->FullScreen();
}

// Apply the player's changes.

void SettingsMenu::OnMouseSensitivityValueChanged(float value) { settings().SetMouseSensitivity(value); }

void SettingsMenu::OnControllerSensitivityValueChanged(float value) { settings().SetControllerSensitivity(value); }

void SettingsMenu::OnGyroSensitivityValueChanged(float value) { settings().SetGyroSensitivity(value); }

void SettingsMenu::OnInvertMouseValueChanged(bool isOn) { settings().SetInvertMouse(isOn); }

void SettingsMenu::OnInvertControllerValueChanged(bool isOn) { settings().SetInvertController(isOn); }

void SettingsMenu::OnInvertGyroValueChanged(bool isOn) { settings().SetGyroInverted(isOn); }

void SettingsMenu::OnEqualLookRatioChanged(bool isOn) { settings().SetEqualLookRatio(isOn); }

void SettingsMenu::OnGyroscopeWrokModeDropDownValueChanged(int index)
{
    settings().SetGyroscopeWorkMode(static_cast<GyroscopeWorkMode>(index));
}

void SettingsMenu::OnScreenResolutionChanged(int index)
{
    const SettingsResolution& size = _uniqueResolutionOptions.at(static_cast<size_t>(index));
    settings().SetResolution(size.Width, size.Height);
}

void SettingsMenu::OnQualityValueChanged(int index) { settings().SetQuality(index); }

void SettingsMenu::OnFullScreenToggleChanged(bool isOn)
{
    if (Window* window = App::Current().Find<Window>())
        window->SetFullScreen(isOn);
    populateSettings(); // other resolutions can be on offer now, even if the size is the same
}

void SettingsMenu::OnVsyncValueChanged(bool isOn) { settings().SetVsyncOn(isOn); }

void SettingsMenu::OnHideGameUIToggleChanged(bool isOn)
{
    settings().SetHideGameUI(isOn);
    GameUIRoot::Instance()->RefreshPlayerHUD();
}

void SettingsMenu::OnSoundVolumeChanged(float value)
{
    settings().SetSoundVolume(value);
    if (takeTurnForSoundTest())
        PlayMenuSound("SoundVolumeTest");
}

void SettingsMenu::OnMusicVolumeChanged(float value) { settings().SetMusicVolume(value); }

void SettingsMenu::OnCommentatorsVolumeChanged(float value)
{
    settings().SetCommentatorVolume(value);
    if (takeTurnForSoundTest())
        SpeechAudioManager::Instance()->PlayOneOffAudioClip("VolumeRobotHello", 0);
}

void SettingsMenu::OnSubtitleValueChanged(bool isOn) { settings().SetShouldShowSubtitles(isOn); }

void SettingsMenu::OnStoryDifficultyDropdownChanged(int index) { settings().SetStoryDifficultyIndex(index); }

void SettingsMenu::OnWorkshopPolicyDropdownChanged(int index)
{
    settings().SetWorkshopInEndlessPolicy(workshopPolicies.at(static_cast<size_t>(index)));
}

void SettingsMenu::OnGarbageSettingsDropdownChanged(int index)
{
    settings().SetGarbageSettings(static_cast<GarbageSettings>(index));
}

void SettingsMenu::OnPlayerPushesGarbageToggleChanged(bool isOn)
{
    settings().SetPlayerPushesGarbage(isOn);
    DispatchEvent(GlobalEvents::PlayerPushesGarbageSettingChanged);
}

void SettingsMenu::OnDevLiveToggleChanged(bool isOn) { settings().SetDevLiveNotificationsEnabled(isOn); }

void SettingsMenu::OnMuteEmotesToggleChanged(bool isOn) { settings().SetMuteEmotes(isOn); }

void SettingsMenu::OnRegionDropdownChanged(int index)
{
    settings().SetPreferredRegion(PreferredRegionUtils::GetAvailableRegions().at(static_cast<size_t>(index)));
}

void SettingsMenu::OnMultiplayerCharacterModelDropdownChanged(int index)
{
    MultiplayerCharacterCustomizationManager::Instance()->SetCharacterModelIndexFromDropdownIndex(index);
    _hasMultiplayerCustomizationChanges = true;
}

void SettingsMenu::OnMultiplayerFavColorDropdownChanged(int index)
{
    settings().SetMultiplayerFavColorIndex(index);
    _hasMultiplayerCustomizationChanges = true;
}

void SettingsMenu::OnEnableVoiceChatValueChanged(bool isOn) { settings().SetVoiceChatEnabled(isOn); }

void SettingsMenu::OnRelayToggleChanged(bool isOn) { settings().SetForceRelayConnection(isOn); }

void SettingsMenu::OnCrossNetworkPlayToggleChanged(bool isOn)
{
    settings().SetMultiplayerCrossNetworkPlayEnabled(isOn);
}

bool SettingsMenu::takeTurnForSoundTest()
{
    const bool isDue = Time().RealNow() > _lastSoundVolumeTime + MinWaitBetweenSoundTests;
    if (isDue)
        _lastSoundVolumeTime = Time().RealNow();
    return isDue;
}

} // namespace tarnwick
