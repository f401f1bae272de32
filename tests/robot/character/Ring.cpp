#include "tests/robot/character/Ring.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/WeaponManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
std::string lastWordOf(const std::string& path) { return path.substr(path.rfind('.') + 1); }
} // namespace

FirstPersonMover& UseRealRobots(Stage& stage)
{
    GameApp& app = stage.Own;
    if (!AttackManager::Instance())
        app.World.Instantiate(*app.Resources.Template("effects/Combat"));
    if (!WeaponManager::Instance())
        app.World.Instantiate(*app.Resources.Template("robots/Animations"));
    CharacterAnimationManager::Instance()->Initialize();
    PlayerCameraManager::Instance()->MechCameraTransformTemplate = app.Resources.Template("robots/PlayerCamera");
    Object& fighter = *app.Resources.Template("robots/Fighter");
    app.Get<Session>().AddTemplate(EntityTemplateTable::Mech_Player, fighter);
    return *fighter.Find<FirstPersonMover>();
}

FirstPersonMover& RingTest::Spawn(Upgrades upgrades, const Vector3& position, float yaw)
{
    Template.Find<PreconfiguredUpgradeCollection>()->Upgrades = std::move(upgrades);
    FirstPersonMover& robot = Ring.Spawn(position);
    robot.GetState()->IsAIControlled = true;
    robot.Self().SetLocalEuler({0, yaw, 0});
    App.Frames(6);
    return robot;
}

FirstPersonMover& RingTest::SpawnPlayer(Upgrades upgrades, const Vector3& position, float yaw)
{
    FirstPersonMover& robot = Spawn(std::move(upgrades), position, yaw);
    robot.SetToBeMainPlayer();
    robot.DisableMainPlayerInput(); // otherwise it would release the keys that the test holds
    return robot;
}

void RingTest::Cut(Character& robot, const std::string& part, Character* attacker, float height)
{
    MechBodyPart& hit = *robot.GetBodyPartParent(part)->FindBelow<MechBodyPart>();
    const Frame& frame = *hit.GetCurrentFrame();
    const Vector3 size = frame.Size().ToVector3() * 0.1f;
    const float y = (std::floor(static_cast<float>(frame.YSize) * height) + 0.5f) * 0.1f;
    auto at = [&](float x, float z) { return frame.Self().PointToWorld({x, y, z}); };
    EXPECT_TRUE(hit.TryCutVolume({at(0, size.Z), at(size.X, size.Z), at(0, 0), at(size.X, 0)},
                                 {AttackManager::Instance()->GetNextAttackID(), attacker, DamageSourceType::Sword},
                                 false, nullptr, true))
        << part;
}

const int& RingTest::Count(Event<> event)
{
    int& count = _counts[event.Name];
    GlobalEventManager::Instance()->AddEventListener(event, Callback<>([&count] { ++count; }));
    return count;
}

std::string RingTest::Upper(const FirstPersonMover& robot)
{
    return lastWordOf(robot.GetCharacterModel()->UpperAnimator->State());
}

std::string RingTest::Legs(const FirstPersonMover& robot)
{
    return lastWordOf(robot.GetCharacterModel()->LegsAnimator->State());
}

} // namespace tarnwick
