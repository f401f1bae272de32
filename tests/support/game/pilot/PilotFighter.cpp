#include "tests/support/game/pilot/PilotFighter.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "engine/render/Camera.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotClock.h"

namespace tarnwick
{

namespace
{
constexpr double secondsToReact = 0.195; // at 60 frames a second, 12 of them
/// Within this distance it fences. Farther away it only walks.
constexpr float fencingRange = 14;
constexpr float archersRange = 45, archersLeastRange = 10;
/// After this many seconds without a kill, something is probably blocking its arrows, so it moves closer and closer.
constexpr double archersPatience = 12;
/// After this many, it goes all the way round whatever is in between.
constexpr double archersLongestPatience = 45;

/// The distance from an enemy at which it starts a stroke.
float strikingRange(WeaponType weapon)
{
    return weapon == WeaponType::Spear    ? 7.5f
           : weapon == WeaponType::Hammer ? 7.0f
           : weapon == WeaponType::Sword  ? 6.0f
                                          : 4.0f;
}

/// An enemy at arm's length knocks an archer down again and again, before the bow is drawn.
bool mustKick(const FirstPersonMover& robot, const Character& enemy, float distance)
{
    return distance < strikingRange(WeaponType::None) && robot.HasUpgrade(UpgradeType::KickUnlock) &&
           !robot.IsAimingBow() && !enemy.IsOnFloorFromKick();
}
} // namespace

bool PilotFighter::Fight(const FirstPersonMover& robot)
{
    Character* enemy = CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(robot.Position());
    if (enemy)
        FightWith(robot, *enemy);
    return enemy;
}

void PilotFighter::FightWith(const FirstPersonMover& robot, Character& enemy)
{
    const Vector3 there = watch(enemy), way = there - robot.Position();
    takeWeapon(robot);
    const float archersReach = robot.HaveBowEquiped() ? rangeOfBow() : 0;
    const bool seesHim = _legs.CanWalkStraight(robot.Position(), enemy.Position());
    const double secondsToWalk = Time().Now - _killedAt > archersLongestPatience ? 7 : 2;
    if (robot.HasFallenDown())
        _hands.Step(_side != 0 ? _side : 1, 0); // a robot stays on the floor until a key is held
    else if (way.Y < -4.5f && way.Flat().Length() < 4)
        _hands.Step(0, -1); // it stands on top of an enemy who has lost the legs, where no stroke reaches
    else if (archersReach == archersLeastRange && !seesHim && std::fmod(Time().Now, 8) < secondsToWalk)
        _legs.WalkTowards(robot, enemy.Position()); // something in between stops its arrows
    else if (way.Length() < archersReach && (seesHim || way.Length() < 12) && !mustKick(robot, enemy, way.Length()))
        shoot(robot, enemy, there, archersReach);
    else if (way.Length() > fencingRange || std::abs(way.Y) > 4.5f || (way.Length() > 7 && !seesHim))
        _legs.WalkTowards(robot, enemy.Position());
    else
    {
        if (robot.HaveBowEquiped())
            _hands.Draw(false);
        // A spear hits only what it is aimed at.
        const bool stabs = robot.GetEquippedWeaponType() == WeaponType::Spear;
        const Vector3 chest = enemy.GetPositionForAIToAimAt(stabs) - robot.GetPositionForAIToAimAt(false),
                      goal = stabs ? way + enemy.GetPositionForAIToAimAt(stabs) - enemy.Position() : way;
        _hands.Look(robot, YawOf(goal), PitchOf(chest));
        fence(robot, goal.Flat());
    }
}

float PilotFighter::rangeOfBow()
{
    const double now = Time().Now;
    const int enemies = CharacterTracker::Instance()->GetNumEnemyCharactersAlive();
    if (enemies != std::exchange(_enemies, enemies) || now - std::exchange(_aimedAt, now) > 1)
        _killedAt = now;
    const double impatience = std::max(now - _killedAt - archersPatience, 0.0);
    return std::max(archersRange - static_cast<float>(impatience) * 2, archersLeastRange);
}

Vector3 PilotFighter::watch(Character& enemy)
{
    if (_enemy != &enemy)
        _seen.clear();
    _enemy = enemy;
    const double now = Time().UnscaledNow;
    _seen.push_back({now, enemy.Position()});
    while (_seen.size() > 2 && _seen[2].When < now - secondsToReact)
        _seen.pop_front();
    if (_seen.size() < 2)
        return _seen[0].Where;
    return _seen[1].Where + speedOfEnemy() * static_cast<float>(now - _seen[1].When);
}

Vector3 PilotFighter::speedOfEnemy() const
{
    if (_seen.size() < 2 || _seen[1].When <= _seen[0].When)
        return {};
    return (_seen[1].Where - _seen[0].Where) * static_cast<float>(1 / (_seen[1].When - _seen[0].When));
}

void PilotFighter::step(const FirstPersonMover& robot, int right, int forward)
{
    // Avoids walls and edges. But any other step is better than staying within reach of the enemy's blade.
    const std::pair<int, int> ways[] = {{right, forward}, {-right, forward}, {0, forward}, {right, 0}, {-right, 0}};
    for (const auto& [x, z] : ways)
    {
        const Vector3 ahead = robot.Right() * static_cast<float>(x) + robot.Forward() * static_cast<float>(z);
        if ((x != 0 || z != 0) && _legs.CanWalkStraight(robot.Position(), robot.Position() + ahead.Unit() * 3))
            return _hands.Step(x, z);
    }
    _hands.Step(0, forward);
}

void PilotFighter::takeWeapon(const FirstPersonMover& robot)
{
    if (robot.HasWeapon(_weapon) && robot.GetEquippedWeaponType() != _weapon && IsTimeFor(0.5))
        _hands.TakeNextWeapon();
}

void PilotFighter::fence(const FirstPersonMover& robot, const Vector3& way)
{
    const double now = Time().Now;
    const WeaponType weapon = robot.HaveBowEquiped() ? WeaponType::None : robot.GetEquippedWeaponType();
    const float distance = way.Length() + _misjudgement, range = strikingRange(weapon);
    if (now - _struckAt < 0.3)
        return step(robot, _side, distance > range * 0.6f);
    if (now < _readyAt || robot.IsSwingingMeleeWeapon())
        return step(robot, _side, distance < range + 3 ? -1 : 0);
    // If something is in the way, it strikes that instead.
    const bool isFree = _legs.CanWalkStraight(robot.Position(), robot.Position() + robot.Forward() * 3);
    if ((distance > range && isFree) || AngleBetween(robot.Forward(), way) > 35)
        return step(robot, 0, 1);

    planNextStroke();
    // The step determines the kind of stroke.
    _hands.Step(weapon == WeaponType::Spear ? 0 : _side, 1);
    if (weapon != WeaponType::None)
        _hands.Strike();
    else if (robot.HasUpgrade(UpgradeType::KickUnlock))
        _hands.Kick();
}

void PilotFighter::shoot(const FirstPersonMover& robot, const Character& enemy, const Vector3& there, float range)
{
    const double now = Time().Now;
    const Camera* camera = robot.GetPlayerCamera();
    const Vector3 eye = camera ? camera->Position() : robot.Position();
    // Aims at where the enemy will be when the arrow arrives.
    const Vector3 chest = there + enemy.GetPositionForAIToAimAt(true) - enemy.Position();
    const float seconds = Distance(eye, chest) / ProjectileManager::Instance()->GetArrowVelocity();
    const Vector3 aim = chest + speedOfEnemy().Flat() * seconds - eye;
    _hands.Look(robot, YawOf(aim), PitchOf(aim));

    if (now > _turnsAt)
    {
        _turnsAt = now + _chance.Float(0.5f, 1.2f);
        _side = _chance.Int(0, 3) - 1;
    }
    const float distance = (there - robot.Position()).Flat().Length();
    step(robot, _side, distance < range * 0.36f ? -1 : distance > range * 0.71f ? 1 : 0);

    constexpr float room = 7;
    const bool mustRetreat = _hands.Thumbs() && distance < room; // two thumbs cannot retreat and aim at the same time
    if (!robot.IsAimingBow())
    {
        _drawnAt = now;
        _hands.Draw(now > _readyAt && !mustRetreat);
    }
    else if (now - _drawnAt > 0.35 && std::abs(DeltaAngle(YawOf(robot.Forward()), YawOf(aim))) < 2)
    {
        _hands.Draw(false);
        _readyAt = now + _chance.Float(0.1f, 0.4f);
    }
}

void PilotFighter::planNextStroke()
{
    _struckAt = Time().Now;
    _readyAt = _struckAt + _chance.Float(0.6f, 1.1f);
    _side = _chance.Int(0, 2) * 2 - 1;
    _misjudgement = _chance.Float(-0.8f, 0.8f);
}

} // namespace tarnwick
