#include "ai/CharacterTracker.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/session/EnetTransport.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/GameFlow1v1Manager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "net/schema/ConnectProtocolToken.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotDoors.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleResultScreen.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

namespace
{
/// Connects directly to a server that lets in everybody, or through a backend, depending on its orders.
void joinMatch(Pilot& pilot, GameMode mode, GameRequestType request, const char* card)
{
    const std::string name = "Pilot" + std::to_string(pilot.Orders.Seed);
    Session& session = TheSession();
    if (pilot.Orders.HasBackend())
    {
        OpenMenuOfMode(pilot, card);
        if (!pilot.Orders.Friends.empty())
            return JoinFriends(pilot, card, [&] { pilot.PressButton("OnCreateInvite1v1Clicked"); });
        pilot.PressButton("OnPlayRandom1v1Clicked");
        return pilot.WaitFor("a match", [] { return MultiplayerMatchmakingManager::IsConnected(); });
    }
    pilot.WaitFor("the title screen",
                  [] { return GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
    SettingsManager::Instance()->MarkTutorialOverlaySeen();
    MultiplayerLoginManager::Instance()->OnLoggedIn(name);
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(mode);
    session.StartClient(EnetTransport::Client({pilot.Orders.Which}));
    pilot.WaitFor("a server at " + pilot.Orders.Which, [&] { return !session.Offers().empty(); });
    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = name;
    token->GameRequestType = request;
    session.Join(session.Offers()[0].Id, token);
    pilot.WaitFor("being let in", [&] { return session.IsConnected(); });
}

/// Only robots of players count, not their mounts: it may sit on one itself.
Character* nearestOther(const FirstPersonMover& robot)
{
    Character* nearest = nullptr;
    for (const Ref<Character>& each : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (Character* other = each; other && other != &robot && other->IsAttachedAndAlive() &&
                                     !other->GetPlayFabID().empty() &&
                                     (!nearest || Distance(other->Position(), robot.Position()) <
                                                      Distance(nearest->Position(), robot.Position())))
            nearest = other;
    return nearest;
}

/// During the fight of last bot standing, it goes to dropped upgrades and fights only those who come near, until the
/// final zone closes. There everybody fights. Returns null if it should fight.
std::optional<Vector3> wayAround(const Pilot& pilot, const FirstPersonMover& robot, const Character* enemy)
{
    constexpr float near = 12, wellInside = 12;
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (!match || !match->IsProgressAtLeast(BattleRoyaleMatchProgress::FightingStarted))
        return {};
    if (enemy && Distance(enemy->Position(), robot.Position()) < near)
        return {};
    if (const BattleRoyaleFinalZone* zone = App::Current().World.First<BattleRoyaleFinalZone>())
    {
        const Vector3 way = (zone->Position() - robot.Position()).Flat();
        return way.Length() > wellInside ? std::optional(zone->Position()) : std::nullopt;
    }
    const UpgradeDropRobotStation* nearest = nullptr;
    if (pilot.Orders.Seed % 2 == 0) // the others stay where they are
        for (const UpgradeDropRobotStation* drop : App::Current().World.All<UpgradeDropRobotStation>())
            if (!nearest ||
                Distance(drop->Position(), robot.Position()) < Distance(nearest->Position(), robot.Position()))
                nearest = drop;
    return nearest && (nearest->Position() - robot.Position()).Flat().Length() > nearest->DropAreaRadius / 2
               ? nearest->Position()
               : robot.Position();
}

std::string stepOfMatch()
{
    constexpr std::string_view names[] = {"not started", "practice", "transport", "ring", "fight", "final zone", "end"};
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    return match && !match->IsDetached() ? std::string(names[match->State()->MatchProgress.Get()]) + ", " : "";
}

/// After losing the server, the game soon returns to the title screen, where there is no match to ask.
bool hasServer() { return TheSession().IsConnected(); }
bool isMatchOver() { return hasServer() && MultiplayerMatchManager::Instance()->IsMatchOver(); }

/// Fights anyone there until the match is over, or for ten minutes. When it is out, it flies around now and then.
void fight(Pilot& pilot)
{
    const MultiplayerSpectateManager& watch = *MultiplayerSpectateManager::Instance();
    const double end = Time().Now + 600;
    auto tell = [&pilot, said = std::string()](const std::string& news) mutable
    {
        const std::string all = stepOfMatch() + news;
        if (pilot.Orders.Tell && std::exchange(said, all) != all)
            pilot.Orders.Tell(Format("{0} s: {1}", static_cast<int>(Time().Now), all));
    };
    pilot.WaitFor(
        "the end of the match", [&] { return !hasServer() || isMatchOver() || Time().Now > end; },
        [&]
        {
            pilot.MovedOn();
            // Looks at the list of players now and then.
            const GameUIRoot& panels = *GameUIRoot::Instance();
            const bool hasList = panels.BattleRoyaleUI->Self().IsActive() || panels.Multiplayer1v1UI->Self().IsActive();
            pilot.Hands.ListPlayers(hasList && static_cast<int>(Time().Now) % 20 < 4);
            const FirstPersonMover* robot = pilot.Robot();
            Character* enemy = robot ? nearestOther(*robot) : nullptr;
            if (const UpgradeUI* screen = UpgradeUI::OfScene(); screen && screen->IsVisible())
            {
                tell("chooses upgrades");
                SpendSkillPoints(pilot);
                if (screen->IsVisible())
                    pilot.Hands.Click(*screen->ExitButton);
            }
            else if (const Object* toWatch =
                         &GameUIRoot::Instance()->BattleRoyaleUI->ResultScreen->SpectateButton->Self();
                     toWatch->IsActive() && pilot.Hands.CanReach(*toWatch))
            {
                pilot.Hands.Click(*toWatch);
                pilot.Wait(0.5);
            }
            else if (const std::optional<Vector3> goal = robot ? wayAround(pilot, *robot, enemy) : std::nullopt)
            {
                tell("avoids fights");
                if ((*goal - robot->Position()).Flat().Length() > 1)
                    pilot.Legs.WalkTowards(*robot, *goal);
                else
                    pilot.Hands.Step(0, 0);
            }
            else if (enemy)
            {
                tell("fights");
                pilot.Fighter.FightWith(*robot, *enemy);
            }
            else if (watch.IsInMultiplayerSpectatorMode())
            {
                tell("watches");
                pilot.Hands.Step(0, static_cast<int>(Time().Now) % 12 < 3);
                if (IsTimeFor(12, 5))
                    pilot.Hands.Strike(); // back to watching a player
            }
            else
            {
                tell(robot ? "has no opponent in sight" : "waits for its robot");
                pilot.Hands.Step(0, 0);
            }
        });
    if (!hasServer())
        throw Pilot::GaveUp("The connection to the server was lost");
    tell(isMatchOver() ? "the match is over" : "stops before the end");
    pilot.Hands.Step(0, 0);
    pilot.Hands.Draw(false);
    pilot.Hands.ListPlayers(false);
    pilot.Wait(6);
}
} // namespace

void FlyDuel(Pilot& pilot)
{
    joinMatch(pilot, GameMode::MultiplayerDuel, GameRequestType::RandomDuel, "MultiplayerDuel");
    if (pilot.Orders.Friends.empty())
        return fight(pilot);
    for (int left = pilot.Orders.Levels.value_or(2); left > 0;)
    {
        fight(pilot);
        const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
        if (!duel || !duel->IsMatchSettled())
            throw Pilot::GaveUp("The duel did not end in time");
        pilot.LevelsWon += duel->IsLocalPlayerTheWinner();
        if (pilot.Orders.Tell)
            pilot.Orders.Tell(duel->GetWinnerName() + " has won");
        if (--left == 0)
            continue;
        pilot.Wait(pilot.Orders.IsHost() ? 0 : 5); // lets the other player see that somebody is waiting
        pilot.PressButton("OnNextGameClicked");
        pilot.WaitFor("the rematch", [] { return !isMatchOver(); });
        if (!hasServer())
            throw Pilot::GaveUp("The connection to the server was lost while waiting for a rematch");
    }
    LeaveForTitleScreen(pilot, "OnMainMenuButtonClicked");
}

void FlyLastBotStanding(Pilot& pilot)
{
    joinMatch(pilot, GameMode::BattleRoyale, GameRequestType::RandomBattleRoyale, "BattleRoyale");
    fight(pilot);
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (!match || !match->IsProgress(BattleRoyaleMatchProgress::MatchSettled))
        throw Pilot::GaveUp("The match did not end in time");
    pilot.LevelsWon += match->IsLocalPlayerTheWinner();
    if (pilot.Orders.Tell)
        pilot.Orders.Tell(match->NobodyWon() ? "Nobody has won" : match->GetWinnerName() + " has won");
    pilot.Wait(6);
    if (pilot.Orders.HasBackend())
        LeaveForTitleScreen(pilot, "OnMainMenuButtonClicked");
}

} // namespace tarnwick
