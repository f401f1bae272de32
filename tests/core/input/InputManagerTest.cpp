#include "core/input/InputManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "engine/app/TestApp.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct InputManagerTest : testing::Test
{
    TestApp App;
    InputManager* Manager = nullptr;
    Interface* Toolkit = nullptr;
    Object* Canvas = nullptr;
    int Changes = 0;

    void SetUp() override
    {
        App.World.Create("Events").Add<GlobalEventManager>().AddEventListener(GlobalEvents::InterfaceInputModeChanged,
                                                                              Callback<>([this] { ++Changes; }));
        Manager = &App.World.Create("Input").Add<InputManager>();
        Toolkit = &App.Get<Interface>();
        Canvas = &App.World.Create("Canvas");
        Canvas->Add<Rectangle>();
        Canvas->Add<tarnwick::Canvas>();
        App.Frames(2);
        Manager->Initialize();
    }
    Object& button(const char* name, float height)
    {
        Object& object = App.World.Create(name);
        object.SetParent(Canvas);
        object.Add<Rectangle>().SetAnchoredPosition({0, height});
        object.Add<Button>();
        return object;
    }
    bool byController() const { return Manager->GetInterfaceMode() == InterfaceInputMode::Controller; }
    void useMouse()
    {
        App.Click({50, 50});
        App.Frames(3);
    }
};
} // namespace

TEST_F(InputManagerTest, KnowsTheDeviceInUse)
{
    EXPECT_FALSE(byController());
    App.Frames();
    EXPECT_TRUE(byController()); // until the first touch
    EXPECT_EQ(Changes, 1);
    App.Touch(0, {100, 100});
    App.Frames();
    EXPECT_FALSE(byController());
    App.Lift(0);
    App.Frames(2);

    App.SetPad(PadElement::South, 1);
    App.Frames(2);
    EXPECT_TRUE(byController());
    App.SetPad(PadElement::South, 0);
    App.Frames(2);
    App.Press(Key::W);
    App.Frames(2);
    EXPECT_FALSE(byController());
    EXPECT_EQ(Changes, 4);

    // Tiny mouse movements by a resting hand do not end the use of the controller.
    App.SetPad(PadElement::South, 1);
    App.Frames(2);
    App.Get<Input>().MoveMouseBy({1, 0});
    App.Frames();
    EXPECT_TRUE(byController());
}

TEST_F(InputManagerTest, AMouseCountsWhenItsMovementChanges)
{
    Input& input = App.Get<Input>();
    auto move = [&]
    {
        input.MoveMouseBy({40, 40});
        App.Frames();
    };
    App.SetPad(PadElement::South, 1);
    move();
    move(); // moves evenly on both axes
    EXPECT_TRUE(byController());
    App.Frames();
    EXPECT_FALSE(byController());
}

TEST_F(InputManagerTest, TheCursorIsShownWhileSomethingOpenWantsIt)
{
    useMouse();
    const Input& input = App.Get<Input>();
    Object& ok = button("OK", 0);
    App.Frames();
    EXPECT_EQ(input.Cursor, CursorMode::Locked);
    Toolkit->Select(&ok);
    Manager->SetCursorEnabled(true);
    App.Frames();
    EXPECT_EQ(input.Cursor, CursorMode::Shown);
    EXPECT_EQ(Toolkit->Selected(), nullptr);
    Manager->SetCursorEnabled(false);
    App.Frames();
    EXPECT_EQ(input.Cursor, CursorMode::Locked);
}

TEST_F(InputManagerTest, AfterAFightTheNextScenesMenuShowsTheCursorAtOnce)
{
    CursorMode& cursor = App.Get<Input>().Cursor;
    cursor = CursorMode::Locked;
    Manager->SetCursorEnabled(true);
    App.Frames();
    EXPECT_EQ(cursor, CursorMode::Shown);

    App.SetPad(PadElement::South, 1);
    cursor = CursorMode::Locked;
    App.Frames(2);
    EXPECT_EQ(cursor, CursorMode::Locked); // a controller needs none
}

TEST_F(InputManagerTest, ThePointerDoesNotStayOverAFightByController)
{
    useMouse();
    Manager->SetCursorEnabled(true);
    App.Frames();
    App.SetPad(PadElement::South, 1);
    App.Frames(2);
    ASSERT_TRUE(byController());
    EXPECT_EQ(App.Get<Input>().Cursor, CursorMode::Shown);
    Manager->SetCursorEnabled(false);
    App.Frames();
    EXPECT_EQ(App.Get<Input>().Cursor, CursorMode::Locked);
}

TEST_F(InputManagerTest, AGlanceGoesOnWhileTheLastPanelCloses)
{
    useMouse();
    Input& input = App.Get<Input>();
    Manager->SetCursorEnabled(true);
    for (int frame = 0; frame < 3; ++frame)
    {
        input.MoveMouseBy({40, 0});
        App.Frames();
        Manager->SetCursorEnabled(false);
    }
    EXPECT_GT(input.Player().Axis("Look Sideways"), 0);
}

TEST_F(InputManagerTest, AControllerAlwaysRestsOnSomething)
{
    useMouse();
    Object& play = button("Play", 50);
    Object& quit = button("Quit", 0);
    Manager->SetControllerSelectTarget(&quit);
    EXPECT_EQ(Toolkit->Selected(), nullptr);
    App.SetPad(PadElement::Start, 1);
    App.Frames(2);
    EXPECT_EQ(Toolkit->Selected(), &quit);

    quit.SetActive(false);
    Manager->IfCurrentSelectedInactiveFindNew();
    EXPECT_EQ(Toolkit->Selected(), &play);
    Manager->SetControllerSelectTarget(&quit); // has no effect, since it is inactive
    EXPECT_EQ(Manager->GetCurrentControllerTarget(), &play);

    quit.SetActive(true);
    Manager->SetControllerSelectTargetDelayed(&quit);
    App.Frames();
    EXPECT_EQ(Toolkit->Selected(), &play);
    App.Frames(2);
    EXPECT_EQ(Toolkit->Selected(), &quit);
    Manager->SetControllerSelectTargetDelayedByTime(&quit, 0.5f);
    EXPECT_EQ(Toolkit->Selected(), &play);
    App.RunFor(0.6);
    EXPECT_EQ(Toolkit->Selected(), &quit);
}

TEST_F(InputManagerTest, FindsTheFirstControlInADirection)
{
    EXPECT_EQ(Manager->FindFirstSelectableInDirection({0, -1, 0}), nullptr);
    Object& low = button("Low", -90);
    Object& middle = button("Middle", 0);
    Object& high = button("High", 0.5f);
    Object& skipped = button("Skipped", 200);
    skipped.Find<Button>()->Navigation = NavigationMode::None;
    EXPECT_EQ(&Manager->FindFirstSelectableInDirection({0, -1, 0})->Self(), &high);
    EXPECT_EQ(&Manager->FindFirstSelectableInDirection({0, 3, 0})->Self(), &low);
    high.Find<Button>()->Interactable = false;
    EXPECT_EQ(&Manager->FindFirstSelectableInDirection({0, -1, 0})->Self(), &middle);
}

TEST_F(InputManagerTest, LookSettingsAreThoseOfTheDevice)
{
    App.World.Create("Store").Add<DataRepository>();
    auto& settings = App.World.Create("Settings").Add<SettingsManager>();
    settings.SetMouseSensitivity(2);
    settings.SetControllerSensitivity(3);
    settings.SetGyroSensitivity(4);
    settings.SetInvertMouse(true);
    useMouse();
    EXPECT_EQ(Manager->GetCurrentLookSensitivity(), 2);
    EXPECT_TRUE(Manager->GetCurrentLookInvert());
    EXPECT_EQ(Manager->GetGyroSensitivity(), 0);
    App.SetPad(PadElement::South, 1);
    App.Frames(2);
    EXPECT_EQ(Manager->GetCurrentLookSensitivity(), 3);
    EXPECT_FALSE(Manager->GetCurrentLookInvert());
    EXPECT_EQ(Manager->GetGyroSensitivity(), 4);
}

TEST_F(InputManagerTest, MappingsWithoutShipControlsGetThemAndKeepTheRest)
{
    EXPECT_TRUE(Manager->HasMouseOrKeyboardBindingFor("Ship Fire Laser"));
    EXPECT_FALSE(Manager->HasMouseOrKeyboardBindingFor("Dance"));
    InputPlayer& player = App.Get<Input>().Player();
    const int jump = App.Get<Input>().FindAction("Jump")->Id;
    const ElementMapping mine{.Action = jump, .Element = static_cast<int>(Key::J)};
    auto jumpsWithJ = [&]
    {
        auto mappings = player.MappingsOf(jump, App.Get<Input>().Keyboard());
        return std::find(mappings.begin(), mappings.end(), mine) != mappings.end();
    };
    player.MapOf(App.Get<Input>().Keyboard())->Mappings.push_back(mine);
    Manager->MigrateInputMappings();
    EXPECT_TRUE(jumpsWithJ());
    player.MapOf(App.Get<Input>().Mouse())->Mappings.clear();
    Manager->MigrateInputMappings();
    EXPECT_TRUE(jumpsWithJ());
    EXPECT_FALSE(Manager->HasMouseOrKeyboardBindingFor("Attack")) << "nobody asked for it";
    EXPECT_TRUE(Manager->HasMouseOrKeyboardBindingFor("Ship Fire Laser"));
}

TEST_F(InputManagerTest, AnEarlierVersionsSwappedMouseNoLongerFiresLaserAndMissilesAtOnce)
{
    const Input& input = App.Get<Input>();
    const auto at = [&](const char* action, MouseElement element)
    { return ElementMapping{.Action = input.FindAction(action)->Id, .Element = static_cast<int>(element)}; };
    std::vector<ElementMapping>& mouse = App.Get<Input>().Player().MapOf(App.Get<Input>().Mouse())->Mappings;
    mouse = {at("Attack", MouseElement::Right), at("Second Attack", MouseElement::Left),
             at("Ship Fire Laser", MouseElement::Left)};
    Manager->MigrateInputMappings();
    EXPECT_EQ(mouse, (std::vector{at("Attack", MouseElement::Right), at("Second Attack", MouseElement::Left),
                                  at("Ship Fire Laser", MouseElement::Right)}));
}

TEST_F(InputManagerTest, ButtonsHavePictures)
{
    EXPECT_TRUE(Manager->GetKeyboardIcon(static_cast<int>(Key::Space)));
    EXPECT_FALSE(Manager->GetKeyboardIcon(static_cast<int>(Key::W))); // keys with letters show their name instead
    for (MouseElement element : {MouseElement::MoveX, MouseElement::Wheel, MouseElement::Left, MouseElement::Middle})
        EXPECT_TRUE(Manager->GetMouseIcon(static_cast<int>(element)));
    const std::string pad = "045E028E-0000-0000-0000-000000000000";
    for (int element = 0; element <= static_cast<int>(PadElement::Right); ++element)
        EXPECT_TRUE(Manager->GetControllerIcon(pad, element, AxisRange::Full)) << element;
    EXPECT_FALSE(Manager->GetControllerIcon("12345678-0000-0000-0000-000000000000", 6, AxisRange::Full));
    EXPECT_EQ(App.Errors, std::vector<std::string>());
}

TEST(GlyphTables, FaultyRowsAreLeftOut)
{
    const char* guid = "0f8fad5b-d9cb-469f-a165-70867728950e";
    auto pads =
        GlyphTables::ReadControllers("Editor\tName\tGuid\tId\tElement\tType\tPath\n\n"
                                     "Pad\tPad\t{0F8FAD5B-D9CB-469F-A165-70867728950E}\t 6 \tSouth\t1\tglyphs/South\r\n"
                                     "\tPad\t0f8fad5b-d9cb-469f-a165-70867728950e\t7\tEast\t1\tglyphs/East\n"
                                     "Pad\tPad\tno guid\t8\tWest\t1\tglyphs/West\n"
                                     "Pad\tPad\n");
    ASSERT_EQ(pads.size(), 1u);
    EXPECT_EQ(pads.at(GlyphTables::GuidIdentifierTuple(guid, 6)).PathUnderResources, "glyphs/South");
    auto keys = GlyphTables::ReadKeyboard("Key\tCode\tPath\nSpace\t32\tglyphs/Space\nNone\t33\t\nOdd\tx\tglyphs/Odd\n");
    ASSERT_EQ(keys.size(), 1u);
    EXPECT_EQ(keys.at(32).KeyName, "Space");
    EXPECT_EQ(GlyphTables::ReadMouse("Button\tId\tPath\nLeft\t3\tglyphs/Left\n").at(3).PathUnderResources,
              "glyphs/Left");
}

} // namespace tarnwick
