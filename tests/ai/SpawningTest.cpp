#include "ai/AIManager.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/triggers/EnableAITrigger.h"
#include "tests/ai/SparringTest.h"
#include "tools/levels/Bake.h"

namespace tarnwick
{

namespace
{
class SpawningTest : public SparringTest
{
protected:
    EnemyFactory& factory = *EnemyFactory::Instance();
    const RecipeLibrary library{std::vector<std::string>{"EnemySpawns", "SpaceCombat"}};

    LevelEnemySpawner& place(const std::string& kind, const Vector3& position)
    {
        const Object& form = *Found(library.Find(kind))->Template;
        auto& spawner = ring.World.Instantiate(*form.Find<LevelEnemySpawner>(), Placement(position));
        spawner.DifficultyGroupIndex = LevelManager::Instance()->GetWorkshopDifficultyIndex();
        return spawner;
    }
    /// Replaces the table with these ids and costs, all in the first tier.
    void offer(std::initializer_list<std::pair<const char*, int>> prices)
    {
        factory.Enemies.clear();
        ring.Resources.Folders.push_back(ring.Settings.Saves + "/data");
        for (const auto& [id, cost] : prices)
        {
            const std::string path = "kind" + std::to_string(factory.Enemies.size());
            Files::WriteText(
                ring.Settings.Saves + "/data/" + path + ".template",
                Format(R"({{ "components": [{{ "FirstPersonMover": {{ "SpawnID": "{0}", "SpawnCost": {1}, )"
                       R"("MinTwitchAutoSpawnTier": "Bronze", "MaxTwitchAutoSpawnTier": "Bronze" }} }}] }})",
                       id, cost));
            factory.Enemies.push_back({static_cast<EnemyType>(factory.Enemies.size() + 1), path, {}});
        }
    }
};

TEST_F(SpawningTest, EveryKindCanBePlacedAndComesArmedAsItsAIExpects)
{
    for (const EnumEntry& kind : EnumEntries<EnemyType>())
        EXPECT_TRUE(kind.Value == 0 || factory.GetEnemyConfiguration(static_cast<EnemyType>(kind.Value))) << kind.Name;
    std::vector<LevelEnemySpawner*> spawners;
    for (const EnemyConfiguration& row : factory.Enemies)
    {
        const Character* robot = factory.GetEnemyTemplate(row.EnemyType);
        ASSERT_TRUE(robot) << "there is no robot " << row.EnemyTemplate;
        ASSERT_TRUE(library.Find(robot->Name()))
            << robot->Name() << " needs a spawner in data/LevelObjects/EnemySpawns";
        spawners.push_back(&place(robot->Name(), {static_cast<float>(spawners.size()) * 5, 0, 30}));
    }
    ring.Frames(3);
    for (size_t i = 0; i < spawners.size(); ++i)
    {
        SCOPED_TRACE(spawners[i]->Name());
        Character& robot = *Found(spawners[i]->GetCharacter());
        EXPECT_EQ(robot.CharacterType, factory.Enemies[i].EnemyType);
        EXPECT_TRUE(robot.IsAIControlled() && robot.HasLocalControl());
        // Other peers learn only the template's id. Robots without one have a substitute that other peers see instead.
        if (robot.Net().TemplateId == 0)
        {
            const Entity* substitute = ring.Resources.Template<Entity>(factory.Enemies[i].EnemyTemplateForPeers);
            EXPECT_TRUE(substitute && substitute->TemplateId != 0) << "it needs an EnemyTemplateForPeers";
        }
        else
            EXPECT_EQ(TheSession().Instantiate(robot.Net().TemplateId).Find<Character>()->CharacterType,
                      robot.CharacterType);
        const AISwordsmanController* ai = robot.Find<AISwordsmanController>();
        if (!ai)
            continue;
        EXPECT_EQ(spawners[i]->GetFirstPersonMover()->GetEquippedWeaponType(), ai->EquippedWeapon);
        EXPECT_TRUE(ai->IgnoreOpposingTeam || ai->HorzinotalCursorMovementPerRelativeRotation > 0);
    }
}

TEST_F(SpawningTest, EnemiesSleepUntilTheFightBeginsOrTheirZoneFires)
{
    Object& zone = ring.World.Create("Zone");
    zone.SetPosition({30, 2, 0});
    zone.Add<BoxCollider>().SetTrigger(true);
    auto& trigger = zone.Add<EnableAITrigger>();
    trigger.ZoneID = "second";
    trigger.WorkOutsideOfCombat = true;
    LevelEnemySpawner &plain = place("Swordsman1", {0, 0, 40}), &shared = place("Spear1", {10, 0, 40}),
                      &lurking = place("Hammer1", {20, 0, 40}), &other = place("KickBot", {30, 0, 40});
    shared.DifficultyGroupIndex = other.DifficultyGroupIndex = 5;
    shared.SharedAcrossDifficulties = true;
    lurking.TriggerZones = "first,second";
    const auto awake = [&]
    {
        return std::array{plain.GetCharacter()->IsAIEnabled(), shared.GetCharacter()->IsAIEnabled(),
                          lurking.GetCharacter()->IsAIEnabled()};
    };
    ring.Frames(3);
    ASSERT_TRUE(plain.GetCharacter() && shared.GetCharacter() && lurking.GetCharacter());
    EXPECT_FALSE(other.GetCharacter());
    EXPECT_EQ(awake(), (std::array{false, false, false}));
    AIManager::Instance()->ActivateEnemyAI();
    EXPECT_EQ(awake(), (std::array{true, true, false}));
    ring.Player->Self().SetPosition({30, 0, 0});
    ring.Frames(10);
    EXPECT_EQ(awake(), (std::array{true, true, true}));

    AIManager::Instance()->DeactivateEnemyAI();
    EXPECT_EQ(awake(), (std::array{false, false, false}));
    AIManager::Instance()->ActivateEnemyAI();
    EXPECT_EQ(awake(), (std::array{true, true, true}));
}

TEST_F(SpawningTest, InALevelFromAFileTwoComeAtOnceAndTheThirdWhenItsZoneIsEntered)
{
    const char* recipe = "Hammer1 at 20 0 40 TriggerZones=@gate\n"
                         "Swordsman1 at 0 0 40\n"
                         "Spear1 at -20 0 40\n"
                         "AITriggerArea as gate at 30 0 0 WorkOutsideOfCombat=yes\n";
    Object& root = ring.World.Create("Level");
    LevelEditorDataManager::DeserializeInto(
        root, LevelEditorLevelData::FromJson(BakeLevel(recipe, "Ambush", RecipeLibrary()).ToJson()))
        .Advance();
    const auto whoHasSetOut = [&]
    {
        ring.RunFor(1);
        std::set<EnemyType> kinds;
        for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (enemy->Position().Z < 38)
                kinds.insert(enemy->CharacterType);
        return kinds;
    };
    EXPECT_TRUE(whoHasSetOut().empty());
    AIManager::Instance()->ActivateEnemyAI();
    EXPECT_EQ(whoHasSetOut(), (std::set{EnemyType::Swordsman1, EnemyType::Spear1}));
    ring.Player->Self().SetPosition({30, 0, 0});
    EXPECT_EQ(whoHasSetOut().size(), 3u);
}

TEST_F(SpawningTest, InALevelFromAFileTheyLookWhereItSaysOrElseAtTheLift)
{
    Object& root = ring.World.Create("Level");
    const char* recipe =
        "Swordsman1 at 20 0 40 face 90 40\nSpear1 at 0 0 40 turn 90\nHammer1 at 60 0 0 ring 1 turn -90\n";
    LevelEditorDataManager::DeserializeInto(
        root, LevelEditorLevelData::FromJson(BakeLevel(recipe, "Talk", RecipeLibrary()).ToJson()))
        .Advance();
    ring.Frames(5);
    const std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
    ASSERT_EQ(enemies.size(), 3u);
    for (const Character* enemy : enemies)
    {
        const Vector3 wanted = enemy->CharacterType == EnemyType::Hammer1 ? -Vector3::Forward() : Vector3::Right();
        EXPECT_GT(Dot(enemy->Self().Forward(), wanted), 0.99f) << EnumName(enemy->CharacterType);
    }
}

TEST_F(SpawningTest, ASpawnerPassesItsSettingsOnAndTakesItsRobotAlongUnlessItWasTakenOver)
{
    LevelEnemySpawner &friendly = place("Swordsman1", {0, 0, 20}), &actor = place("Swordsman1", {10, 0, 20});
    friendly.IsAlly = friendly.IgnoreForVictoryCount = friendly.DisableMindTransfers = friendly.ApplyArmor = true;
    friendly.DontMoveUntilPlayerRange = 7;
    friendly.ColorOverride = 9999;
    LevelEnemySpawner& ridden = place("LaserRaptor", {-10, 0, 20});
    ridden.RiderType = static_cast<int>(EnemyType::Swordsman1);
    ridden.ApplyArmor = true;
    ring.Frames(2);
    const Ref<FirstPersonMover> ally = friendly.GetFirstPersonMover(), taken = actor.GetFirstPersonMover();
    EXPECT_TRUE(ally->IsPlayerTeam && ally->ShouldIgnoreForVictoryCount() && ally->DisableMindTransfers);
    for (const FirstPersonMover* armoured : {ally.Get(), ridden.GetFirstPersonMover()->GetCharacterRidingUs()})
        EXPECT_TRUE(Found(armoured)->State()->SpawnWithArmor);
    EXPECT_EQ(ally->Find<AISwordsmanController>()->PlayerRangeToStartMove, 7);

    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerAnimatorTookControlOfPlayer, taken);
    friendly.Self().Destroy();
    actor.Self().Destroy();
    ring.Frames(2);
    EXPECT_FALSE(ally);
    EXPECT_TRUE(taken);
}

TEST_F(SpawningTest, InTheEditorItShowsAStillRobotOfTheDifficultyThatIsEdited)
{
    GameFlowManager::Instance()->SetGameMode(GameMode::LevelEditor);
    LevelEnemySpawner &shown = place("Hammer1", {0, 3, 20}), &hidden = place("Hammer1", {10, 0, 20});
    shown.DifficultyGroupIndex = 0;
    hidden.DifficultyGroupIndex = 1;
    ring.RunFor(0.7);
    shown.Self().SetPosition({20, 3, 0});
    ring.Frames(2);
    const Character& model = *Found(shown.GetCharacter());
    EXPECT_TRUE(model.IsDetached() && model.Self().IsActive());
    EXPECT_LT(Distance(model.Position(), shown.Position()), 0.01f);
    EXPECT_NEAR(YawOf(model.Forward()), 270, 1) << "it faces the lift";
    EXPECT_FALSE(hidden.GetCharacter()->Self().IsActive());
}

TEST_F(SpawningTest, WhatTheTableLacksIsNoneAndNoError)
{
    offer({{"sword", 10}});
    EXPECT_EQ(factory.SpawnEnemy(EnemyType::FireRaptor, {}, {}), nullptr);
    EXPECT_EQ(factory.SpawnEnemyWithRotation(static_cast<EnemyType>(-4), {}, {}), nullptr);
    EXPECT_EQ(factory.GetRandomEnemyTemplateForTier(DifficultyTier::Gold), nullptr);
    LevelEditorDifficultyData level;
    level.EnemiesInLevel = {{EnemyType::Swordsman1, 2, 1}, {EnemyType::FireRaptor, 5, 0}};
    EXPECT_EQ(factory.GetTotalPointCost(level), 30);
}

TEST_F(SpawningTest, ViewersSpawnWhatHasAPrice)
{
    offer({{"Sword2", 20}, {"free1", 0}, {"never", -1}, {"", 5}, {"axe", 1}});
    EXPECT_EQ(factory.GetAllTwitchSpawnIDs(), (std::vector<std::string>{"axe", "Sword2"}));
    const std::pair<const char*, const char*> typed[] = {
        {"SWORD2", "Sword2"}, {"Swordsman2", "Sword2"}, {"free1", "free1"}, {"never", ""}, {"  ", ""}, {"", ""}};
    for (const auto& [text, id] : typed)
    {
        const Character* kind = factory.GetEnemyTemplateFromCorrectedSpawnID(text);
        EXPECT_EQ(kind ? kind->SpawnID : "", id) << text;
    }
    std::set<std::string> drawn;
    for (int i = 0; i < 50; ++i)
        drawn.insert(factory.GetRandomEnemyTemplateForTier(DifficultyTier::Bronze)->SpawnID);
    EXPECT_EQ(drawn, (std::set<std::string>{"Sword2", "free1", "axe"}));

    using Messages = std::vector<std::string>;
    EXPECT_EQ(factory.GetEnemySpawnCostString(31),
              (Messages{"Enemies: sword2 (20), free1 (0)", "Enemies (continued): axe (1)"}));
    EXPECT_EQ(factory.GetEnemySpawnCostString(30),
              (Messages{"Enemies: sword2 (20)", "Enemies (continued): free1 (0)", "Enemies (continued): axe (1)"}));
}
} // namespace

} // namespace tarnwick
