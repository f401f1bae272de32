#pragma once
#include "core/settings/ControllerConfig.h"
#include "core/settings/DifficultyTier.h"
#include <memory>
#include <optional>
#include <vector>

namespace tarnwick
{

// All of these are stored by number.

/// When turning the device or controller turns the view.
enum class GyroscopeWorkMode : int
{
    Disable,
    WhenAimingBow,
    AlwaysOn
};

/// Which levels the endless mode draws from.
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

/// How much of what is cut off stays.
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

/// All settings of a player, as they are saved: names and order are those of the file. The values here are those of
/// members that an old file lacks; what a new player gets, the SettingsManager says. Texts and lists that are none were
/// never set.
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
    /// Shared with the store of mappings, which goes on writing into it.
    std::shared_ptr<tarnwick::ControllerConfig> ControllerConfig;
    /// 1 is as loud as it gets, also for the next two.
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
    /// The address of the short film that the title screen showed last.
    std::optional<std::string> LastSeenTikTok;
    int64_t DateSeenMultiplayerWarningTicks = 0;
    std::optional<std::string> LastSeenMultiplayerWarningMessageID;
    // What viewers may spawn, by the enemies' spawn ids.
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
    /// From 1.
    int EmoteVoiceID = 0;
    float EmotePitchAdjustment = 0;
    bool CustomCoopChallengesUseFriendlyFire = false;
    int MultiplayerCharacterModelIndex = 0;
    /// 0 is a random one.
    int MultiplayerFavColorIndex = 0;
    CrossNetworkEnabledState MultiplayerCrossNetworkPlayEnabled;
    std::optional<std::string> UILanguageID;
    /// The language that the machine had at the last start.
    std::optional<std::string> LastUILanguageID;
    bool HasReadEULA = false;
    bool VsyncOn = false;
    /// The version to which this record was brought; see SettingsManager::MigrateUpToMax.
    int HasMigratedUpTo = 0;
    bool ForceRelayConnection = false;
    // Single steps from before versions were counted.
    bool HasMigratedFrom04 = false;
    bool HasMigratedFrom05 = false;
    bool HasMigratedFrom08 = false;
    bool HasMigratedFrom080 = false;
};

} // namespace tarnwick
