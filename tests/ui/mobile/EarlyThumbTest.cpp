/*
 * Guards the case of a thumb already resting on the stick before the robot can be steered, first
 * during loading and then in the pause menu. The finger is not lifted in between, so the stick has
 * to pick up a touch that began earlier.
 */
#include "ai/CharacterTracker.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(EarlyThumb, SteersAfterTheLoadingScreenAndAfterAPause)
{
    MenusApp game(Hand::Finger);
    constexpr Vector2 stick{184, 544};
    // Pushes the finger that is already down and returns the distance walked. The unchanged yaw
    // shows that the touch was not taken for a view swipe.
    const auto walked = [&](Vector2 push)
    {
        const Object& robot = CharacterTracker::Instance()->GetPlayerRobot()->Self();
        const Vector3 start = robot.Position();
        const float yaw = robot.Euler().Y;
        game.Touch(7, stick + push);
        game.RunFor(0.5);
        game.Lift(7);
        game.Frames(3);
        EXPECT_NEAR(DeltaAngle(yaw, robot.Euler().Y), 0, 0.1f) << "it does not turn the view";
        return Distance(start, robot.Position());
    };
    game.Root().TitleScreenUI->OnPlayEndlessButtonClicked();
    game.Frames(2);
    game.Touch(7, stick);
    game.BeginRun();
    game.RunFor(1);
    EXPECT_GT(walked({0, -60}), 3);
    game.Pause();
    game.Touch(7, stick);
    ASSERT_TRUE(game.Choose("EscMenu/Return"));
    EXPECT_GT(walked({60, 0}), 3);
}

} // namespace tarnwick
