/*
 * Plays through the menus with workshop items made by the test and checks what the game does with
 * them: announcing, sorting into tiers, rating and listing as challenges. The tests fill the
 * shared workshop's lists before the code that reads them runs, then look at the managers and at
 * the screens. Votes are read back from the workshop, and preview pictures come from a web server
 * that the test answers itself. Screenshots are written on request.
 */
#include "editor/NowPlayingWorkshopManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ExportedChallenge.h"
#include "engine/base/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "tests/support/WebServerByHand.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/WorkshopOfTest.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/PreviousAndNextWorkshopLevelDisplay.h"
#include "ui/editor/RateLastLevelUI.h"
#include "ui/editor/WorkshopChallengeDisplay.h"
#include "ui/editor/WorkshopItemDetailsDisplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct WorkshopItems : testing::Test
{
    // When this variable is set, the game opens a real window and Picture saves into that folder.
    // Otherwise Picture does nothing.
    const char* Folder = std::getenv("TARNWICK_PICTURES");
    MenusApp Game{Hand::Mouse, {.Window = Folder != nullptr, .Width = 1280, .Height = 720}};
    WorkshopOfTest& Workshop = WorkshopOfTest::Open();

    // The body runs before the members are destroyed, so Game can still be read here.
    ~WorkshopItems() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
    static NowPlayingWorkshopManager& NowPlaying() { return *NowPlayingWorkshopManager::Instance(); }
    void BeginEndless()
    {
        // The second choice is tried only if the first succeeded, since its button belongs to the
        // screen that the first one opens.
        ASSERT_TRUE(Game.Choose("Front/Play") && Game.Choose("Endless Mode"));
        Game.BeginRun();
    }
    // Saves the given texture, or the screen when there is none.
    void Picture(const std::string& name, const std::shared_ptr<Texture>& target = nullptr)
    {
        if (!Folder)
            return;
        Renderer& renderer = Game.Get<Renderer>();
        (target ? renderer.ReadPixels(*target) : renderer.ReadPixels())
            ->WritePng(std::filesystem::path(Folder) / (name + ".png"));
    }
};
} // namespace

TEST_F(WorkshopItems, TheScreensTellForTwoSecondsWhoseLevelItIs)
{
    BeginEndless();
    auto& display = *Game.World.All<PreviousAndNextWorkshopLevelDisplay>(Look::Everywhere).front();
    EXPECT_FALSE(display.Self().IsActive()) << "it is the game's own";
    const auto first = MakeWorkshopItem("The Frozen Yard"), second = MakeWorkshopItem("Stairs");
    // The level before this one is the game's own and does not count as a previous item, so it
    // takes a second workshop level to have both.
    SpawnAsWorkshopLevel(first);
    EXPECT_FALSE(NowPlaying().HasBothPreviousAndNext());
    SpawnAsWorkshopLevel(second);
    EXPECT_TRUE(NowPlaying().HasBothPreviousAndNext());
    EXPECT_EQ(NowPlaying().GetPreviousItem(), first);
    EXPECT_EQ(NowPlaying().GetCurrentItemDescription(), "up next:");
    EXPECT_EQ(NowPlaying().GetPreviousItemDescription(), "just played:");

    // Stops the game's clock: the display has to count its two seconds in real time. It is still
    // there after 1.9 seconds and gone after 2.1.
    Game.Time.Scale = 0;
    Game.RunFor(1.9);
    EXPECT_TRUE(display.Self().IsActive() && display.DisplayCamera->Self().IsActive());
    EXPECT_EQ(display.SingleDisplay->WorkshopItemTitleLabel->Text, "Stairs");
    // Taken before the display ends, because its camera is switched off with it.
    Picture("NowPlaying", display.DisplayCamera->Target);
    Game.RunFor(0.2);
    EXPECT_FALSE(display.Self().IsActive() || display.DisplayCamera->Self().IsActive());

    // A level without an item clears the current one, while the item played before it moves to
    // previous.
    SpawnAsWorkshopLevel(nullptr);
    EXPECT_FALSE(NowPlaying().GetCurrentItem());
    EXPECT_EQ(NowPlaying().GetPreviousItem(), second);
}

TEST_F(WorkshopItems, LevelsOfOthersJoinTheTiersThatTheyAreTaggedWith)
{
    const auto arena = MakeWorkshopItem("Stairs"), brawl = MakeWorkshopItem("Caldera"),
               onItsWay = MakeWorkshopItem("Late");
    // Two of the tags name tiers, so this one item yields two endless levels; "Funny" yields none.
    // Case does not matter, and gold comes last in the list although it is tagged first.
    arena->Tags = {"gold", "Bronze", "Funny"}, arena->Folder = "stairs/";
    brawl->Tags = {SteamWorkshopItemTag::LastBotStandingLevel}, brawl->Folder = "caldera/";
    // Has a valid tier but no folder, so it must not become a level yet.
    onItsWay->Tags = {"Gold"};
    Workshop.Levels = {arena, brawl, onItsWay};
    WorkshopLevelManager& levels = *WorkshopLevelManager::Instance();
    levels.WatchAndLoadWorkshopLevels();
    ASSERT_EQ(levels.GetAllWorkShopEndlessLevels().size(), 2u);
    // A copy, because its LevelID is compared again after the lists have been loaded anew.
    const LevelDescription gold = *levels.GetAllWorkShopEndlessLevels().back();
    EXPECT_EQ(gold.DifficultyTier, DifficultyTier::Gold);
    EXPECT_EQ(gold.WorkshopItem, arena);
    ASSERT_EQ(levels.GetAllWorkShopBattleRoyaleLevels().size(), 1u);
    EXPECT_EQ(levels.GetAllWorkShopBattleRoyaleLevels()[0]->WorkshopItem, brawl);

    // Keeps the levels, since a run may still be using one of them.
    Workshop.Levels.clear();
    levels.WatchAndLoadWorkshopLevels();
    // Loading a second time must neither drop the unsubscribed levels nor add them twice.
    levels.WatchAndLoadWorkshopLevels();
    EXPECT_TRUE(levels.GetAllWorkShopEndlessLevels().empty());
    EXPECT_EQ(levels.GetAllWorkShopEndlessLevelsIncludingUnsubscribed().size(), 2u);
    EXPECT_EQ(levels.GetAllWorkShopEndlessLevelsIncludingUnsubscribed().back()->LevelID, gold.LevelID);
}

TEST_F(WorkshopItems, TheLevelThatWasWonIsVotedOnByKey)
{
    BeginEndless();
    RateLastLevelUI& rating = *Game.Root().RateLastLevelUI;
    // The first win is on a built-in level and must not bring up the rating. The same event after
    // a workshop level does.
    DispatchEvent(GlobalEvents::LevelDefeated);
    EXPECT_FALSE(rating.IsShowing()) << "nobody rates the game's own";
    SpawnAsWorkshopLevel(MakeWorkshopItem("The Frozen Yard"));
    DispatchEvent(GlobalEvents::LevelDefeated);
    ASSERT_TRUE(rating.IsShowing());
    Game.Strike(Key::PageUp);
    EXPECT_TRUE(Workshop.Voted.IsUp);
    // Shortly after the vote the thumb is still enlarged, as feedback for the key.
    Game.RunFor(0.1);
    EXPECT_GT(rating.VoteUpThumb->Self().Parent()->LocalScale().X, 1.1f);
    Game.RunFor(0.6);
    Picture("Rating");
    // The rating stays open for a while after a vote, so the choice can be changed. The up thumb
    // then loses its highlight.
    Game.Strike(Key::PageDown);
    EXPECT_TRUE(Workshop.Voted.IsDown);
    EXPECT_EQ(rating.VoteUpThumb->Tint, Colour::White());

    // Pausing closes the rating and resuming does not bring it back, so the next key must leave
    // the vote down.
    Game.Pause();
    EXPECT_FALSE(rating.IsShowing());
    Game.Pause();
    Game.Strike(Key::PageUp);
    EXPECT_TRUE(Workshop.Voted.IsDown) << "there is nothing left to vote on";
}

TEST_F(WorkshopItems, AChallengeOfANewerVersionSaysSoAndDoesNotStart)
{
    // Fixed here so that the item's link can be compared in full below.
    WorkshopLevelManager::Instance()->WorkshopSiteAddress = "https://workshop.example";
    WebServerByHand server;
    // The first item never gets a folder and therefore counts as not downloaded. The second has
    // one, with a challenge exported by a version far above the game's own.
    const auto known = MakeWorkshopItem("Nothing but a Hammer"), newer = MakeWorkshopItem("From the Future");
    known->PreviewURL = server.Address + "/Hammer.png";
    // A creator whose name is not known yet leaves the label empty instead of showing a
    // placeholder.
    newer->CreatorName = SteamWorkshopItem::UnknownCreator;
    newer->Folder = Game.Settings.Saves + "/Newer/";
    ExportedChallengeData exported;
    exported.ExportedByVersion = "999.0";
    exported.Write(newer->Folder);
    Workshop.Challenges = {known, newer};
    ASSERT_TRUE(Game.Choose("Front/Play") && Game.Choose("Singleplayer/Challenges") &&
                Game.Choose("ChallengeSelectionUI/Tabs/Others"));

    const auto cards = Game.Element("ChallengeSelectionUI").AllBelow<WorkshopChallengeDisplay>();
    ASSERT_EQ(cards.size(), 2u);
    WorkshopChallengeDisplay &first = *cards[0], &second = *cards[1];
    EXPECT_EQ(first.AuthorLabel->Text, "by Maximiliane Feathers");
    EXPECT_FALSE(first.PlayButton->IsActive()) << "it is still on its way";
    EXPECT_EQ(second.AuthorLabel->Text, "");
    newer->CreatorName = "Ida";
    // Names can arrive after the card is built. The event carries the creator's ID, and the card
    // updates its label from the item.
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::SteamPlayerNameChanged, newer->CreatorID);
    EXPECT_EQ(second.AuthorLabel->Text, "by Ida");
    EXPECT_EQ(newer->GetURL(), "https://workshop.example/sharedfiles/filedetails/?id=4711");

    // No picture has arrived yet, so the image stays hidden rather than showing an empty frame.
    EXPECT_FALSE(first.ChallengeImage->Self().IsActive());
    const std::string file = Game.Settings.Saves + "/Preview.png";
    // A plain PNG of one colour, written to disk so that its bytes can be sent as the server's
    // answer.
    Texture::Make(96, 64, std::vector(96 * 64, Colour32{90, 200, 255, 255}).data())->WritePng(file);
    EXPECT_TRUE(Game.RunUntil(
        [&]
        {
            // Answers at each check, since the moment at which the request comes in is not known.
            // The loop ends once the card shows its picture.
            server.Answer("200 OK", Files::ReadText(file));
            return first.ChallengeImage->Self().IsActive();
        }));
    second.OnVoteUpClicked();
    EXPECT_EQ(second.ThumbsUpButton->Face->Tint, second.ThumbsUpSelectedColor);
    Picture("Cards");

    // The version is checked on the click. The notice takes the place of the play and info
    // buttons, and the selection screen stays open because no run starts.
    second.PlayButton->Find<Button>()->Click();
    Game.Frames(3);
    EXPECT_TRUE(second.VersionIncompatibleDisplay->IsActive());
    EXPECT_FALSE(second.PlayButton->IsActive() || second.InfoButton->IsActive());
    EXPECT_TRUE(Game.Shows("ChallengeSelectionUI"));
    Picture("Newer");
}

} // namespace tarnwick
