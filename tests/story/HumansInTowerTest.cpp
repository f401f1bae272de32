#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/LevelEnemySpawner.h"
#include "ai/PlayerAllyManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/hazards/fire/SetFireOnTrigger.h"
#include "level/staging/PlayRealtimeSpeech.h"
#include "match/EmoteManager.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/MindTransferIntoClosestCharacter.h"
#include "story/Story3_EndCutscene.h"
#include "story/Story3_IntroCutScene.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/DuelGround.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tools/levels/Bake.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/menus/EscMenu.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
constexpr const char* hideout = R"(
arena hidden
Block at 0 -1 0 size 90 1 140
AITriggerArea as gate at 0 0 0 size 80 8 3
Section as old off gate
    Story3Intro at 30 0 -40
    OutsideArenaSpawnPoint at -8 0 -40 IsFirstEscapedHuman=yes
    OutsideArenaSpawnPoint at 8 0 -40 IsSecondEscapedHuman=yes
Section on gate EnabledOnLevelStart=no
    OutsideArenaSpawnPoint at -8 0 30 IsFirstEscapedHuman=yes
    OutsideArenaSpawnPoint at 8 0 30 IsSecondEscapedHuman=yes
)";

/// The third chapter of the story, in a level made for the test.
struct HumansInTowerTest : testing::Test
{
    using U = UpgradeType;

    Gameplay Game;

    ~HumansInTowerTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    void begin(MetagameProgress progress, const std::string& recipe)
    {
        const std::string folder = Game.Settings.Saves + "/levels", documents = folder + "/Data/LevelEditorLevels";
        Files::CreateFolder(documents);
        Files::WriteText(documents + "/Tower.json", BakeLevel(recipe, "Tower", RecipeLibrary()).ToJson());
        Game.Resources.Folders.insert(Game.Resources.Folders.begin(), folder);
        story().SetProgress(progress);
        goOn();
    }
    void goOn()
    {
        UseLevelList({"Tower||Tower||||LevelEditor"});
        GameFlowManager::Instance()->SetGameMode(GameMode::Story);
        run().SetCurrentLevelID("Tower"); // without a level of the story, the chapter would begin anew
        GameFlowManager::Instance()->StartStoryModeGame(false);
        Game.WaitFor("the two humans", [] { return ally() || CutSceneManager::Instance()->IsInCutscene(); });
    }
    void goOnBehindGate(const std::string& recipe = hideout) { begin(MetagameProgress::P6_EnteredFleetBeacon, recipe); }

    static MetagameProgressManager& story() { return *MetagameProgressManager::Instance(); }
    static GameDataManager& run() { return *GameDataManager::Instance(); }
    static Found<FirstPersonMover> ally()
    {
        return dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly());
    }
    void waitForAlly()
    {
        Game.WaitFor(
            "the ally to be built", [] { return ally() && ally()->IsAIEnabled(); }, 40);
    }
    void put(const Vector3& place) { Game.Player().Self().SetPosition(place); }
    static void clickArmour()
    {
        const std::vector<Ref<UpgradeUIIcon>>& icons = UpgradeUI::OfScene()->GetIcons();
        (*std::ranges::find_if(icons, [](const UpgradeUIIcon* icon)
                               { return icon->GetDescription().UpgradeType == U::Armor; }))
            ->OnButtonClicked();
    }
};
} // namespace

TEST_F(HumansInTowerTest, ChooseWhatTheyCanDoOneAfterTheOtherAndAreBuilt)
{
    begin(MetagameProgress::P5_DestroyedAlphaCentauri, hideout);
    Game.Frames(3);
    Story3_IntroCutScene& intro = *Story3_IntroCutScene::Instance();
    const UpgradeManager& shop = *UpgradeManager::Instance();
    EXPECT_FALSE(CharacterTracker::Instance()->HasPlayer());
    intro.StartUpgradeSequenceForHuman1();
    EXPECT_TRUE(UpgradeUI::OfScene()->IsInCutSceneMode());
    EXPECT_EQ(shop.GetAvailableSkillPoints(), shop.Chapter3SkillPoints - 1);
    Game.WaitFor("the end of the loading screen",
                 [] { return !GameUIRoot::Instance()->ChapterLoadingScreen->IsOpen(); });
    GameUIRoot::Instance()->CloseCurrentMenu(false, false, false);
    EXPECT_TRUE(GameUIRoot::Instance()->EscMenu->IsOpen()) << "nobody is caught here";
    GameUIRoot::Instance()->EscMenu->Hide();
    const HumanFactSet first = run().GetHumanFacts();
    clickArmour();
    UpgradeUI::OfScene()->OnResetButtonClicked();
    clickArmour();
    run().SetUpgradeLevel(U::KickUnlock, 1);

    UpgradeUI::OfScene()->OnConfirmButtonClicked();
    EXPECT_NE(run().GetHumanFacts(), first);
    UpgradeUI::OfScene()->OnResetButtonClicked();
    run().SetUpgradeLevel(U::Dash, 1);
    run().SetUpgradeLevel(U::EnergyCapacity, 2);
    run().SetUpgradeLevel(U::Clone, 2);
    Game.RunFor(1.1);

    UpgradeUI::OfScene()->OnStoryBackButtonClicked();
    EXPECT_EQ(run().GetHumanFacts(), first);
    EXPECT_EQ(shop.GetPlayerUpgradeLevel(U::KickUnlock), 1);
    EXPECT_EQ(shop.GetPlayerUpgradeLevel(U::Dash), 0);
    Game.RunFor(1.1);
    EXPECT_TRUE(UpgradeUI::OfScene()->IsVisible());
    EXPECT_FALSE(shop.CanUpgrade(*shop.GetUpgrade(U::Armor, 1))) << "he has armour already";

    UpgradeUI::OfScene()->OnConfirmButtonClicked();
    EXPECT_EQ(shop.GetAvailableSkillPoints(), shop.Chapter3SkillPoints - 4);
    Game.RunFor(1.1);
    UpgradeUI::OfScene()->OnConfirmButtonClicked();
    EXPECT_FALSE(CutSceneManager::Instance()->IsInCutscene());
    Game.Frames(30);
    EXPECT_FALSE(Game.Player().IsPlayerInputEnabled());
    Game.WaitForControl();
    Game.RunFor(0.5);
    EXPECT_TRUE(GameFlowManager::Instance()->HasRoundStarted());
    EXPECT_GT(Game.Player().Position().Z, -40);
    waitForAlly();
    EXPECT_TRUE(Game.Player().HasUpgrade(U::KickUnlock) && !Game.Player().HasUpgrade(U::Dash));
    EXPECT_TRUE(ally()->HasUpgrade(U::Dash) && !ally()->HasUpgrade(U::KickUnlock));
    EXPECT_TRUE(ArmorManager::Instance()->HasFullArmor(&Game.Player())) << "it was bought for the first human";
    EXPECT_FALSE(ArmorManager::Instance()->HasAnyArmor(ally()));

    // A defeat on the way does not repeat that scene. Leaving the game and returning does.
    put({0, 0.1f, 0});
    Game.RunFor(1);
    ally()->Kill(nullptr, DamageSourceType::Sword, 1);
    Game.KillPlayer();
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true);
    Game.WaitFor("the next try", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive() && ally(); });
    Game.WaitForControl();
    EXPECT_LT(Distance(Game.Player().Position(), {-8, 0, 40}), 2) << "he stands before his booth";
    EXPECT_TRUE(ArmorManager::Instance()->HasFullArmor(&Game.Player())) << "his new body wears it, too";
    Game.LeaveForTitleScreen();
    goOn();
    Game.Frames(3);
    EXPECT_TRUE(CutSceneManager::Instance()->IsInCutscene());
}

TEST_F(HumansInTowerTest, GoOnAtTheLastPairOfBoothsAndAreBuiltAnewWhereverTheyDie)
{
    goOnBehindGate();
    Game.WaitForControl();
    EXPECT_TRUE(ally()->IsAIEnabled() && GameFlowManager::Instance()->HasRoundStarted());
    EXPECT_FALSE(Story3_IntroCutScene::Instance());
    const Ref<FirstPersonMover> first = Game.Player(), second = ally();

    EmoteManager::Instance()->TriggerEmoteForPlayer(first, *EmoteManager::Instance()->GetEmoteByID("Wave"));
    Game.RunFor(1.2);
    EXPECT_TRUE(second->IsEmoting());

    second->Kill(nullptr, DamageSourceType::Sword, 1);
    waitForAlly();
    EXPECT_NE(ally(), second);
    EXPECT_TRUE(PlayerAllyManager::Instance()->IsSecondHumanAlive());

    // A player who dies continues in the body of their ally, and is rebuilt as that human's robot.
    first->Kill(nullptr, DamageSourceType::Sword, 2);
    Game.RunFor(1.5);
    EXPECT_FALSE(PlayerAllyManager::Instance()->IsFirstEscapedHuman(Game.Player()));
    waitForAlly();
    EXPECT_TRUE(PlayerAllyManager::Instance()->IsFirstEscapedHuman(*ally()));

    put({0, 0.1f, 0});
    Game.RunFor(1);
    ally()->Kill(nullptr, DamageSourceType::Sword, 3);
    Game.KillPlayer();
    Game.RunFor(1);
    EXPECT_TRUE(GameFlowManager::Instance()->HasLostRound());
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true);
    Game.WaitFor("the next try", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive() && ally(); });
    const auto expectToStandBehindGate = [this]
    {
        Game.WaitForControl();
        EXPECT_LT(Distance(Game.Player().Position(), {-8, 0, 40}), 2) << "he stands before his booth";
        EXPECT_TRUE(ally()->IsAIEnabled());
    };
    expectToStandBehindGate();

    Game.LeaveForTitleScreen();
    goOn();
    expectToStandBehindGate();
}

TEST_F(HumansInTowerTest, WaitUntilTheyAreBuiltWhenTheyDieInTheMeantime)
{
    goOnBehindGate();
    Game.WaitForControl();
    const Ref<FirstPersonMover> first = Game.Player();
    ally()->Kill(nullptr, DamageSourceType::Sword, 1);
    Game.WaitFor("the ally's robot", [] { return ally(); });
    Game.RunFor(2);
    const Ref<FirstPersonMover> second = ally();
    first->Kill(nullptr, DamageSourceType::Sword, 2);
    Game.RunFor(2);
    EXPECT_EQ(&Game.Player(), second.Get());
    EXPECT_FALSE(second->IsPlayerInputEnabled()) << "it is half a robot";
    Game.WaitForControl();
    EXPECT_FALSE(second->GetCharacterModel()->ConstructionProps);
    EXPECT_TRUE(second->IsAlive() && second->IsPlayerCameraActive());
}

TEST_F(HumansInTowerTest, NeverLoseOneAnother)
{
    goOnBehindGate(std::string(hideout) + R"(
Block at 0 -1 200 size 20 1 20
Elevator at 0 0 20
)");
    Game.WaitForControl();
    ally()->Self().SetPosition({0, 0.1f, 200}); // there is no way back from there
    put({0, 0.1f, -20});
    Game.RunFor(1);
    put({0, 0.1f, -10});
    EXPECT_TRUE(Game.RunUntil([this] { return Distance(ally()->Position(), Game.Player().Position()) < 26; }, 12));

    // It also does not wait forever at the place it was sent to.
    AIManager::Instance()->SetPlayerTeamOverrideMoveTarget(&ally()->Self());
    put({0, 0.1f, 60});
    ally()->Self().SetPosition({0, 0.1f, -50});
    EXPECT_TRUE(Game.RunUntil([this] { return Distance(ally()->Position(), Game.Player().Position()) < 26; }, 12));
    EXPECT_FALSE(AIManager::Instance()->HasPlayerTeamOverrideMoveTarget());

    // The lift takes both of them along.
    put({3, 0.2f, 22});
    EXPECT_TRUE(Game.RunUntil([this] { return Game.Player().Position().Y > 15 && ally()->Position().Y > 15; }, 40));
    EXPECT_FALSE(AIManager::Instance()->HasPlayerTeamOverrideMoveTarget());
}

TEST_F(HumansInTowerTest, CannotBeCutDownByTheirFriend)
{
    goOnBehindGate();
    Game.WaitForControl();
    FirstPersonMover &player = Game.Player(), &friendOfPlayer = *ally();
    friendOfPlayer.DisableAI();
    put({0, 0.1f, 60});
    friendOfPlayer.Self().SetPosition({0, 0.1f, 63});
    player.InstantlyOrientTowards(friendOfPlayer.Position());
    friendOfPlayer.InstantlyOrientTowards(player.Position());
    Game.RunFor(0.5);
    const Wounds ofPlayer(player), ofFriend(friendOfPlayer);
    for (FirstPersonMover* striker : {&friendOfPlayer, &player})
    {
        EXPECT_EQ(ofFriend.OfBody(), 0);
        striker->SetAttackKeyDown(true);
        Game.Frames(2);
        striker->SetAttackKeyDown(false);
        Game.RunFor(1);
    }
    EXPECT_EQ(ofPlayer.OfBody(), 0);
    EXPECT_GT(ofFriend.OfBody(), 0) << "players have to take care";
}

TEST_F(HumansInTowerTest, AreBlownUpInTheElevatorOnceItIsOpen)
{
    goOnBehindGate(std::string(hideout) + R"(
AITriggerArea as call at 30 0 -20 size 6 6 6
ExplodingElevator as lift at 30 0 0 ExplodeTrigger=@call
)");
    Game.WaitForControl();
    const auto isWreck = [this] { return Found(Game.World.FindNamed("Wreck"))->IsActive(); };
    put({30, 0.1f, 1});
    Game.RunFor(0.2);
    put({30, 0.1f, -20});
    Game.RunFor(4);
    EXPECT_FALSE(isWreck());
    put({30, 0.1f, 1});
    EXPECT_TRUE(Game.RunUntil(isWreck, 6));
    Game.Frames();
    EXPECT_TRUE(Game.Player().HasFallenDown());
    const auto isAllySentOn = [] { return AIManager::Instance()->HasPlayerTeamOverrideMoveTarget(); };
    EXPECT_TRUE(Game.RunUntil(isAllySentOn, 6));
    EXPECT_TRUE(Game.RunUntil([&] { return !isAllySentOn(); }, 20));
    EXPECT_GT(ally()->Position().Z, 5.5f); // through the back wall
    Game.WaitForControl();
}

TEST_F(HumansInTowerTest, LearnToChangeBodies)
{
    goOnBehindGate(std::string(hideout) + R"(
AITriggerArea as lesson at 0 0 -20 size 6 6 6
Section on lesson EnabledOnLevelStart=no
    MindTransferTutorial at 20 0 -20
    LaserGate at 17 0 -20 turn 90 OnlyDamagePlayers=yes
MindTransfer as closest at 20 0 10
Swordsman1 at 20 0 14 TriggerZones=@lesson
)");
    Game.WaitForControl();
    Game.RunFor(1);
    EXPECT_FALSE(AIManager::Instance()->HasPlayerTeamOverrideMoveTarget()) << "its section is hidden";
    put({0, 0.1f, -20});
    Game.RunFor(0.5);
    EXPECT_TRUE(AIManager::Instance()->HasPlayerTeamOverrideMoveTarget());
    EXPECT_FALSE(Game.World.FindNamed("TransferHint")) << "he is still beside the player";
    EXPECT_TRUE(Game.RunUntil([this] { return Game.World.FindNamed("TransferHint"); }, 8));
    EXPECT_TRUE(MobileCtrLib::Instance()->TsBtn->IsActiveSelf()) << "thumbs have no key";
    const Wounds wounds(*ally());
    Game.RunFor(3);
    EXPECT_EQ(wounds.OfBody(), 0) << "the gate only burns the player";
    Found(Game.World.First<SetFireOnTrigger>())->Self().Destroy();
    const Ref<FirstPersonMover> before = Game.Player(), other = ally();
    Game.Press(Key::F);
    Game.RunFor(1.5);
    EXPECT_EQ(&Game.Player(), other.Get());
    EXPECT_TRUE(Game.Player().IsPlayerInputEnabled() && before->IsAIEnabled());
    EXPECT_FALSE(AIManager::Instance()->HasPlayerTeamOverrideMoveTarget());
    EXPECT_FALSE(Game.World.FindNamed("TransferHint"));

    // If the level moves the player into another body, they keep it after a defeat.
    PlayRealtimeSpeech& linesOfEnemy = *Found(Found(Game.World.First<LevelEnemySpawner>())->Find<PlayRealtimeSpeech>());
    SpeechAudioManager::Instance()->PlaySequence("Chapter3Deck", false, 0);
    linesOfEnemy.Speak("I wait until nobody else speaks.");
    Found(Game.World.First<MindTransferIntoClosestCharacter>())->StartMindTransfer();
    EXPECT_EQ(run().GetTransferredToEnemyType(), EnemyType::Swordsman1);
    Game.RunFor(1.5);
    EXPECT_TRUE(Game.Player().IsAlive() && SpeechAudioManager::Instance()->IsAnyoneTalking());
    linesOfEnemy.Speak("I am somebody else now.");
    const auto speaksForEnemy = [this] { return Game.World.First<RealtimeSubtitleLabel>(); };
    EXPECT_FALSE(Game.RunUntil(speaksForEnemy, 15));
    EXPECT_FALSE(SpeechAudioManager::Instance()->IsAnyoneTalking());
}

TEST_F(HumansInTowerTest, GetTheButtonForChangingBodiesEvenIfTheyMissTheLesson)
{
    goOnBehindGate(std::string(hideout) + R"(
AITriggerArea as past at 0 0 -20 size 6 6 6
AnimatedTrigger as never
Section on never EnabledOnLevelStart=no
    MindTransferTutorial as waving at 20 0 -20
animate on past
    0  waving  EndLesson
)");
    Game.WaitForControl();
    Game.RunFor(1);
    EXPECT_FALSE(MobileCtrLib::Instance()->TsBtn->IsActiveSelf());
    put({0, 0.1f, -20});
    Game.RunFor(0.5);
    EXPECT_TRUE(MobileCtrLib::Instance()->TsBtn->IsActiveSelf());
}

TEST_F(HumansInTowerTest, ReachTheMainframeAndTheEmperorReachesThem)
{
    goOnBehindGate(std::string(hideout) + R"(
AITriggerArea as summit at 30 0 -20 size 6 6 6
Story3End as mainframe at 0 0 45 ActivationTrigger=@summit
)");
    Game.WaitForControl();
    put({0, 0.1f, 41});
    Game.RunFor(0.2);
    EXPECT_FALSE(story().CurrentProgressHasReached(MetagameProgress::P7_CompletedTowerAssault)) << "it sleeps";
    put({30, 0.1f, -20});
    Game.RunFor(0.2);
    EXPECT_EQ(Game.World.ActiveWithTag("MainCamera").size(), 1u) << "the player sees the way to it";
    put({0, 0.1f, 41});
    Game.RunFor(0.2);
    EXPECT_TRUE(story().CurrentProgressEquals(MetagameProgress::P7_CompletedTowerAssault));
    EXPECT_FALSE(Game.Player().IsPlayerInputEnabled());
    ASSERT_TRUE(Camera::Main()) << "the film has its own";
    EXPECT_TRUE(Camera::Main()->Find<Glow>()->IsActiveAndEnabled()) << "it glows from the first picture on";
    const Ref<FirstPersonMover> other = ally();
    Found(Game.World.First<Story3_EndCutscene>())->Find<Animator>()->Speed = 8;
    Game.RunFor(7);
    EXPECT_FALSE(other && other->IsAlive());
    EXPECT_TRUE(ally()) << "he is built once more";
    EXPECT_TRUE(Game.Player().IsAlive());
    EXPECT_FALSE(GameFlowManager::Instance()->HasLostRound());
}

TEST_F(HumansInTowerTest, ReachTheMainframeTogetherEvenIfOneHasJustDied)
{
    goOnBehindGate(std::string(hideout) + R"(
AITriggerArea as summit at 30 0 -20 size 6 6 6
Story3End as mainframe at 0 0 45 ActivationTrigger=@summit
)");
    Game.WaitForControl();
    put({30, 0.1f, -20});
    ally()->Kill(nullptr, DamageSourceType::Sword, 1);
    Game.RunFor(0.2);
    put({0, 0.1f, 41});
    Game.RunFor(0.2);
    ASSERT_TRUE(CutSceneManager::Instance()->IsInCutscene());
    EXPECT_FALSE(ally()->GetCharacterModel()->ConstructionProps) << "no machinery in the film";
    Game.RunFor(8);
    EXPECT_FALSE(ally()->IsAIEnabled()) << "he does not walk out of the film";
}

TEST_F(HumansInTowerTest, RememberTheMainframeAndAreBackAgain)
{
    goOnBehindGate(std::string(hideout) + R"(
OnlyTriggerOnce=yes
    AITriggerArea as first at 30 0 -20 size 6 6 6
    AITriggerArea as second at -30 0 -20 size 6 6 6
Story3End at 0 0 45 ActivationTrigger=@first IsFlashBackVersion=yes
Story3End at 0 0 -90 ActivationTrigger=@second IsFlashBackSecondTransferVersion=yes
)");
    Game.WaitForControl();
    for (const Vector3& place : {Vector3(30, 0.1f, -20), Vector3(-30, 0.1f, -20)})
    {
        put(place);
        Game.RunFor(0.5);
        EXPECT_FALSE(Game.Player().IsPlayerCameraActive());
        EXPECT_TRUE(Camera::Main()) << "the film has its own";
        EXPECT_TRUE(Game.RunUntil([this] { return Game.Player().IsPlayerCameraActive(); }, 25));
        EXPECT_EQ(Camera::Main(), Game.Player().GetPlayerCamera());
    }
    EXPECT_FALSE(story().CurrentProgressHasReached(MetagameProgress::P7_CompletedTowerAssault));
}

TEST_F(HumansInTowerTest, MeetASmithWithArmourAndAnOverseerWhoLeapsFromMarkToMark)
{
    goOnBehindGate(std::string(hideout) + "ArmorStation at -30 0 40 turn 90\n"
                                          "MindTransfer at 0 0.1 30\n"
                                          "FleetOverseer at 0 0.1 60\n"
                                          "FleetOverseerJumpTarget at 30 0.1 60 mirror x\n");
    Game.WaitForControl();
    FirstPersonMover& player = Game.Player();
    put({-23, 0.1f, 40});
    Game.RunFor(1);
    Game.Press(Key::E);
    Game.WaitFor("a suit of armour", [&] { return ArmorManager::Instance()->HasFullArmor(&player); });
    Game.WaitForControl();
    Found(Game.World.First<MindTransferIntoClosestCharacter>())->RespawnPlayerHere();
    Game.WaitForControl();
    EXPECT_TRUE(ArmorManager::Instance()->HasFullArmor(&Game.Player())) << "the next body, too";

    Game.Player().MakeImmuneToDamage();
    Character& overseer = *CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::FleetOverseer).at(0);
    overseer.MakeImmuneToDamage(); // the grenades that it drops can kill it
    for (const float side : {30.0f, -30.0f, 30.0f})
    {
        const auto isThere = [&] { return Distance(overseer.Position(), {side, 0, 60}) < 4; };
        Game.WaitFor("a leap", isThere, 30);
    }
}

} // namespace tarnwick
