#include "core/input/navigation/ControllerActionGlyph.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/MenusApp.h"
#include "ui/mobile/UsefulTouchControls.h"
#include "ui/story/ControllerActionGlyphTutorialPressTracker.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct TouchHintsTest : testing::Test
{
    GameApp App;
    Object& Controls = App.World.Instantiate(*App.Resources.Template("panels/MobileControls"));

    void SetUp() override
    {
        Controls.Find<Canvas>()->SetEnabled(true);
        App.Frames(2);
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }

    Object& showLessonOnEvasion()
    {
        Object& screen = App.World.Create("Screen");
        screen.Add<Rectangle>();
        screen.Add<Canvas>().Order = 1;
        Object& panels = App.World.Instantiate(*App.Resources.Template("ships/ui/Tutorial"), Placement(screen));
        Object& lesson = *panels.ChildNamed("Evasion");
        lesson.SetActive(true);
        return lesson;
    }
};
} // namespace

TEST_F(TouchHintsTest, ShowTheButtonsAsTheyLook)
{
    const UsefulTouchControls& useful = *Controls.Find<UsefulTouchControls>();
    int hints = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("data"))
    {
        if (file.path().extension() != ".template" ||
            Files::ReadText(file.path()).find("TouchPicture") == std::string::npos)
            continue;
        const std::string name = file.path().lexically_relative("data").replace_extension().generic_string();
        const bool isInShip = name.starts_with("ships/");
        for (const ControllerActionGlyph* hint :
             App.Resources.Template(name)->AllBelow<ControllerActionGlyph>(Look::Everywhere))
        {
            const Object* button = Controls.FindNamed(Replace(hint->ActionName, " ", ""));
            const bool isForWeapon = hint->ActionName == "Ability" || hint->ActionName == "Ship Fire Laser";
            if (!hint->TouchPicture || (!button && !isForWeapon))
                continue; // a stick, a swipe, or a hint that is a button itself
            ++hints;
            EXPECT_EQ(hint->TouchPicture, name.ends_with("/AimTime") && hint->ActionName == "Second Attack"
                                              ? useful.SlowTimeSprite
                                          : !isInShip ? button->ChildNamed("Icon")->Find<Image>()->Sprite
                                          : hint->ActionName == "Ability" ? useful.MissileSprite
                                                                          : useful.LaserSprite)
                << name << ": " << hint->ActionName;
        }
    }
    EXPECT_GT(hints, 15);
}

TEST_F(TouchHintsTest, TheLessonOnEvasionSeesFingers)
{
    Object& lesson = showLessonOnEvasion();
    const auto colourOf = [&](const char* hint)
    {
        const Object& glyph = *lesson.FindNamed(hint)->ChildNamed("Glyph");
        return glyph.Find<ControllerActionGlyph>()->ImageToRenderAs->Tint;
    };
    const auto& tracker = *lesson.FindBelow<ControllerActionGlyphTutorialPressTracker>();
    const Vector2 stick = MenusApp::MiddleOf(*Controls.FindNamed("Joystick"));
    App.Frames(2);
    const Colour before = colourOf("Dash");
    App.Touch(0, MenusApp::MiddleOf(*Controls.FindNamed("QuickMove")));
    App.Touch(1, stick);
    App.Frames(2);
    EXPECT_EQ(colourOf("Dash"), tracker.PressColor);
    EXPECT_EQ(colourOf("Right"), before);
    App.Lift(0);
    App.Touch(1, stick + Vector2(60, 0));
    App.Frames(2);
    EXPECT_EQ(colourOf("Dash"), tracker.HasPressedColor);
    EXPECT_EQ(colourOf("Right"), tracker.PressColor);
}

TEST_F(TouchHintsTest, TheLessonOnEvasionSeesKeysThatAreShownByName)
{
    Object& lesson = showLessonOnEvasion();
    const auto& glyph = *lesson.FindNamed("Right")->FindBelow<ControllerActionGlyph>();
    const auto& tracker = *glyph.Find<ControllerActionGlyphTutorialPressTracker>();
    App.Hold(Key::D);
    App.Frames(2);
    EXPECT_EQ(glyph.TextFrame->Find<Image>()->Tint, tracker.PressColor);
    App.Release(Key::D);
    App.Frames(2);
    EXPECT_EQ(glyph.FallBackText->Tint, tracker.HasPressedColor);
}

} // namespace tarnwick
