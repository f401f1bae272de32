#pragma once

#include "core/settings/SettingsManager.h"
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
class Slider;
class Toggle;

/// The settings, on pages behind a bar of tabs. Each control mirrors one setting: all are filled when the panel opens,
/// which writes nothing, and each change is saved at once. Which control stands for what is told in `bindControls`.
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

    void OnCreated() override;

private:
    void bindControls();
    /// Has a change of the control call `change`, unless the panel itself is filling it.
    template <class Control, class Change>
    void onChange(const Ref<Control>& control, Change change);
    /// For a control that shows a setting just as it is.
    template <class Control, class Value>
    void mirror(const Ref<Control>& control, Value (SettingsManager::*get)() const,
                void (SettingsManager::*set)(Value));

    void populateSettings();
    void populatePicture();
    void populateGame();
    void populateMultiplayer();
    /// True at most once in `MinWaitBetweenSoundTests`.
    bool takeTurnForSoundTest();
    void focusSelectedTab();
    Routine hideInteractableContentUntilObjectHidden(Ref<Object> screen);

    std::vector<std::function<void()>> _fillers;
    /// Width and height.
    std::vector<std::pair<int, int>> _uniqueResolutionOptions;
    double _lastSoundVolumeTime = 0;
    bool _hasPopulatedSettings = false;
    bool _hasMultiplayerCustomizationChanges = false;
};

} // namespace tarnwick
