/*
 * Plays the game's Twitch mode against a chat server of its own, with six scripted viewers who bet
 * and send commands while the pilot flies. FlyTwitch logs in through the title screen, starts the
 * run, and finally checks the answers heard in chat together with the events and clones that the
 * game counted. The viewers are served through pilot.Company, whose callback refers to locals of
 * FlyTwitch and is therefore emptied at its end.
 */
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "tests/support/ChatServer.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchLoginScreen.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include <thread>

namespace tarnwick
{

namespace
{
/// The pilot's viewers, each with a connection of their own. They send the commands that viewers usually send, and
/// learn from the chat what they get.
class Audience
{
public:
    Audience(const ChatServer& server, Random& whim) : _whim(whim)
    {
        for (const char* name : {"Ann", "Bea", "Cleo", "Dan", "Eve", "Finn"})
            _viewers.emplace_back(server.Address, name, "pilot");
    }

    bool IsThere() const
    {
        return std::ranges::all_of(_viewers, [](const ChatViewer& viewer) { return viewer.IsIn(); });
    }
    /// Call it in every frame.
    void Serve()
    {
        // Connections are served even before Begin, because FlyTwitch waits for IsThere before
        // anybody may speak.
        for (ChatViewer& viewer : _viewers)
            viewer.Serve();
        if (!_plays || Time().Now < _nextWords)
            return;
        // At this pace 12 lines go out in 30 seconds, which leaves room for 8 more answers where
        // one line brings several.
        _nextWords = Time().Now + secondsBetweenWords;
        // Picks from the enemies that viewers can spawn now. Some lines spawn two.
        const std::vector<std::string> kinds = Split(TwitchEnemySpawnManager::Instance()->GetSpawnableEnemies(), ',');
        static constexpr const char* lines[] = {"!spawn {0}", "!spawnally {0}", "!coins",  "!spawn {0} armor",
                                                "!clone",     "!spawn {0} {1}", "hello :)"};
        const size_t turn = _turn++;
        _viewers[turn % _viewers.size()].Say(
            Format(lines[turn % std::size(lines)], _whim.Pick(kinds), _whim.Pick(kinds)));
    }
    void Begin()
    {
        _plays = true;
        for (const char* bet : {"!betgameover bronze 20", "!betkiller sword1 10", "!betkiller arena 10"})
            _viewers[0].Say(bet);
        _viewers[1].Say("!betgameover silver 20");
    }
    /// Returns how many answers contained these words. Every viewer hears all answers.
    int CountOf(const std::string& words) const
    {
        // Asks one viewer, since a sum over all six would count each answer six times. A text
        // counts once, however often it contains the words.
        return static_cast<int>(std::ranges::count_if(_viewers[0].Heard, [&](const std::string& text)
                                                      { return text.find(words) != std::string::npos; }));
    }

private:
    /// The streamer may answer 20 times in 30 seconds.
    static constexpr double secondsBetweenWords = 2.5;

    Random& _whim;
    std::vector<ChatViewer> _viewers;
    bool _plays = false;
    double _nextWords = 0;
    size_t _turn = 0;
};

void type(Pilot& pilot, const TextInput& input, const std::string& text)
{
    // Input.Type names no field, so the click has to select it first, and the waits let the game
    // handle each step.
    pilot.Hands.Click(input.Self());
    pilot.Wait(0.2);
    pilot.Game.Get<Input>().Type(text);
    pilot.Wait(0.2);
}

/// Drags the slider to its upper end.
void raise(Pilot& pilot, const Slider& slider)
{
    const Rect place = slider.Find<Rectangle>()->OnScreen();
    pilot.Hands.Click({place.X + place.Width - 2, place.Y + place.Height / 2});
    pilot.Wait(0.2);
}
} // namespace

void FlyTwitch(Pilot& pilot)
{
    // Declared before the audience, so that it outlives the viewers' connections.
    const ChatServer server;
    Audience audience(server, pilot.Whim);
    pilot.Game.Preferences.Set("twitch.chat", server.Url());
    // other processes run in real time
    const auto pause = [] { std::this_thread::sleep_for(std::chrono::milliseconds(5)); };
    pilot.Company = [&]
    {
        audience.Serve();
        const GameUIRoot* panels = GameUIRoot::Instance();
        if (panels && panels->TwitchEnemyVoteUI->IsOpen() && IsTimeFor(3))
            for (const Button* button : panels->TwitchEnemyVoteUI->Self().AllBelow<Button>())
                if (pilot.Hands.CanReach(button->Self()))
                    pilot.Hands.Click(button->Self());
    };
    pilot.WaitFor(
        "its viewers", [&] { return audience.IsThere(); }, pause);

    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    pilot.PressLabel("Twitch Mode");
    const TwitchSetupScreen& setup = *GameUIRoot::Instance()->TitleScreenUI->TwitchSetupScreen;
    type(pilot, *setup.LoginScreen->UsernameInput, "Pilot");
    type(pilot, *setup.LoginScreen->AuthTokenInput, RightToken);
    pilot.PressButton("OnLoginClicked");
    pilot.WaitFor(
        "the login", [&] { return setup.GameSetupScreen->IsActive(); }, pause);
    pilot.Wait(1);
    raise(pilot, *setup.NewViewerStartingCoinsSlider); // enough for a clone
    raise(pilot, *setup.CoinsEarnedPerMinuteSlider);
    pilot.PressButton("OnStartGameClicked");
    audience.Begin();

    const auto count = [](Event<> event)
    {
        // The listener shares ownership of the counter. It is not removed here, so it may still be
        // called after FlyTwitch has returned.
        const auto times = std::make_shared<int>(0);
        GlobalEventManager::Instance()->AddEventListener(event, Callback<>([times] { ++*times; }));
        return times;
    };
    // Nothing waits between Begin and these lines, so no robot or bet of the viewers goes
    // uncounted.
    const auto robots = count(GlobalEvents::TwitchEnemySpawnedFromAudience),
               strikes = count(GlobalEvents::TwitchKillerBetSettled),
               endings = count(GlobalEvents::TwitchGameOverBetSettled);
    FlyArenaRounds(pilot, pilot.Orders.Levels.value_or(3));
    const int clones = GameDataManager::Instance()->GetNumberOfClonesSpawnedByTwitchAudience();

    // If Unhurt is ordered and the round is not lost, isOver is false, which excuses unpaid bets
    // below. Without Unhurt, a round that is still open is lost on purpose, so that bets can be
    // settled.
    const bool isOver = GameFlowManager::Instance()->HasLostRound() || !pilot.Orders.Unhurt;
    if (!GameFlowManager::Instance()->HasLostRound() && isOver)
        LoseArenaRun(pilot);
    const auto expect = [&](bool holds, const char* what)
    {
        // Collects the failure instead of stopping, so that one run reports every check that does
        // not hold.
        if (!holds)
            pilot.Errors.push_back(std::string("The viewers were ignored: ") + what);
    };
    const int wishes = audience.CountOf("Spawning") + audience.CountOf("Will spawn");
    expect(wishes > 0 && *robots > 0, "none of their robots appeared");
    expect(audience.CountOf("You have") > 0, "nobody was told their coins");
    expect(clones > 0 || pilot.LevelsWon < 3, "no clone appeared"); // a short run leaves no time to save up for one
    expect(*strikes + *endings > 0 || !isOver, "no bet was paid");
    if (pilot.Orders.Tell)
        pilot.Orders.Tell(Format("Viewers: {0} robots delivered, {1} requested, {2} clones, {3} bets on the killer "
                                 "settled, {4} on the last tier",
                                 *robots, wishes, clones, *strikes, *endings));
    pilot.Company = {};
}

} // namespace tarnwick
