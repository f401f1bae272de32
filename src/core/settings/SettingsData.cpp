/*
 * Gives a new settings record its build-dependent starting values and lists the name under which
 * each member is stored. SettingsManager loads into such a record, so what the constructor and the
 * member defaults set is what remains for members that a file lacks. Several of those defaults
 * double as signs that SettingsManager::repair looks for to tell that a value was never chosen.
 */
#include "core/settings/SettingsData.h"
#include "core/foundation/GameVersionManager.h"

namespace tarnwick
{

// Both maps start present but empty, unlike the other optional members, which start absent.
// SettingsManager::repair replaces these maps only when they are absent.
SettingsData::SettingsData()
    : MaxTwitchEnemiesPerRound(std::in_place), MinTierForTwitchEnemySpawns(std::in_place),
      MultiplayerCrossNetworkPlayEnabled(GameVersionManager::IsXboxOneBuild() ? CrossNetworkEnabledState::Uninitialized
                                                                              : CrossNetworkEnabledState::Enabled)
{
}

// The texts are independent of the C++ names. When renaming a member, keep its text, or the value
// in existing files is no longer found.
void SettingsData::Describe(TypeOf<SettingsData>& type)
{
    type.Field("MouseSensitivity", &SettingsData::MouseSensitivity);
    type.Field("ControllerSensitivity", &SettingsData::ControllerSensitivity);
    type.Field("InvertMouse", &SettingsData::InvertMouse);
    type.Field("EqualLookRatio", &SettingsData::EqualLookRatio);
    type.Field("InvertController", &SettingsData::InvertController);
    type.Field("GyroSensitivity", &SettingsData::GyroSensitivity);
    type.Field("IsGyroInverted", &SettingsData::IsGyroInverted);
    type.Field("GyroscopeWorkMode", &SettingsData::GyroscopeWorkMode);
    type.Field("QualityName", &SettingsData::QualityName);
    // Can be null after loading. SettingsManager::repair then creates a record.
    type.Field("ControllerConfig", &SettingsData::ControllerConfig);
    type.Field("SoundVolume", &SettingsData::SoundVolume);
    type.Field("MusicVolume", &SettingsData::MusicVolume);
    type.Field("CommentatorVolume", &SettingsData::CommentatorVolume);
    type.Field("ShowSubtitles", &SettingsData::ShowSubtitles);
    type.Field("VoiceChat", &SettingsData::VoiceChat);
    // Described as a plain int, so any number can arrive here. SettingsManager::bringIntoRanges
    // limits it to 0 to 2.
    type.Field("StoryDifficultyIndex", &SettingsData::StoryDifficultyIndex);
    type.Field("HasSeenPrivacyPolicyArrow", &SettingsData::HasSeenPrivacyPolicyArrow);
    type.Field("HasSentFeedback", &SettingsData::HasSentFeedback);
    type.Field("HasSeenTutorialOverlay", &SettingsData::HasSeenTutorialOverlay);
    type.Field("HasSeenTutorialOverlayBow", &SettingsData::HasSeenTutorialOverlayBow);
    type.Field("HasSeenTutorialOverlayJetpack", &SettingsData::HasSeenTutorialOverlayJetpack);
    type.Field("HasSeenTutorialOverlayKick", &SettingsData::HasSeenTutorialOverlayKick);
    type.Field("HasSeenTutorialOverlayHammer", &SettingsData::HasSeenTutorialOverlayHammer);
    type.Field("HasSeenTutorialOverlayFlameBreath", &SettingsData::HasSeenTutorialOverlayFlameBreath);
    type.Field("HasSeenTutorialOverlayAimTime", &SettingsData::HasSeenTutorialOverlayAimTime);
    type.Field("HasCompletedAttributionSurvey", &SettingsData::HasCompletedAttributionSurvey);
    type.Field("LastSeenTikTok", &SettingsData::LastSeenTikTok);
    // A UTC time in ticks. The default 0 lies so far back that a player who has seen no warning
    // gets a very large number of days.
    type.Field("DateSeenMultiplayerWarningTicks", &SettingsData::DateSeenMultiplayerWarningTicks);
    type.Field("LastSeenMultiplayerWarningMessageID", &SettingsData::LastSeenMultiplayerWarningMessageID);
    type.Field("MaxTwitchEnemiesPerRound", &SettingsData::MaxTwitchEnemiesPerRound);
    type.Field("MinTierForTwitchEnemySpawns", &SettingsData::MinTierForTwitchEnemySpawns);
    // 0 counts as not set: SettingsManager::repair replaces it with the default.
    type.Field("MaxTwitchEnemiesPerPlayerPerRound", &SettingsData::MaxTwitchEnemiesPerPlayerPerRound);
    type.Field("TwitchSpawnsAddedPerDifficultyTier", &SettingsData::TwitchSpawnsAddedPerDifficultyTier);
    type.Field("TwitchSpawnsStartNumber", &SettingsData::TwitchSpawnsStartNumber);
    type.Field("WorkshopInEndlessPolicy", &SettingsData::WorkshopInEndlessPolicy);
    type.Field("DisableDevLiveNotifications", &SettingsData::DisableDevLiveNotifications);
    type.Field("MuteTwitchEmotes", &SettingsData::MuteTwitchEmotes);
    type.Field("HideGameUI", &SettingsData::HideGameUI);
    type.Field("PreferredRegion", &SettingsData::PreferredRegion);
    type.Field("GarbageSettings", &SettingsData::GarbageSettings);
    type.Field("PlayerPushesGarbage", &SettingsData::PlayerPushesGarbage);
    type.Field("SelectedEmotes", &SettingsData::SelectedEmotes);
    // Valid voices start at 1, so the default 0 shows that none has been chosen yet.
    type.Field("EmoteVoiceID", &SettingsData::EmoteVoiceID);
    type.Field("EmotePitchAdjustment", &SettingsData::EmotePitchAdjustment);
    type.Field("CustomCoopChallengesUseFriendlyFire", &SettingsData::CustomCoopChallengesUseFriendlyFire);
    type.Field("MultiplayerCharacterModelIndex", &SettingsData::MultiplayerCharacterModelIndex);
    type.Field("MultiplayerFavColorIndex", &SettingsData::MultiplayerFavColorIndex);
    type.Field("MultiplayerCrossNetworkPlayEnabled", &SettingsData::MultiplayerCrossNetworkPlayEnabled);
    type.Field("UILanguageID", &SettingsData::UILanguageID);
    // Kept apart from UILanguageID so that the next start can tell a change of the system's
    // language from a choice of the player.
    type.Field("LastUILanguageID", &SettingsData::LastUILanguageID);
    type.Field("HasReadEULA", &SettingsData::HasReadEULA);
    type.Field("VsyncOn", &SettingsData::VsyncOn);
    type.Field("HasMigratedUpTo", &SettingsData::HasMigratedUpTo);
    type.Field("ForceRelayConnection", &SettingsData::ForceRelayConnection);
    // These flags default to false, so a file from before a step lacks its flag and the step still
    // counts as open.
    type.Field("HasMigratedFrom04", &SettingsData::HasMigratedFrom04);
    type.Field("HasMigratedFrom05", &SettingsData::HasMigratedFrom05);
    type.Field("HasMigratedFrom08", &SettingsData::HasMigratedFrom08);
    type.Field("HasMigratedFrom080", &SettingsData::HasMigratedFrom080);
}

} // namespace tarnwick
