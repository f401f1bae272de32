#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsData.h"
#include "core/settings/SettingsManager.h"
#include "engine/input/Window.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/world/App.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "online/matchmaking/RegionPing.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

// What a change of each control does.

namespace
{
SettingsManager& changed() { return *SettingsManager::Instance(); }
} // namespace

void SettingsMenu::bindControls()
{
    using T = SettingsMenu;
    // The changes that filling the controls makes are not the player's.
    auto bind = [this]<class Control, class Value>(const Ref<Control>& control, void (T::*handler)(Value))
    {
        control->Changed.Add({*this, [this, handler](Value value)
                              {
                                  if (_hasPopulatedSettings)
                                      (this->*handler)(value);
                              }});
    };
    bind(MouseSensitivitySlider, &T::OnMouseSensitivityValueChanged);
    bind(ControllerSensitivitySlider, &T::OnControllerSensitivityValueChanged);
    bind(GyroSensitivitySlider, &T::OnGyroSensitivityValueChanged);
    bind(InvertMouseToggle, &T::OnInvertMouseValueChanged);
    bind(InvertControllerToggle, &T::OnInvertControllerValueChanged);
    bind(InvertGyroToggle, &T::OnInvertGyroValueChanged);
    bind(EqualLookRatioToggle, &T::OnEqualLookRatioChanged);
    bind(GyroscopeWrokModeDropDown, &T::OnGyroscopeWrokModeDropDownValueChanged);
    bind(ScreenResolutionDropDown, &T::OnScreenResolutionChanged);
    bind(QualityDropDown, &T::OnQualityValueChanged);
    bind(FullScreenToggle, &T::OnFullScreenToggleChanged);
    bind(VsyncOnToggle, &T::OnVsyncValueChanged);
    bind(HideGameUIToggle, &T::OnHideGameUIToggleChanged);
    bind(SoundVolume, &T::OnSoundVolumeChanged);
    bind(MusicVolume, &T::OnMusicVolumeChanged);
    bind(CommentatorsVolume, &T::OnCommentatorsVolumeChanged);
    bind(SubtitlesToggle, &T::OnSubtitleValueChanged);
    bind(StoryModeDifficultyDropDown, &T::OnStoryDifficultyDropdownChanged);
    bind(WorkshopLevelPolicyDropdown, &T::OnWorkshopPolicyDropdownChanged);
    bind(GarbageSettingsDropdown, &T::OnGarbageSettingsDropdownChanged);
    bind(PlayerPushesGarbageToggle, &T::OnPlayerPushesGarbageToggleChanged);
    bind(DevIsLiveEnabledToggle, &T::OnDevLiveToggleChanged);
    bind(MuteEmotesToggle, &T::OnMuteEmotesToggleChanged);
    bind(RegionDropdown, &T::OnRegionDropdownChanged);
    bind(MultiplayerCharacterModelDropdown, &T::OnMultiplayerCharacterModelDropdownChanged);
    bind(MultiplayerFavoriteColorDropdown, &T::OnMultiplayerFavColorDropdownChanged);
    bind(VoiceChatToggle, &T::OnEnableVoiceChatValueChanged);
    bind(RelayToggle, &T::OnRelayToggleChanged);
    bind(MultiplayerCrossNetworkPlayToggle, &T::OnCrossNetworkPlayToggleChanged);
}

void SettingsMenu::OnMouseSensitivityValueChanged(float value) { changed().SetMouseSensitivity(value); }

void SettingsMenu::OnControllerSensitivityValueChanged(float value) { changed().SetControllerSensitivity(value); }

void SettingsMenu::OnGyroSensitivityValueChanged(float value) { changed().SetGyroSensitivity(value); }

void SettingsMenu::OnInvertMouseValueChanged(bool isOn) { changed().SetInvertMouse(isOn); }

void SettingsMenu::OnInvertControllerValueChanged(bool isOn) { changed().SetInvertController(isOn); }

void SettingsMenu::OnInvertGyroValueChanged(bool isOn) { changed().SetGyroInverted(isOn); }

void SettingsMenu::OnEqualLookRatioChanged(bool isOn) { changed().SetEqualLookRatio(isOn); }

void SettingsMenu::OnGyroscopeWrokModeDropDownValueChanged(int index)
{
    changed().SetGyroscopeWorkMode(static_cast<GyroscopeWorkMode>(index));
}

void SettingsMenu::OnScreenResolutionChanged(int index)
{
    const SettingsResolution& size = _uniqueResolutionOptions.at(static_cast<size_t>(index));
    changed().SetResolution(size.Width, size.Height);
}

void SettingsMenu::OnQualityValueChanged(int index) { changed().SetQuality(index); }

void SettingsMenu::OnFullScreenToggleChanged(bool isOn)
{
    if (Window* window = App::Current().Find<Window>())
        window->SetFullScreen(isOn);
}

void SettingsMenu::OnVsyncValueChanged(bool isOn) { changed().SetVsyncOn(isOn); }

void SettingsMenu::OnHideGameUIToggleChanged(bool isOn)
{
    changed().SetHideGameUI(isOn);
    GameUIRoot::Instance()->RefreshPlayerHUD();
}

void SettingsMenu::OnSoundVolumeChanged(float value)
{
    changed().SetSoundVolume(value);
    if (takeTurnForSoundTest())
        PlayMenuSound("SoundVolumeTest");
}

void SettingsMenu::OnMusicVolumeChanged(float value) { changed().SetMusicVolume(value); }

void SettingsMenu::OnCommentatorsVolumeChanged(float value)
{
    changed().SetCommentatorVolume(value);
    if (takeTurnForSoundTest())
        SpeechAudioManager::Instance()->PlayOneOffAudioClip("VolumeRobotHello", 0);
}

void SettingsMenu::OnSubtitleValueChanged(bool isOn) { changed().SetShouldShowSubtitles(isOn); }

void SettingsMenu::OnStoryDifficultyDropdownChanged(int index) { changed().SetStoryDifficultyIndex(index); }

void SettingsMenu::OnWorkshopPolicyDropdownChanged(int index)
{
    changed().SetWorkshopInEndlessPolicy(workshopPolicies.at(static_cast<size_t>(index)));
}

void SettingsMenu::OnGarbageSettingsDropdownChanged(int index)
{
    App::Current().Preferences.Set(garbagePreference, 1);
    changed().SetGarbageSettings(static_cast<GarbageSettings>(index));
}

void SettingsMenu::OnPlayerPushesGarbageToggleChanged(bool isOn)
{
    changed().SetPlayerPushesGarbage(isOn);
    DispatchEvent(GlobalEvents::PlayerPushesGarbageSettingChanged);
}

void SettingsMenu::OnDevLiveToggleChanged(bool isOn) { changed().SetDevLiveNotificationsEnabled(isOn); }

void SettingsMenu::OnMuteEmotesToggleChanged(bool isOn) { changed().SetMuteEmotes(isOn); }

void SettingsMenu::OnRegionDropdownChanged(int index)
{
    changed().SetPreferredRegion(PreferredRegionUtils::GetAvailableRegions().at(static_cast<size_t>(index)));
}

void SettingsMenu::OnMultiplayerCharacterModelDropdownChanged(int index)
{
    MultiplayerCharacterCustomizationManager::Instance()->SetCharacterModelIndexFromDropdownIndex(index);
    _hasMultiplayerCustomizationChanges = true;
}

void SettingsMenu::OnMultiplayerFavColorDropdownChanged(int index)
{
    changed().SetMultiplayerFavColorIndex(index);
    _hasMultiplayerCustomizationChanges = true;
}

void SettingsMenu::OnEnableVoiceChatValueChanged(bool isOn) { changed().SetVoiceChatEnabled(isOn); }

void SettingsMenu::OnRelayToggleChanged(bool isOn) { changed().SetForceRelayConnection(isOn); }

void SettingsMenu::OnCrossNetworkPlayToggleChanged(bool isOn) { changed().SetMultiplayerCrossNetworkPlayEnabled(isOn); }

bool SettingsMenu::takeTurnForSoundTest()
{
    const bool isDue = Time().RealNow() > _lastSoundVolumeTime + MinWaitBetweenSoundTests;
    if (isDue)
        _lastSoundVolumeTime = Time().RealNow();
    return isDue;
}

} // namespace tarnwick
