#include "ai/CharacterTracker.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "modes/ArenaCoopManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotDoors.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
/// Plays its part in a run with several players. The server leads the run, so each frame the pilot does whatever is
/// needed at that moment.
class TeamMate
{
public:
    /// It stops fighting after winning this many levels.
    TeamMate(Pilot& pilot, int levels) : _pilot(pilot), _levels(levels) {}

    static bool HasWon() { return GameUIRoot::Instance()->ChallengeCompleteScreen->IsOpen(); }
    static bool IsOver()
    {
        const ArenaCoopManager* run = ArenaCoopManager::Instance();
        return !TheSession().IsConnected() || (run && run->HasLostGame()) || HasWon();
    }
    void Play()
    {
        tellOfLevel();
        if (const UpgradeUI& screen = *UpgradeUI::OfScene(); screen.IsVisible())
            return buy(screen);
        const ArenaLiftManager& lift = *ArenaLiftManager::Instance();
        const FirstPersonMover* robot = _pilot.Robot();
        if (!robot || !ArenaCoopManager::Instance() || lift.Lift->IsCurrentlyMoving())
            return _pilot.Hands.Step(0, 0);
        // clients know where the lift is going, but not where it was at first
        const bool isAbove = robot->Position().Y > -10;
        if (Time().Now >= _nextSurvey)
        {
            _pilot.Legs.Survey(isAbove ? ArenaRegion : RoomsRegion);
            _nextSurvey = Time().Now + 2;
        }
        if (!isAbove)
            return prepare(*robot, lift.GetLiftPosition());
        _arrivedBelow = -1;
        if (GameFlowManager::Instance()->HasWonRound())
            _pilot.Legs.WalkTowards(*robot, lift.GetLiftPosition());
        else if (levelsWon() >= _levels)
            giveUp(*robot);
        else if (!_pilot.Fighter.Fight(*robot))
            _pilot.Hands.Step(0, 0);
    }

private:
    static int levelsWon() { return ArenaCoopManager::Instance()->GetNumberOfLevelsWon(); }

    /// Leaves the lift, because the fight does not start otherwise. Then goes to the nearest enemy and turns its back,
    /// because even a blade that is only held blocks others.
    void giveUp(const FirstPersonMover& robot)
    {
        constexpr float near = 8;
        const Character* nearest = nullptr;
        for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (enemy->IsAlive() && (!nearest || Distance(enemy->Position(), robot.Position()) <
                                                     Distance(nearest->Position(), robot.Position())))
                nearest = enemy;
        if (nearest && Distance(nearest->Position(), robot.Position()) > near)
            return _pilot.Legs.WalkTowards(robot, nearest->Position());
        _pilot.Hands.Step(0, 0);
        if (nearest)
            _pilot.Hands.Look(robot, YawOf(robot.Position() - nearest->Position()));
    }
    void tellOfLevel()
    {
        const std::string level = LevelManager::Instance()->GetLastSpawnedLevelID();
        if (!ArenaCoopManager::Instance() || level == _level)
            return;
        _pilot.LevelsWon = std::max(_pilot.LevelsWon, levelsWon());
        _pilot.MovedOn();
        if (_pilot.Orders.Tell)
            _pilot.Orders.Tell(
                Format("{0} s: {1} levels won, now {2}", static_cast<int>(Time().Now), levelsWon(), level));
        _level = level;
    }
    void buy(const UpgradeUI& screen)
    {
        _hasBought = true;
        SpendSkillPoints(_pilot);
        if (screen.IsVisible())
            _pilot.Hands.Click(*screen.ExitButton);
        _pilot.Wait(1);
    }
    /// In the upgrade room: goes to a free station, out of the lift, and back into it.
    void prepare(const FirstPersonMover& robot, const Vector3& lift)
    {
        constexpr double patience = 25;
        if (_arrivedBelow < 0)
        {
            _arrivedBelow = Time().Now;
            _hasBought = _hasSteppedOut = false;
        }
        std::vector<Ref<UpgradeStation>> stations = UpgradeManager::Instance()->CoopUpgradeStations;
        std::erase_if(stations, [](const UpgradeStation* each) { return !each->Self().IsActive(); });
        if (!_hasBought && UpgradeManager::Instance()->GetAvailableSkillPoints() > 0 &&
            Time().Now < _arrivedBelow + patience)
        {
            const UpgradeStation& station = *stations[_pilot.Orders.Seed % stations.size()];
            _hasSteppedOut = true;
            if (std::ranges::none_of(stations, [&](const UpgradeStation* each) { return each->CanGrab(robot); }))
                return _pilot.Legs.WalkTowards(robot, station.PressETarget->Position());
            _pilot.Hands.Step(0, 0);
            _pilot.Hands.Use();
            return _pilot.Wait(1);
        }
        const Vector3 room = lift - Vector3(0, 0, 12);
        _hasSteppedOut |= (robot.Position() - room).Flat().Length() < 2;
        if (_hasSteppedOut && (robot.Position() - lift).Flat().Length() < 1)
            return _pilot.Hands.Step(0, 0);
        _pilot.Legs.WalkTowards(robot, _hasSteppedOut ? lift : room);
    }

    Pilot& _pilot;
    const int _levels;
    std::string _level;
    double _nextSurvey = 0, _arrivedBelow = -1;
    bool _hasBought = false, _hasSteppedOut = false;
};

void playRun(Pilot& pilot, int levels)
{
    pilot.WaitFor("its robot in the waiting room", [&] { return pilot.Robot(); });
    if (pilot.Orders.IsHost())
    {
        pilot.Wait(10); // for its friends
        pilot.Hands.Cancel();
        pilot.PressButton("OnStartBattleRoyaleLevelClicked");
    }
    TeamMate mate(pilot, levels);
    pilot.WaitFor("the end of the run", TeamMate::IsOver, [&] { mate.Play(); });
    pilot.Hands.Step(0, 0);
    pilot.Hands.Draw(false);
    if (pilot.Orders.Tell)
        pilot.Orders.Tell(TeamMate::HasWon() ? "The challenge is won" : "The run is lost");
    pilot.Wait(8);
}

void playAgain(Pilot& pilot)
{
    pilot.Wait(pilot.Orders.IsHost() ? 0 : 5); // lets the other player see that somebody is waiting
    pilot.PressButton("OnNextHumanClicked");
    pilot.WaitFor("another run",
                  [] { return ArenaCoopManager::Instance() && !ArenaCoopManager::Instance()->HasLostGame(); });
    if (pilot.Orders.Tell)
        pilot.Orders.Tell("Another run begins");
}

/// Without friends, it searches for other players.
void join(Pilot& pilot, const std::string& game, const std::function<void()>& choose)
{
    if (!pilot.Orders.Friends.empty())
        return JoinFriends(pilot, game,
                           [&]
                           {
                               pilot.PressButton("OnCreateInvite1v1Clicked");
                               choose();
                           });
    pilot.PressButton("OnPlayRandom1v1Clicked");
    choose();
    pilot.WaitFor("a match", [] { return MultiplayerMatchmakingManager::IsConnected(); });
}

void playChallenge(Pilot& pilot, const std::string& id)
{
    OpenMenuOfMode(pilot, "CoopChallenge");
    join(pilot, "challenge",
         [&]
         {
             const auto& listed = ChallengeManager::Instance()->GetChallenges(true);
             const auto challenge = std::ranges::find(listed, id, &ChallengeDefinition::ChallengeID);
             if (challenge == listed.end())
                 throw Pilot::GaveUp("There is no challenge " + id);
             pilot.PressLabel(challenge->ChallengeName);
         });
    playRun(pilot, pilot.Orders.Levels.value_or(1000));
    LeaveForTitleScreen(pilot, "OnMainMenuClicked");
}
} // namespace

void FlyCoop(Pilot& pilot)
{
    if (!pilot.Orders.Arena.empty())
        return playChallenge(pilot, pilot.Orders.Arena);
    OpenMenuOfMode(pilot, "EndlessCoop");
    join(pilot, "run", [] {});
    playRun(pilot, pilot.Orders.Levels.value_or(2));
    playAgain(pilot);
    playRun(pilot, 0);
    LeaveForTitleScreen(pilot, "OnMainMenuClicked");
    playChallenge(pilot, "GreatswordCoop"); // everybody has a weapon there, and it is short
}

} // namespace tarnwick
