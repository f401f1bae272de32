#include "ui/mobile/UsefulTouchControls.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "robot/character/RidableCharacter.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

using U = UpgradeType;

struct UsefulTouchControlsTest : RingTest
{
};

TEST_F(UsefulTouchControlsTest, TheKicksButtonShowsWhatAPressDoes)
{
    Object& controls = App.World.Instantiate(*App.Resources.Template("panels/MobileControls"));
    controls.Find<Canvas>()->SetEnabled(true);
    const UsefulTouchControls& buttons = *controls.Find<UsefulTouchControls>();
    const std::shared_ptr<Sprite> kick = buttons.SecondAttackIcon->Sprite;
    FirstPersonMover &player = SpawnPlayer({{U::SwordUnlock}, {U::AimTime}}),
                     &mount = Spawn({{U::SwordUnlock}, {U::KickUnlock}}, {0, 0, 3});
    mount.Self().Add<RidableCharacter>().MaxDistanceToMount = 4;
    App.Frames(2);
    EXPECT_EQ(buttons.SecondAttackIcon->Sprite, buttons.SlowTimeSprite);
    player.StartRiding(*mount.Find<RidableCharacter>());
    App.Frames(2);
    EXPECT_EQ(buttons.SecondAttackIcon->Sprite, kick) << "the mount kicks";
}

TEST_F(UsefulTouchControlsTest, TheDashHasThePictureOfItsUpgradeNotTheJetpacks)
{
    Object& controls = App.World.Instantiate(*App.Resources.Template("panels/MobileControls"));
    controls.Find<Canvas>()->SetEnabled(true);
    const UsefulTouchControls& buttons = *controls.Find<UsefulTouchControls>();
    const std::shared_ptr<Sprite> flames = buttons.QuickMoveIcon->Sprite;
    const FirstPersonMover& dasher = SpawnPlayer({{U::SwordUnlock}, {U::Dash}});
    App.Frames(2);
    EXPECT_EQ(buttons.QuickMoveIcon->Sprite, buttons.DashSprite);
    dasher.Self().Destroy();
    SpawnPlayer({{U::SwordUnlock}, {U::Dash}, {U::Jetpack}});
    App.Frames(2);
    EXPECT_EQ(buttons.QuickMoveIcon->Sprite, flames) << "the jetpack replaces the dash";
}

} // namespace tarnwick
