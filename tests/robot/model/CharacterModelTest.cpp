#include "ai/EnemyFactory.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "combat/weapons/WeaponManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/RaptorCharacterModel.h"
#include "tests/support/game/GameApp.h"
#include "voxel/Volume.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Records what its model reports, and does not change the model.
class Listener : public FirstPersonMover
{
public:
    std::vector<std::string> Heard;
    bool IsGone = false;

    std::string Last() const { return Heard.empty() ? "" : Heard.back(); }
    int Count(const std::string& what) const { return static_cast<int>(std::count(Heard.begin(), Heard.end(), what)); }

    bool IsDetached() const override { return IsGone; }
    void OnPlayUpperAnimationCalled(const std::string& name) override { Heard.push_back("upper " + name); }
    void OnPlayLegsAnimationCalled(const std::string& name) override { Heard.push_back("legs " + name); }
    void OnSwordSwingStarted() override { Heard.push_back("swing"); }
    void OnSwordCutFinished() override { Heard.push_back("cut"); }
};

class CharacterModelTest : public testing::Test
{
protected:
    CharacterModelTest()
    {
        app.SetMode(GameMode::Endless);
        catalogue = app.World.Create("Catalogue").Add<CharacterAnimationManager>();
        robot = app.World.Create("Robot").Add<Listener>();
        robot->SetEnabled(false);
        model =
            app.World.Instantiate(*app.Resources.Template("robots/PlayerModel"), robot->Self()).Find<CharacterModel>();
        model->SetOwner(*robot);
        catalogue->CacheAnimationDurations(model->GetUpperAnimationController());
    }
    ~CharacterModelTest() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }

    /// Moves the robot for this long, and returns how far a standing foot slides in a tick at most.
    float slide(const Vector3& velocity, float seconds)
    {
        float most = 0;
        std::map<std::string, Vector3> before;
        for (int i = 0; i < static_cast<int>(seconds * 60); ++i)
        {
            robot->Self().SetPosition(robot->Position() + velocity * Time().Step);
            app.Frames();
            for (const char* name : {"FootR", "FootL"})
            {
                const Object& foot = *model->Self().FindNamed(name);
                const float level = robot->Position().Y;
                // Points of the sole: heel, middle and toes.
                for (const Vector3& local :
                     {Vector3(0, -0.4f, -0.3f), Vector3(0, -0.4f, 0.1f), Vector3(0, -0.4f, 0.5f)})
                {
                    const std::string key = name + std::to_string(local.Z);
                    const Vector3 sole = foot.PointToWorld(local);
                    if (sole.Y - level > 0.03f)
                        before.erase(key);
                    else if (auto [place, isNew] = before.try_emplace(key, sole); !isNew)
                        most = std::max(most, Distance(std::exchange(place->second, sole).Flat(), sole.Flat()));
                }
            }
        }
        return most;
    }

    GameApp app;
    Ref<CharacterAnimationManager> catalogue;
    Ears& ears = app.AddManager<Ears>();
    Ref<Listener> robot;
    Ref<CharacterModel> model;
};

TEST_F(CharacterModelTest, LegsAndUpperBodyPlayByThemselves)
{
    model->SetLegsBool("IsMoving", true);
    slide({0, 0, 12}, 1.3f);
    EXPECT_TRUE(model->LegsAnimator->IsIn("Run"));
    EXPECT_TRUE(model->UpperAnimator->IsIn("Base Layer.Idle.Idle_Sword"));
    EXPECT_EQ(ears.Heard("FootstepRobot"), 5) << "two steps in 0.6 seconds, the first at once";

    model->SetLegsBool("IsMoving", false);
    model->PlayUpper("NoSuchThing");
    app.RunFor(0.5);
    EXPECT_TRUE(model->LegsAnimator->IsIn("Idle"));
    EXPECT_TRUE(model->UpperAnimator->IsIn("Idle_Sword"));
    EXPECT_EQ(robot->Last(), "upper NoSuchThing");
    ASSERT_EQ(app.Errors.size(), 1u) << "said once, and played idle";
    app.Errors.clear();
}

TEST_F(CharacterModelTest, ArmsSwingInStepWithTheLegs)
{
    model->SetLegsBool("IsMoving", true);
    slide({0, 0, 12}, 0.4f);
    model->SetUpperBool("IsMoving", true);
    slide({0, 0, 12}, 0.4f);
    ASSERT_TRUE(model->UpperAnimator->IsIn("Base Layer.Running.Runforward_Sword"));
    EXPECT_NEAR(model->UpperAnimator->Progress(), model->LegsAnimator->Progress(), 0.001f);

    // Running back begins with its first step. The arms do not jump there.
    const Object& arm = *model->Self().FindNamed("UpperArmL");
    model->SetLegsBool("IsMovingBack", true);
    for (int i = 0; i < 12; ++i)
    {
        const Vector3 before = arm.Forward();
        slide({0, 0, -12}, 0.02f);
        EXPECT_LT(AngleBetween(arm.Forward(), before), 30) << "tick " << i;
    }
    EXPECT_NEAR(model->UpperAnimator->Progress(), model->LegsAnimator->Progress(), 0.01f);
}

TEST_F(CharacterModelTest, TurningOnTheSpotTakesSteps)
{
    for (int i = 0; i < 30; ++i)
    {
        robot->Self().Turn(2, Vector3::Up());
        app.Frames();
    }
    EXPECT_TRUE(model->LegsAnimator->IsIn("Turn_Right"));
    app.RunFor(0.5);
    EXPECT_TRUE(model->LegsAnimator->IsIn("Idle"));
}

TEST_F(CharacterModelTest, StandingFeetKeepTheirPlace)
{
    model->SetLegsBool("IsMoving", true);
    EXPECT_LT(slide({0, 0, 12}, 0.2f), 1.7f) << "while it starts";
    EXPECT_LT(slide({0, 0, 12}, 1.3f), 0.034f) << "of 0.2 that it travels";
    model->SetLegsBool("IsMovingBack", true);
    slide({0, 0, -12}, 0.3f);
    EXPECT_LT(slide({0, 0, -12}, 1.3f), 0.043f) << "backwards";
    model->SetLegsBool("IsMovingBack", false);
    slide({-12, 0, 0}, 0.4f);
    EXPECT_LT(slide({-12, 0, 0}, 1.3f), 0.068f) << "to the left, the legs still pointing ahead";
    model->SetLegsBool("IsMoving", false);
    slide({}, 0.4f);
    EXPECT_LT(slide({}, 4), 0.005f) << "at rest";
}

TEST_F(CharacterModelTest, NoLegFliesUpWhenARunningRobotLands)
{
    model->SetLegsBool("IsJumping", true);
    app.RunFor(0.5);
    model->SetLegsBool("IsMoving", true);
    model->SetLegsBool("IsJumping", false);
    for (int i = 0; i < 36; ++i)
    {
        slide({0, 0, 12}, 0.02f);
        for (const char* foot : {"FootR", "FootL"})
            EXPECT_LT(model->LegsTransform->PointToLocal(model->Self().FindNamed(foot)->Position()).Y, 0) << foot << i;
    }
}

TEST_F(CharacterModelTest, StrikesCutForAMomentAndEndAtRest)
{
    const std::pair<const char*, std::vector<const char*>> weapons[] = {
        {"robots/Sword",
         {"StrikeForward", "StrikeLeft", "StrikeRight", "StrikeChargeForward", "StrikeChargeLeft",
          "StrikeChargeRight"}},
        {"robots/Hammer", {"StrikeForward", "StrikeLeft", "StrikeRight"}},
        {"robots/Spear", {"StrikeForward"}}};
    for (const auto& [controller, strikes] : weapons)
    {
        model->SetUpperAnimator(app.Resources.Load<AnimatorController>(controller));
        for (const char* strike : strikes)
        {
            SCOPED_TRACE(std::string(controller) + " " + strike);
            robot->Heard.clear();
            model->PlayUpper(strike);
            EXPECT_TRUE(app.RunUntil([&] { return robot->Last() == "swing"; }, 0.4));
            EXPECT_TRUE(model->UpperAnimator->IsIn(strike));
            EXPECT_TRUE(app.RunUntil([&] { return robot->Last() == "cut"; }, 0.7));
            EXPECT_TRUE(app.RunUntil([&] { return model->UpperAnimator->IsIn("Base Layer.Idle.Idle_Sword"); }, 0.7));
            EXPECT_EQ(robot->Count("swing"), 1);
        }
    }
    model->SetUpperAnimator(app.Resources.Load<AnimatorController>("robots/Sword"));

    // A stroke from above cuts until the robot lands.
    model->SetUpperBool("StrikeAirCleave", true);
    model->PlayUpper("StrikeAirCleave");
    app.RunFor(2);
    EXPECT_EQ(robot->Last(), "swing");
    EXPECT_TRUE(model->UpperAnimator->IsIn("Base Layer.StrikeAirCleave"));
    model->SetUpperBool("StrikeAirCleave", false);
    app.RunFor(1);
    EXPECT_EQ(robot->Last(), "cut");
    EXPECT_TRUE(model->UpperAnimator->IsIn("Idle_Sword"));

    // A blade that was knocked back before it could cut does not cut later.
    robot->Heard.clear();
    model->PlayUpper("StrikeLeft");
    app.RunFor(0.1);
    model->PlayUpper("KnockAwaySwordLeft");
    app.RunFor(0.2);
    EXPECT_EQ(robot->Count("swing"), 0);
}

TEST_F(CharacterModelTest, TheRobotHearsOfItsAnimationsWhileItLives)
{
    model->PlayLegs("Idle");
    EXPECT_EQ(robot->Last(), "legs Idle");
    model->CrossFadeUpper("Idle_Sword", 0.5f);
    EXPECT_EQ(robot->Last(), "upper Idle_Sword");
    robot->IsGone = true;
    model->PlayLegs("Run");
    EXPECT_EQ(robot->Last(), "upper Idle_Sword");
    robot->IsGone = false;

    model->UpperAnimator->Self().SetActive(false);
    model->UpperAnimator = nullptr;
    model->PlayUpper("Idle_Sword");
    EXPECT_EQ(robot->Heard.size(), 3u) << "also without an animator";
    model->PlayUpperWithTimeSkipped("Idle_Sword", 0.1f, true);
    EXPECT_EQ(robot->Heard.size(), 3u);
    robot->Kill(nullptr, DamageSourceType::None, -1);
    model->PlayLegs("Run");
    EXPECT_EQ(robot->Heard.size(), 3u);
}

TEST_F(CharacterModelTest, LateAnimationsStartInTheMiddleAndFramesAreHeld)
{
    const float length = catalogue->GetAnimationDuration(model->GetUpperAnimationController(), "Idle_Sword");
    ASSERT_GT(length, 0);
    model->PlayUpperWithTimeSkipped("Idle_Sword", length * 2.25f, true);
    EXPECT_FLOAT_EQ(model->UpperAnimator->Progress(), 2.25f) << "not clamped";

    model->RenderUpperAnimationFrame("Idle_Sword", length);
    EXPECT_EQ(model->UpperAnimator->Speed, 0);
    EXPECT_FLOAT_EQ(model->UpperAnimator->Progress(), 1);
    model->RenderUpperAnimationFrame("Idle_Sword", length * 1.01f);
    EXPECT_EQ(model->UpperAnimator->Speed, 1);
    EXPECT_EQ(model->UpperAnimator->Progress(), 0);

    // Only robots that fight must know how long each animation takes.
    WeaponManager& weapons = app.World.Create("Weapons").Add<WeaponManager>();
    weapons.DefaultLegsAnimator = model->GetLowerAnimationController();
    model->PlayLegsWithTimeSkipped("Run", 0.2f, false);
    EXPECT_TRUE(app.Errors.empty());
    model->PlayLegsWithTimeSkipped("Run", 0.2f, true);
    EXPECT_EQ(std::exchange(app.Errors, {}).size(), 1u);
    EXPECT_EQ(model->LegsAnimator->Progress(), 0);
    catalogue->Initialize();
    model->PlayLegsWithTimeSkipped("Run", 0.2f, true);
    EXPECT_GT(model->LegsAnimator->Progress(), 0.3f);
}

TEST_F(CharacterModelTest, HalvesThatArePosedByHandRest)
{
    const Quaternion up = Quaternion::FromEuler({-90, 0, 0});
    model->SetChildRotationFromAnimation(true, "HandL", up);
    EXPECT_NE(model->Self().FindNamed("HandL")->LocalRotation(), up) << "not by hand yet";
    model->SetManualUpperAnimationEnabled(true);
    model->SetChildRotationFromAnimation(true, "HandL", up);
    app.Frames(3);
    EXPECT_TRUE(model->HasChildBodyPart("HandL"));
    EXPECT_EQ(model->GetChildRotationForBodypart("HandL"), up);
    EXPECT_FALSE(model->HasChildBodyPart("Wing"));
    EXPECT_TRUE(model->LegsAnimator->IsEnabled());
    model->SetManualUpperAnimationEnabled(false);
    app.Frames(3);
    EXPECT_NE(model->GetChildRotationForBodypart("HandL"), up);
}

TEST_F(CharacterModelTest, AHeldBackUpperBodyKeepsItsController)
{
    auto before = model->GetUpperAnimationController();
    model->SetUpperAnimatorSettingDisabled(true);
    model->SetUpperAnimator(model->GetLowerAnimationController());
    EXPECT_EQ(model->GetUpperAnimationController(), before);
    EXPECT_EQ(catalogue->GetAnimationDuration(model->GetLowerAnimationController(), "Run"), -1);
    model->SetUpperAnimatorSettingDisabled(false);
    model->SetUpperAnimator(model->GetLowerAnimationController());
    EXPECT_GT(catalogue->GetAnimationDuration(model->GetLowerAnimationController(), "Run"), 0);
}

TEST_F(CharacterModelTest, KickProbesAreThereWhileItKicks)
{
    Object& probe = app.World.CreateTemplate("Probe");
    probe.Add<KickTriggerProbe>();
    EnemyFactory::Instance()->KickTriggerProbeTemplate = EnemyFactory::Instance()->TailKickTriggerProbeTemplate = probe;
    EnemyFactory::Instance()->ShieldKickTriggerProbeTemplate = nullptr;
    model->CreateKickProbes(2);
    EXPECT_FALSE(model->IsKickProbeActive());
    model->SetShieldKickProbeEnabled(true);
    EXPECT_FALSE(model->IsKickProbeActive()) << "its shield has none";
    model->SetLeftLegKickProbeEnabled(true);
    EXPECT_TRUE(model->IsKickProbeActive());
    EXPECT_EQ(model->GetActiveKickProbePosition(), model->LowerLegLeft->Position());
    model->DisableAllKickProbes();
    EXPECT_EQ(model->GetActiveKickProbePosition(), Vector3());
    EXPECT_EQ(std::exchange(app.Errors, {}).size(), 1u);

    RaptorCharacterModel& raptor = app.World.Create("Raptor", &robot->Self()).Add<RaptorCharacterModel>();
    Object& tail = app.World.Create("Tail", &raptor.Self());
    tail.SetPosition({0, 1, -2});
    raptor.TailKickProbeParent = tail;
    raptor.SetOwner(*robot);
    raptor.CreateKickProbes(1);
    raptor.SetRightLegKickProbeEnabled(true);
    EXPECT_FALSE(raptor.IsKickProbeActive());
    raptor.SetTailkickProbeEnabled(true);
    EXPECT_EQ(raptor.GetActiveKickProbePosition(), tail.Position());
    raptor.DisableAllKickProbes();
    raptor.GetActiveKickProbePosition();
    EXPECT_EQ(std::exchange(app.Errors, {}).size(), 1u);
}

bool isPaintedWith(const CharacterModel& model, const Colour& colour)
{
    for (Volume* volume : model.Self().AllBelow<Volume>())
        for (const Voxel& voxel : volume->GetCurrentFrame().Voxels)
            if (voxel.Active() && voxel.Color.R == colour.Bytes().R && voxel.Color.G == colour.Bytes().G &&
                voxel.Color.B == colour.Bytes().B)
                return true;
    return false;
}

TEST_F(CharacterModelTest, TheTrimTakesThePlayersColourToo)
{
    const Colour trim = model->MultiplayerColorsToOverride.at(1);
    app.Frames(3);
    ASSERT_TRUE(isPaintedWith(*model, trim));
    model->OverridePatternColor({0, 1, 0}, false);
    app.Frames(3);
    EXPECT_FALSE(isPaintedWith(*model, trim));
}

TEST_F(CharacterModelTest, PlayersGiveTheirColour)
{
    auto has = [&](const Colour& colour)
    {
        app.Frames(3);
        return isPaintedWith(*model, colour);
    };
    model->SecondPatternColor = Colour::Clear();
    const Colour plate = model->PatternColor, trim = model->MultiplayerColorsToOverride.at(1), green(0, 1, 0),
                 grey(0.5f, 0.5f, 0.5f);
    ASSERT_TRUE(has(plate) && has(trim));
    EXPECT_EQ(model->GetFavouriteColor(), plate);
    model->OverridePatternColor(green, false);
    EXPECT_EQ(model->GetFavouriteColor(), green);
    EXPECT_TRUE(has(green) && has(trim));
    EXPECT_FALSE(has(plate));

    app.SetMode(GameMode::BattleRoyale);
    model->OverridePatternColor(grey, false);
    EXPECT_TRUE(has(grey)) << "players can also choose colours without a hue";
    EXPECT_FALSE(has(trim)) << "in a match, all of its colours change";
}

TEST_F(CharacterModelTest, PlayersHaveBlueEyesInEachLook)
{
    Colour blue, red;
    ASSERT_TRUE(Colour::FromHex("#3FE4FF00", blue) && Colour::FromHex("#FF4A2E00", red));
    app.SetMode(GameMode::BattleRoyale);
    const auto& looks = *app.Resources.Template<MultiplayerCharacterCustomizationManager>("robots/skins/Skins");
    for (const CharacterModelCustomizationEntry& look : looks.CharacterModels)
    {
        auto& player =
            *app.World.Instantiate(*app.Resources.Template(look.CharacterModelTemplate)).Find<CharacterModel>();
        player.OverridePatternColor({1, 1, 0}, false);
        app.Frames(3);
        const ReplaceVoxelColorOnDeath& eyes = *player.FindBelow<ReplaceVoxelColorOnDeath>();
        EXPECT_EQ(eyes.New, blue) << look.Name;
        EXPECT_GT(std::ranges::count(eyes.Find<Volume>()->GetCurrentFrame().Voxels, blue.Bytes(), &Voxel::Color), 0)
            << look.Name;
        EXPECT_FALSE(isPaintedWith(player, red)) << look.Name << " has lamps like an enemy";
    }
}

TEST_F(CharacterModelTest, AHiddenModelComesBackAsItWas)
{
    Object& torso = *model->Self().FindNamed("Torso")->ChildNamed("Voxels");
    Object& head = *model->Self().FindNamed("Head")->ChildNamed("Voxels");
    head.SetActive(false);
    model->HideAllBodyPartsandArmor();
    EXPECT_TRUE(model->IsModelTemporarilyHidden());
    EXPECT_FALSE(torso.IsActive());
    model->ShowAllHiddenBodyPartsAndArmor();
    EXPECT_FALSE(model->IsModelTemporarilyHidden());
    EXPECT_TRUE(torso.IsActive());
    EXPECT_FALSE(head.IsActive()) << "it was gone before";
}

TEST_F(CharacterModelTest, FeetSoundAndHoldOnInSpace)
{
    model->OnFootAboutToBeDown(true);
    EXPECT_EQ(ears.Heard("MagBootsStep"), 0);
    robot->SetIsUsingMagBoots(true);
    model->OnFootAboutToBeDown(true);
    EXPECT_EQ(ears.Heard("MagBootsStep"), 1);
}

TEST_F(CharacterModelTest, TheCatalogueKnowsClipsByTheirStates)
{
    struct Case
    {
        const char* Clip;
        const char* State;
    };
    auto controller = std::make_shared<AnimatorController>();
    const Case cases[] = {{"MechUpper_Idle_Bow_Multiplayer", "Idle_Bow"},
                          {"MechUpper_Strike_Hammer", "Strike"},
                          {"MechLegs_Run_Spear", "Run"},
                          {"MechUpper_Idle_Spear_NoShield", "Idle_Spear_NoShield"},
                          {"AnalysisBot_Walk", "Walk"},
                          {"FleetOverseerUpper_Walk", "FO_Walk"}};
    for (const Case& one : cases)
    {
        auto clip = std::make_shared<AnimationClip>();
        clip->Name = one.Clip, clip->Length = 2;
        controller->Clips.push_back({clip, {}});
    }
    EXPECT_EQ(catalogue->GetAnimationDuration(controller, "Run"), -1);
    catalogue->CacheAnimationDurations(controller);
    for (const Case& one : cases)
        EXPECT_EQ(catalogue->GetAnimationDuration(controller, one.State), 2) << one.Clip;
    EXPECT_EQ(catalogue->GetAnimationDuration(controller, "Dance"), -1);

    AttackManager& attacks = app.World.Create("Attacks").Add<AttackManager>();
    attacks.MultiplayerAttackSpeedMultiplier = 1.25f;
    EXPECT_EQ(catalogue->GetAnimationDuration(controller, "Run"), 2);
    app.SetMode(GameMode::MultiplayerDuel);
    EXPECT_EQ(catalogue->GetAnimationDuration(controller, "Run"), 1.6f);
}
} // namespace

} // namespace tarnwick
