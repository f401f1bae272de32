#include "editor/inspector/InspectorFields.h"
#include "core/localization/StringTable.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
/// Offers options for both kinds of value that support them, and a list of toggles.
class OptionsProbe : public Component, public IDropdownOptions, public IStringToggleList
{
public:
    int Place = 1, Number = 20;
    std::string Word = "gone", Zones;

    static void Describe(TypeOf<OptionsProbe>& type)
    {
        type.Field("Place", &OptionsProbe::Place).IncludeInLevelEditor();
        type.Field("Number", &OptionsProbe::Number).IncludeInLevelEditor();
        type.Field("Word", &OptionsProbe::Word).IncludeInLevelEditor();
        type.Field("Zones", &OptionsProbe::Zones).IncludeInLevelEditor();
    }
    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& field) override
    {
        if (field == "Place")
            return {{.Text = "a"}, {.Text = "b"}, {.Text = "c"}};
        if (field == "Number")
            return {DropdownIntOptionData("ten", 10), DropdownIntOptionData("twenty", 20)};
        return {DropdownStringOptionData("", ""), DropdownStringOptionData("One", "one")};
    }
    bool ShouldShowDropdownOptions(const std::string&) override { return true; }
    bool HasDropDownForValue(const std::string& field) override { return field != "Zones"; }
    std::vector<ToggleListOption> GetOptions(const std::string&) override { return {{"7", "A"}, {"8", "B"}}; }
    bool IsOptionSelected(const std::string& option, const std::string&) override { return option == Zones; }
    bool HasOptions(const std::string& field) override { return field == "Zones"; }
};

class InspectorFieldsTest : public PlacedObjectsTest
{
protected:
    InspectorFieldsTest()
    {
        Game.Types.Add<OptionsProbe>();
        Edit("Probe as it");
        Sheet.Add<Rectangle>();
        Sheet.Add<Canvas>();
        Options = The("it").Self().Add<OptionsProbe>();
        The("it").SetTunableValuesToObjectsCurrentState();
    }
    Object& Line(const char* kind)
    {
        const std::string source = std::string("panels/editor/fields/") + kind;
        return Game.World.Instantiate(*Game.Resources.Template(source), tarnwick::Placement(Sheet));
    }
    /// Returns the line for a value of "it".
    template <class T>
    T& Line(const char* kind, const char* field)
    {
        T& line = *Line(kind).Find<T>();
        for (const auto& value : The("it").GetCustomInspectorValues())
            if (value->FieldName == field)
                line.Initialize(value);
        Game.Frames();
        return line;
    }
    LevelProbe& Probe() { return The<LevelProbe>("it"); }

    Object& Sheet = Game.World.Create("Sheet");
    Ref<OptionsProbe> Options;
};
} // namespace

TEST_F(InspectorFieldsTest, NumbersAreKeptInTheirBoundsAndTextsInTheirLetters)
{
    Probe().Speed = 2.346f;
    The("it").SetTunableValuesToObjectsCurrentState();
    Hear({GlobalEvents::LevelEditorLevelChanged});
    TextInput &speed = *Line<CustomInspectorInputField>("Input", "Speed").InputField,
              &count = *Line<CustomInspectorInputField>("Input", "Count").InputField,
              &text = *Line<CustomInspectorInputField>("Input", "Text").InputField;
    EXPECT_EQ(speed.Text(), "2.35");
    EXPECT_EQ(Probe().Speed, 2.346f) << "what is shown is not written back";
    EXPECT_EQ(Heard, Texts());

    for (auto [typed, is, shown] : {std::tuple("3.5", 3.5f, "3.5"), {"-", 3.5f, "-"}, {"-4", 0.0f, "0"}})
    {
        speed.SetText(typed);
        EXPECT_EQ(Probe().Speed, is) << typed;
        EXPECT_EQ(speed.Text(), shown);
    }
    EXPECT_EQ(Heard.size(), 2u);
    count.SetText("500");
    EXPECT_EQ(Probe().Count, 100);
    EXPECT_EQ(count.Text(), "100");
    EXPECT_EQ(text.Kind, TextKind::LettersAndDigits);
    text.SetText("gate2");
    EXPECT_EQ(Probe().Text, "gate2");

    // While typing, a number can be too small. Text that is not a number is discarded when the typing ends.
    speed.Activate();
    speed.SetText("-1");
    EXPECT_EQ(speed.Text(), "-1");
    speed.Deactivate();
    EXPECT_EQ(speed.Text(), "0");
}

TEST_F(InspectorFieldsTest, ADropdownStoresWhatItsOptionsStandFor)
{
    Hear({GlobalEvents::LevelEditorDropdownChanged, GlobalEvents::LevelEditorLevelChanged});
    Dropdown &place = *Line<CustomInspectorDropdownField>("Dropdown", "Place").DropdownField,
             &number = *Line<CustomInspectorDropdownField>("Dropdown", "Number").DropdownField,
             &word = *Line<CustomInspectorDropdownField>("Dropdown", "Word").DropdownField;
    EXPECT_EQ(std::tuple(place.Value(), number.Value(), word.Value()), std::tuple(1, 1, -1));
    EXPECT_EQ(Heard, Texts());
    place.SetValue(2);
    EXPECT_EQ(Heard, (Texts{"LevelEditorDropdownChanged", "LevelEditorFileChanged"}));
    number.SetValue(0);
    word.SetValue(0);
    EXPECT_EQ(std::tuple(Options->Place, Options->Number, Options->Word), std::tuple(2, 10, std::string()));
}

TEST_F(InspectorFieldsTest, SwitchesAndButtonsReachTheObject)
{
    Line<CustomInspectorCheckBox>("CheckBox", "IsOn").CheckBox->SetOn(true);
    EXPECT_TRUE(Probe().IsOn);

    Options->Zones = "3";
    The("it").SetTunableValuesToObjectsCurrentState();
    auto& list = Line<CustomInspectorStringToggleListDisplay>("ToggleList", "Zones");
    const auto rows = list.Self().AllBelow<CustomInspectorStringToggleChild>();
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(list.Find<Rectangle>()->PreferredHeight(), 72);
    for (auto [row, isOn, stored] : {std::tuple(0, true, "3,7"), {1, true, "3,7,8"}, {0, false, "3,8"}})
    {
        rows[static_cast<size_t>(row)]->Toggle->SetOn(isOn);
        EXPECT_EQ(Options->Zones, stored) << "what no switch shows stays";
    }

    LevelEditorMethodButton& press = *Line("Method").Find<LevelEditorMethodButton>();
    press.Initialize(The("it").GetLevelEditorMethods().at(0));
    press.Find<Button>()->Click();
    EXPECT_EQ(Probe().Calls, 1);
    EXPECT_EQ(press.NameLabel->Text, "Press");

    auto& box = *Line("Description").Find<CustomInspectorDescriptionBox>();
    box.RenderDescription("One line");
    const float one = box.GetTextHeight();
    box.RenderDescription("One line\nand another");
    EXPECT_GT(box.GetTextHeight(), one + 15);
}

TEST_F(InspectorFieldsTest, WhateverCanBeSetHasANameInEveryLanguage)
{
    for (const char* language : {"de", "zh-CN"})
    {
        const auto names = ReadLabels(*Game.Resources.Text(std::string("localization/Fields-") + language));
        const auto expectName = [&](const TypeInfo& type, const auto& member)
        {
            const auto& tag = member.InLevelEditor;
            const bool isSeen = tag && !tag->IsHiddenField && !tag->IsHiddenFromNonDevEditor;
            const bool isOfATest = type.Name.find("Probe") != std::string::npos;
            EXPECT_TRUE(!isSeen || isOfATest || names.contains(std::string(member.Name)))
                << type.Name << "." << member.Name << " " << language;
        };
        for (const TypeInfo& type : Game.Types.All())
        {
            for (const auto& field : type.Fields)
                expectName(type, field);
            for (const auto& method : type.Methods)
                expectName(type, method);
        }
    }
}

} // namespace tarnwick
