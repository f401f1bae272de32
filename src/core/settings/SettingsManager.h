#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyLevel.h"
#include "core/settings/SettingsData.h"
#include <future>

namespace tarnwick
{

struct DropdownOption;

/// Manages the player's settings, with a getter and a setter for each. Every change is saved immediately. If other code
/// must react to a change at once, an event follows.
///
/// The public fields, which are set in data, hold the defaults for a new player and the ranges of the sliders on the
/// settings screen.
class SettingsManager : public Singleton<SettingsManager>
{
public:
    /// The current version of the record.
    static constexpr int MaxMigratedUpTo = 14;

    float MinMouseSensitivity = 0, MaxMouseSensitivity = 0, DefaultMouseSensitivity = 0;
    float MinControllerSensitivity = 0, MaxControllerSensitivity = 0, DefaultControllerSensitivity = 0;
    float MinGyroSensitivity = 0, MaxGyroSensitivity = 0, DefaultGyroSensitivity = 0;
    bool DefaultInvertMouse = false, DefaultEqualLookRatio = false, DefaultInvertController = false;
    bool DefaultSubtitles = false, DefaultVoiceChat = false;
    CrossNetworkEnabledState DefaultCrossNetworkPlayEnabled = CrossNetworkEnabledState::Uninitialized;
    float DefaultSoundVolume = 0, DefaultMusicVolume = 0, DefaultCommentatorVolume = 0;
    // For enemies that are not in the record's lists.
    int DefaultMaxTwitchSpawnsPerEnemyType = 0;
    DifficultyTier DefaultMinTierForTwitchSpawnPerEnemyType = DifficultyTier::None;
    WorkshopinEndlessPolicy DefaultWorkshopinEndlessPolicy = WorkshopinEndlessPolicy::OnlyWorkshop;
    int DefaultMaxTwitchEnemiesPerPlayerPerRound = 0;
    int DefaultTwitchSpawnsAddedPerDifficultyTier = 0, DefaultTwitchSpawnsStartNumber = 0;

    static void Describe(TypeOf<SettingsManager>& type);

    /// Loads the record, or creates a new one, and applies it. Before that, the getters return the values of an empty
    /// record.
    void Initialize();
    /// True if the settings were loaded from a file.
    bool HadSettingsDataSaved() const { return _hadSettingsDataSaved; }

    // Look and aim.
    float GetMouseSensitivity() const { return _data.MouseSensitivity; }
    void SetMouseSensitivity(float value) { set(_data.MouseSensitivity, value); }
    float GetControllerSensitivity() const { return _data.ControllerSensitivity; }
    void SetControllerSensitivity(float value) { set(_data.ControllerSensitivity, value); }
    bool GetInvertMouse() const { return _data.InvertMouse; }
    void SetInvertMouse(bool value) { set(_data.InvertMouse, value); }
    /// True if looking up and down is as fast as looking sideways.
    bool GetEqualLookRatio() const { return _data.EqualLookRatio; }
    /// On foot, robots look up and down more slowly than to the sides. This factor makes both equal, if the player
    /// wants that.
    float GetVerticalLookFactor() const { return _data.EqualLookRatio ? 4 / 1.4f : 1; }
    void SetEqualLookRatio(bool value) { set(_data.EqualLookRatio, value); }
    bool GetInvertController() const { return _data.InvertController; }
    void SetInvertController(bool value) { set(_data.InvertController, value); }
    GyroscopeWorkMode GetGyroscopeWorkMode() const { return _data.GyroscopeWorkMode; }
    void SetGyroscopeWorkMode(GyroscopeWorkMode value) { set(_data.GyroscopeWorkMode, value); }
    std::vector<DropdownOption> GetGyroSensitivityOptions() const;
    bool IsGyroInverted() const { return _data.IsGyroInverted; }
    void SetGyroInverted(bool value) { set(_data.IsGyroInverted, value); }
    float GetGyroSensitivity() const { return _data.GyroSensitivity; }
    void SetGyroSensitivity(float value) { set(_data.GyroSensitivity, value); }
    std::shared_ptr<ControllerConfig> GetControllerConfig() const { return _data.ControllerConfig; }
    void SetControllerConfig(std::shared_ptr<ControllerConfig> controllerConfig)
    {
        set(_data.ControllerConfig, std::move(controllerConfig));
    }

    // Graphics.
    bool ShouldHideGameUI() const { return _data.HideGameUI; }
    void SetHideGameUI(bool value) { set(_data.HideGameUI, value); }
    bool GetVsyncOn() const { return _data.VsyncOn; }
    void SetVsyncOn(bool value);
    /// An index into Renderer::QualityLevels. If the saved name is not one of them, it is the last.
    int GetSavedQualityIndex() const;
    void SetQuality(int qualityIndex);
    /// Sets the values that this console requires for every player.
    void SetSwitchHardcodedSettings();
    /// In pixels, for the window or the full screen. Not saved.
    void SetResolution(int width, int height);

    // Sound. Changing a volume dispatches "SoundVolumeChanged", "MusicVolumeChanged" or "CommentatorVolumeChanged".
    float GetSoundVolume() const { return _data.SoundVolume; }
    void SetSoundVolume(float value);
    float GetMusicVolume() const { return _data.MusicVolume; }
    void SetMusicVolume(float value);
    float GetCommentatorVolume() const { return _data.CommentatorVolume; }
    void SetCommentatorVolume(float value);
    bool ShouldShowSubtitles() const { return _data.ShowSubtitles; }
    void SetShouldShowSubtitles(bool value) { set(_data.ShowSubtitles, value); }
    bool IsVoiceChatEnabled() const { return _data.VoiceChat; }
    void SetVoiceChatEnabled(bool value) { set(_data.VoiceChat, value); }

    // The player's appearance and voice in multiplayer.
    int GetEmoteVoiceID() const { return _data.EmoteVoiceID; }
    void SetEmoteVoiceID(int value) { set(_data.EmoteVoiceID, value); }
    float GetEmotePitchAdjustment() const { return _data.EmotePitchAdjustment; }
    void SetEmotePitchAdjustment(float value) { set(_data.EmotePitchAdjustment, value); }
    std::vector<std::string> GetSelectedEmoteIDs() const
    {
        return _data.SelectedEmotes.value_or(std::vector<std::string>());
    }
    void SetSelectedEmoteIDs(const std::vector<std::string>& selectedEmotes)
    {
        set(_data.SelectedEmotes, selectedEmotes);
    }
    int GetMultiplayerCharacterModelIndex() const { return _data.MultiplayerCharacterModelIndex; }
    void SetMultiplayerCharacterModelIndex(int value) { set(_data.MultiplayerCharacterModelIndex, value); }
    int GetMultiplayerFavColorIndex() const { return _data.MultiplayerFavColorIndex; }
    void SetMultiplayerFavColorIndex(int index) { set(_data.MultiplayerFavColorIndex, index); }
    /// Playing with people on other platforms.
    CrossNetworkEnabledState GetCachedMultiplayerCrossNetworkPlayEnabled() const;
    /// For platforms where the answer takes a while.
    void
    GetMultiplayerCrossNetworkPlayEnabled(const std::function<void(CrossNetworkEnabledState)>& resultCallback) const
    {
        resultCallback(GetCachedMultiplayerCrossNetworkPlayEnabled());
    }
    /// The same as a future.
    std::future<CrossNetworkEnabledState> GetMultiplayerCrossNetworkPlayEnabledAsync() const;
    void SetMultiplayerCrossNetworkPlayEnabled(bool enabled);
    PreferredRegion GetPreferredRegion() const { return _data.PreferredRegion; }
    void SetPreferredRegion(PreferredRegion region) { set(_data.PreferredRegion, region); }
    /// Only effective on the experimental branch.
    bool GetForceRelayConnection() const;
    void SetForceRelayConnection(bool value) { set(_data.ForceRelayConnection, value); }
    bool GetCustomCoopChallengesUseFriendlyFire() const { return _data.CustomCoopChallengesUseFriendlyFire; }
    void SetCustomCoopChallengesUseFriendlyFire(bool value) { set(_data.CustomCoopChallengesUseFriendlyFire, value); }

    // Gameplay.
    int GetStoryDifficultyIndex() const { return _data.StoryDifficultyIndex; }
    DifficultyLevel GetStoryDifficultyLevel() const { return static_cast<DifficultyLevel>(_data.StoryDifficultyIndex); }
    /// In English, for example "Normal".
    std::string GetStoryDifficultyString() const;
    void SetStoryDifficultyIndex(int index) { set(_data.StoryDifficultyIndex, index); }
    std::vector<DropdownOption> GetDifficultyOptions() const;
    WorkshopinEndlessPolicy GetWorkshopInEndlessPolicy() const { return _data.WorkshopInEndlessPolicy; }
    void SetWorkshopInEndlessPolicy(WorkshopinEndlessPolicy workshopPolicy)
    {
        set(_data.WorkshopInEndlessPolicy, workshopPolicy);
    }
    bool SupportsWorkshopLevelsInEndlessMode() const
    {
        return _data.WorkshopInEndlessPolicy != WorkshopinEndlessPolicy::NoWorkshop;
    }
    GarbageSettings GetGarbageSettings() const { return _data.GarbageSettings; }
    void SetGarbageSettings(GarbageSettings garbageSetting) { set(_data.GarbageSettings, garbageSetting); }
    bool GetPlayerPushesGarbage() const { return _data.PlayerPushesGarbage; }
    void SetPlayerPushesGarbage(bool value) { set(_data.PlayerPushesGarbage, value); }

    // Games with viewers, who can spawn enemies. The ids are the enemies' spawn ids.
    int GetMaxNumTwitchEnemiesPerRound(const std::string& enemySpawnID) const;
    void SetMaxNumTwitchEnemiesPerRound(const std::string& enemySpawnID, int value);
    DifficultyTier GetMinTierForTwitchEnemy(const std::string& enemySpawnID) const;
    void SetMinTierForTwitchEnemy(const std::string& enemySpawnID, DifficultyTier value);
    int GetTwitchSpawnsAddedPerDifficultyPerTier() const { return _data.TwitchSpawnsAddedPerDifficultyTier; }
    void SetTwitchSpawnsAddedPerDifficultyTier(int value) { set(_data.TwitchSpawnsAddedPerDifficultyTier, value); }
    int GetTwitchSpawnsStartNumber() const { return _data.TwitchSpawnsStartNumber; }
    void SetTwitchSpawnsStartNumber(int value) { set(_data.TwitchSpawnsStartNumber, value); }
    bool AreDevLiveNotificationsEnabled() const { return !_data.DisableDevLiveNotifications; }
    /// Dispatches "DevIsLiveSettingChanged".
    void SetDevLiveNotificationsEnabled(bool enabled);
    bool AreEmotesMuted() const { return _data.MuteTwitchEmotes; }
    void SetMuteEmotes(bool mute) { set(_data.MuteTwitchEmotes, mute); }

    // The language. To switch it, call LocalizationManager::SetCurrentLanguage.
    std::string GetCurrentLanguageID() const;
    void SetCurrentLanguageID(const std::string& languageID) { set(_data.UILanguageID, languageID); }
    std::string GetLastLanguageID() const { return _data.LastUILanguageID.value_or(""); }
    void SetLastLanguageID(const std::string& languageID) { set(_data.LastUILanguageID, languageID); }

    // What the player has already seen or done.
    bool HasSentFeedback() const { return _data.HasSentFeedback; }
    void SetHasSentFeedback() { set(_data.HasSentFeedback, true); }
    bool HasSeenPrivacyPolicyArrow() const { return _data.HasSeenPrivacyPolicyArrow; }
    void SetHasSeenPrivacyPolicyArrow() { set(_data.HasSeenPrivacyPolicyArrow, true); }
    bool HasSeenTutorialOverlay() const { return _data.HasSeenTutorialOverlay; }
    void MarkTutorialOverlaySeen() { set(_data.HasSeenTutorialOverlay, true); }
    bool HasSeenTutorialOverlayBow() const { return _data.HasSeenTutorialOverlayBow; }
    void MarkTutorialOverlayBowSeen() { set(_data.HasSeenTutorialOverlayBow, true); }
    bool HasSeenJetpackTutorial() const { return _data.HasSeenTutorialOverlayJetpack; }
    void MarkTutorialOverlayJetpackSeen() { set(_data.HasSeenTutorialOverlayJetpack, true); }
    bool HasSeenKickTutorial() const { return _data.HasSeenTutorialOverlayKick; }
    void MarkTutorialOverlayKickSeen() { set(_data.HasSeenTutorialOverlayKick, true); }
    bool HasSeenHammerTutorial() const { return _data.HasSeenTutorialOverlayHammer; }
    void MarkTutorialOverlayHammerSeen() { set(_data.HasSeenTutorialOverlayHammer, true); }
    bool HasSeenFlameBreathTutorial() const { return _data.HasSeenTutorialOverlayFlameBreath; }
    void MarkTutorialOverlayFlameBreathSeen() { set(_data.HasSeenTutorialOverlayFlameBreath, true); }
    bool HasSeenAimTimeTutorial() const { return _data.HasSeenTutorialOverlayAimTime; }
    void MarkTutorialOverlayAimTimeSeen() { set(_data.HasSeenTutorialOverlayAimTime, true); }
    /// Marks the first three tutorial overlays as unseen, for a new story.
    void ResetData();
    bool GetReadEULA() const { return _data.HasReadEULA; }
    void SetReadEULA() { set(_data.HasReadEULA, true); }
    bool HasCompletedAttributionSurvey() const { return _data.HasCompletedAttributionSurvey; }
    void MarkAttributionSurveyCompleted() { set(_data.HasCompletedAttributionSurvey, true); }
    std::string GetLastSeenTikTok() const { return _data.LastSeenTikTok.value_or(""); }
    void SetLastSeenTikTok(const std::string& linkUrl);
    bool HasSeenMultiplayerWarningMessage(const std::string& messageID) const
    {
        return _data.LastSeenMultiplayerWarningMessageID == messageID;
    }
    void MarkMultiplayerWarningSeen(const std::string& messageID);
    double GetDaysSinceSeenMultiplayerWarningMessage() const;
    /// False if runs from an old version still have to be given the sword, which everyone now has from the start.
    bool HasMigratedFrom05() const { return _data.HasMigratedFrom05; }
    void SetMigratedFrom05() { set(_data.HasMigratedFrom05, true); }

    // Migrations of the record from version to version. Only the first one saves.
    /// Brings the record up to the current version.
    void MigrateUpToMax();
    void InitializeDefaultMinTiersForEnemies();
    void InitializeDefaultMaxTwitchEnemiesPerRound();
    void InitFlameRaptorMinTier();
    void InitMinTiersMigration1();
    void InitMaxPerRoundMigration1();
    void InitMinTiersMigration3();
    void InitMinTiersMigration5();
    void InitMinTiersMigration13();

private:
    template <class T, class V>
    void set(T& field, V&& value)
    {
        field = std::forward<V>(value);
        saveData();
    }
    void saveData();
    void createDefaultData();
    void repair();
    void bringIntoRanges();
    void checkLanguage();
    void refreshVsyncOn();
    void chooseEmoteVoice();
    void setControllerSensitivityAndInvertToDefault();
    void setMinTiers(const std::map<std::string, DifficultyTier>& tiers);
    void setMaxPerRound(const std::map<std::string, int>& numbers);
    void initializeControllerConfig() { _data.ControllerConfig = std::make_shared<ControllerConfig>(); }

    SettingsData _data;
    bool _isInitialized = false;
    bool _hadSettingsDataSaved = false;
};

} // namespace tarnwick
