#pragma once
#include "core/settings/ControllerConfig.h"
#include "core/settings/DifficultyTier.h"
#include <memory>
#include <optional>
#include <vector>

namespace tarnwick
{

// All these enums are stored as numbers.

/// When tilting the device or controller turns the view.
enum class GyroscopeWorkMode : int
{
    Disable,
    WhenAimingBow,
    AlwaysOn
};

/// Which levels the endless mode picks from.
enum class WorkshopinEndlessPolicy : int
{
    OnlyWorkshop,
    NoWorkshop,
    BothWorkshopAndNormalLevels
};

enum class PreferredRegion : int
{
    Auto,
    USEast,
    Australia,
    Brazil,
    EUWest,
    Japan,
    Singapore
};

/// How many of the severed parts stay in the arena.
enum class GarbageSettings : int
{
    KeepAllGarbage,
    RemoveSomeGarbage,
    RemoveAllGarbage
};

enum class CrossNetworkEnabledState : int
{
    Uninitialized,
    Enabled,
    Disabled
};

/// All settings of a player, as saved. The names and their order are those of the file. The defaults here apply to
/// members that an old file lacks; SettingsManager defines the defaults for a new player. An absent text or list has
/// never been set.
class SettingsData
{
public:
    SettingsData();
    static void Describe(TypeOf<SettingsData>& type);

    float MouseSensitivity = 0.4f;
    float ControllerSensitivity = 0;
    bool InvertMouse = false;
    bool EqualLookRatio = false;
    bool InvertController = false;
    float GyroSensitivity = 0;
    bool IsGyroInverted = false;
    tarnwick::GyroscopeWorkMode GyroscopeWorkMode = tarnwick::GyroscopeWorkMode::WhenAimingBow;
    std::optional<std::string> QualityName;
    /// Shared with UserDataStoreJSON, which keeps writing to it.
    std::shared_ptr<tarnwick::ControllerConfig> ControllerConfig;
    /// 1 is the maximum for all three volumes.
    float SoundVolume = 1;
    float MusicVolume = 1;
    float CommentatorVolume = 1;
    bool ShowSubtitles = true;
    bool VoiceChat = true;
    /// A DifficultyLevel.
    int StoryDifficultyIndex = 0;
    bool HasSeenPrivacyPolicyArrow = false;
    bool HasSentFeedback = false;
    bool HasSeenTutorialOverlay = false;
    bool HasSeenTutorialOverlayBow = false;
    bool HasSeenTutorialOverlayJetpack = false;
    bool HasSeenTutorialOverlayKick = false;
    bool HasSeenTutorialOverlayHammer = false;
    bool HasSeenTutorialOverlayFlameBreath = false;
    bool HasSeenTutorialOverlayAimTime = false;
    bool HasCompletedAttributionSurvey = false;
    /// The URL of the short video that the title screen showed last.
    std::optional<std::string> LastSeenTikTok;
    int64_t DateSeenMultiplayerWarningTicks = 0;
    std::optional<std::string> LastSeenMultiplayerWarningMessageID;
    // Which enemies viewers may spawn, by the enemies' spawn ids.
    std::optional<std::map<std::string, int>> MaxTwitchEnemiesPerRound;
    std::optional<std::map<std::string, DifficultyTier>> MinTierForTwitchEnemySpawns;
    int MaxTwitchEnemiesPerPlayerPerRound = 0;
    int TwitchSpawnsAddedPerDifficultyTier = 0;
    int TwitchSpawnsStartNumber = 0;
    WorkshopinEndlessPolicy WorkshopInEndlessPolicy = WorkshopinEndlessPolicy::OnlyWorkshop;
    bool DisableDevLiveNotifications = false;
    bool MuteTwitchEmotes = false;
    bool HideGameUI = false;
    tarnwick::PreferredRegion PreferredRegion = tarnwick::PreferredRegion::Auto;
    tarnwick::GarbageSettings GarbageSettings = tarnwick::GarbageSettings::KeepAllGarbage;
    bool PlayerPushesGarbage = false;
    std::optional<std::vector<std::string>> SelectedEmotes;
    /// Starts at 1.
    int EmoteVoiceID = 0;
    float EmotePitchAdjustment = 0;
    bool CustomCoopChallengesUseFriendlyFire = false;
    int MultiplayerCharacterModelIndex = 0;
    /// 0 picks a random colour.
    int MultiplayerFavColorIndex = 0;
    CrossNetworkEnabledState MultiplayerCrossNetworkPlayEnabled;
    std::optional<std::string> UILanguageID;
    /// The system's language at the last start.
    std::optional<std::string> LastUILanguageID;
    bool HasReadEULA = false;
    bool VsyncOn = false;
    /// The version that this record has been migrated to. See SettingsManager::MigrateUpToMax.
    int HasMigratedUpTo = 0;
    bool ForceRelayConnection = false;
    // Single migration steps from before records had a version number.
    bool HasMigratedFrom04 = false;
    bool HasMigratedFrom05 = false;
    bool HasMigratedFrom08 = false;
    bool HasMigratedFrom080 = false;
};

} // namespace tarnwick
