#include "core/settings/SettingsManager.h"
#include "core/util/NumberUtils.h"
#include "engine/base/Calendar.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/MenusApp.h"
#include "twitch/TwitchWhoIsLiveManager.h"
#include "ui/GameUIRoot.h"
#include "ui/community/SocialSurveyPopout.h"
#include "ui/community/WebPicture.h"
#include "ui/widgets/WebLinkButton.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
std::string stream(int id, const std::string& name, const std::string& more = {})
{
    return R"({"user_id":)" + std::to_string(id) + R"(,"game_id":"tarnwick","viewer_count":12345,)" + more +
           R"("thumbnail_url":"https://pictures.invalid/previews-ttv/live_user_)" + name + R"(-{width}x{height}.jpg"})";
}

std::string video(const std::string& title, const std::string& date)
{
    return R"({"title":")" + title + R"(","created_at":")" + date + R"(","url":"https://videos.invalid/1"})";
}

/// The title screen, with a backend that has news.
class CommunityTest : public testing::Test
{
public:
    MenusApp Game;
    BackendOfTest There;
    /// The backend's JSON values by key.
    std::map<std::string, std::string> TitleData;

    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    void comeBackLoggedIn()
    {
        Node data = Node::MakeRecord();
        for (const auto& [key, value] : TitleData)
            data.Add(key, Node::Of(value));
        There.Answers = {{"LoginWithSteam", R"({"PlayFabId":"me","SessionTicket":"t"})"},
                         {"GetTitleData", R"({"Data":)" + WriteJson(data) + "}"},
                         {"GetTitleNews", There.Answers["GetTitleNews"]},
                         {"GetUserData", R"({"Data":{}})"},
                         {"WritePlayerEvent", "{}"}};
        const Ref<GameUIRoot> before = Game.Root();
        const int asked = There.CountOf("GetTitleNews");
        Game.World.LoadScene("Gameplay");
        ASSERT_TRUE(There.ServeUntil(Game,
                                     [&]
                                     {
                                         return !before &&
                                                PlayfabLevelDownloadManager::Instance()->HasDownloadedTitleData() &&
                                                There.CountOf("GetTitleNews") > asked;
                                     }));
        There.ServeFrames(Game, 30);
    }
    std::string textAt(std::string_view path) { return Game.Element(path).FindBelow<Label>(Look::Everywhere)->Text; }
};
} // namespace

TEST_F(CommunityTest, NothingOfItIsSeenWhileTheBackendTellsNothing)
{
    There.Answers["GetTitleNews"] = R"({"News":[]})";
    comeBackLoggedIn();
    for (const char* part : {"Social/Inner", "News/Plate"})
        EXPECT_FALSE(Game.Shows(part)) << part;
    EXPECT_EQ(Game.Element("LatestNews").ChildCount(), 0);
}

TEST_F(CommunityTest, TheRowOpensWithWhatIsNew)
{
    TitleData = {
        {"TikTokVideos", R"([{"ImageURL":"","LinkURL":"https://a.invalid"},{"LinkURL":"https://b.invalid"}])"}};
    comeBackLoggedIn();
    EXPECT_FALSE(Game.Shows("Social/Inner/Tabs/Live")) << "nobody streams";
    EXPECT_TRUE(Game.Shows("Inner/Survey")) << "it was not answered";

    SocialSurveyPopout& survey = *Game.Element("Inner/Survey").Find<SocialSurveyPopout>();
    EXPECT_FALSE(survey.SubmitButton->Interactable);
    survey.SurveyOptionsDropdown->SetValue(1);
    EXPECT_FALSE(survey.FollowUpContainer->IsActiveSelf()) << "a friend needs no name";
    survey.SurveyOptionsDropdown->SetValue(2);
    EXPECT_TRUE(survey.FollowUpContainer->IsActiveSelf());
    ASSERT_TRUE(Game.Choose("Survey/Questions/Submit"));
    EXPECT_TRUE(Game.Shows("Survey/Thanks"));
    EXPECT_TRUE(Game.RunUntil([&] { return !Game.Shows("Inner/Survey"); }, 4));
    EXPECT_TRUE(There.ServeUntil(Game, [&] { return There.CountOf("WritePlayerEvent") == 1; }));
    EXPECT_EQ(There.LastOf("WritePlayerEvent"),
              R"({"EventName":"Survey_HowFound","Body":{"Answer":"surveyStream","FollowUpAnswer":""}})");

    ASSERT_TRUE(Game.Choose("Inner/Tabs/Clips"));
    const WebLinkButton& clip = *Game.Element("Inner/Videos/Picture").Find<WebLinkButton>();
    EXPECT_EQ(clip.URL, "https://a.invalid");
    ASSERT_TRUE(Game.Choose("Inner/Videos/Previous"));
    EXPECT_EQ(clip.URL, "https://b.invalid") << "round to the last";
    ASSERT_TRUE(Game.Choose("Inner/Videos/Next"));
    EXPECT_EQ(clip.URL, "https://a.invalid");
    EXPECT_EQ(SettingsManager::Instance()->GetLastSeenTikTok(), "https://a.invalid");
}

TEST_F(CommunityTest, EveryChannelIsListedOnceWhateverItIsCalled)
{
    SettingsManager::Instance()->MarkAttributionSurveyCompleted();
    TitleData = {{"TwitchGameStreams", "[" + stream(5, "ada", R"("title":"<size=90>Big</size>",)") + "," +
                                           stream(6, "../evil") + "," + stream(7, "bo") + "]"},
                 {"TwitchDevStreams", "[" + stream(5, "ada") + "," + stream(8, "x", R"("title":"x #lol",)") + "," +
                                          stream(1001, "maker") + "]"}};
    comeBackLoggedIn();
    EXPECT_TRUE(Game.Shows("Inner/MakersStreams/Now")) << "one of the makers is live";
    EXPECT_TRUE(Game.Shows("Front/MakersLive/MakerLive"));
    EXPECT_EQ(Game.Element("MakersStreams/Now/Watch").Find<WebLinkButton>()->URL, "https://www.twitch.tv/maker");
    ASSERT_TRUE(Game.Choose("MakerLive/Dismiss"));
    ASSERT_TRUE(Game.Choose("Inner/Tabs/Live"));
    Object& strip = Game.Element("Streams/Window/Strip");
    ASSERT_EQ(strip.ChildCount(), 3) << "one has no name that leads anywhere";
    const auto textOf = [&](int entry, std::string_view part)
    { return strip.Child(entry).ChildNamed(part)->FindBelow<Label>()->Text; };
    EXPECT_EQ(textOf(0, "Name"), "ada");
    EXPECT_EQ(textOf(1, "Name"), "bo");
    EXPECT_EQ(strip.Child(0).ChildNamed("Viewers")->Find<Label>()->Text, "12.3k");
    EXPECT_FALSE(strip.Child(0).FindNamed("Caption")->FindBelow<Label>()->Markup);

    // A refresh during scrolling waits, and keeps the current stream visible.
    ASSERT_TRUE(Game.Choose("Streams/Next"));
    TwitchWhoIsLiveManager::Instance()->RefreshLiveTwitchStreams();
    Game.RunFor(2);
    EXPECT_NEAR(strip.Find<Rectangle>()->AnchoredPosition().X, -384, 0.5);

    comeBackLoggedIn();
    EXPECT_FALSE(Game.Element("Front/MakersLive").FindNamed("MakerLive")) << "until the next start";
}

TEST_F(CommunityTest, VideosOfTheMakersStandOnPages)
{
    SettingsManager::Instance()->MarkAttributionSurveyCompleted();
    std::string videos =
        video("A", "2027-01-05T12:00:00Z") + "," + video("A", "2027-01-05T13:00:00Z") + "," + video("Bad", "yesterday");
    for (int i = 0; i < 6; ++i)
        videos +=
            "," + video(std::to_string(i) + " hundred new robots and what became of them", "2027-01-01T12:00:00Z");
    TitleData = {{"TwitchDevVideos", "[" + videos + "]"}};
    comeBackLoggedIn();
    EXPECT_EQ(Game.Element("Archive/Items").ChildCount(), 3);
    EXPECT_EQ(textAt("Archive/Items/VideoRow/Date"), "5 January 2027");
    const std::vector<Label*> texts = Game.Element("Archive/Items").Child(1).AllBelow<Label>();
    EXPECT_TRUE(std::ranges::any_of(texts, [](const Label* text) { return text->Text.ends_with("…"); }))
        << "as much as has room";
    ASSERT_TRUE(Game.Choose("Archive/All"));
    EXPECT_FALSE(Game.Shows("Front")) << "the title screen makes room";
    EXPECT_EQ(textAt("DevStreamTimeline/Body/Page"), "1 / 2");
    ASSERT_TRUE(Game.Choose("DevStreamTimeline/Body/Previous"));
    EXPECT_EQ(textAt("DevStreamTimeline/Body/Page"), "2 / 2");
    Game.Frames(2);
    EXPECT_EQ(Game.Element("DevStreamTimeline/Body/Items").ChildCount(), 1);
    Game.Strike(Key::Escape);
    Game.Frames(3);
    EXPECT_TRUE(Game.Shows("Front"));
    EXPECT_TRUE(Game.Shows("Inner/MakersStreams"));
}

TEST_F(CommunityTest, NewsSayHowOldTheyAre)
{
    const auto item = [](int64_t hours)
    {
        const CalendarTime time = ToUtcTime(UtcNow() - hours * 3600 * TicksPerSecond);
        return Format(R"({"Timestamp":"{0}-{1}-{2}T{3}:{4}:{5}Z","Title":"<b>{6}</b>","Body":"https://n.invalid"})",
                      time.Year, NumberUtils::AddLeadingZero(time.Month), NumberUtils::AddLeadingZero(time.Day),
                      NumberUtils::AddLeadingZero(time.Hour), NumberUtils::AddLeadingZero(time.Minute),
                      NumberUtils::AddLeadingZero(time.Second), hours);
    };
    There.Answers["GetTitleNews"] = R"({"News":[)" + item(95) + "," + item(96) + "]}";
    comeBackLoggedIn();
    const Object& news = Game.Element("LatestNews");
    ASSERT_EQ(news.ChildCount(), 2);
    EXPECT_TRUE(news.Child(0).ChildNamed("Fresh")->IsActive());
    EXPECT_FALSE(news.Child(1).ChildNamed("Fresh")->IsActive());
    EXPECT_EQ(news.Child(1).ChildNamed("Age")->Find<Label>()->Text, "4 days ago");
    EXPECT_EQ(There.LastOf("GetTitleNews"), R"({"Count":2})");
}

TEST_F(CommunityTest, PicturesOfTheWebAreBoundedAndMadeSmall)
{
    const std::string file = Game.Settings.Saves + "/picture.png";
    Texture::Make(1600, 900)->WritePng(file);
    There.Files = {{"/large", Files::ReadText(file)}, {"/no", "GIF89a"}, {"/long", std::string(5 << 20, 'x')}};
    const auto load = [&](const std::string& path)
    {
        const auto picture = WebPicture::Of(There.Server.Address + path);
        EXPECT_EQ(picture, WebPicture::Of(There.Server.Address + path)) << "fetched once";
        EXPECT_TRUE(There.ServeUntil(Game, [&] { return picture->IsOver(); }));
        return picture->Sprite();
    };
    const std::shared_ptr<Sprite> large = load("/large");
    ASSERT_TRUE(large);
    EXPECT_LE(large->Size.X, WebPicture::LongestSideShown);
    EXPECT_NEAR(large->Size.X / large->Size.Y, 16.0 / 9, 0.02);
    for (const char* path : {"/no", "/long", "/missing"})
        EXPECT_EQ(load(path), nullptr) << path;
    const auto local = WebPicture::Of("file:///etc/passwd");
    EXPECT_TRUE(There.ServeUntil(Game, [&] { return local->IsOver(); }));
    EXPECT_EQ(local->Sprite(), nullptr);
}

} // namespace tarnwick
