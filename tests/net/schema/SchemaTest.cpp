#include "engine/app/TestApp.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/session/Session.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/MeleeEvents.h"
#include "net/schema/RobotStates.h"
#include "net/schema/SchemaTypes.h"
#include <fstream>
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Robot : public EntityEventListener<FirstPersonMoverState>
{
public:
    std::vector<std::string> Diary;
    void Attached() override
    {
        State()->Transform.Bind(&Self());
        State()->AddCallback("IsJumping", this, &Robot::jumped);
    }
    void jumped() { Diary.push_back("jump"); }
    void OnEvent(DashEvent& event) override { Diary.push_back(event.Printed()); }
};

class Hub : public GlobalEventListener
{
public:
    std::vector<std::string> Diary;
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
    void OnSessionStarted() override { Diary.push_back("started"); }
    void OnEvent(ForcefieldRepulsionEvent& event) override { Diary.push_back(event.Printed()); }
};

} // namespace

TEST(Schema, LocalGame)
{
    TestApp app;
    app.Types.Add<Robot, Hub>();
    AddSchema(TheSession());
    auto& hub = app.World.Create("Hub").Add<Hub>();
    Object& plan = app.World.CreateTemplate("Robot");
    auto& entity = plan.Add<Entity>();
    entity.TemplateId = EntityTemplateTable::Mech_Player;
    entity.StateType = "FirstPersonMoverState";
    plan.Add<Robot>();
    TheSession().StartSinglePlayer();
    app.Frames(2);
    Entity& made = TheSession().Instantiate(plan);
    auto& robot = *made.Find<Robot>();
    robot.State()->IsJumping = true;
    auto dash = DashEvent::Create(made);
    dash->IsShieldBash = true;
    dash->Send();
    ForcefieldRepulsionEvent::Create(Reliability::Unreliable)->Send();
    app.Frames();
    EXPECT_EQ(robot.Diary, (std::vector<std::string>{"jump", "[DashEvent IsShieldBash=True]"}));
    EXPECT_EQ(hub.Diary.size(), 2u);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
    std::ofstream(std::getenv("DUMP") ? std::getenv("DUMP") : "/dev/null") << TheSession().Schema.Print();
}

} // namespace tarnwick
