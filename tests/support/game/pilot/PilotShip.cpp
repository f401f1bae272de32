#include "tests/support/game/pilot/PilotShip.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/ExplodeWhenCut.h"
#include "engine/base/Text.h"
#include "robot/body/MechBodyPart.h"
#include "story/space/Asteroid.h"
#include "story/space/BattleCruiserCharacterModel.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
constexpr float reachOfGuns = 430;

/// Returns the nearest weak spot of a ship without shields, otherwise its middle.
Vector3 whereToHit(const Character& enemy, const Vector3& from)
{
    const auto* ship = dynamic_cast<const BattleCruiserController*>(&enemy);
    std::optional<Vector3> nearest;
    if (ship && !ship->HasShields())
        for (const ExplodeWhenCut* spot : ship->Self().AllBelow<ExplodeWhenCut>())
        {
            const Vector3 place = spot->Find<MechBodyPart>()->GetVolumeWorldCenterPosition();
            if (!spot->HasExploded() && (!nearest || Distance(place, from) < Distance(*nearest, from)))
                nearest = place;
        }
    return nearest.value_or(enemy.Position());
}

bool hasGuns(const Character& enemy)
{
    const auto* ship = dynamic_cast<const BattleCruiserController*>(&enemy);
    return ship && std::ranges::count(ship->EquippedWeapons, BattleCruiserWeaponType::GatlingGun) > 0;
}

/// How far the aim is off, as a factor of the distance.
Vector3 tremble()
{
    const auto now = static_cast<float>(Time().Now);
    return Vector3(std::sin(now * 1.7f) + std::sin(now * 3.1f + 1), std::sin(now * 2.3f + 2), std::sin(now * 1.3f)) *
           0.012f;
}
} // namespace

BattleCruiserController* PilotShip::Own()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    Character* player = everybody ? everybody->GetPlayer() : nullptr;
    auto* ship = player ? player->As<BattleCruiserController>() : nullptr;
    return ship && ship->IsAttachedAndAlive() ? ship : nullptr;
}

float PilotShip::steerTo(const BattleCruiserController& ship, const Vector3& place)
{
    // In this frame: the share of the remaining angle, and the limit in degrees.
    const float share = 1 - std::pow(0.85f, SixtiethsOfFrame()), most = 3 * SixtiethsOfFrame();
    const Vector3 way = ship.Self().PointToLocal(place);
    const float right = DeltaAngle(0, YawOf(way)), down = DeltaAngle(0, PitchOf(way));
    const auto step = [&](float degrees) { return std::clamp(degrees * share, -most, most); };
    _pilot.Hands.Turn({step(right), step(down)}, Vector2(1, 1) * ship.RotationPerCursorMovement);
    return AngleBetween(ship.Forward(), place - ship.Position());
}

void PilotShip::dash(bool isHeld)
{
    _isDashing = isHeld;
    _pilot.Hands.Dash(isHeld);
}

void PilotShip::letGo()
{
    _pilot.Hands.Step(0, 0);
    dash(false);
}

void PilotShip::moveTo(const BattleCruiserController& ship, const Vector3& place, float near)
{
    constexpr float across = 70, awayFromGuns = 90, tolerance = 8;
    const Vector3 way = place - ship.Position();
    Vector3 wanted = way.Unit() * std::clamp((way.Length() - near) * 0.6f, -50.0f, 75.0f) +
                     ship.Right() * (across * static_cast<float>(_side));
    for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (const Vector3 away = ship.Position() - enemy->Position();
            enemy->IsAlive() && enemy->IsAIEnabled() && hasGuns(*enemy) && away.Length() < reachOfGuns)
            wanted += away.Unit() * (awayFromGuns * (1 - away.Length() / reachOfGuns));
    // Nothing slows a ship down, so its current speed must be taken into account.
    const Vector3 missing = ship.Self().DirectionToLocal(wanted - ship.GetVelocity());
    const auto key = [](float speed) { return speed > tolerance ? 1 : speed < -tolerance ? -1 : 0; };
    _pilot.Hands.Step(key(missing.X), key(missing.Z));
}

/// Uses whatever the game allows at the moment: a click cuts with the lasers, and Q launches a missile.
void PilotShip::ShootAt(const BattleCruiserController& ship, const Vector3& place, float near)
{
    const float distance = Distance(ship.Position(), place), miss = steerTo(ship, place + tremble() * distance);
    if (_pilot.Orders.Still)
        letGo();
    else
    {
        weave();
        moveTo(ship, place, near);
        dash(false);
    }
    // A missile takes half of the energy, so the pilot saves up for one if it has not launched any for a while.
    constexpr double betweenShots = 0.333, betweenMissiles = 9,
                     outOfTheWay = 1.3; // clear of the ship's own beams, which would set it off
    constexpr float ofMissile = 3, farForMissiles = 420;
    const bool mayCut = !SpaceCombatManager::Instance()->IsLaserDisabledForTutorial(),
               wantsMissile = distance < farForMissiles && Time().Now > _launchedAt + betweenMissiles;
    if ((wantsMissile || !mayCut) && miss < 15 && ship.CanAffordEnergyCost(ofMissile) && IsTimeFor(betweenShots))
    {
        _pilot.Hands.UseAbility();
        _launchedAt = Time().Now;
    }
    else if (mayCut && !wantsMissile && miss < 3 && Time().Now > _launchedAt + outOfTheWay &&
             IsTimeFor(betweenShots, betweenShots / 2))
        _pilot.Hands.Strike();
}

bool PilotShip::evade(const BattleCruiserController& ship)
{
    constexpr float missileIsNear = 150, ramIsNear = 260, fastEnough = 60;
    constexpr double takes = 1.1;
    const Vector3 here = ship.Position();
    const auto turnAwayFrom = [&](const Vector3& course)
    {
        // Turns across the missile's course, to the side where the ship and its nose already are.
        const Vector3 aside = Cross(course.Unit(), ship.Up()).Unit();
        _wayOut = Dot(aside, ship.Forward() + ship.GetVelocity().Unit()) < 0 ? -aside : aside;
        _evadesUntil = Time().Now + takes;
    };
    if (Time().Now > _evadesUntil)
    {
        if (const BattleCruiserMissile* missile =
                SpaceCombatManager::Instance()->GetActiveMissileClosestTo(here, false, missileIsNear);
            missile && AngleBetween(missile->GetVelocity(), here - missile->Position()) < 40)
        {
            const Vector3 course = missile->GetVelocity().Unit(), own = ship.GetVelocity();
            if ((own - course * Dot(own, course)).Length() < fastEnough)
                turnAwayFrom(course);
            else
                _changesCourseAt = Time().Now + 0.5; // the ship is already leaving the missile's course
        }
        else
            for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                if (const Vector3 way = here - enemy->Position(), course = enemy->GetVelocity();
                    enemy->IsAlive() && way.Length() < ramIsNear && course.Length() > 80 &&
                    AngleBetween(course, way) < 20)
                    turnAwayFrom(course);
    }
    if (Time().Now > _evadesUntil)
        return false;
    const float miss = steerTo(ship, here + _wayOut * 100);
    _pilot.Hands.Step(Dot(_wayOut, ship.Right()) > 0 ? 1 : -1, miss < 80 ? 1 : 0);
    // Keeps the remaining energy for the lasers.
    dash(miss < 70 && ship.GetEnergySource()->GetCurrentEnergy() > (_isDashing ? 2 : 3.5f));
    return true;
}

bool PilotShip::isRunning(const BattleCruiserController& ship)
{
    const BattleCruiserShields* shield = ship.GetCharacterModel() ? ship.GetCharacterModel()->Shield.Get() : nullptr;
    const float power = shield ? shield->GetShieldPower() : 1;
    constexpr double longestRun = 9, betweenRuns = 8;
    if (power >= 0.7f || Time().Now > _runsUntil)
        _runsUntil = std::min(_runsUntil, Time().Now);
    if (power < 0.2f && Time().Now > _runsUntil + betweenRuns)
        _runsUntil = Time().Now + longestRun;
    return Time().Now < _runsUntil;
}

void PilotShip::run(const BattleCruiserController& ship, const Vector3& from)
{
    weave();
    const Vector3 way = (ship.Position() - from).Unit(), aside = Cross(way, Vector3::Up()).Unit();
    const float miss = steerTo(ship, ship.Position() + (way * 0.4f + aside * static_cast<float>(_side)) * 100);
    _pilot.Hands.Step(_side, 1);
    dash(miss < 60 && ship.GetEnergySource()->GetCurrentEnergy() > (_isDashing ? 0.5f : 3));
}

void PilotShip::weave()
{
    if (Time().Now <= _changesCourseAt)
        return;
    _side = _pilot.Whim.Value() < 0.5f ? -1 : 1;
    _changesCourseAt = Time().Now + _pilot.Whim.Float(1.2f, 2.6f);
}

void PilotShip::Frame()
{
    const BattleCruiserController* ship = Own();
    if (!ship)
        return letGo();
    constexpr float allAround = 181, nearRocks = 170, nearShips = 190;
    if (!_pilot.Orders.Still && evade(*ship))
        return;
    if (const Asteroid* rock =
            SpaceCombatManager::Instance()->GetTargetableAsteroidAtClosestAngleInDirection(ship->Self(), allAround))
        return ShootAt(*ship, rock->Position(), nearRocks);
    if (const Character* enemy = CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(ship->Position()))
    {
        // A ship that cannot be hurt has nothing to save. If it ran whenever its shield is down, it would hardly fight.
        if (!_pilot.Orders.Still && !_pilot.Orders.Unhurt && isRunning(*ship))
            return run(*ship, enemy->Position());
        return ShootAt(*ship, whereToHit(*enemy, ship->Position()), hasGuns(*enemy) ? reachOfGuns : nearShips);
    }
    letGo();
}

bool PilotShip::HasBattleEnded(bool isDefeated)
{
    bool isFighting = false;
    for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (enemy->IsAlive() && enemy->IsAIEnabled())
        {
            isFighting = true;
            if (_enemies.empty())
                _began = Time().Now;
            _enemies.insert(enemy->CharacterName);
        }
    if (_enemies.empty() || (isFighting && !isDefeated))
        return false;
    if (_pilot.Orders.Tell)
        _pilot.Orders.Tell(Format("Battle {0} after {1} s: {2}", isDefeated ? "lost" : "won",
                                  static_cast<int>(Time().Now - _began),
                                  Join(std::vector<std::string>(_enemies.begin(), _enemies.end()), ", ")));
    _pilot.LevelsWon += !isDefeated;
    _enemies.clear();
    return true;
}

} // namespace tarnwick
