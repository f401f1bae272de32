#include "tests/support/game/pilot/PilotModes.h"
#include "ai/CharacterTracker.h"
#include "combat/weapons/WeaponKind.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/DrawnThings.h"
#include "core/util/PhysicsManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/describe/Record.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "flow/ArenaLiftManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/TimeAttackManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/lift/ArenaLift.h"
#include "flow/records/GameData.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/hazards/MovingPlatform.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{

/// The upgrades that it buys first. After these it takes any.
constexpr UpgradeType wishes[] = {UpgradeType::Clone, UpgradeType::Armor, UpgradeType::FireSword};

const GameFlowManager& gameFlow() { return *GameFlowManager::Instance(); }
const ArenaLiftManager& arenaLift() { return *ArenaLiftManager::Instance(); }

bool isBetweenRounds(const Pilot& pilot)
{
    return pilot.Robot() && !gameFlow().HasRoundStarted() && !gameFlow().HasWonRound() &&
           !LevelManager::Instance()->IsSpawningCurrentLevel() &&
           arenaLift().GetLiftTarget() != ArenaLiftPosition::Arena && !arenaLift().Lift->IsCurrentlyMoving() &&
           pilot.Robot()->Position().Y < arenaLift().GetLiftPosition().Y + 2;
}

/// True if a challenge has been won, or a playtest of one. The result screen then blocks the way to the lift.
bool hasWonChallenge()
{
    const GameUIRoot& panels = *GameUIRoot::Instance();
    return panels.ChallengeCompleteScreen->IsOpen() || panels.PlaytestSuccessScreen->IsOpen() ||
           panels.ChallengePlaytestSuccessScreen->IsOpen();
}

/// Steps out of the lift first if the lift requires it.
void rideUp(Pilot& pilot)
{
    const auto hasLeft = [] { return arenaLift().GetLiftTarget() == ArenaLiftPosition::Arena; };
    const Vector3 deck = arenaLift().GetLiftPosition();
    pilot.WalkTo("the room", deck - Vector3(0, 0, 12), 2,
                 [&] { return hasLeft() || arenaLift().HasPlayerExitedLiftAfterItMoved(); });
    pilot.WalkTo("the lift", deck, 1.5f, hasLeft);
    pilot.WaitFor("the fight to begin", [] { return gameFlow().HasRoundStarted() || gameFlow().HasLostRound(); });
    pilot.MovedOn();
}

/// Platforms move, so they are not on the map. If the map's way ends, one of them may lead on.
void crossBridge(Pilot& pilot, const Vector3& goal, const std::function<bool()>& unless)
{
    const FirstPersonMover* robot = pilot.Robot();
    if (!robot || pilot.Legs.CanReach(robot->Position(), goal))
        return;
    for (const MovingPlatform* platform : App::Current().World.All<MovingPlatform>())
        for (const BoxCollider* solid : platform->Self().AllBelow<BoxCollider>())
        {
            const Bounds box = solid->Box();
            const Vector3 half = box.Size().X > box.Size().Z ? Vector3(box.Size().X / 2, 0, 0)
                                                             : Vector3(0, 0, box.Size().Z / 2),
                          top(box.Centre().X, box.Max.Y, box.Centre().Z);
            for (const Vector3& way : {half, -half})
                if (!solid->IsTrigger() && !platform->IsCurrentlyMoving() &&
                    pilot.Legs.CanReach(robot->Position(), top - way) &&
                    Distance(top + way, goal) < Distance(top - way, goal))
                {
                    pilot.WalkTo("a bridge", top - way, 1, unless);
                    return pilot.WalkTo("its other end", top + way, 1, unless);
                }
        }
}

/// Returns the way to the nearest wall that the robot can walk up to.
std::optional<Vector3> findWall(const Pilot& pilot, const FirstPersonMover& robot)
{
    constexpr float farthest = 40, chest = 3, room = 1.5f;
    std::optional<Vector3> nearest;
    for (int i = 0; i < 8; ++i)
    {
        const Vector3 way = Quaternion::FromEuler({0, static_cast<float>(i) * 45, 0}) * Vector3::Forward();
        const Hit hit =
            PhysicsManager::FindWallOrFloor(Cast::Along(robot.Position() + Vector3(0, chest, 0), way, farthest));
        const Vector3 there = way * (hit.Distance - room);
        if (hit.Who && (!nearest || there.Length() < nearest->Length()) &&
            pilot.Legs.CanWalkStraight(robot.Position(), robot.Position() + there))
            nearest = there;
    }
    return nearest;
}

/// Returns the way to the nearest place below something that hangs in the air, such as a sign.
std::optional<Vector3> findSign(const Pilot& pilot, const FirstPersonMover& robot)
{
    constexpr float farthest = 40, step = 1.5f, head = 5, highest = 20, smallest = 12;
    const auto robots = static_cast<uint32_t>(PhysicsManager::GetBodyPartsLayerMask());
    DrawnThings drawn;
    drawn.Gather(Bounds::Around(robot.Position(), Vector3(2 * farthest, 2 * highest, 2 * farthest)), ~robots);
    std::optional<Vector3> nearest;
    for (float x = -farthest; x <= farthest; x += step)
        for (float z = -farthest; z <= farthest; z += step)
        {
            const Vector3 way(x, 0, z), there = robot.Position() + way;
            const MeshRenderer* above = drawn.First(there + Vector3(0, head, 0), there + Vector3(0, highest, 0)).Who;
            if (above && above->Box().Size().Flat().Length() > smallest &&
                (!nearest || way.Length() < nearest->Length()) && pilot.Legs.CanReach(robot.Position(), there))
                nearest = way;
        }
    return nearest;
}

/// People do not only run. They also stand with their backs to a wall or below a sign, and look around, which is hard
/// on a camera.
void linger(Pilot& pilot, const std::string& where,
            std::optional<Vector3> (*find)(const Pilot& pilot, const FirstPersonMover& robot))
{
    const FirstPersonMover* robot = pilot.Robot();
    const std::optional<Vector3> way = robot ? find(pilot, *robot) : std::nullopt;
    if (!way)
        return;
    const double patience = Time().Now + 6;
    pilot.WalkTo(where, robot->Position() + *way, 0.5f, [&] { return Time().Now > patience; });
    constexpr double seconds = 3;
    for (const double began = Time().UnscaledNow; Time().UnscaledNow < began + seconds; pilot.Frame())
        if (pilot.Robot())
        {
            const float turn = static_cast<float>((Time().UnscaledNow - began) / seconds) * 2 * Pi;
            pilot.Hands.Look(*pilot.Robot(), YawOf(-*way) + 90 * std::sin(turn), 20 * std::sin(2 * turn));
        }
}

void rideDown(Pilot& pilot)
{
    const auto isLeaving = []
    { return arenaLift().GetLiftTarget() != ArenaLiftPosition::Arena || gameFlow().HasLostRound(); };
    pilot.Wait(3); // by then, whatever moved in the fight is back in its place
    linger(pilot, "a wall", findWall);
    linger(pilot, "a sign", findSign);
    pilot.Legs.Survey(ArenaRegion);
    crossBridge(pilot, arenaLift().GetLiftPosition() + Vector3(0, 0, 8), isLeaving);
    pilot.WalkTo("the lift", arenaLift().GetLiftPosition(), 1.5f, isLeaving);
    pilot.WaitFor("the lift to leave", isLeaving);
}

/// If the robot has been thrown off the departing lift, or hangs at the rim of its shaft, it jumps down after it.
void followLift(Pilot& pilot)
{
    const FirstPersonMover* robot = pilot.Robot();
    const Vector3 deck = arenaLift().GetLiftPosition();
    const bool isLeftBehind = robot && arenaLift().GetLiftTarget() != ArenaLiftPosition::Arena &&
                              robot->Position().Y > deck.Y + 2 &&
                              !arenaLift().IsPositionInsideElevatorXZ(robot->Position(), -1);
    if (isLeftBehind)
        return pilot.Legs.WalkTowards(*robot, {deck.X, robot->Position().Y, deck.Z});
    const bool isRiding = robot && arenaLift().Lift->IsCurrentlyMoving();
    if (isRiding) // passengers lean on the wall, a different one on each ride
        pilot.Hands.Look(*robot, 90 * static_cast<float>(pilot.LevelsWon % 4));
    pilot.Hands.Step(0, isRiding ? -1 : 0); // one call, because each press of a key is a step that can be heard
}

/// Fights until the level is won or its robot is dead.
void fightRound(Pilot& pilot)
{
    constexpr double secondsBetweenSurveys = 2;
    double nextSurvey = 0;
    pilot.WaitFor(
        "the end of the fight",
        [] { return gameFlow().HasWonRound() || gameFlow().HasLostRound() || !gameFlow().HasRoundStarted(); },
        [&]
        {
            if (Time().Now >= nextSurvey)
            {
                pilot.Legs.Survey(ArenaRegion);
                nextSurvey = Time().Now + secondsBetweenSurveys;
            }
            if (!pilot.Robot() || !pilot.Fighter.Fight(*pilot.Robot()))
                pilot.Hands.Step(0, 0);
        });
    pilot.Hands.Step(0, 0);
    pilot.Hands.Draw(false); // otherwise no button would notice its next click
}

/// Returns the upgrade that unlocks the ordered weapon.
const UpgradeDescription* wantedWeapon(const Pilot& pilot)
{
    static const std::map<WeaponType, UpgradeType> unlocks = {{WeaponType::Bow, UpgradeType::BowUnlock},
                                                              {WeaponType::Hammer, UpgradeType::Hammer},
                                                              {WeaponType::Spear, UpgradeType::SpearUnlock},
                                                              {WeaponType::Grenade, UpgradeType::FireGrenade}};
    const auto unlock = unlocks.find(pilot.Orders.Weapon);
    return unlock == unlocks.end() ? nullptr : UpgradeManager::Instance()->GetUpgrade(unlock->second, 1);
}

/// True if `upgrade` is the target, or is required for it.
bool leadsTo(const UpgradeDescription& upgrade, const UpgradeDescription* target)
{
    for (; target; target = target->Requirement)
        if (target == &upgrade)
            return true;
    return false;
}

bool givesWeapon(const UpgradeDescription& upgrade)
{
    return std::ranges::any_of(WeaponKinds::All().Each(), [&](const WeaponKind& kind)
                               { return kind.Upgrade == upgrade.UpgradeType && kind.Use != WeaponUse::Companion; });
}

bool isArmed(const Pilot& pilot)
{
    return !pilot.Robot() || std::ranges::any_of(WeaponKinds::All().Each(), [&](const WeaponKind& kind)
                                                 { return pilot.Robot()->HasUpgrade(kind.Upgrade); });
}

const UpgradeUIIcon* chooseUpgrade(Pilot& pilot, const UpgradeUI& screen)
{
    std::vector<const UpgradeUIIcon*> affordable;
    for (const UpgradeUIIcon* icon : screen.GetIcons())
        if (icon && icon->GetCanUpgradeRightNow({}) && pilot.Hands.CanReach(icon->Self()))
            affordable.push_back(icon);
    if (affordable.empty())
        return nullptr;
    for (const UpgradeUIIcon* icon : affordable)
        if (icon->GetDescription().UpgradeType == UpgradeType::Repair)
            return icon;
    if (std::vector<const UpgradeUIIcon*> weapons = affordable; !isArmed(pilot))
    {
        std::erase_if(weapons, [](const UpgradeUIIcon* icon) { return !givesWeapon(icon->GetDescription()); });
        if (!weapons.empty())
            return pilot.Whim.Pick(weapons);
    }
    const UpgradeDescription* weapon = wantedWeapon(pilot);
    for (const UpgradeUIIcon* icon : affordable)
        if (weapon && leadsTo(icon->GetDescription(), weapon))
            return icon;
    for (const UpgradeUIIcon* icon : affordable)
        if (weapon && leadsTo(*weapon, &icon->GetDescription()) && pilot.Whim.Int(0, 2) == 0)
            return icon;
    for (const UpgradeType wish : wishes)
        for (const UpgradeUIIcon* icon : affordable)
            if (icon->GetDescription().UpgradeType == wish && pilot.Whim.Int(0, 2) == 0)
                return icon;
    return pilot.Whim.Pick(affordable);
}

/// On a touch screen, the first tap only shows the description.
void buy(Pilot& pilot, const UpgradeUIIcon& icon)
{
    const auto points = [] { return UpgradeManager::Instance()->GetAvailableSkillPoints(); };
    const int before = points();
    pilot.Hands.Click(icon.Self());
    if (pilot.Orders.Touches)
        pilot.Wait(0.4), pilot.Hands.Click(icon.Self());
    const auto isClosed = [] { return !UpgradeUI::OfScene() || !UpgradeUI::OfScene()->IsVisible(); };
    pilot.WaitFor("the upgrade that it has pressed", [&] { return isClosed() || points() != before; });
}

/// Lets the station pick the robot up, and spends all the points it can.
void buyUpgrades(Pilot& pilot)
{
    const UpgradeStation& station = *UpgradeManager::Instance()->UpgradeStation;
    const UpgradeUI& screen = *UpgradeUI::OfScene();
    const auto hasLeft = [] { return arenaLift().GetLiftTarget() == ArenaLiftPosition::Arena; };
    pilot.WalkTo(
        "the upgrade station", station.PressETarget->Position(), 0,
        [&] { return hasLeft() || station.GetGrabbedPlayer() || (pilot.Robot() && station.CanGrab(*pilot.Robot())); });
    if (hasLeft()) // a careless player has stepped back into the lift, and spends the points after the next fight
        return;
    if (!station.GetGrabbedPlayer()) // a careless player may have pressed the key in passing
        pilot.Hands.Use();
    pilot.WaitFor("the upgrade screen", [&] { return screen.IsVisible(); });
    while (pilot.Wait(1.5), screen.IsVisible())
    {
        if (screen.IsInRandomSelectionMode())
            continue;
        const UpgradeUIIcon* icon = chooseUpgrade(pilot, screen);
        icon ? buy(pilot, *icon) : pilot.Hands.Click(*screen.ExitButton);
    }
    pilot.WaitFor("the station to let go",
                  [&] { return !station.GetGrabbedPlayer() && !station.IsRepairInProgress() && pilot.Robot(); });
    pilot.MovedOn();
}
} // namespace

void SpendSkillPoints(Pilot& pilot)
{
    const UpgradeUI& screen = *UpgradeUI::OfScene();
    pilot.WaitFor("the upgrade screen", [&] { return screen.IsVisible(); });
    pilot.Wait(1);
    while (const UpgradeUIIcon* icon = chooseUpgrade(pilot, screen))
    {
        buy(pilot, *icon);
        pilot.Wait(1);
    }
}

void FlyArenaRounds(Pilot& pilot, int levels)
{
    pilot.WaitFor("its robot to be built", [&] { return pilot.Robot(); });
    // Counts enemies that nobody killed. An arena's traps must not do the player's work.
    const auto fallen = std::make_shared<int>(0);
    GlobalEventManager::Instance()->AddEventListener(
        GlobalEvents::CharacterKilled,
        Callback<Character*>([fallen](Character* killed)
                             { *fallen += killed && !killed->IsPlayerTeam && !killed->GetKiller(); }));
    while (true)
    {
        pilot.WaitFor(
            "its robot, below the arena", [&] { return gameFlow().HasLostRound() || isBetweenRounds(pilot); },
            [&] { followLift(pilot); });
        if (gameFlow().HasLostRound())
            break;
        pilot.Legs.Survey(RoomsRegion);
        if (UpgradeManager::Instance()->GetAvailableSkillPoints() > 0 && GameModeManager::IsUpgradeBotUsed() &&
            arenaLift().GetLiftTarget() == ArenaLiftPosition::UpgradeRoom)
            buyUpgrades(pilot);
        if (pilot.LevelsWon >= levels)
            break;

        const std::string level = LevelManager::Instance()->GetLastSpawnedLevelID();
        const int enemies = CharacterTracker::Instance()->GetNumEnemyCharactersAlive();
        rideUp(pilot);
        const double began = Time().Now;
        *fallen = 0;
        fightRound(pilot);
        const bool isWon = gameFlow().HasWonRound();
        const TimeAttackManager* clock = TimeAttackManager::Instance();
        pilot.LevelsWon += isWon;
        pilot.MovedOn();
        if (pilot.Orders.Tell)
            pilot.Orders.Tell(Format("{0}: {1} enemies, {2} after {3} s", level, enemies, isWon ? "won" : "lost",
                                     static_cast<int>(Time().Now - began)) +
                              (*fallen > 0 ? Format("; {0} killed by the arena", *fallen) : "") +
                              (clock ? Format("; {0} s left", clock->GetTimeLeft()) : ""));
        if (hasWonChallenge() || (isWon && !LevelManager::Instance()->ShouldReturnToElevatorAfterVictory()))
            break;
        if (isWon)
            rideDown(pilot);
    }
    // Errors can still occur on the result screen.
    pilot.Wait(gameFlow().HasLostRound() || hasWonChallenge() ? 6 : 1);
}

void LoseArenaRun(Pilot& pilot)
{
    while (!gameFlow().HasLostRound())
    {
        pilot.WaitFor(
            "its robot, below the arena", [&] { return gameFlow().HasLostRound() || isBetweenRounds(pilot); },
            [&] { followLift(pilot); });
        pilot.Legs.Survey(RoomsRegion);
        rideUp(pilot);
        pilot.Legs.Survey(ArenaRegion);
        const double patience = Time().Now + 40; // a robot that can only kick beats nobody
        pilot.WaitFor(
            "its defeat",
            [] { return gameFlow().HasWonRound() || gameFlow().HasLostRound() || !gameFlow().HasRoundStarted(); },
            [&]
            {
                const FirstPersonMover* robot = pilot.Robot();
                const std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
                if (robot && Time().Now > patience)
                    pilot.Fighter.Fight(*robot);
                else if (robot && !enemies.empty())
                    pilot.Legs.WalkTowards(*robot, enemies.front()->Position());
                else
                    pilot.Hands.Step(0, 0);
            });
        if (gameFlow().HasWonRound()) // other robots have won it
            rideDown(pilot);
    }
    pilot.Wait(6);
}

void SaveFinishedStory(App& game)
{
    MetagameProgressManager::MetagameData story;
    story.HighestProgressReached = MetagameProgress::P12_DefeatedStoryMode;
    Files::WriteText(game.Settings.Saves + "/MetagameData.json", WriteRecord(game.Types, story));
}

void SaveRunToGoOnWith(App& game, const PilotOrders& orders)
{
    GameData run;
    for (const EndlessTierDescription& tier :
         game.Resources.Template("flow/Tiers")->Find<EndlessModeManager>()->TierDescriptions)
    {
        if (tier.Tier == orders.Tier)
            break;
        run.AvailableSkillPoints += tier.NumRounds;
    }
    run.LevelIDsBeatenThisPlaythrough.assign(static_cast<size_t>(run.AvailableSkillPoints), "Before");
    const std::string list = "flow/lists/Endless";
    for (const auto& level : LevelLists::Parse(game.Resources.Text(list).value(), list))
        if (!orders.Arena.empty() && level->DifficultyTier == orders.Tier &&
            !level->LevelID.starts_with(orders.Arena + "_"))
            run.LevelIDsExcludedThisGame.push_back(level->LevelID);
    for (const char* file : {"/EndlessModeData.json", "/TwitchModeData.json"})
        Files::WriteText(game.Settings.Saves + file, WriteRecord(game.Types, run));
}

void FlyEndless(Pilot& pilot)
{
    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    pilot.PressLabel("Endless Mode");
    FlyArenaRounds(pilot, pilot.Orders.Levels.value_or(3));
}

void FlyChallenge(Pilot& pilot)
{
    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    pilot.PressLabel("Challenges");
    const std::vector<ChallengeDefinition>& listed = ChallengeManager::Instance()->GetChallenges(false);
    const auto challenge = std::ranges::find(listed, pilot.Orders.Which, &ChallengeDefinition::ChallengeID);
    if (challenge == listed.end())
        throw Pilot::GaveUp("There is no challenge " + pilot.Orders.Which);
    const ChallengeSelectionUI& menu = *GameUIRoot::Instance()->TitleScreenUI->ChallengeSeclectionUI;
    const size_t place = static_cast<size_t>(challenge - listed.begin());
    pilot.Wait(0.5);
    const Object& card = *menu.DisplayHolder->Children()[place];
    // Scrolls to cards below the edge.
    pilot.WaitFor(
        "the card of its challenge", [&] { return pilot.Hands.CanReach(card); },
        [&] { pilot.Hands.Scroll(*menu.DisplayHolderRoot, -1); });
    pilot.Hands.Click(card);
    FlyArenaRounds(pilot, pilot.Orders.Levels.value_or(1000));
    if (pilot.Orders.Tell)
        pilot.Orders.Tell(pilot.Orders.Which + (hasWonChallenge()           ? " is won"
                                                : gameFlow().HasLostRound() ? " is lost"
                                                                            : " is not over"));
    if (!hasWonChallenge())
        return;
    pilot.PressButton("OnMainMenuClicked");
    pilot.WaitFor("the title screen", [] { return GameFlowManager::Instance() && gameFlow().IsOnTitleScreen(); });
}

} // namespace tarnwick
