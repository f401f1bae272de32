/*
 * Runs one whole game as the player "Quillon" beside a set of peers and advances both in lockstep.
 * SetUp starts the peers' server, lets a subclass bring in others, then logs in, joins the first
 * session on offer and waits for the connection. Tests pass time with ticks or until, and TearDown
 * expects that neither side has collected errors. The game and the peers share one process and one
 * notion of the current App, so the game has to be entered before its singletons are used.
 */
#include "tests/match/MatchOnScreen.h"
#include "ai/CharacterTracker.h"
#include "flow/GameFlowManager.h"
#include "online/MultiplayerLoginManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

MatchOnScreen::MatchOnScreen(GameMode mode, std::string gameModeString, GameRequestType request)
    : Peers(mode, MatchPeers::Levels::Own), _mode(mode), _gameModeString(std::move(gameModeString)), _request(request)
{
}

void MatchOnScreen::SetUp()
{
    Peers.Serve(_gameModeString);
    letOthersJoinFirst();
    App::Entered here(Game); // each new game has made itself the current App
    // Drawing is skipped between pictures; picture() switches it back on for as long as it needs
    // it.
    if (Folder)
        Game.Get<Renderer>().SkipsFrames = true;
    MultiplayerLoginManager::Instance()->OnLoggedIn("Quillon");
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(_mode);
    Session& session = TheSession();
    session.StartClient(Peers.Network->Client());
    ASSERT_TRUE(until([&] { return !session.Offers().empty(); }));
    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = "Quillon";
    token->GameRequestType = _request;
    session.Join(session.Offers().at(0).Id, token);
    ASSERT_TRUE(until([&] { return session.IsConnected(); }));
    ticks(20);
}

void MatchOnScreen::TearDown()
{
    EXPECT_EQ(Game.Errors, std::vector<std::string>());
    EXPECT_EQ(Peers.Errors(), std::vector<std::string>());
    Peers.EndClients();
}

void MatchOnScreen::ticks(int count)
{
    for (; count > 0; --count)
    {
        Peers.Ticks(1);
        Game.Frames();
    }
}

bool MatchOnScreen::until(const std::function<bool()>& condition, double seconds)
{
    App::Entered here(Game); // each new game has made itself the current App
    // Time is counted in ticks, 60 to the second, so the default 20 seconds allow 1200. The
    // condition is tested before a tick, so one that already holds costs no time.
    for (int left = static_cast<int>(seconds * 60); left > 0 && !condition(); --left)
        ticks(1);
    return condition();
}

void MatchOnScreen::picture(const std::string& name)
{
    if (!Folder)
        return;
    App::Entered here(Game);
    Renderer& renderer = Game.Get<Renderer>();
    renderer.SkipsFrames = false;
    ticks(2);
    const std::shared_ptr<Texture> shown = renderer.ReadPixels();
    renderer.SkipsFrames = true;
    std::vector<Colour32> pixels = shown->Pixels();
    for (Colour32& pixel : pixels)
        pixel.A = 255;
    char number[8];
    // The count is raised before it is used, so a first picture called "Start" becomes 01Start.png
    // and the files sort in the order they were taken.
    std::snprintf(number, sizeof number, "%02d", ++_count);
    Texture::Make(shown->Width(), shown->Height(), pixels.data())
        ->WritePng(std::filesystem::path(Folder) / (number + name + ".png"));
}

Found<FirstPersonMover> MatchOnScreen::serversRobot(const std::string& player)
{
    return Peers.AtServer(
        [&]
        {
            // Null when no living character has this ID, so callers must be sure that the player's
            // robot is alive before they use it.
            Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(player);
            return robot ? robot->As<FirstPersonMover>() : nullptr;
        });
}

void MatchOnScreen::kill(const std::string& victim, const std::string& killer)
{
    FirstPersonMover *robot = serversRobot(victim), *by = serversRobot(killer);
    Peers.AtServer([&] { robot->Kill(by, DamageSourceType::Sword, 1); });
}

} // namespace tarnwick
