/*
 * Builds a flat arena and lets a caller fight in it by setting robots' inputs. The constructor
 * prepares the mode, the shared animations and effects, the floor and the player template before
 * it starts a session. Spawn builds on Place and then runs frames until the robot can strike,
 * while Strike turns a direction into one frame of movement and attack input. Wounds subscribes to
 * the damage events of a robot's parts and counts them by kind.
 */
#include "tests/support/game/DuelGround.h"
#include "combat/weapons/WeaponModel.h"
#include "engine/physics/BoxCollider.h"
#include "engine/session/Session.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

DuelGround::DuelGround(bool isAlone)
{
    SetMode(GameMode::Endless);
    World.Instantiate(*Resources.Template("robots/Animations"));
    World.Instantiate(*Resources.Template("effects/Combat"));
    CharacterAnimationManager::Instance()->Initialize();
    World.Create("Level").Add<LevelSpecificWorldRoot>();
    // The box is 2 high and centred at y = -1, so its upper face lies at y = 0, the height at
    // which callers can place robots.
    Wall({0, -1, 0}, {400, 2, 400});
    Get<Session>().AddTemplate(EntityTemplateTable::Mech_Player, "robots/Duelist");
    if (isAlone)
        Get<Session>().StartSinglePlayer();
    Frames(2);
}

Object& DuelGround::Wall(const Vector3& centre, const Vector3& size)
{
    Object& wall = World.Create("Wall");
    wall.Tag = "Environment";
    wall.SetLayer(Layers.Of("Environment"));
    wall.SetPosition(centre);
    wall.Add<BoxCollider>().SetSize(size);
    return wall;
}

FirstPersonMover& DuelGround::Place(const Vector3& position, float yaw,
                                    const std::vector<UpgradeTypeAndLevel>& upgrades)
{
    Entity& entity = Get<Session>().Instantiate(EntityTemplateTable::Mech_Player,
                                                Placement(position, Quaternion::FromEuler({0, yaw, 0})));
    // No frame runs between the creation and this line, so the robot already has the caller's
    // upgrades in its first frame. The list replaces the previous one instead of adding to it.
    entity.Find<PreconfiguredUpgradeCollection>()->Upgrades = upgrades;
    entity.TakeControl();
    return *entity.Find<FirstPersonMover>();
}

FirstPersonMover& DuelGround::Spawn(const Vector3& position, float yaw,
                                    const std::vector<UpgradeTypeAndLevel>& upgrades)
{
    FirstPersonMover& robot = Place(position, yaw, upgrades);
    Frames(20);
    // The robot cannot strike until its first pause, which starts with the session, is over.
    RunUntil([&] { return !robot.IsSwingingMeleeWeapon(); });
    return robot;
}

void DuelGround::Strike(FirstPersonMover& robot, AttackDirection direction)
{
    // A robot strikes in the direction opposite to its movement.
    robot.SetHorizontalMovement(direction == AttackDirection::Left    ? 1.0f
                                : direction == AttackDirection::Right ? -1.0f
                                                                      : 0);
    robot.SetVerticalMovement(direction == AttackDirection::Back ? -1.0f : 0);
    robot.SetAttackKeyDown(true);
    Frames();
    // Takes back only the movement, so that the robot does not walk on after the strike. The
    // attack key is not released here.
    robot.SetHorizontalMovement(0);
    robot.SetVerticalMovement(0);
}

WeaponModel& DuelGround::WeaponOf(const FirstPersonMover& robot, WeaponType type)
{
    return *robot.GetCharacterModel()->GetWeaponModel(type);
}

std::string DuelGround::PoseOf(const FirstPersonMover& robot)
{
    const std::string& state = robot.GetCharacterModel()->UpperAnimator->State();
    // Keeps what follows the last dot, so "Upper.Swing" gives "Swing". Without a dot, rfind
    // returns npos, and npos + 1 wraps to 0, which keeps the whole name.
    return state.substr(state.rfind('.') + 1);
}

Wounds::Wounds(const FirstPersonMover& robot)
{
    // Each callback holds its own share of the counters, so it stays valid even if the part
    // outlives this object. Whether a part is a shield is decided once, here. Parts that the robot
    // gains later are not counted.
    for (MechBodyPart* part : robot.Self().AllBelow<MechBodyPart>())
        part->BodyPartDamaged.Add(Callback<int, const Vector3&, Character*, DamageSourceType>(
            [hits = _hits, isShield = part->PartType == MechBodyPartType::Shield](
                int, const Vector3&, Character*, DamageSourceType) { ++(isShield ? hits->Shield : hits->Body); }));
}

} // namespace tarnwick
