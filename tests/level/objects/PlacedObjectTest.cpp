#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ReplaceMaterial.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
using PlacedObjectTest = PlacedObjectsTest;

template <class V, class T>
std::shared_ptr<CustomInspectorValue> storedValue(const char* className, const char* fieldName, T content)
{
    auto value = std::make_shared<V>();
    value->ClassName = className, value->FieldName = fieldName, value->Value = content;
    return value;
}

std::string shownFieldsOf(const ObjectPlacedInLevel& placed, std::string_view className)
{
    std::string shown;
    for (const auto& value : placed.GetCustomInspectorValues())
        if (value->ClassName == className && !value->ShouldHideFromInspector())
            shown += value->FieldName + " ";
    return shown;
}
} // namespace

TEST_F(PlacedObjectTest, OffersTaggedFieldsUnderItsOwnClassAndTakesOnlyWhatFits)
{
    Play("Probe as it Speed=7");
    ObjectPlacedInLevel& placed = The("it");
    LevelProbe& probe = The<LevelProbe>("it");
    EXPECT_EQ(probe.SpeedAtStart, 7);
    EXPECT_EQ(shownFieldsOf(placed, "LevelProbe"), "Speed Count Text Tint ") << "nothing of the child that is off";
    const auto& count = dynamic_cast<CustomInspectorIntValue&>(*placed.GetCustomInspectorValues()[1]);
    EXPECT_EQ(std::pair(count.GetMinValue(), count.GetMaxValue()), std::pair(0, 100));
    EXPECT_THROW(count.GetDropdownOptions("Count"), std::invalid_argument);

    placed.SetCustomInspectorValuesFromData({storedValue<CustomInspectorFloatValue>("LevelProbeBase", "Speed", 2.0f),
                                             storedValue<CustomInspectorIntValue>("LevelProbe", "Speed", 3),
                                             storedValue<CustomInspectorIntValue>("LevelProbe", "Calls", 4),
                                             storedValue<CustomInspectorIntValue>("LevelProbe", "Count", 5),
                                             storedValue<CustomInspectorIntValue>("LevelProbe", "Count", 600)});
    EXPECT_EQ(std::tuple(probe.Speed, probe.Calls, probe.Count), std::tuple(7.0f, 0, 600));
}

TEST_F(PlacedObjectTest, ListenersAreToldInTheEditorOnlyAndMethodsRunWhereTheyMay)
{
    Play("Probe as it");
    ObjectPlacedInLevel& placed = The("it");
    LevelProbe& probe = The<LevelProbe>("it");
    Texts told;
    placed.AddValueChangedListener([&](const std::string& field) { told.push_back(field); });
    for (auto [mode, calls] : {std::pair(GameMode::Endless, 2), {GameMode::LevelEditor, 1}})
    {
        Game.SetMode(mode);
        probe.Calls = 0, probe.IsOn = false;
        placed.SetCustomInspectorBoolValue("LevelProbe", "IsOn", true);
        for (const char* method : {"Play", "Preview", "Press", "Unknown"})
            placed.ExecuteMethodFromAnimation(method);
        EXPECT_TRUE(probe.IsOn);
        EXPECT_EQ(probe.Calls, calls);
    }
    EXPECT_EQ(told, Texts{"IsOn"});
    placed.GetLevelEditorMethods().at(0).TryCallMethod();
    EXPECT_EQ(probe.Calls, 2);
}

TEST_F(PlacedObjectTest, IsMeasuredByWhatIsSolid)
{
    Play("Probe as box at 10 1 0 turn 90 scale 2\nMarker as mark at 0 5 0");
    const ObjectPlacedInLevel& box = The("box");
    EXPECT_TRUE(IsAbout(box.GetLocalBounds().Size(), {2, 4, 6}));
    EXPECT_TRUE(IsAbout(box.CalculateGlobalBounds().Size(), {12, 8, 4}));
    EXPECT_TRUE(IsAbout(box.GetGlobalMoveCenterPosition(), {10, 1, 0}));
    EXPECT_TRUE(IsAbout(box.GetWorldPositionOfLocalPointOpposite({0.05f, 0, 1}), {4, 5, 0}));
    EXPECT_TRUE(IsAbout(box.GetPointOnBoundsInDirection({0, 1, 0}), {10, 9, 0}));
    EXPECT_EQ(The("mark").CalculateGlobalBounds(), Bounds::Around({0, 6, 0}, {2, 2, 2}));
    EXPECT_EQ(The("mark").GetDisplayName(), "A Mark");
}

TEST_F(PlacedObjectTest, SkinsOfOneLookShareAMaterialAndOutlastTheSelection)
{
    Edit("Skin=Paint Color=#FF0000\n Probe as a\n Probe as b Color=#FF000080\n Probe as c Metallic=1\n"
         "Probe as far Skin=7\nProbe as lamp Skin=Glow Color=#00FF00 GlowAmount=2");
    const auto worn = [&](const char* name) { return The<MeshRenderer>(name).Material; };
    EXPECT_EQ(worn("a"), worn("b"));
    EXPECT_NE(worn("a"), worn("c"));
    EXPECT_EQ(worn("far")->Blend, Material::Blending::Mixed) << "the last skin";
    EXPECT_EQ(worn("lamp")->Colour("_EmissionColor").G, 2);
    EXPECT_EQ(shownFieldsOf(The("a"), "ReplaceMaterial"), "Skin Color Metallic Smoothness ");
    EXPECT_EQ(shownFieldsOf(The("far"), "ReplaceMaterial"), "Skin Color GlowAmount Alpha ");

    const auto red = worn("a");
    Placement().Select(The("a"));
    EXPECT_NE(worn("a"), red);
    Placement().DeselectEverything();
    EXPECT_EQ(worn("a"), red);
    Placement().Select(The("a"));
    The("a").SetCustomInspectorIntValue("ReplaceMaterial", "Skin", 0);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    Placement().DeselectEverything();
    EXPECT_EQ(worn("a")->Path, "materials/Voxels");
    The<ReplaceMaterial>("a").CycleToPreviousMaterial();
    EXPECT_EQ(The<ReplaceMaterial>("a").Skin, 3);
}

TEST_F(PlacedObjectTest, WhatAnEditedAnimationChangesIsPutBack)
{
    Edit("Probe as it at 1 2 3 Speed=5 Text=own\nLevelEditorAnimation");
    ObjectPlacedInLevel& placed = The("it");
    placed.OnPositionAboutToChange();
    placed.Self().SetPosition({1, 2, 9});
    placed.RestoreValuesChangedByAnimation();
    EXPECT_TRUE(IsAbout(placed.Position(), {1, 2, 9})) << "no animation is selected";
    placed.Self().SetPosition({1, 2, 3});

    Hear({GlobalEvents::LevelEditorLevelChanged});
    LevelEditorAnimationManager::Instance()->SelectFirstAnimation();
    for (float step : {10.0f, 20.0f})
    {
        placed.OnPositionAboutToChange();
        placed.Self().SetPosition({step, 0, 0});
        placed.SetFloatValueFromAnimation("LevelProbe", "Speed", step);
        placed.SetBoolValueFromAnimation("LevelProbe", "IsOn", true);
        placed.SetStringValueFromAnimation("LevelProbe", "Text", "of a key");
    }
    EXPECT_EQ(The<LevelProbe>("it").Speed, 20);
    placed.RestoreValuesChangedByAnimation();
    EXPECT_TRUE(IsAbout(placed.Position(), {1, 2, 3}));
    const LevelProbe& probe = The<LevelProbe>("it");
    EXPECT_EQ(std::tuple(probe.Speed, probe.IsOn, probe.Text), std::tuple(5.0f, false, "own"));
    EXPECT_EQ(Heard.size(), 0u) << "to look is no change";
}

TEST_F(PlacedObjectTest, PartsAndMarkersShowByModeAndValue)
{
    const char* recipe = "Probe as it HideParts=yes HideInLevelEditor=yes DisableColliders=yes\nMarker as mark";
    const auto state = [&]
    {
        return std::tuple(Root->FindNamed("Aerial")->IsActive(), Root->FindNamed("Roof")->IsActive(),
                          The<BoxCollider>("it").IsEnabled(), The<MeshRenderer>("mark").IsEnabled());
    };
    Play(recipe);
    EXPECT_EQ(state(), std::tuple(false, true, false, false));
    Edit(recipe);
    EXPECT_EQ(state(), std::tuple(false, false, true, true));
    The("it").SetCustomInspectorBoolValue("ToggleVisibilityFromLevelEditor", "HideParts", false);
    EXPECT_EQ(state(), std::tuple(true, false, true, true));
}

TEST_F(PlacedObjectTest, TheLibrarySortsItsEntriesByTheirPaths)
{
    const LevelObjectEntry area{.PathUnderResources = "LevelObjects/EnemySpawns/AITriggerArea"};
    EXPECT_TRUE(area.IsTrigger() && !area.IsEnemy() && area.IsVisuallyInFolder("LevelObjects/Triggers"));
    const LevelObjectEntry crate{.PathUnderResources = "LevelObjects/Props/Yard/Crate"};
    EXPECT_TRUE(crate.IsVisuallyInFolder("LevelObjects/Props/Yard") && !crate.IsVisuallyInFolder("LevelObjects/Props"));
    LevelObjectEntry old;
    ReadRecord(Game.Types, R"({"PathUnderResources": "LevelObjects/EnemySpawns/TwitchSpawnArea"})", old);
    EXPECT_EQ(old.PathUnderResources, "LevelObjects/Twitch/TwitchSpawnArea");

    LevelObjectsLibraryManager& library = *LevelObjectsLibraryManager::Instance();
    const auto isOffered = [&](const char* path)
    { return std::ranges::count(library.GetVisibleLevelEditorObjects(), library.GetEntry(path)) > 0; };
    EXPECT_TRUE(isOffered("LevelObjects/Blocks/Block"));
    EXPECT_TRUE(library.GetEntry("LevelObjects/Moving/Elevator") && !isOffered("LevelObjects/Moving/Elevator"));
    EXPECT_EQ(library.GetEntry("LevelObjects/Lights/LevelLightSettings")->DisplayName, "Light Settings");
}

} // namespace tarnwick
