#include "core/settings/SettingsManager.h"
#include "core/CoreTypes.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/EmoteChoices.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "presentation/speech/SpeechAudioManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Emotes : public Singleton<Emotes, EmoteChoices>
{
public:
    bool AreEmotesValid(const std::vector<std::string>& emoteIDs) const override
    {
        return std::find(emoteIDs.begin(), emoteIDs.end(), "Gone") == emoteIDs.end();
    }
    std::vector<std::string> GetDefaultSelectedEmoteIDs() const override { return {"Wave", "Bow"}; }
    int GetRandomVoiceID() const override { return 4; }
    float GetRandomPitch() const override { return 0.25f; }
};

class PlayCounts : public SpeechAudioManager
{
public:
    int Cleared = 0;
    void ClearPlayCounts() override { ++Cleared; }
};

struct SettingsTest : testing::Test
{
    TestApp App;
    std::string File = App.Settings.Saves + "/SettingsData.json";
    GlobalEventManager* Events = nullptr;
    SettingsManager* Settings = nullptr;
    PlayCounts* Counts = nullptr;

    void SetUp() override
    {
        AddCoreTypes(App.Types);
        App.World.Create("Store").Add<DataRepository>();
        Events = &App.World.Create("Events").Add<GlobalEventManager>();
        App.World.Create("Emotes").Add<Emotes>();
        Counts = &App.World.Create("Speech").Add<PlayCounts>();
        App.World.Create("Languages").Add<LocalizationManager>().SupportedLanguages = {{.LanguageCode = "en"},
                                                                                       {.LanguageCode = "de"}};
        Settings = App.World.Instantiate(*App.Resources.Template("settings/SettingsManager")).Find<SettingsManager>();
    }
    void startWith(const std::string& members)
    {
        Files::WriteText(File, "{\"$type\":\"SettingsData, Tarnwick\"" + (members.empty() ? "" : "," + members) + "}");
        Settings->Initialize();
    }
    SettingsData saved()
    {
        SettingsData data;
        ReadRecord(App.Types, Files::ReadText(File), data);
        return data;
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};
} // namespace

TEST_F(SettingsTest, ANewPlayerGetsTheDefaultsInTheFormatOfTheFile)
{
    Settings->Initialize();
    EXPECT_FALSE(Settings->HadSettingsDataSaved());
    const std::string tiers =
        R"("System.Collections.Generic.Dictionary`2[[System.String, Selvane],[DifficultyTier, Tarnwick]], Selvane")";
    EXPECT_EQ(
        Files::ReadText(File),
        R"({"$type":"SettingsData, Tarnwick","MouseSensitivity":0.4,"ControllerSensitivity":0.8,"InvertMouse":false,)"
        R"("EqualLookRatio":false,"InvertController":false,"GyroSensitivity":1.0,"IsGyroInverted":false,"GyroscopeWorkMode":1,)"
        R"("QualityName":"Good","ControllerConfig":{"$type":"ControllerConfig, Tarnwick","KeyValuePrefs":{"$type":)"
        R"("System.Collections.Generic.Dictionary`2[[System.String, Selvane],[System.String, Selvane]], Selvane"}},)"
        R"("SoundVolume":1.0,"MusicVolume":0.7,"CommentatorVolume":1.0,"ShowSubtitles":true,"VoiceChat":true,)"
        R"("StoryDifficultyIndex":0,"HasSeenPrivacyPolicyArrow":true,"HasSentFeedback":false,"HasSeenTutorialOverlay":false,)"
        R"("HasSeenTutorialOverlayBow":false,"HasSeenTutorialOverlayJetpack":false,"HasSeenTutorialOverlayKick":false,)"
        R"("HasSeenTutorialOverlayHammer":false,"HasSeenTutorialOverlayFlameBreath":false,"HasSeenTutorialOverlayAimTime":false,)"
        R"("HasCompletedAttributionSurvey":false,"LastSeenTikTok":null,"DateSeenMultiplayerWarningTicks":0,)"
        R"("LastSeenMultiplayerWarningMessageID":null,"MaxTwitchEnemiesPerRound":{"$type":)"
        R"("System.Collections.Generic.Dictionary`2[[System.String, Selvane],[System.Int32, Selvane]], Selvane",)"
        R"("emperor1":1,"emperor2":1,"flameraptor":3,"fleetanalysisbot1":3,"fleetanalysisbot2":3,"fleetanalysisbot3":3,)"
        R"("fleetanalysisbot4":3,"fleetcaptain":1,"fleetcaptain2":1,"fleetcaptain3":1,"fleetcaptain4":1,"fleetcaptain5":1,)"
        R"("fleetcaptain6":1,"fleetoverseer":1,"laserraptor":3,"vozadizara6000":1,"vozadizara7000":1},)"
        R"("MinTierForTwitchEnemySpawns":{"$type":)" +
            tiers +
            R"(,"armorbot":2,"bhammer":2,"bjetpack":3,"bow2":2,"bow3":3,"bow4":4,"bow5":6,"bowpost2":2,"bowpost4":4,"bsword":2,)"
            R"("emperor1":7,"emperor2":7,"flameraptor":2,"fleetanalysisbot1":3,"fleetanalysisbot2":3,"fleetanalysisbot3":3,)"
            R"("fleetanalysisbot4":3,"fleetcaptain":3,"fleetcaptain2":4,"fleetcaptain3":4,"fleetcaptain4":4,"fleetcaptain5":5,)"
            R"("fleetcaptain6":6,"fleetoverseer":6,"hammer2":2,"hammer3":4,"hammer5":6,"jetpack1":2,"jetpack2":4,)"
            R"("jetpackarcher":5,"jetpackhammer":4,"jetpackspear1":3,"jetpackspear2":5,"kickbot":1,"kickbot2":3,"laserraptor":4,)"
            R"("repairbot":2,"spear2":2,"spear3":3,"spear4":4,"spear5":6,"sword3":2,"sword4":3,"sword5":5,"vozadizara5000":3,)"
            R"("vozadizara6000":4,"vozadizara7000":5},)"
            R"("MaxTwitchEnemiesPerPlayerPerRound":5,"TwitchSpawnsAddedPerDifficultyTier":2,"TwitchSpawnsStartNumber":3,)"
            R"("WorkshopInEndlessPolicy":2,"DisableDevLiveNotifications":false,"MuteTwitchEmotes":false,"HideGameUI":false,)"
            R"("PreferredRegion":0,"GarbageSettings":0,"PlayerPushesGarbage":false,"SelectedEmotes":{"$type":)"
            R"("System.Collections.Generic.List`1[[System.String, Selvane]], Selvane","$values":["Wave","Bow"]},"EmoteVoiceID":4,)"
            R"("EmotePitchAdjustment":0.25,"CustomCoopChallengesUseFriendlyFire":true,"MultiplayerCharacterModelIndex":0,)"
            R"("MultiplayerFavColorIndex":0,"MultiplayerCrossNetworkPlayEnabled":1,"UILanguageID":"en","LastUILanguageID":null,)"
            R"("HasReadEULA":false,"VsyncOn":true,"HasMigratedUpTo":14,"ForceRelayConnection":false,"HasMigratedFrom04":false,)"
            R"("HasMigratedFrom05":true,"HasMigratedFrom08":true,"HasMigratedFrom080":true})");
    EXPECT_EQ(Settings->GetMaxNumTwitchEnemiesPerRound("sword1"), 10);
    EXPECT_EQ(Settings->GetMinTierForTwitchEnemy("sword1"), DifficultyTier::Bronze);
}

TEST_F(SettingsTest, WhatThePlayerSetHoldsAtTheNextStart)
{
    Settings->Initialize();
    Settings->SetCommentatorVolume(0.3f);
    Settings->SetQuality(0);
    Settings->SetCurrentLanguageID("de");
    Settings->SetMaxNumTwitchEnemiesPerRound("kickbot", 0);
    Settings->Initialize();
    EXPECT_TRUE(Settings->HadSettingsDataSaved());
    EXPECT_EQ(Settings->GetCommentatorVolume(), 0.3f);
    EXPECT_EQ(Settings->GetSavedQualityIndex(), 0);
    EXPECT_EQ(Settings->GetCurrentLanguageID(), "de");
    EXPECT_EQ(Settings->GetMaxNumTwitchEnemiesPerRound("kickbot"), 0);
    EXPECT_EQ(Settings->GetEmoteVoiceID(), 4);
}

TEST_F(SettingsTest, ViewersMaySendTheSameInOldGamesAndNewOnes)
{
    Settings->Initialize();
    const SettingsData fresh = saved();
    for (const char* old : {"", R"("MaxTwitchEnemiesPerRound":null,"MinTierForTwitchEnemySpawns":null)",
                            R"("MinTierForTwitchEnemySpawns":{"kickbot":2,"spear4":2,"sword5":4})"})
    {
        startWith(old);
        EXPECT_EQ(saved().MaxTwitchEnemiesPerRound, fresh.MaxTwitchEnemiesPerRound) << old;
        EXPECT_EQ(saved().MinTierForTwitchEnemySpawns, fresh.MinTierForTwitchEnemySpawns) << old;
    }

    startWith(R"("MinTierForTwitchEnemySpawns":{"kickbot":4,"sword1":3},"HasMigratedUpTo":14)");
    EXPECT_EQ(Settings->GetMinTierForTwitchEnemy("kickbot"), DifficultyTier::Diamond) << "the player wants it so";
    EXPECT_EQ(Settings->GetMinTierForTwitchEnemy("sword1"), DifficultyTier::Gold);
    Settings->SetMinTierForTwitchEnemy("kickbot", DifficultyTier::Silver);
    Settings->Initialize();
    EXPECT_EQ(Settings->GetMinTierForTwitchEnemy("kickbot"), DifficultyTier::Silver);
}

TEST_F(SettingsTest, EachVersionBringsItsOwnSteps)
{
    // Values that a player could have chosen in that version. They differ from everything that a migration step sets.
    const std::string choices =
        R"("ControllerSensitivity":1.5,"GarbageSettings":2,"TwitchSpawnsStartNumber":9,"VsyncOn":false,"GyroSensitivity":2.0,)"
        R"("GyroscopeWorkMode":2,"IsGyroInverted":true,"CommentatorVolume":0.5,"HasMigratedUpTo":)";
    struct Case
    {
        int From;
        float Controller;
        GarbageSettings Garbage;
        int Spawns;
        bool FriendlyFire, Pushes, Vsync;
        int Cleared;
        float Gyro;
        GyroscopeWorkMode Mode;
        float Commentator;
    };
    using G = GarbageSettings;
    using M = GyroscopeWorkMode;
    for (const Case& c : {Case{-3, 0.8f, G::KeepAllGarbage, 3, true, true, true, 1, 1, M::WhenAimingBow, 1},
                          Case{0, 0.8f, G::KeepAllGarbage, 3, true, true, true, 1, 1, M::WhenAimingBow, 1},
                          Case{2, 1.5f, G::KeepAllGarbage, 3, true, true, true, 1, 1, M::WhenAimingBow, 0.5f},
                          Case{5, 1.5f, G::RemoveAllGarbage, 3, true, true, true, 1, 1, M::WhenAimingBow, 0.5f},
                          Case{9, 1.5f, G::RemoveAllGarbage, 9, false, false, true, 1, 1, M::WhenAimingBow, 0.5f},
                          Case{12, 1.5f, G::RemoveAllGarbage, 9, false, false, false, 0, 2, M::WhenAimingBow, 0.5f},
                          Case{14, 1.5f, G::RemoveAllGarbage, 9, false, false, false, 0, 2, M::AlwaysOn, 0.5f},
                          Case{20, 1.5f, G::RemoveAllGarbage, 9, false, false, false, 0, 2, M::AlwaysOn, 0.5f}})
    {
        SCOPED_TRACE(c.From);
        Counts->Cleared = 0;
        startWith(choices + std::to_string(c.From));
        const SettingsData data = saved();
        EXPECT_EQ(data.HasMigratedUpTo, 14);
        EXPECT_EQ(data.ControllerSensitivity, c.Controller);
        EXPECT_EQ(data.GarbageSettings, c.Garbage);
        EXPECT_EQ(data.TwitchSpawnsStartNumber, c.Spawns);
        EXPECT_EQ(data.CustomCoopChallengesUseFriendlyFire, c.FriendlyFire);
        EXPECT_EQ(data.PlayerPushesGarbage, c.Pushes);
        EXPECT_EQ(data.VsyncOn, c.Vsync);
        EXPECT_EQ(Counts->Cleared, c.Cleared);
        EXPECT_EQ(data.GyroSensitivity, c.Gyro);
        EXPECT_EQ(data.GyroscopeWorkMode, c.Mode);
        EXPECT_EQ(data.IsGyroInverted, c.From >= 14);
        EXPECT_EQ(data.CommentatorVolume, c.Commentator);
    }
}

TEST_F(SettingsTest, WhatNoLongerExistsIsReplaced)
{
    startWith(R"("SelectedEmotes":["Wave","Gone"],"EmoteVoiceID":0,"UILanguageID":"xx","LastUILanguageID":"fr",)"
              R"("QualityName":"Ultra","HasMigratedUpTo":14)");
    EXPECT_EQ(saved().SelectedEmotes, (std::vector<std::string>{"Wave", "Bow"}));
    EXPECT_EQ(saved().EmoteVoiceID, 4);
    EXPECT_EQ(saved().UILanguageID, "en");
    EXPECT_EQ(saved().LastUILanguageID, std::nullopt);
    EXPECT_EQ(Settings->GetSavedQualityIndex(), 2);

    startWith(R"("SelectedEmotes":["Bow"],"EmoteVoiceID":1,"UILanguageID":"de","HasMigratedUpTo":14)");
    EXPECT_EQ(saved().SelectedEmotes, std::vector<std::string>{"Bow"});
    EXPECT_EQ(saved().EmoteVoiceID, 1);
    EXPECT_EQ(saved().UILanguageID, "de");
}

TEST_F(SettingsTest, OthersHearOfAChangeOnceItIsSaved)
{
    Settings->Initialize();
    std::vector<float> heard;
    Events->AddEventListener(GlobalEvents::SoundVolumeChanged,
                             Callback<>([&] { heard.push_back(saved().SoundVolume); }));
    Events->AddEventListener(GlobalEvents::DevIsLiveSettingChanged,
                             Callback<>([&] { heard.push_back(saved().DisableDevLiveNotifications ? -1.0f : -2.0f); }));
    Settings->SetSoundVolume(0.5f);
    Settings->SetDevLiveNotificationsEnabled(false);
    EXPECT_EQ(heard, (std::vector<float>{0.5f, -1}));
}

TEST_F(SettingsTest, AnswersThatAreNotSimplyTheSavedValue)
{
    Settings->Initialize();
    Settings->SetForceRelayConnection(true);
    EXPECT_FALSE(Settings->GetForceRelayConnection());
    App.World.Create("Branch").Add<ExperimentalBranchManager>().IsExperimentalBranch = true;
    EXPECT_TRUE(Settings->GetForceRelayConnection());
    Settings->SetMultiplayerCrossNetworkPlayEnabled(false);
    EXPECT_EQ(Settings->GetCachedMultiplayerCrossNetworkPlayEnabled(), CrossNetworkEnabledState::Enabled);

    Settings->SetStoryDifficultyIndex(2);
    EXPECT_EQ(Settings->GetStoryDifficultyString(), "Insane");
    Settings->SetStoryDifficultyIndex(7);
    EXPECT_EQ(Settings->GetStoryDifficultyString(), "7");

    EXPECT_FALSE(Settings->HasSeenMultiplayerWarningMessage("a"));
    Settings->MarkMultiplayerWarningSeen("a");
    EXPECT_TRUE(Settings->HasSeenMultiplayerWarningMessage("a"));
    EXPECT_NEAR(Settings->GetDaysSinceSeenMultiplayerWarningMessage(), 0, 0.001);

    Settings->MarkTutorialOverlayBowSeen();
    Settings->MarkTutorialOverlayKickSeen();
    Settings->ResetData();
    EXPECT_FALSE(Settings->HasSeenTutorialOverlayBow());
    EXPECT_TRUE(Settings->HasSeenKickTutorial());
}

TEST_F(SettingsTest, WhatIsLoadedIsBroughtIntoItsRange)
{
    startWith(R"("HasMigratedUpTo":14,"HasMigratedFrom080":true,"MouseSensitivity":3e38,"ControllerSensitivity":-3e38,
        "GyroSensitivity":2.5,"SoundVolume":40,"MusicVolume":-1,"StoryDifficultyIndex":9,"GarbageSettings":3,
        "PreferredRegion":5,"MultiplayerCharacterModelIndex":-2)");
    const SettingsData data = saved();
    EXPECT_EQ(Settings->GetMouseSensitivity(), Settings->MaxMouseSensitivity);
    EXPECT_EQ(data.ControllerSensitivity, Settings->MinControllerSensitivity);
    EXPECT_EQ(data.GyroSensitivity, 2.5f);
    EXPECT_EQ(data.SoundVolume, 1);
    EXPECT_EQ(data.MusicVolume, 0);
    EXPECT_EQ(Settings->GetStoryDifficultyLevel(), DifficultyLevel::Insane);
    EXPECT_EQ(data.GarbageSettings, GarbageSettings::KeepAllGarbage);
    EXPECT_EQ(data.PreferredRegion, PreferredRegion::Japan);
    EXPECT_EQ(data.MultiplayerCharacterModelIndex, 0);
}

} // namespace tarnwick
