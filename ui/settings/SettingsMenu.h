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

/// A size of the picture that the player can choose.
struct SettingsResolution
{
    int Width = 0, Height = 0;

    std::string Description() const { return std::to_string(Width) + " x " + std::to_string(Height); }
    bool operator==(const SettingsResolution&) const = default;
};

/// The settings, on pages behind a bar of tabs. Each control mirrors one setting: all are filled when the panel opens,
/// which writes nothing, and each change is saved at once. `eachRow` in SettingsRows.cpp is the table of them.
class SettingsMenu : public GamePanel
{
public:
    /// Hidden while a screen is open that one of its buttons has led to.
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

    // Picture.
    Ref<Dropdown> ScreenResolutionDropDown, QualityDropDown;
    Ref<Toggle> FullScreenToggle, VsyncOnToggle, HideGameUIToggle;

    // Sound.
    Ref<Slider> SoundVolume, MusicVolume, CommentatorsVolume;
    Ref<Toggle> SubtitlesToggle;
    /// Real seconds between two samples of a volume.
    float MinWaitBetweenSoundTests = 0;

    // The game.
    Ref<Dropdown> StoryModeDifficultyDropDown, WorkshopLevelPolicyDropdown, GarbageSettingsDropdown;
    Ref<Toggle> PlayerPushesGarbageToggle, DevIsLiveEnabledToggle, MuteEmotesToggle;
    Ref<LocalizedTextField> AchievementsButton;
    /// Works where nobody plays anything but the story.
    Ref<Selectable> ResetProgressButton;

    // Playing with others.
    Ref<Dropdown> RegionDropdown, MultiplayerCharacterModelDropdown, MultiplayerFavoriteColorDropdown;
    Ref<Toggle> VoiceChatToggle, RelayToggle, MultiplayerCrossNetworkPlayToggle;
    Ref<Label> MultiplayerCrossNetworkConsoleInfoLabel;

    static void Describe(TypeOf<SettingsMenu>& type);

    void Show();
    void Hide() override;
    void ShowContentsForTab(SettingsMenuTabButton& tabButton);
    void ShowContentsForLanguageTab();
    /// May be none.
    SettingsMenuTabButton* GetCurrentlySelectedTabButton() const;

    void OnReturnToGameClicked() { Hide(); }
    void OnEditControlButtonClicked();
    void OnEmoteSettingsButtonClicked();
    void OnManageBlockedPlayersButtonClicked();
    void OnTwitchEnemyLimitButtonClicked();
    void OnAchievementsButtonPressed();
    void OnResetGameDataClicked();

    // The player has changed a control.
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
    // In the order of their lists.
    static constexpr std::array workshopPolicies{WorkshopinEndlessPolicy::BothWorkshopAndNormalLevels,
                                                 WorkshopinEndlessPolicy::OnlyWorkshop,
                                                 WorkshopinEndlessPolicy::NoWorkshop};

    /// Calls `row` for each control that mirrors a setting.
    template <class Row>
    static void eachRow(Row row);
    static void describeRows(TypeOf<SettingsMenu>& type);
    void bindRows();
    void populateSettings();
    // Fill controls that need more than a value.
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
    /// True at most once in `MinWaitBetweenSoundTests`.
    bool takeTurnForSoundTest();
    void focusSelectedTab();
    Routine hideInteractableContentUntilObjectHidden(Ref<Object> screen);

    std::vector<SettingsResolution> _uniqueResolutionOptions;
    double _lastSoundVolumeTime = 0;
    bool _hasPopulatedSettings = false;
    bool _hasMultiplayerCustomizationChanges = false;
};

} // namespace tarnwick
