/*
 * Plays a whole match in one thread: a server and several players, each a game of its own, joined
 * by a simulated network. Singletons belong to whichever game is current, so work on a game is
 * wrapped in a call that enters it first. The constructor connects the players one by one, loads a
 * level and waits for the robots. After that a test lets them fight, lets the damage settle, and
 * compares the server's robots with what each player sees.
 */
#include "tests/support/game/Brawl.h"
#include "ai/CharacterTracker.h"
#include "combat/weapons/WeaponModel.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/util/CacheManager.h"
#include "engine/base/Text.h"
#include "engine/base/ThreadTime.h"
#include "engine/session/Session.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerSpawnPoint.h"
#include "match/hub/MatchServer.h"
#include "net/schema/EntityTemplateTable.h"
#include "online/MultiplayerLoginManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/PlayerCameraManager.h"
#include "tests/support/game/LevelListOfTest.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

/// `kit` is everybody's equipment. Every second player also has `fire`.
constexpr std::pair<U, int> kit[] = {{U::SwordUnlock, 1}, {U::BlockSwords, 1}, {U::BowUnlock, 1},  {U::Hammer, 1},
                                     {U::SpearUnlock, 1}, {U::ShieldSize, 1},  {U::KickUnlock, 1}, {U::Dash, 1}};
constexpr std::pair<U, int> fire[] = {
    {U::FireSword, 1}, {U::FireArrow, 1}, {U::FireHammer, 1}, {U::FireSpear, 1}, {U::Jetpack, 1}};
// The position in this list is also the index of the matching fighter in Player.
constexpr WeaponType weapons[] = {WeaponType::Sword, WeaponType::Hammer, WeaponType::Spear, WeaponType::Bow};

/// Leaves out a dropped shield. It is no longer visible whether it fell off or just was not in the hand.
std::map<std::string, const MechBodyPart*> partsOf(const FirstPersonMover& robot)
{
    // Keyed by name, so that the parts of two games can be matched. Parts with no weapon above
    // them are kept.
    std::map<std::string, const MechBodyPart*> parts;
    for (const MechBodyPart* part : robot.GetAllBodyParts())
        if (const WeaponModel* shield = part->FindAbove<WeaponModel>(); !shield || !shield->IsWeaponDropped())
            parts[part->GetBodyPartID().Name] = part;
    return parts;
}

/// True if the voxel will stay. Damage to a shield waits until the robot holds it again.
bool lasts(const MechBodyPart& part, size_t index)
{
    const Frame& frame = *part.GetCurrentFrame();
    return frame.Voxels[index].Active() &&
           !part.IsVoxelWaitingToBeDestroyed(frame.GetVoxelArrayPosition(static_cast<int>(index)));
}

// Compares voxel by voxel by index, so both parts must have frames of the same layout. Surplus and
// missing voxels are counted apart and cannot cancel out: 3 extra and 2 missing are reported as
// both. An empty text means that they agree.
std::string compare(const MechBodyPart& real, const MechBodyPart& seen)
{
    int more = 0, less = 0;
    for (size_t i = 0; i < real.GetCurrentFrame()->Voxels.size(); ++i)
    {
        const bool here = lasts(real, i), there = lasts(seen, i);
        more += there && !here, less += here && !there;
    }
    return more + less == 0 ? "" : Format("{0} voxels too many, {1} too few", more, less);
}
} // namespace

// Makes one game for a match, used for the server and the players alike.
std::unique_ptr<DuelGround> MakeMatchPeer()
{
    auto peer = std::make_unique<DuelGround>(false);
    // Stays entered until the function returns, so the managers and the camera template below
    // belong to this game and not to the caller's.
    App::Entered here(*peer);
    peer->SetMode(GameMode::MultiplayerDuel);
    peer->AddManager<CacheManager>();
    peer->AddManager<InputManager>();
    peer->AddManager<MobileCtrLib>();
    PlayerCameraManager::Instance()->MechCameraTransformTemplate = peer->Resources.Template("robots/PlayerCamera");
    peer->Get<Session>().AddTemplate(EntityTemplateTable::Mech_Player,
                                     *peer->Resources.Template("entities/Mech_Player"));
    UseLevelList({"Pit||Empty"});
    return peer;
}

// One player with a game, controls and a fighter for each weapon.
struct Brawl::Player
{
    // Gives each player a different series of random choices, repeatable by seed: player 2 with
    // seed 3 starts from 302.
    Player(int number, uint64_t seed) : Number(number), Whim(seed * 100 + static_cast<uint64_t>(number))
    {
        for (WeaponType weapon : weapons)
            Fighters.push_back(std::make_unique<PilotFighter>(Hands, Legs, Whim, weapon));
    }

    // The order of these members matters, since they are initialised from top to bottom: Id needs
    // Number, Hands needs Game, and Legs needs Hands and Whim.
    const int Number;
    const std::string Id = "Player" + std::to_string(Number);
    const std::unique_ptr<DuelGround> Game = MakeMatchPeer();
    Random Whim;
    PilotHands Hands{*Game};
    PilotLegs Legs{Hands, Whim};
    std::vector<std::unique_ptr<PilotFighter>> Fighters;
    // Index of the fighter in use. Player 5 begins with 5 % 4 = 1, the hammer.
    size_t Present = static_cast<size_t>(Number) % std::size(weapons);
    double NextChange = 0;
    // Negative as long as no death has been noticed.
    double DiedAt = -1; // in server time

    // Returns the robot only when it can be controlled, otherwise null. This player's game must be
    // current, as the tracker is looked up there.
    FirstPersonMover* Robot() const
    {
        FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
        return robot && robot->IsAttachedAndAlive() && robot->IsInitialized() && robot->IsPlayerInputEnabled()
                   ? robot
                   : nullptr;
    }
    void Rest()
    {
        Hands.Step(0, 0);
        Hands.Draw(false);
    }
    // Decides one step: finds the nearest living opponent, lets the present fighter act, and adds
    // an occasional kick, jump or key press.
    void Act()
    {
        const FirstPersonMover* robot = Robot();
        Character* enemy = nullptr;
        // The test for the player's own robot is part of the condition, so without one no enemy is
        // found and the player rests. Both pointers are therefore set when the fighter uses them.
        for (const Ref<Character>& each : CharacterTracker::Instance()->GetAllLivingCharacters())
            if (Character* other = each; robot && other && other != robot && other->IsAttachedAndAlive() &&
                                         (!enemy || Distance(other->Position(), robot->Position()) <
                                                        Distance(enemy->Position(), robot->Position())))
                enemy = other;
        if (!enemy)
            return Rest();
        if (Time().Now > NextChange)
        {
            NextChange = Time().Now + Whim.Float(3, 7);
            Present = static_cast<size_t>(Whim.Int(0, std::ssize(weapons)));
            // The fighters share the same hands, so a draw begun by one must end before the next
            // takes over.
            Hands.Draw(false);
        }
        Fighters[Present]->FightWith(*robot, *enemy);
        // At 60 steps a second this comes to roughly one kick in a second and a half, and a jump
        // in about four seconds.
        if (Whim.Int(0, 90) == 0)
            Hands.Kick();
        if (Whim.Int(0, 240) == 0)
            Hands.Jump();
        if (Whim.Int(0, 240) == 0)
            Game->Press(Key::LeftShift);
    }
};

Brawl::Brawl(int players, uint64_t seed) : Network(LocalNetwork::Make(seed)), _server(MakeMatchPeer())
{
    // The server must be running before the first player looks for it.
    in(*_server, [this] { TheSession().StartServer(Network->Server(), "here"); });
    Tick();
    for (int i = 0; i < players; ++i)
        join(*_players.emplace_back(std::make_unique<Player>(i, seed)));
    in(*_server,
       [&]
       {
           MultiplayerMatchManager::Instance()->SwitchToRandomLevel(LevelTags::None, LevelTags::None);
           // Registered before any fighting, so that the count of deaths starts at zero with the
           // match.
           GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CharacterKilled,
                                                            Callback<Character*>([this](Character*) { ++_deaths; }));
       });
    until("the level",
          [this] { return in(*_server, [] { return MultiplayerMatchManager::Instance()->HasLoadedCurrentLevel(); }); });
    in(*_server,
       [&]
       {
           const Object& station = *App::Current().Resources.Template("LevelObjects/Special/SpawnStation");
           // Two stations more than players, in a circle and facing the middle. Four players get
           // six stations, 60 degrees apart and 14 + 8 = 22 away.
           for (int i = 0; i < players + 2; ++i)
           {
               const float yaw = 360.0f * static_cast<float>(i) / static_cast<float>(players + 2);
               const Quaternion towardsMiddle = Quaternion::FromEuler({0, yaw, 0});
               App::Current().World.Instantiate(
                   station,
                   Placement(towardsMiddle * Vector3(0, 0, -14 - 2.0f * static_cast<float>(players)), towardsMiddle));
           }
       });
    // Checks each player's own game, so the robot must have arrived over the network and accept
    // input there.
    until("the players",
          [this]
          {
              return std::ranges::all_of(_players, [](const auto& player)
                                         { return in(*player->Game, [&] { return player->Robot() != nullptr; }); });
          });
}

Brawl::~Brawl()
{
    while (!_players.empty()) // in reverse order, since each one restores the App that was current before it
        _players.pop_back();
}

// Connects one player and waits until that is done, then registers him with his equipment on the
// server.
void Brawl::join(Player& player)
{
    Session& session = player.Game->Get<Session>();
    in(*player.Game,
       [&]
       {
           MultiplayerLoginManager::Instance()->OnLoggedIn(player.Id);
           session.StartClient(Network->Client());
       });
    until("a server", [&] { return !session.Offers().empty(); });
    in(*player.Game, [&] { session.Join(session.Offers()[0].Id); });
    until("its answer", [&] { return session.IsConnected(); });
    in(*_server,
       [&]
       {
           MultiplayerPlayerInfoManager& all = *MultiplayerPlayerInfoManager::Instance();
           // Takes the newest connection to be this player's. That holds only because the players
           // join one after another.
           all.AddPlayer(*TheSession().Connections().back(), {player.Id, player.Id});
           for (const auto& [type, level] : kit)
               all.SetUpgradeLevel(player.Id, type, level);
           for (const auto& [type, level] : fire)
               if (player.Number % 2 == 1)
                   all.SetUpgradeLevel(player.Id, type, level);
       });
}

// Ticks until the condition holds, for at most 1200 ticks or 20 simulated seconds, and then throws
// with the errors so far. The condition is tested before the first tick, so one that is already
// true costs nothing.
void Brawl::until(const char* what, const std::function<bool()>& condition)
{
    for (int left = 60 * 20; !condition(); --left)
    {
        if (left == 0)
            throw std::runtime_error(Format("Timed out waiting for {0}. {1}", what, Join(Errors(), "\n")));
        Tick();
    }
}

// Moves the whole match on by a sixtieth of a second: first the network, then the server, then the
// players in order.
void Brawl::Tick()
{
    ++_ticks;
    Network->Pass(1.0 / 60);
    // Only the server's frame is measured, in time of this thread.
    const double before = SecondsOfThread();
    in(*_server, [this] { _server->Frames(); });
    _secondsOfServer += SecondsOfThread() - before;
    for (const auto& player : _players)
        in(*player->Game, [&] { player->Game->Frames(); });
}

void Brawl::Fight(double seconds)
{
    for (int left = static_cast<int>(seconds * 60); left > 0; --left)
    {
        // The players act before the tick, so that their input is there when the frames run.
        for (const auto& player : _players)
            in(*player->Game, [&] { player->Act(); });
        // Looks for the fallen four times a simulated second.
        if (_ticks % 15 == 0)
            bringBackTheFallen();
        Tick();
    }
}

void Brawl::bringBackTheFallen()
{
    constexpr double secondsDown = 2;
    in(*_server,
       [this]
       {
           const double now = Time().Now;
           // The first check that finds a player without a living robot notes the time. Once more
           // than two seconds have passed, each check tries to spawn him, and DiedAt is cleared
           // only when he is found alive, so an attempt without success is repeated.
           for (const auto& player : _players)
               if (CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(player->Id))
                   player->DiedAt = -1;
               else if (player->DiedAt < 0)
                   player->DiedAt = now;
               else if (now > player->DiedAt + secondsDown)
                   MultiplayerMatchManager::Instance()->Server().TrySpawnPlayer(player->Id);
       });
}

// Stops the players and runs on until no voxel on the server has been waiting to be destroyed for
// two seconds on end. It gives up after 20 seconds without an error.
void Brawl::Settle()
{
    constexpr int secondsAtLeast = 2, secondsAtMost = 20;
    const auto burns = [this]
    {
        return in(*_server,
                  []
                  {
                      return std::ranges::any_of(CharacterTracker::Instance()->GetAllPlayers(),
                                                 &FirstPersonMover::IsAnyVoxelWaitingToBeDestroyed);
                  });
    };
    for (const auto& player : _players)
        in(*player->Game, [&] { player->Rest(); });
    int quiet = 0;
    for (int i = 0; i < secondsAtMost * 60 && quiet < secondsAtLeast * 60; ++i)
    {
        Tick();
        // A single tick with waiting voxels starts the count again, so 119 quiet ticks are not
        // enough.
        quiet = burns() ? 0 : quiet + 1;
    }
}

// Lists where a player's view departs from the server's, for each living robot with a model. An
// empty list means that the views agree.
std::vector<std::string> Brawl::Differences() const
{
    std::vector<std::string> found;
    const std::vector<FirstPersonMover*> robots =
        in(*_server, [] { return CharacterTracker::Instance()->GetAllPlayers(); });
    for (const FirstPersonMover* robot : robots)
        for (const auto& player : _players)
        {
            if (!robot->IsAlive() || !robot->HasCharacterModel())
                continue;
            const std::string who = robot->GetPlayFabID() + " as " + player->Id + " sees him: ";
            // The two games hold separate objects for one robot; the network id is what links
            // them.
            const Entity* entity = player->Game->Get<Session>().Find(robot->GetNetworkID());
            const FirstPersonMover* seen = entity ? entity->Find<FirstPersonMover>() : Found<FirstPersonMover>();
            if (!seen || !seen->IsAlive() || !seen->HasCharacterModel())
            {
                found.push_back(who + "nothing");
                continue;
            }
            const auto real = in(*_server, [&] { return partsOf(*robot); });
            // Not const, because matching parts are taken out below. What remains are parts that
            // the server's robot no longer has.
            auto there = in(*player->Game, [&] { return partsOf(*seen); });
            for (const auto& [name, part] : real)
                if (const auto same = there.extract(name); !same)
                    found.push_back(who + name + " is missing");
                else if (const std::string difference = compare(*part, *same.mapped()); !difference.empty())
                    found.push_back(who + name + ": " + difference);
            for (const auto& [name, part] : there)
                found.push_back(who + name + " is still there");
        }
    return found;
}

// Counts hidden voxels in the robots that the server has now; it is not a running total.
int Brawl::VoxelsLost() const
{
    return in(*_server,
              []
              {
                  int lost = 0;
                  for (const FirstPersonMover* robot : CharacterTracker::Instance()->GetAllPlayers())
                      for (const MechBodyPart* part : robot->GetAllBodyParts())
                          lost += static_cast<int>(
                              std::ranges::count(part->GetCurrentFrame()->Voxels, VoxelState::Hidden, &Voxel::State));
                  return lost;
              });
}

uint64_t Brawl::BytesSent() const { return _server->Get<Session>().Written.Bytes; }

// The server's errors come first and bare, those of a player with his id in front. Also used for
// the message when waiting times out.
std::vector<std::string> Brawl::Errors() const
{
    std::vector<std::string> all = _server->Errors;
    for (const auto& player : _players)
        for (const std::string& error : player->Game->Errors)
            all.push_back(player->Id + ": " + error);
    return all;
}

} // namespace tarnwick
