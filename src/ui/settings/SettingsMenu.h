#pragma once

#include "core/settings/SettingsData.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Label;
class LocalizedTextField;
class SettingsControllerTabNavigationSetter;
class SettingsGroup;
class SettingsItemsVisibilityController;
class SettingsMenuTabButton;
class Selectable;
class Slider;
class Toggle;

/// A screen resolution that the player can choose.
struct SettingsResolution
{
    int Width = 0, Height = 0;

    std::string Description() const { return std::to_string(Width) + " x " + std::to_string(Height); }
    bool operator==(const SettingsResolution&) const = default;
};

/// The settings, on pages that are selected by a row of tabs. Each control mirrors one setting. All controls are filled
/// when the panel opens, which saves nothing; each later change is saved at once. `eachRow` in SettingsRows.cpp is the
/// table of controls.
class SettingsMenu : public GamePanel
{
public:
    /// Hidden while another screen that was opened from here is showing.
    Ref<Object> RootContainer;
    std::vector<Ref<SettingsMenuTabButton>> TabButtons;
    Ref<SettingsMenuTabButton> LanguageTabButton;
    Ref<SettingsItemsVisibilityController> ItemVisibilityController;
    Ref<SettingsControllerTabNavigationSetter> TabNavigationSetter;
    std::vector<Ref<SettingsGroup>> SettingsGroups;

    // Controls.
    Ref<Slider> MouseSensitivitySlider, ControllerSensitivitySlider, GyroSensitivitySlider;
    Ref<Toggle> InvertMouseToggle, InvertControllerToggle, InvertGyroToggle, EqualLookRatioToggle;
    Ref<Dropdown> GyroscopeWrokModeDropDown;

    // Graphics.
    Ref<Dropdown> ScreenResolutionDropDown, QualityDropDown;
    Ref<Toggle> FullScreenToggle, VsyncOnToggle, HideGameUIToggle;

    // Sound.
    Ref<Slider> SoundVolume, MusicVolume, CommentatorsVolume;
    Ref<Toggle> SubtitlesToggle;
    /// Minimum number of real seconds between two sound samples while a volume is being changed.
    float MinWaitBetweenSoundTests = 0;

    // Gameplay.
    Ref<Dropdown> StoryModeDifficultyDropDown, WorkshopLevelPolicyDropdown, GarbageSettingsDropdown;
    /// Outside the story, it says that the difficulty is only for the story. In the story, it says from when on a
    /// change counts, because robots that are already waiting or fighting stay as they are.
    Ref<LocalizedTextField> DifficultyNotice;
    Ref<Toggle> PlayerPushesGarbageToggle, DevIsLiveEnabledToggle, MuteEmotesToggle;
    Ref<LocalizedTextField> AchievementsButton;
    /// Enabled only on the title screen and in the story.
    Ref<Selectable> ResetProgressButton;

    // Multiplayer.
    Ref<Dropdown> RegionDropdown, MultiplayerCharacterModelDropdown, MultiplayerFavoriteColorDropdown;
    Ref<Toggle> VoiceChatToggle, RelayToggle, MultiplayerCrossNetworkPlayToggle;
    Ref<Label> MultiplayerCrossNetworkConsoleInfoLabel;

    static void Describe(TypeOf<SettingsMenu>& type);

    void Show();
    void Hide() override;
    void ShowContentsForTab(SettingsMenuTabButton& tabButton);
    void ShowContentsForLanguageTab();
    /// May be null.
    SettingsMenuTabButton* GetCurrentlySelectedTabButton() const;

    void OnReturnToGameClicked() { Hide(); }
    void OnEditControlButtonClicked();
    void OnEmoteSettingsButtonClicked();
    void OnManageBlockedPlayersButtonClicked();
    void OnTwitchEnemyLimitButtonClicked();
    void OnAchievementsButtonPressed();
    void OnResetGameDataClicked();

    // Called when the player changes a control.
    void OnMouseSensitivityValueChanged(float value);
    void OnControllerSensitivityValueChanged(float value);
    void OnGyroSensitivityValueChanged(float value);
    void OnInvertMouseValueChanged(bool isOn);
    void OnInvertControllerValueChanged(bool isOn);
    void OnInvertGyroValueChanged(bool isOn);
    void OnEqualLookRatioChanged(bool isOn);
    void OnGyroscopeWrokModeDropDownValueChanged(int index);
    void OnScreenResolutionChanged(int index);
    void OnQualityValueChanged(int index);
    void OnFullScreenToggleChanged(bool isOn);
    void OnVsyncValueChanged(bool isOn);
    void OnHideGameUIToggleChanged(bool isOn);
    void OnSoundVolumeChanged(float value);
    void OnMusicVolumeChanged(float value);
    void OnCommentatorsVolumeChanged(float value);
    void OnSubtitleValueChanged(bool isOn);
    void OnStoryDifficultyDropdownChanged(int index);
    void OnWorkshopPolicyDropdownChanged(int index);
    void OnGarbageSettingsDropdownChanged(int index);
    void OnPlayerPushesGarbageToggleChanged(bool isOn);
    void OnDevLiveToggleChanged(bool isOn);
    void OnMuteEmotesToggleChanged(bool isOn);
    void OnRegionDropdownChanged(int index);
    void OnMultiplayerCharacterModelDropdownChanged(int index);
    void OnMultiplayerFavColorDropdownChanged(int index);
    void OnEnableVoiceChatValueChanged(bool isOn);
    void OnRelayToggleChanged(bool isOn);
    void OnCrossNetworkPlayToggleChanged(bool isOn);

    void OnCreated() override;

private:
    // In the order of the drop-down lists.
    static constexpr std::array workshopPolicies{WorkshopinEndlessPolicy::BothWorkshopAndNormalLevels,
                                                 WorkshopinEndlessPolicy::OnlyWorkshop,
                                                 WorkshopinEndlessPolicy::NoWorkshop};

    /// Calls `row` for each control that mirrors a setting.
    template <class Row>
    static void eachRow(Row row);
    static void describeRows(TypeOf<SettingsMenu>& type);
    void bindRows();
    void populateSettings();
    // Fill the controls that need more than a value.
    void showGyroscopeModes(Dropdown& dropdown);
    void showResolutions(Dropdown& dropdown);
    void showQualities(Dropdown& dropdown);
    void showDifficulties(Dropdown& dropdown);
    void showWorkshopPolicies(Dropdown& dropdown);
    void showGarbageSettings(Dropdown& dropdown);
    void showRegions(Dropdown& dropdown);
    void showCharacterModels(Dropdown& dropdown);
    void showFavoriteColors(Dropdown& dropdown);
    void showCrossNetworkPlay(Toggle& toggle);
    bool isFullScreen() const;
    /// True at most once per `MinWaitBetweenSoundTests`.
    bool takeTurnForSoundTest();
    void focusSelectedTab();
    Routine hideInteractableContentUntilObjectHidden(Ref<Object> screen);

    std::vector<SettingsResolution> _uniqueResolutionOptions;
    double _lastSoundVolumeTime = 0;
    bool _hasPopulatedSettings = false;
    bool _hasMultiplayerCustomizationChanges = false;
};

} // namespace tarnwick
