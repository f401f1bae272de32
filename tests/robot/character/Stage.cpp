#include "tests/robot/character/Stage.h"
#include "combat/weapons/WeaponModel.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/model/CharacterModel.h"
#include "ui/mobile/MobileCtrLib.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

Stage::Stage()
{
    Own.SetMode(GameMode::Endless);
    Own.AddManager<MobileCtrLib>();
    PhysicsManager::Instance()->Gravity = Gravity;
    Block({0, -1, 0}, {500, 2, 500});

    Object& holder = Own.World.CreateTemplate("CameraHolder");
    Own.World.Create("Camera", &holder).Add<Camera>();
    PlayerCameraManager::Instance()->MechCameraTransformTemplate = holder;

    Object& figure = Own.World.CreateTemplate("Model");
    Object& legs = Own.World.Create("Legs", &figure);
    Object& spine = Own.World.Create("Spine", &figure);
    Object& torso = Own.World.Create("Torso", &spine);
    auto& model = figure.Add<CharacterModel>();
    model.LegsAnimator = legs.Add<Animator>();
    model.LegsTransform = legs;
    model.SpineTransform = spine;
    model.TorsoTransform = torso;

    _template = Own.World.CreateTemplate("Robot");
    auto& entity = _template->Add<Entity>();
    entity.TemplateId = EntityTemplateTable::Mech_Player;
    entity.StateType = "FirstPersonMoverState";
    _template->SetLayer(Own.Layers.Of("Character"));
    _template->Add<RigidBody>().SetKinematic(true);
    auto& capsule = _template->Add<CharacterCapsule>();
    capsule.SetRadius(Radius);
    capsule.SetHeight(4.3f);
    capsule.SetCentre({0, 2.15f, 0});
    auto& robot = _template->Add<FirstPersonMover>();
    robot.CharacterModelTemplate = model;
    robot.IsPlayerTeam = true;
    robot.MaxSpeed = Speed;
    robot.MaxLegsRotation = 60;
    robot.CollisionRadius = 1.1f;
    robot.CenterOfCharacterOffset = {0, 2.15f, 0};
    robot.AdditionalGroundedBuffer = 0.1f;
    robot.JumpVelocity = {0, JumpSpeed, 0};
    robot.NotGroundedTimeToAllowJump = 0.1f;
    robot.BigTargetJumpAngle = 45;
    robot.CursorRotationSpeedHorizontal = robot.CursorRotationSpeedVertical = 1;
    robot.MinCameraTilt = -60;
    robot.MaxCameraTilt = 70;
    Own.Get<Session>().AddTemplate(EntityTemplateTable::Mech_Player, *_template);
}

Object& Stage::Block(const Vector3& centre, const Vector3& size, const Vector3& euler)
{
    Object& block = Own.World.Create("Block");
    block.Tag = "Environment";
    block.SetLayer(Own.Layers.Of("Environment"));
    block.SetPose(centre, Quaternion::FromEuler(euler));
    block.SetLocalScale(size);
    block.Add<BoxCollider>();
    return block;
}

Object& Stage::Ramp(float degrees)
{
    const Quaternion slope = Quaternion::FromEuler({-degrees, 0, 0});
    return Block(slope * Vector3(0, -1, 25), {25, 2, 50}, {-degrees, 0, 0});
}

void Stage::AddWeapons(std::initializer_list<WeaponType> types)
{
    CharacterModel& model = *Template().CharacterModelTemplate;
    for (WeaponType type : types)
    {
        auto& weapon = Own.World.Create("Weapon", &model.Self()).Add<WeaponModel>();
        weapon.WeaponType = type;
        model.WeaponModels.emplace_back(weapon);
    }
}

void Stage::GiveUpgrades(std::vector<UpgradeTypeAndLevel> upgrades)
{
    PreconfiguredUpgradeCollection* collection = _template->Find<PreconfiguredUpgradeCollection>();
    (collection ? *collection : _template->Add<PreconfiguredUpgradeCollection>()).Upgrades = std::move(upgrades);
}

FirstPersonMover& Stage::Spawn(const Vector3& position)
{
    auto& session = Own.Get<Session>();
    Entity& entity = session.Instantiate(EntityTemplateTable::Mech_Player, Placement(position));
    entity.TakeControl();
    Own.Frames(2);
    return *entity.Find<FirstPersonMover>();
}

Found<FirstPersonMover> Stage::Seen(NetworkId id)
{
    Entity* entity = Own.Get<Session>().Find(id);
    return entity ? static_cast<FirstPersonMover*>(entity->Find<FirstPersonMover>()) : nullptr;
}

SoloStage::SoloStage()
{
    Own.Get<Session>().StartSinglePlayer();
    Own.Frames(2);
}

} // namespace tarnwick
