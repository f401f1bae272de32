#include "ai/CharacterTracker.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "presentation/photo/FlyingCameraController.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/photo/TransparentPicture.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/PhotoModeControlsDisplay.h"
#include "ui/menus/EscMenu.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(PhotoModeTest, TheWorldStandsWhileThePlayerFliesAndIsAsItWasAfterwards)
{
    Gameplay game;
    game.StartEndless();
    game.WaitForControl();
    PhotoManager& photos = *PhotoManager::Instance();
    Input& input = game.Get<Input>();
    const auto press = [&](Key key)
    {
        input.SetKey(key, true), game.Frames(2);
        input.SetKey(key, false), game.Frames(20);
    };
    const Camera& eye = *game.Player().GetPlayerCamera();
    const Object* home = eye.Self().Parent();
    const float fieldOfView = eye.FieldOfView;
    const Vector3 place = eye.Position(), robot = game.Player().Position();

    // While the player is typing, the key only writes a letter.
    TextInput& name = *game.World.Instantiate(*game.Resources.Template("ui/TextInput"), GameUIRoot::Instance()->Self())
                           .Find<TextInput>();
    name.Activate();
    press(Key::Backquote);
    EXPECT_FALSE(photos.IsInPhotoMode());
    name.Self().Destroy();
    game.Frames(2);

    // If the player has assigned another action to that key, it does not pause the fight.
    const std::vector<ControlMap> maps = input.Player().Maps;
    for (ControlMap& map : input.Player().Maps)
        if (map.Kind == ControllerKind::Keyboard)
            map.Mappings.push_back({input.FindAction("Player List")->Id, static_cast<int>(Key::Backquote)});
    press(Key::Backquote);
    EXPECT_FALSE(photos.IsInPhotoMode());
    input.Player().Maps = maps;

    press(Key::Backquote);
    ASSERT_TRUE(photos.IsInPhotoMode());
    EXPECT_TRUE(TimeManager::Instance()->IsGamePaused());
    input.SetKey(Key::W, true), input.SetKey(Key::Space, true), game.Frames(60);
    input.SetKey(Key::W, false), input.SetKey(Key::Space, false);
    EXPECT_GT(Distance(eye.Position(), place), 10);
    // On some keyboards, one walks with E. Otherwise it tilts the picture.
    const auto tilt = [&]
    {
        input.SetKey(Key::E, true), game.Frames(30);
        input.SetKey(Key::E, false), game.Frames(2);
        return std::abs(DeltaAngle(0, eye.Self().Euler().Z));
    };
    for (ControlMap& map : input.Player().Maps)
        if (map.Kind == ControllerKind::Keyboard)
            map.Mappings.push_back({input.FindAction("Move Forward")->Id, static_cast<int>(Key::E)});
    const Vector3 beforeE = eye.Position();
    EXPECT_NEAR(tilt(), 0, 0.1f);
    EXPECT_GT(Distance(eye.Position(), beforeE), 5);
    input.Player().Maps = maps;
    EXPECT_GT(tilt(), 10);
    input.TurnWheel(3), game.Frames(5);
    input.TurnWheel(0), game.Frames();
    EXPECT_LT(eye.FieldOfView, fieldOfView);
    EXPECT_EQ(game.Player().Position(), robot);

    // While the left button is held, time passes slowly.
    const double now = game.Time.Now;
    input.SetMouseButton(0, true), game.Frames(60);
    input.SetMouseButton(0, false), game.Frames(2);
    EXPECT_NEAR(game.Time.Now - now, photos.OverridePausedTimeScale, 0.05);

    press(Key::Backquote);
    EXPECT_FALSE(photos.IsInPhotoMode());
    EXPECT_FALSE(TimeManager::Instance()->IsGamePaused());
    game.RunFor(0.5);
    EXPECT_EQ(eye.Self().Parent(), home);
    EXPECT_EQ(eye.FieldOfView, fieldOfView);
    EXPECT_LT(Distance(eye.Position(), place), 2);
    input.SetKey(Key::W, true), game.RunFor(0.5), input.SetKey(Key::W, false);
    EXPECT_GT(Distance(game.Player().Position(), robot), 1); // the keys control the robot again

    // The list names the player's own keys: here, those of a French keyboard, and V for jumping.
    for (ControlMap& map : input.Player().Maps)
        for (ElementMapping& mapping : map.Mappings)
            for (const auto& [before, after] : {std::pair(Key::W, Key::Z), {Key::Space, Key::V}})
                if (map.Kind == ControllerKind::Keyboard && mapping.Element == static_cast<int>(before))
                    mapping.Element = static_cast<int>(after);
    press(Key::Backquote);
    Object& list = GameUIRoot::Instance()->PhotoModeControlsDisplay->Self();
    EXPECT_EQ(list.FindNamed("Fly")->FindBelow<Label>()->Text, "Z A S D");
    EXPECT_EQ(list.FindNamed("Up")->FindBelow<Label>()->Text, "V");
    EXPECT_EQ(list.FindNamed("Roll")->FindBelow<Label>()->Text, "Q E");
    EXPECT_TRUE(game.Errors.empty()) << game.Errors[0];
}

TEST(PhotoModeTest, ItNeitherReturnsNorKeepsKeysThatAreHeldByOthers)
{
    Gameplay game;
    game.StartEndless();
    game.WaitForControl();
    PhotoManager& photos = *PhotoManager::Instance();
    Input& input = game.Get<Input>();
    const FirstPersonMover& player = game.Player();
    const auto toggle = [&] { photos.TriggerPhotoModeOnOff(true), game.Frames(20); };
    const auto glance = [](float seconds)
    { CutSceneManager::Instance()->PanToObjectAndBack(LevelManager::Instance()->Self(), seconds, true); };

    // A glance that begins and ends before the picture is taken.
    toggle();
    input.SetMouseButton(0, true);
    glance(0.1f);
    game.RunFor(5);
    EXPECT_FALSE(player.IsPlayerInputEnabled()) << "the keys move the camera";
    // One that is still going on when the player leaves photo mode.
    glance(1);
    input.SetMouseButton(0, false), game.Frames(2);
    toggle();
    EXPECT_FALSE(player.IsPlayerInputEnabled());
    game.RunFor(2);
    EXPECT_TRUE(player.IsPlayerInputEnabled());
    // One that has begun before.
    glance(1);
    toggle();
    toggle();
    EXPECT_FALSE(player.IsPlayerInputEnabled());
    game.RunFor(2);
    EXPECT_TRUE(player.IsPlayerInputEnabled());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(PhotoModeTest, ItEndsWhenThePlayerContinuesInAnotherBody)
{
    Gameplay game;
    game.StartEndless();
    PhotoManager& photos = *PhotoManager::Instance();
    const auto toggle = [&] { photos.TriggerPhotoModeOnOff(true), game.Frames(20); };
    game.WaitFor("a robot", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    toggle(), toggle(); // while the robot is being built
    EXPECT_FALSE(game.Player().IsPlayerInputEnabled());
    game.WaitForControl();
    GameDataManager::Instance()->SetNumClones(1);
    game.RideUp();

    const auto dieInSlowMotion = [&]
    {
        toggle();
        game.Get<Input>().SetMouseButton(0, true), game.Frames(2);
        game.Player().Kill(nullptr, DamageSourceType::Sword, 1);
    };
    dieInSlowMotion();
    game.WaitFor("the clone", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    game.Get<Input>().SetMouseButton(0, false), game.Frames(20);
    EXPECT_FALSE(photos.IsInPhotoMode());
    game.WaitForControl();
    ASSERT_TRUE(Camera::Main());
    EXPECT_TRUE(Camera::Main()->Self().IsBelow(game.Player().Self()));

    dieInSlowMotion();
    game.RunFor(5);
    EXPECT_TRUE(photos.IsInPhotoMode());
    toggle();
    EXPECT_FALSE(photos.IsInPhotoMode());
    EXPECT_TRUE(Camera::Main());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(PhotoModeTest, TheMusicOfTheMomentGoesOn)
{
    Gameplay game;
    game.StartEndless();
    game.WaitForControl();
    AudioManager& audio = *AudioManager::Instance();
    const AudioLibrary& library = *AudioLibrary::Instance();
    const auto& track = audio.MusicAudioSource->Clip;
    const std::shared_ptr<Sound> before = track;
    const auto toggle = [&] { PhotoManager::Instance()->TriggerPhotoModeOnOff(true), game.Frames(20); };
    toggle();
    EXPECT_EQ(track, library.PhotoClipMusic.Clip);
    toggle();
    EXPECT_EQ(track, before);
    toggle();
    audio.PlayMusicClip(library.VictoryMusic); // the world moves on while a mouse button is held
    const std::shared_ptr<Sound> victory = track;
    toggle();
    EXPECT_TRUE(audio.IsMusicPlaying());
    EXPECT_EQ(track, victory);

    // A film with a camera of its own.
    Camera& eye = *game.Player().GetPlayerCamera();
    eye.SetEnabled(false);
    toggle();
    EXPECT_FALSE(PhotoManager::Instance()->IsInPhotoMode());
    eye.SetEnabled(true);

    // Escape, right after the picture was begun.
    PhotoManager::Instance()->TriggerPhotoModeOnOff(true);
    GameUIRoot::Instance()->CloseCurrentMenu(false, true, false);
    EXPECT_TRUE(PhotoManager::Instance()->IsInPhotoMode());
    EXPECT_FALSE(GameUIRoot::Instance()->EscMenu->IsOpen());
}

TEST(PhotoModeTest, PicturesOfRobotsAloneShowTheirWeaponsAndLeaveNothingBehind)
{
    Gameplay game;
    game.StartEndless();
    game.WaitForControl();
    PhotoManager& photos = *PhotoManager::Instance();
    photos.UseTransparentScreenshotter = true;
    const auto filling = [&]
    {
        return std::ranges::count_if(game.World.All<Camera>(),
                                     [](const Camera* one) { return one->IsActiveAndEnabled() && !one->Target; });
    };
    const auto before = filling();
    const Camera& eye = *game.Player().GetPlayerCamera();
    const uint32_t layers = eye.Layers;

    photos.TriggerPhotoModeOnOff(true);
    game.Frames(20);
    ASSERT_NE(eye.Layers, layers);
    EXPECT_EQ(filling(), before) << "the picture is not asked for yet";
    const std::vector<WeaponModel*> weapons = game.Player().Self().AllBelow<WeaponModel>();
    ASSERT_FALSE(weapons.empty());
    for (const WeaponModel* weapon : weapons)
        for (const Ref<Object>& part : weapon->PartsToDrop)
            EXPECT_TRUE(eye.Layers >> part->Layer() & 1) << weapon->Name();

    photos.TriggerPhotoModeOnOff(true);
    game.Frames(20);
    EXPECT_EQ(filling(), before);
    EXPECT_EQ(eye.Layers, layers);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(PhotoModeTest, TwoBackgroundsTellWhatIsSeenThrough)
{
    const std::vector<Colour32> white = {{255, 0, 0, 255}, {191, 191, 191, 255}, {255, 255, 255, 255}},
                                black = {{255, 0, 0, 255}, {64, 64, 64, 255}, {0, 0, 0, 255}};
    const std::vector<Colour32> seen = WithoutBackground(white, black);
    EXPECT_EQ(seen[0], (Colour32{255, 0, 0, 255}));
    EXPECT_EQ(seen[1].R, 128);
    EXPECT_EQ(seen[1].A, 128);
    EXPECT_EQ(seen[2], (Colour32{0, 0, 0, 0}));
}

} // namespace tarnwick
