#include "ai/LevelEnemySpawner.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/inspector/CustomInspectorColorField.h"
#include "editor/inspector/InspectorVector3Panel.h"
#include "editor/inspector/LevelEditorInspector.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/base/Text.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourPicker.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;

/// The whole game, with the editor open on a new level.
struct InspectorTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};
    LevelEditorInspector* Panel = nullptr;

    InspectorTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
        Panel = LevelEditorUI::Instance()->InspectorTransform->Find<LevelEditorInspector>();
    }
    ~InspectorTest() override { EXPECT_EQ(Game.Errors, Texts()); }

    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    ObjectPlacedInLevel& Place(std::string_view path, const Vector3& position = {})
    {
        ObjectPlacedInLevel& placed = *Placement().CreateObjectFromTemplatePath(path);
        placed.Self().SetPosition(position);
        Game.Frames(3);
        return placed;
    }
    void ClickOn(const ObjectPlacedInLevel& placed)
    {
        const Camera& eye = *LevelEditorCameraManager::Instance()->GetCameraController()->Camera;
        const Vector3 pixel = eye.ToPixels(placed.GetCenterOfBoundsPosition());
        Game.Tap({pixel.X, pixel.Y});
        Game.Frames(2);
    }
    /// Returns the inspector's line with that name.
    Object& Line(const std::string& name)
    {
        for (InspectorField* line : Panel->CustomFieldContainer->AllBelow<InspectorField>())
            if (line->Label->Text == name)
            {
                Panel->CustomValuesScrollRect->Show(*line->Find<Rectangle>());
                Game.Frames();
                return line->Self();
            }
        throw std::runtime_error("The inspector has no line " + name);
    }
    void Type(std::string_view text)
    {
        Game.Get<Input>().Type(text);
        Game.Frames();
    }
    void Pull(Vector2 from, Vector2 way)
    {
        Game.MoveMouse(from), Game.Frames(2);
        Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse(from + way * 0.5f), Game.Frames();
        Game.MoveMouse(from + way), Game.Frames();
        Game.ReleaseMouse(), Game.Frames(2);
    }
    /// Changes every value that is shown, and returns how many there were.
    int ChangeAll()
    {
        std::set<std::string> done;
        const auto next = [&]() -> InspectorField*
        {
            std::map<std::string, int> sameNames;
            for (InspectorField* line : Panel->CustomFieldContainer->AllBelow<InspectorField>())
                if (const std::string& name = line->Label->Text;
                    done.insert(name + std::to_string(++sameNames[name])).second)
                    return line;
            return nullptr;
        };
        while (InspectorField* line = next()) // a change can make other lines appear
        {
            EXPECT_FALSE(line->Label->CutsAWord()) << line->Label->Text;
            EXPECT_LE(line->Label->PreferredHeight(), line->Label->Find<Rectangle>()->Height()) << line->Label->Text;
            if (auto* input = line->As<CustomInspectorInputField>())
                input->InputField->SetText(input->InputField->Kind == TextKind::LettersAndDigits ? "Gate7" : "0.5");
            else if (auto* dropdown = line->As<CustomInspectorDropdownField>())
                dropdown->DropdownField->SetValue(static_cast<int>(dropdown->DropdownField->Options.size()) - 1);
            else if (auto* box = line->As<CustomInspectorCheckBox>())
                box->CheckBox->SetOn(!box->CheckBox->IsOn());
            else if (auto* colour = line->As<CustomInspectorColorField>())
                colour->OnColorChanged(Colour(0.2f, 0.4f, 0.6f));
            else if (auto* list = line->As<CustomInspectorStringToggleListDisplay>())
                for (auto* row : list->Self().AllBelow<CustomInspectorStringToggleChild>())
                    row->Toggle->SetOn(true);
        }
        return static_cast<int>(done.size());
    }
    static Texts ValuesOf(const ObjectPlacedInLevel& placed)
    {
        Texts texts;
        for (const auto& value : placed.GetCustomInspectorValues())
        {
            std::string text = value->ClassName + "." + value->FieldName + " = ";
            if (const auto* number = dynamic_cast<const CustomInspectorFloatValue*>(value.get()))
                text += ToText(number->Value);
            else if (const auto* whole = dynamic_cast<const CustomInspectorIntValue*>(value.get()))
                text += ToText(whole->Value);
            else if (const auto* flag = dynamic_cast<const CustomInspectorBoolValue*>(value.get()))
                text += flag->Value ? "yes" : "no";
            else if (const auto* words = dynamic_cast<const CustomInspectorStringValue*>(value.get()))
                text += words->Value.value_or("");
            else
                text += dynamic_cast<const CustomInspectorColorValue&>(*value).Value.Hex();
            if (value->FieldName != "TrackData") // after loading, it is written as an empty list
                texts.push_back(text);
        }
        return texts;
    }
};
} // namespace

TEST_F(InspectorTest, NumbersAreTypedAndDragged)
{
    ObjectPlacedInLevel& block = Place("LevelObjects/Blocks/Block", {1.234f, 0, 0});
    EXPECT_FALSE(Panel->Self().IsActive());
    ClickOn(block);
    ASSERT_TRUE(Panel->Self().IsActive());
    Game.TakePicture("Block");
    InspectorVector3Panel& position = *Panel->PositionPanel;
    EXPECT_EQ(position.InputX->Text(), "1.23");

    // Dragging the letter in front of a number changes the number and moves the object. The other values do not change.
    Pull(MenusApp::MiddleOf(position.ValueDraggers[2]->Self()), {60, -40});
    EXPECT_NEAR(block.Position().Z, 10, 0.2f);
    EXPECT_EQ(block.Position().X, 1.234f);
    EXPECT_TRUE(block.IsCurrentlySelected());
    EXPECT_TRUE(LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving());

    TextInput& width = *Panel->ScalePanel->InputX;
    Game.Tap(MenusApp::MiddleOf(width.Self()));
    EXPECT_TRUE(width.IsTyping());
    width.SetText("");
    for (auto [typed, is] : {std::pair("0", 0.01f), {".", 0.01f}, {"5", 0.5f}})
    {
        Type(typed);
        EXPECT_EQ(block.Self().LocalScale().X, is) << width.Text();
    }
    EXPECT_EQ(width.Text(), "0.5");
    width.SetText("-2");
    Game.Strike(Key::Return);
    EXPECT_EQ(width.Text(), "0.01");
    EXPECT_TRUE(InputManager::Instance()->HotKeysEnabled());
    Game.Tap(MenusApp::MiddleOf(width.Self()));
    for (int i = 0; i < 4; ++i)
        Game.Press(Key::Backspace);
    Game.Get<Input>().Type("3"), Game.Press(Key::Return), Game.Frames(20); // all within one frame
    EXPECT_EQ(width.Text(), "3");
    EXPECT_FALSE(LevelEditorUI::Instance()->DeleteConfirmationDialog->IsOpen());

    width.SetText("1");
    const Vector3 middle = block.GetGlobalMoveCenterPosition();
    TextInput& turn = *Panel->RotationPanel->InputY;
    Game.Tap(MenusApp::MiddleOf(turn.Self()));
    turn.SetText("");
    Type("120");
    EXPECT_EQ(turn.Text(), "120");
    EXPECT_EQ(block.Self().LocalEuler().Y, 120);
    EXPECT_LT(Distance(block.GetGlobalMoveCenterPosition(), middle), 0.001f) << "it turns about its middle";
    EXPECT_EQ(ToFloat(position.InputX->Text()), std::round(block.Position().X * 100) / 100);
}

TEST_F(InspectorTest, TheTabKeyLeadsToTheNextNumber)
{
    ObjectPlacedInLevel& block = Place("LevelObjects/Blocks/Block");
    ClickOn(block);
    Game.Tap(MenusApp::MiddleOf(Panel->ScalePanel->InputX->Self()));
    for (const char* number : {"2", "3", "4"})
    {
        Type(number);
        Game.Strike(Key::Tab);
    }
    EXPECT_EQ(block.Self().LocalScale(), Vector3(2, 3, 4));

    // It leads once through all fields, also to those that are out of sight.
    Placement().DeselectEverything();
    Placement().Select(Place("LevelObjects/Lights/LevelLightSettings"));
    Game.Frames(3);
    const std::vector<TextInput*> fields = Panel->Self().AllBelow<TextInput>();
    const Rect panel = Panel->Find<Rectangle>()->OnScreen();
    fields[0]->Activate();
    for (size_t i = 0; i < fields.size(); ++i)
    {
        const TextInput& field = *fields[i];
        const Vector2 middle = MenusApp::MiddleOf(field.Self());
        EXPECT_TRUE(field.IsTyping() && middle.Y > panel.Y && middle.Y < panel.Y + panel.Height) << i;
        Game.Strike(Key::Tab);
    }
    EXPECT_TRUE(fields[0]->IsTyping());
}

TEST_F(InspectorTest, AColourIsSeenWhileItIsPicked)
{
    ObjectPlacedInLevel &block = Place("LevelObjects/Blocks/Block", {-38, 0, 0}),
                        &other = Place("LevelObjects/Blocks/Block", {-24, 0, 0});
    for (ObjectPlacedInLevel* placed : {&other, &block})
    {
        ClickOn(*placed);
        Dropdown& skins = *Line("Skin").Find<CustomInspectorDropdownField>()->DropdownField;
        const auto paint = std::ranges::find(skins.Options, "Colour", &DropdownOption::Text);
        ASSERT_NE(paint, skins.Options.end());
        skins.SetValue(static_cast<int>(paint - skins.Options.begin()));
        Game.Frames(2);
    }
    const auto colour = [&](ObjectPlacedInLevel& placed)
    { return placed.Self().AllBelow<MeshRenderer>().front()->Material->Colour("_Color"); };
    Game.Tap(MenusApp::MiddleOf(Line("Color").Find<CustomInspectorColorField>()->ColorPreviewBox->Self()));
    Game.Frames(2);
    ASSERT_TRUE(CustomInspectorColorField::ColorPickerPopupExists());
    const Rectangle& shades = *CustomInspectorColorField::GetColorPicker()->Shades->Find<Rectangle>();
    const Colour before = colour(block);
    Pull(MenusApp::MiddleOf(shades.Self()), {40, 30});
    const Colour picked = CustomInspectorColorField::GetColorPicker()->Value();
    EXPECT_FALSE(picked == before);
    EXPECT_EQ(colour(block), picked);
    Game.TakePicture("Colour");

    // The same picker can recolour another object. It starts with that object's colour.
    ClickOn(other);
    ASSERT_TRUE(CustomInspectorColorField::ColorPickerPopupExists());
    Pull(MenusApp::MiddleOf(shades.Self()), {-50, 30});
    EXPECT_EQ(colour(block), picked);
    EXPECT_EQ(colour(other), CustomInspectorColorField::GetColorPicker()->Value());
    Placement().DeselectEverything();
    EXPECT_FALSE(CustomInspectorColorField::ColorPickerPopupExists());
}

TEST_F(InspectorTest, ARaptorIsOfferedTheRobotsThatCanRide)
{
    std::set<std::pair<std::string, int>> offered, able{{"None", 0}};
    for (const DropdownOptionData& option : LevelObjectsLibraryManager::Instance()->GetRaptorRiderDropdownOptions())
        offered.emplace(option.Text, option.IntValue.value());
    for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetLevelObjectsInLibrary())
        if (const auto* spawner = Game.Resources.Template<LevelEnemySpawner>(entry->PathUnderResources);
            spawner && spawner->EnemyTemplate)
            if (const FirstPersonMover* robot = spawner->EnemyTemplate->Find<FirstPersonMover>();
                robot && robot->CanRideOthers())
                able.emplace(entry->DisplayName, static_cast<int>(robot->CharacterType));
    EXPECT_EQ(offered, able);
    EXPECT_GT(offered.size(), 20u);
    ClickOn(Place("LevelObjects/EnemySpawns/Beasts/FireRaptor"));
    const Dropdown& riders =
        *Line(InspectorField::NameOf("RiderType")).Find<CustomInspectorDropdownField>()->DropdownField;
    EXPECT_EQ(riders.Options.size(), offered.size());
}

TEST_F(InspectorTest, SixtyZonesStayInSight)
{
    for (int i = 0; i < 60; ++i)
        Place("LevelObjects/Triggers/AITriggerArea",
              {static_cast<float>(i % 10) * 7 - 32, 0, static_cast<float>(i) / 10 * 7 - 20});
    ObjectPlacedInLevel& enemy = Place("LevelObjects/EnemySpawns/Swords/Swordsman1", {0, 0, -40});
    Placement().Select(enemy);
    Game.Frames(2);
    Object& line = Line("Trigger Zones");
    EXPECT_LT(line.Find<Rectangle>()->Height(), 100);
    auto& list = *line.Find<CustomInspectorStringToggleListDisplay>();
    Game.Tap(MenusApp::MiddleOf(list.UnfoldToggle->Self()));
    Game.Frames(2);
    Game.TakePicture("Unfolded");
    EXPECT_GT(line.Find<Rectangle>()->Height(), 60 * 20);
    const auto rows = list.Self().AllBelow<CustomInspectorStringToggleChild>();
    ASSERT_EQ(rows.size(), 60u);
    Panel->CustomValuesScrollRect->Show(*rows[40]->Find<Rectangle>());
    Game.Frames();
    Game.Tap(MenusApp::MiddleOf(rows[40]->Self()));
    Game.Frames(2);
    EXPECT_TRUE(rows[40]->Toggle->IsOn());
    Panel->CustomValuesScrollRect->Show(*list.UnfoldToggle->Find<Rectangle>());
    Game.Frames();
    Game.Tap(MenusApp::MiddleOf(list.UnfoldToggle->Self()));
    Game.Frames(2);
    EXPECT_EQ(list.Self().AllBelow<CustomInspectorStringToggleChild>().size(), 1u) << "the chosen one stays";
    EXPECT_EQ(list.CountLabel->Text, "1 / 60");
    Game.TakePicture("Folded");
}

TEST_F(InspectorTest, LongOnesScrollInEveryLanguage)
{
    for (const char* language : {"de", "zh-CN", "en"})
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        for (const char* path : {"LevelObjects/Lights/LevelLightSettings", "LevelObjects/Arena/ArenaSettings",
                                 "LevelObjects/EnemySpawns/Beasts/FireRaptor", "LevelObjects/Cutscenes/PlayerAnimator"})
        {
            ObjectPlacedInLevel& placed = Place(path);
            Placement().Select(placed);
            Game.Frames(2);
            Panel->CustomValuesScrollRect->SetVerticalPosition(0);
            EXPECT_LE(Panel->Find<Rectangle>()->Height(), 656);
            for (const InspectorField* line : Panel->CustomFieldContainer->AllBelow<InspectorField>())
                EXPECT_FALSE(line->Label->CutsAWord()) << language << " " << line->Label->Text;
            Game.TakePicture(std::string(language) + path[13]);
            Placement().DeselectEverything();
        }
    }
}

TEST_F(InspectorTest, EveryObjectOfTheLibraryShowsItsValuesAndKeepsThem)
{
    LocalizationManager::Instance()->SetCurrentLanguage("de"); // German has the longest words
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    const auto library = LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects();
    int changed = 0;
    for (size_t from = 0, most = 50; from < library.size(); from += most)
    {
        levels.LoadOrCreateAndLoadLevel("From " + std::to_string(from));
        std::map<int, std::pair<std::string, Texts>> wanted;
        for (size_t i = from; i < std::min(from + most, library.size()); ++i)
        {
            SCOPED_TRACE(library[i]->PathUnderResources);
            ObjectPlacedInLevel* placed = Placement().CreateObjectFromTemplatePath(library[i]->PathUnderResources);
            ASSERT_TRUE(placed);
            Game.Frames(2);
            Placement().Select(*placed);
            changed += ChangeAll();
            Game.Frames();
            Placement().DeselectEverything();
            wanted[placed->UniqueIndex] = {library[i]->PathUnderResources, ValuesOf(*placed)};
        }
        levels.SaveLevel();
        levels.LoadOrCreateAndLoadLevel(levels.GetCurrentlyEditedLevelPath());
        for (const ObjectPlacedInLevel* placed : Placement().GetAllObjectsInLevel())
        {
            const auto& [entry, values] = wanted.at(placed->UniqueIndex);
            EXPECT_EQ(placed->LevelObjectEntry->PathUnderResources, entry);
            EXPECT_EQ(ValuesOf(*placed), values) << entry;
            wanted.erase(placed->UniqueIndex);
        }
        EXPECT_TRUE(wanted.empty());
    }
    EXPECT_GT(changed, 500);
}

} // namespace tarnwick
