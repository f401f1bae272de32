#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/navigation/ControllerActionGlyph.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "flow/CloneArea.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/arena/ArenaArrowManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/PlayChallenge.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/upgrades/CloneUI.h"
#include "ui/upgrades/EnergyUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "ui/upgrades/UpgradeUITooltip.h"
#include "ui/widgets/ControlsHintPanel.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// An endless run in the upgrade room, after one level. Its player has finished the story.
struct UpgradeRoomTest : testing::Test
{
    using enum UpgradeType;
    Gameplay Game;

    UpgradeRoomTest()
    {
        story().SetProgress(MetagameProgress::P12_DefeatedStoryMode);
        story().ResetToChapter1();
        GameFlowManager::Instance()->SetGameMode(GameMode::Endless);
        run().MarkCurrentLevelAsWon();
        goOn();
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static GameDataManager& run() { return *GameDataManager::Instance(); }
    static MetagameProgressManager& story() { return *MetagameProgressManager::Instance(); }
    static UpgradeManager& shop() { return *UpgradeManager::Instance(); }
    static UpgradeStation& station() { return *shop().UpgradeStation; }
    static CloneManager& clones() { return *CloneManager::Instance(); }
    static GameUIRoot& panels() { return *GameUIRoot::Instance(); }
    static UpgradeUI& screen() { return *panels().UpgradeUI; }
    static UpgradeUIIcon& icon(UpgradeType kind, int level = 1)
    {
        for (UpgradeUIIcon* one : screen().GetIcons())
            if (&one->GetDescription() == shop().GetUpgrade(kind, level))
                return *one;
        throw std::runtime_error("no icon for " + EnumName(kind));
    }

    void goOn()
    {
        UseLevelList({"A|Bronze|Posts|Swordsman1|1", "B|Bronze|Posts|Swordsman1|1"});
        Game.StartEndless();
        Game.WaitForControl();
        Game.RunFor(1.1);
    }
    void quitAndGoOn() { Game.LeaveForTitleScreen(), goOn(); }
    void standAtStation()
    {
        Game.Player().Self().SetPosition(station().Position() + station().Forward() * 7);
        Game.WaitFor("the station to be ready", [&] { return station().CanGrab(Game.Player()); });
        Game.Frames(2);
    }
    void waitForScreen()
    {
        Game.WaitFor("the screen", [] { return screen().IsVisible(); });
        Game.RunFor(0.4);
    }
    void visit(int points)
    {
        shop().SetAvailableSkillPoints(points);
        standAtStation();
        Game.Press(Key::E);
        waitForScreen();
    }
    void click(UpgradeType kind) { Game.Click(MenusApp::MiddleOf(icon(kind).Self())), Game.Frames(2); }
    void tap(const Object& element)
    {
        Game.Touch(0, MenusApp::MiddleOf(element)), Game.RunFor(0.3); // many people press for longer than they click
        Game.Lift(0), Game.Frames(20);
    }
    void press(PadElement button)
    {
        Game.SetPad(button, 1), Game.Frames(2);
        Game.SetPad(button, 0), Game.Frames(2);
    }
    /// Returns the button presses that lead to each control that the focus can reach.
    static std::map<const Object*, std::vector<PadElement>> waysFromFocus()
    {
        std::vector<const Object*> found{InputManager::Instance()->GetControllerSelectTarget()};
        std::map<const Object*, std::vector<PadElement>> ways{{found[0], {}}};
        for (size_t i = 0; i < found.size(); ++i)
            for (const auto& [direction, push] : {std::pair(Direction::Left, PadElement::Left),
                                                  {Direction::Right, PadElement::Right},
                                                  {Direction::Up, PadElement::Up},
                                                  {Direction::Down, PadElement::Down}})
                if (const Selectable* next = found[i]->Find<Selectable>()->FindTowards(direction);
                    next && !ways.contains(&next->Self()))
                {
                    found.push_back(&next->Self());
                    (ways[found.back()] = ways[found[i]]).push_back(push);
                }
        return ways;
    }
    void waitForRelease()
    {
        Game.WaitFor("the release", [] { return !station().GetGrabbedPlayer(); });
    }
    void loseLeftArm()
    {
        MechBodyPart& arm = *Game.Player().GetBodyPart("LowerArmL", MechBodyPartType::LeftArm);
        arm.DestroyArmor(Vector3::Up(), {.PlaySound = false, .CreateVFX = false});
        auto at = [&](float x, float z) { return arm.Self().PointToWorld({x, -0.25f, z}); };
        ASSERT_TRUE(arm.TryCutVolume({at(-1, -1), at(1, -1), at(-1, 1), at(1, 1)}, {1}, false, nullptr, true));
        Game.RunFor(1.5);
        ASSERT_TRUE(Game.Player().HasLimbDamage());
    }
    void waitForNewBody(const Ref<FirstPersonMover>& old)
    {
        Game.WaitFor("a new body",
                     [&] { return CharacterTracker::Instance()->IsAnyPlayerAlive() && &Game.Player() != old.Get(); });
    }
};
} // namespace

TEST_F(UpgradeRoomTest, AWinPaysForAnUpgradeThatIsWeldedOnAndKept)
{
    Game.PlayLevel();
    ASSERT_EQ(shop().GetAvailableSkillPoints(), 1);
    Game.WaitFor("the lift to stand", [&] { return Game.Player().Position().Y < station().Position().Y + 0.5f; });
    EXPECT_EQ(station().UpgradeLabel->Text, "Upgrade ready!");
    Game.Press(Key::E), Game.Frames(3);
    EXPECT_FALSE(station().GetGrabbedPlayer()) << "too far away";

    visit(1);
    EXPECT_TRUE(Game.Player().Self().IsBelow(*station().PlayerHandParent));
    EXPECT_TRUE(Game.Player().IsCameraChildOf(*station().UpgradeCamera));
    click(FireSword);
    EXPECT_EQ(shop().GetAvailableSkillPoints(), 1) << "it costs two";
    click(SpearUnlock);
    waitForRelease();
    Game.RunFor(1.2);
    EXPECT_TRUE(Game.Player().HasWeapon(WeaponType::Spear));
    const Vector3 thrown = station().Self().PointToLocal(Game.Player().Position());
    EXPECT_GT(thrown.Z, 10);
    EXPECT_NEAR(thrown.Y, 0, 0.3f);
    EXPECT_FALSE(InputManager::Instance()->IsCursorEnabled() || Game.Player().IsImmuneToDamage());
    EXPECT_EQ(station().UpgradeLabel->Text, "Go and fight!");

    quitAndGoOn();
    EXPECT_TRUE(Game.Player().HasWeapon(WeaponType::Spear));
    EXPECT_EQ(shop().GetAvailableSkillPoints(), 0);
}

TEST_F(UpgradeRoomTest, WhoeverHasNothingInHandLeavesWithTheWeaponThatHeHasBought)
{
    Game.Player().SetEquippedWeaponType(WeaponType::None, false); // as in a challenge that begins without a weapon
    visit(1);
    click(Hammer);
    waitForRelease();
    Game.RunFor(1.2);
    EXPECT_EQ(Game.Player().GetEquippedWeaponType(), WeaponType::Hammer);
    EXPECT_TRUE(Game.Player().GetCharacterModel()->IsWeaponModelVisibleAndNotDropped(WeaponType::Hammer));
}

TEST_F(UpgradeRoomTest, WhoeverHasBoughtHisFirstAbilitySeesItsKey)
{
    run().SetUpgradeLevel(EmpHammer, 1);
    visit(3);
    click(SmashJump);
    waitForRelease();
    Game.RunFor(1.2);
    const Label& hint = *Game.World.First<ControlsHintPanel>()->AbilityText->Find<Label>();
    EXPECT_TRUE(hint.IsActiveAndEnabled());
    EXPECT_EQ(hint.Text, "Leap and smash");
    Game.Player().TakeFromPlayer(HeldBy::CutsceneCamera);
    Game.RunFor(0.5);
    EXPECT_FALSE(hint.IsActiveAndEnabled()) << "the key does nothing in a cutscene";
}

TEST_F(UpgradeRoomTest, ArrowsLeadToWhatIsNext)
{
    auto lit = []
    {
        const ArenaArrowManager& arrows = *ArenaArrowManager::Instance();
        auto name = [](const auto& group, const char* word) { return std::string(group[0]->IsActive() ? word : ""); };
        return name(arrows.TopGotoArenaArrows, "[fight]") + name(arrows.TopGotoElevatorArrows, "[down]") +
               name(arrows.UpgradeRoomGoToArenaArrows, "[up]") + name(arrows.UpgradeRoomGoToUpgradeArrows, "[shop]");
    };
    Game.RideUp();
    Game.Hold(Key::W), Game.RunFor(1), Game.Release(Key::W);
    EXPECT_EQ(lit(), "[up]");
    Game.Win();
    EXPECT_EQ(lit(), "[down][shop]");
    Game.RideDown();
    Game.WaitFor("the lift to stand", [&] { return Game.Player().Position().Y < station().Position().Y + 0.5f; });
    Game.RunFor(0.5);
    standAtStation();
    Game.RunFor(0.3);
    EXPECT_EQ(lit(), "[shop]");
    shop().SetAvailableSkillPoints(0);
    EXPECT_EQ(lit(), "[up]");
}

TEST_F(UpgradeRoomTest, TheExplanationOfTheDashShowsItsKey)
{
    visit(1);
    const ControllerActionGlyph& key = *screen().UpgradeTooltip->KeyGlyph;
    for (const UpgradeType kind : {Dash, KickUnlock}) // a tutorial explains the kick
    {
        screen().UpgradeTooltip->Show(icon(kind));
        Game.Frames(2);
        EXPECT_EQ(key.ImageToRenderAs->Self().IsActive(), kind == Dash);
    }
    Game.Press(Key::Escape), waitForRelease();
}

TEST_F(UpgradeRoomTest, AFingerReadsWithOneTapAndBuysWithTheNext)
{
    Game.Get<Input>().HasTouchScreen = true;
    shop().SetAvailableSkillPoints(2);
    standAtStation();
    Game.RunFor(0.5);
    tap(*MobileCtrLib::Instance()->EBtn);
    waitForScreen();
    tap(icon(Dash).Self());
    EXPECT_EQ(screen().UpgradeTooltip->TitleLabel->Text, "Dash");
    tap(icon(EnergyCapacity).Self());
    EXPECT_EQ(shop().GetAvailableSkillPoints(), 2);
    tap(icon(EnergyCapacity).Self());
    EXPECT_EQ(screen().AvailableUpgradesLabel->Text, "1");
    tap(*screen().ExitButton);
    waitForRelease();

    const EnergyUI& bar = *panels().EnergyUI;
    EXPECT_EQ(bar.Find<Rectangle>()->Width(), 2 * bar.WidthPerEnergy);
    EXPECT_EQ(bar.DividerContainer->ChildCount(), 1);
    Game.Player().GetEnergySource()->Consume(1.5f);
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::InsufficientEnergyAttempt, 1);
    Game.Frames();
    EXPECT_NEAR(bar.FillImage->FillAmount, 0.25f, 0.02f);
    EXPECT_TRUE(bar.InsufficientEnergyText->Self().IsActive());
    Game.RunFor(bar.InsufficientLabelDuration + 0.1);
    EXPECT_FALSE(bar.InsufficientEnergyText->Self().IsActive());
}

TEST_F(UpgradeRoomTest, AControllerBuysTwoThingsAndIsShownBothWithoutLosingTheStation)
{
    press(PadElement::Down);
    visit(3);
    press(PadElement::Down), press(PadElement::Up);
    for (const UpgradeType kind : {KickUnlock, Hammer})
    {
        const auto ways = waysFromFocus();
        EXPECT_EQ(ways.size(), screen().GetIcons().size() + 1) << "every icon, and the exit";
        for (const PadElement push : ways.at(&icon(kind).Self()))
            press(push);
        EXPECT_TRUE(screen().UpgradeTooltip->IsShowing(icon(kind).GetDescription()));
        press(PadElement::South);
        EXPECT_TRUE(shop().IsUnlocked(kind, 1));
    }
    press(PadElement::East);
    waitForRelease();
    for (TutorialOverlay* hint : {panels().TutorialOverlayKick.Get(), panels().TutorialOverlayHammer.Get()})
    {
        Game.WaitFor("the hint", [&] { return hint->IsOpen(); });
        Game.RunFor(3.5); // until then, it ignores controllers
        EXPECT_EQ(panels().OpenTutorial(), hint);
        press(PadElement::South);
    }
    visit(1);
    Game.Press(Key::Escape), Game.Frames(3);
    EXPECT_FALSE(station().GetGrabbedPlayer()) << "nothing to weld";
    EXPECT_FALSE(panels().EscMenu->IsOpen());
}

TEST_F(UpgradeRoomTest, NoIconCoversAnotherOrLeavesTheScreen)
{
    loseLeftArm();
    const struct
    {
        GameMode Mode = GameMode::Endless;
        MetagameProgress Progress = MetagameProgress::P0_None;
        size_t Icons = 0;
        bool WithHidden = false;
    } cases[] = {{.Icons = 52},
                 {GameMode::Story, MetagameProgress::P0_None, 39},
                 {GameMode::Story, MetagameProgress::P2_FirstHumanEscaped, 46},
                 {GameMode::MultiplayerDuel, MetagameProgress::P0_None, 47},
                 {GameMode::EndlessCoop, MetagameProgress::P0_None, 50},
                 {.Icons = 58, .WithHidden = true}};
    for (const auto& layout : cases)
    {
        SCOPED_TRACE(Format("{0} {1}", EnumName(layout.Mode), EnumName(layout.Progress)));
        for (UpgradeDescription* upgrade : shop().UpgradeDescriptions)
            upgrade->IsUpgradeVisible |= layout.WithHidden && upgrade->UpgradeType != CoopClone;
        story().SetProgress(layout.Progress);
        GameFlowManager::Instance()->SetGameMode(layout.Mode);
        screen().Show();
        GameFlowManager::Instance()->SetGameMode(GameMode::Endless);
        Game.RunFor(0.4);
        EXPECT_GE(screen().GetIcons().size(), layout.Icons);
        const Vector2 size = screen().FindAbove<Canvas>()->Size();
        std::vector<Rect> taken{screen().ExitButton->Find<Rectangle>()->OnScreen(),
                                screen().TitleText->Frame()->OnScreen()};
        for (const UpgradeUIIcon* one : screen().GetIcons())
        {
            const Rect place = one->Find<Rectangle>()->OnScreen();
            EXPECT_TRUE(place.X >= 0 && place.Y >= 0 && place.X + place.Width <= size.X &&
                        place.Y + place.Height <= size.Y)
                << one->GetDescription().Name();
            if (one->AdditionalCostBGImage->Self().IsActive())
            {
                EXPECT_GE(one->AdditionalCostBGImage->Find<Rectangle>()->OnScreen().Y, 0)
                    << one->GetDescription().Name();
            }
            for (const Rect& other : taken)
                EXPECT_FALSE(place.X < other.X + other.Width && other.X < place.X + place.Width &&
                             place.Y < other.Y + other.Height && other.Y < place.Y + place.Height)
                    << one->GetDescription().Name();
            taken.push_back(place);
        }
    }
}

TEST_F(UpgradeRoomTest, SpokesFanOutAroundTheDirectionOfTheirParent)
{
    for (UpgradeDescription* one : shop().UpgradeDescriptions)
    {
        one->AngleOffset = one->RadiusOffset = 0;
        one->RequiredMetagameProgress = MetagameProgress::P0_None;
    }
    shop().GetUpgrade(GetUp, 1)->SortOrder = 1;
    screen().RotationOffset = 0, screen().ChildAngle = 30;
    screen().HackyHammerHiddenCompensationAngle = 5, screen().HackySpearHiddenCompensationAngle = 2;
    auto angle = [](UpgradeType to, UpgradeType from = None)
    {
        auto place = [](UpgradeType kind)
        { return kind == None ? Vector2() : icon(kind).Find<Rectangle>()->AnchoredPosition(); };
        const Vector2 way = place(to) - place(from);
        return std::atan2(way.Y, way.X) * RadiansToDegrees;
    };
    // Six roots, and the branch of consumables.
    screen().Show();
    const float first = -3 * 360.0f / 7;
    EXPECT_NEAR(angle(KickUnlock), first, 0.01f);
    EXPECT_NEAR(angle(SpearUnlock), 0, 0.01f);
    EXPECT_NEAR(angle(GetUp, KickUnlock), first - 15, 0.01f);
    EXPECT_NEAR(angle(KickPower, KickUnlock), first + 15, 0.01f);

    // The story's cutscene offers no clones, so only armour stays on the ring.
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    screen().Show({.IsStoryCutsceneMode = true});
    EXPECT_NEAR(angle(SpearUnlock), 7, 0.01f);
    EXPECT_NEAR(icon(Armor).Find<Rectangle>()->AnchoredPosition().Length(), screen().FirstCircleRadius, 0.01f);
    EXPECT_THROW(icon(Clone), std::runtime_error);
    EXPECT_FALSE(screen().ExitButton->IsActive());
}

TEST_F(UpgradeRoomTest, WhenChanceChoosesThePlayerCanNeitherBuyNorLeave)
{
    PlayChallenge({.GameplayModifiers = {GameplayModifierType::UpgradesAreRandom}});
    shop().GetUpgrade(Clone, 1)->IsUpgradeVisible = shop().GetUpgrade(FireSword, 1)->IsUpgradeVisible = false;
    visit(2);
    click(Dash);
    screen().OnExitButtonClicked();
    EXPECT_TRUE(screen().IsVisible());
    EXPECT_EQ(shop().GetAvailableSkillPoints(), 2);
    waitForRelease();
    EXPECT_EQ(shop().GetAvailableSkillPoints(), 0);
}

TEST_F(UpgradeRoomTest, TheGameCanBeClosedWhileThePlayerChooses)
{
    screen().Show();
    Game.Frames(3);
    Game.World.Clear();
}

TEST_F(UpgradeRoomTest, ThePlayerGoesOnInTheCloneThatHeBought)
{
    visit(2);
    click(Clone);
    EXPECT_EQ(clones().GetNumClones(), 1);
    Game.WaitFor("its body", [] { return clones().CloneArea->GetNumBodies() == 1; });
    EXPECT_EQ(panels().CloneUI->Self().ChildCount(), 1);
    quitAndGoOn();
    EXPECT_EQ(clones().CloneArea->GetNumBodies(), 1);

    Game.RideUp();
    EXPECT_FALSE(station().Self().IsActive());
    const Ref<FirstPersonMover> old = Game.Player();
    Game.KillPlayer();
    EXPECT_EQ(clones().GetNumClones(), 0);
    waitForNewBody(old);
    Game.RunFor(1.2);
    EXPECT_LT(Distance(Game.Player().Position(), clones().CloneArea->GetClonePosition(0)), 0.5f);
    EXPECT_EQ(Camera::Main(), Game.Player().GetPlayerCamera());
    EXPECT_TRUE(station().Self().IsActive());
    Game.Hold(Key::W), Game.RunFor(1), Game.Release(Key::W);
    EXPECT_GT(Distance(Game.Player().Position(), clones().CloneArea->GetClonePosition(0)), 8) << "nothing bars his way";
    Game.EnterLift();
}

TEST_F(UpgradeRoomTest, LivesStandOutFromAnyBackground)
{
    const CloneUI& lives = *panels().CloneUI;
    for (const CloneUIIcon* icon :
         {lives.CloneIconTemplate.Get(), lives.TeamRevivalTemplate.Get(), lives.TransferIconTemplate.Get()})
    {
        const auto pixels = icon->Find<Image>()->Sprite->Paint(40, 40);
        const auto isDark = [](const Colour32& pixel) { return pixel.A > 150 && pixel.G < 40; };
        const auto isBright = [](const Colour32& pixel) { return pixel.A > 150 && pixel.G > 150; };
        EXPECT_GT(std::ranges::count_if(pixels, isDark), 300) << icon->Self().Name;
        EXPECT_GT(std::ranges::count_if(pixels, isBright), 200) << icon->Self().Name;
    }
}

TEST_F(UpgradeRoomTest, TheNextBodyIsAnnouncedWhenACommentatorHasEndedHisSentence)
{
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.PlaySequence("FirstEndlessLevelIntro", false, 0);
    Game.WaitFor("his voice", [&] { return speech.GetTimeRemainingOfCurrentSentence() > 1.5f; });
    clones().CloneArea->ActivateNextClone();
    Game.RunFor(1);
    const SpeakerNames announcer = speech.GetSequence("AnnounceCloneActivated")->Sentences.at(0).SpeakerName;
    const SoundSource& voice = *speech.GetSpeakerDefinition(announcer).AudioSource;
    EXPECT_TRUE(voice.IsPlaying());
    EXPECT_EQ(voice.ClipTime(), 0);
}

TEST_F(UpgradeRoomTest, ACloneThatHasNoBodyYetGetsOneAndOnlyOne)
{
    const Ref<FirstPersonMover> old = Game.Player();
    shop().CloseUIDelay = 2; // otherwise its body would appear after the player needs it
    clones().CreateClone(false);
    Game.KillPlayer();
    waitForNewBody(old);
    Game.RunFor(2);
    EXPECT_EQ(clones().GetNumClones(), 0);
    EXPECT_EQ(clones().CloneArea->GetNumBodies(), 0);
}

TEST_F(UpgradeRoomTest, ACloneThatIsStillInTheDoorwayLetsThePlayerOut)
{
    clones().CreateClone(false);
    Game.WaitFor("its body", [] { return clones().CloneArea->GetNumBodies() == 1; });
    Game.RunFor(0.3);
    clones().CloneArea->ActivateNextClone();
    Game.RunFor(1.2);
    EXPECT_LT(Distance(Game.Player().Position(), clones().CloneArea->GetClonePosition(0)), 0.5f);
    Game.Hold(Key::W), Game.RunFor(1), Game.Release(Key::W);
    EXPECT_GT(Distance(Game.Player().Position(), clones().CloneArea->GetClonePosition(0)), 8);
}

TEST_F(UpgradeRoomTest, TheRunIsLostWhenTheLastCloneDiesWhileThePlayerWaitsForIt)
{
    clones().CreateClone(false);
    Game.WaitFor("its body", [] { return clones().CloneArea->GetNumBodies() == 1; });
    int losses = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayerKilledWithNoClones,
                                                     Callback<>([&] { ++losses; }));
    Game.KillPlayer();
    Game.World.All<CloneUpgradeRoomController>().at(0)->Find<Character>()->Kill(nullptr, DamageSourceType::Lava, 2);
    EXPECT_EQ(clones().GetNumClones(), 0);
    Game.WaitFor("the defeat", [&] { return losses > 0; });
    EXPECT_TRUE(GameFlowManager::Instance()->HasLostRound());
}

TEST_F(UpgradeRoomTest, ARepairBringsAWholeBodyInItsArmour)
{
    visit(1);
    EXPECT_THROW(icon(Repair), std::runtime_error);
    click(Armor);
    waitForRelease();
    loseLeftArm();
    quitAndGoOn();
    EXPECT_TRUE(Game.Player().HasLimbDamage());
    EXPECT_EQ(Game.Player().GetBodyPartTypesCoveredByArmor().size(), 5u);

    const Ref<FirstPersonMover> old = Game.Player();
    visit(1);
    click(Repair);
    waitForNewBody(old);
    Game.WaitFor("the end of the repair", [] { return !station().IsRepairInProgress(); });
    EXPECT_FALSE(Game.Player().HasLimbDamage());
    EXPECT_TRUE(ArmorManager::Instance()->HasFullArmor(&Game.Player()));
    EXPECT_LT(Distance(Game.Player().Position(), station().RepairCloneTargetLocation->Position()), 5);
    EXPECT_EQ(clones().GetNumClones(), 0);
    EXPECT_TRUE(run().GetPlayerBodyPartDamages().empty());
    visit(0);
}

TEST_F(UpgradeRoomTest, WhoQuitsInARepairHasWhatHePaidForAndNoMore)
{
    for (const bool afterDeath : {false, true})
    {
        ArmorManager::Instance()->AddArmorToPlayerData();
        Game.Player().RefreshUpgrades();
        loseLeftArm();
        visit(1);
        click(Repair);
        Game.WaitFor(
            "the moment", [&]
            { return afterDeath ? !CharacterTracker::Instance()->IsAnyPlayerAlive() : clones().GetNumClones() == 1; });
        quitAndGoOn();
        EXPECT_FALSE(Game.Player().HasLimbDamage());
        EXPECT_TRUE(ArmorManager::Instance()->HasAnyArmor(&Game.Player()));
        EXPECT_EQ(clones().GetNumClones() + shop().GetAvailableSkillPoints(), 0);
    }
}

TEST_F(UpgradeRoomTest, WhoDiesAsHeIsPickedUpIsLetGo)
{
    for (const double after : {0.1, 0.4})
    {
        clones().CreateClone(false);
        standAtStation();
        Game.Press(Key::E), Game.RunFor(after);
        const Ref<FirstPersonMover> old = Found(station().GetGrabbedPlayer());
        Game.KillPlayer();
        waitForNewBody(old);
        EXPECT_FALSE(station().GetGrabbedPlayer() || InputManager::Instance()->IsCursorEnabled());
    }
}

TEST_F(UpgradeRoomTest, AStationForArmourAloneAsksNothing)
{
    station().IsArmorOnly = true;
    standAtStation();
    Game.Press(Key::E);
    Game.RunFor(2.5);
    EXPECT_FALSE(screen().IsVisible() || ArmorManager::Instance()->HasAnyArmor(&Game.Player()));
    waitForRelease();
    EXPECT_TRUE(ArmorManager::Instance()->HasFullArmor(&Game.Player()));
    EXPECT_FALSE(station().CanGrab(Game.Player())) << "not again at once";
}

TEST_F(UpgradeRoomTest, TheViewDoesNotLeapWhenAPlayerWhoWasLyingIsPutDown)
{
    station().IsArmorOnly = true;
    standAtStation();
    Game.Player().SendFalling(station().Forward(), 0.05f, 1, 0.3f, nullptr);
    Game.RunFor(1);
    Game.Press(Key::E), Game.Frames(2);
    ASSERT_TRUE(station().GetGrabbedPlayer());
    Vector3 place = Camera::Main()->Position();
    for (int i = 0; i < 360; ++i)
    {
        Game.Frames();
        ASSERT_LT(Distance(std::exchange(place, Camera::Main()->Position()), Camera::Main()->Position()), 2) << i;
    }
    EXPECT_FALSE(station().GetGrabbedPlayer());
}

} // namespace tarnwick
