#include "tests/support/game/pilot/PilotEditor.h"
#include "ai/LevelEnemySpawner.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/files/LevelFileRows.h"
#include "editor/inspector/InspectorFields.h"
#include "editor/inspector/InspectorVector3Panel.h"
#include "editor/inspector/LevelEditorInspector.h"
#include "editor/library/LevelEditorLibraryUI.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TimelinePropertyNameView.h"
#include "engine/base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/ReplaceMaterial.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/pilot/PilotModes.h"

namespace tarnwick
{

namespace
{
LevelEditorObjectPlacementManager& placement() { return *LevelEditorObjectPlacementManager::Instance(); }
LevelEditorDataManager& levels() { return *LevelEditorDataManager::Instance(); }

template <class T, class Fits>
T* firstOf(Fits fits)
{
    for (T* one : App::Current().World.All<T>())
        if (fits(*one))
            return one;
    return nullptr;
}

bool isEditorOpen()
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    return GameFlowManager::Instance() && GameModeManager::IsInLevelEditor() && screen && screen->Self().IsActive() &&
           LevelEditorCameraManager::Instance()->GetCameraController();
}
} // namespace

void EditorHands::Expect(const std::string& what, bool holds)
{
    if (!holds)
        throw Pilot::GaveUp("In the editor, this is not true: " + what);
    _pilot.MovedOn();
}

void EditorHands::Tell(const std::string& line)
{
    if (_pilot.Orders.Tell)
        _pilot.Orders.Tell(line);
}

const LevelEditorCameraController& EditorHands::Rig()
{
    return *Found(LevelEditorCameraManager::Instance()->GetCameraController());
}

Vector2 EditorHands::OnScreen(const Camera& eye, const Vector3& point)
{
    const Vector3 pixel = eye.ToPixels(point);
    return {pixel.X, pixel.Y};
}

void EditorHands::OpenEditor()
{
    _pilot.PressButton("OnPlaySingleplayerButtonClicked");
    _pilot.PressLabel("Level Editor");
    _pilot.WaitFor("the editor", isEditorOpen);
    _pilot.Wait(0.5);
}

void EditorHands::Press(const std::string& panel, const std::string& button)
{
    _pilot.Press(button + " of " + panel,
                 [&](const Button& one)
                 {
                     const Object* above = one.Self().Parent();
                     while (above && above->Name != panel)
                         above = above->Parent();
                     return above && one.Self().Name == button;
                 });
}

void EditorHands::Drag(Vector2 from, Vector2 to)
{
    TestApp& game = _pilot.Game;
    game.MoveMouse(from), _pilot.Wait(0.1);
    game.HoldMouse(), _pilot.Wait(0.1);
    for (int step = 1; step <= 6; ++step)
        game.MoveMouse(from + (to - from) * (static_cast<float>(step) / 6)), _pilot.Wait(0.05);
    game.ReleaseMouse(), _pilot.Wait(0.1);
}

void EditorHands::Reveal(const Object& element)
{
    const ScrollView* list = element.FindAbove<ScrollView>();
    for (int turns = 0; turns < 120 && !_pilot.Hands.CanReach(element) && list; ++turns)
    {
        _pilot.Hands.Scroll(list->Self(), MenusApp::MiddleOf(element).Y > MenusApp::MiddleOf(list->Self()).Y ? -1 : 1);
        _pilot.Wait(0.05);
    }
    Expect(element.Path() + " can be reached", _pilot.Hands.CanReach(element));
}

void EditorHands::Click(const Object& element)
{
    Reveal(element);
    _pilot.Hands.Click(element);
    _pilot.Wait(0.2);
}

void EditorHands::Strike(Key key, bool withControl)
{
    if (withControl)
        _pilot.Game.Hold(Key::LeftControl), _pilot.Wait(0.05);
    _pilot.Game.Press(key), _pilot.Wait(0.1);
    if (withControl)
        _pilot.Game.Release(Key::LeftControl), _pilot.Wait(0.05);
}

const Object& EditorHands::folderOfLibrary(const std::string& path)
{
    const std::string folder = path.substr(path.rfind('/') + 1), id = "folder" + folder;
    const LocalizationManager& texts = *LocalizationManager::Instance();
    const std::string name = texts.HasTranslatedString(id) ? texts.GetTranslatedString(id) : folder;
    const LibraryFolderDisplay* row =
        firstOf<LibraryFolderDisplay>([&](const auto& one) { return one.FolderName->Text == name; });
    Expect("the library has a folder " + name, row);
    return row->Self();
}

ObjectPlacedInLevel& EditorHands::Place(const std::string& thing, const Vector3& where)
{
    const auto& entries = LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects();
    const auto entry =
        std::ranges::find_if(entries, [&](const auto& one) { return one->PathUnderResources.ends_with("/" + thing); });
    Expect("players are offered " + thing, entry != entries.end());
    const std::string path = (*entry)->PathUnderResources;
    const size_t first = path.find('/') + 1;
    for (size_t end = path.find('/', first); end != std::string::npos; end = path.find('/', end + 1))
        if (const std::string folder = path.substr(0, end); !LevelEditorUI::Instance()->LibraryUI->IsFolderOpen(folder))
            Click(folderOfLibrary(folder));
    const LibraryListItemDisplay* row =
        firstOf<LibraryListItemDisplay>([&](const auto& one) { return one.Item().PathUnderResources == path; });
    Expect("the library lists " + path, row);
    Reveal(row->Self());
    const size_t before = placement().GetAllObjectsInLevel().size();
    Drag(MenusApp::MiddleOf(row->Self()), OnScreen(*Rig().Camera, where));
    Expect(thing + " has been placed", placement().GetAllObjectsInLevel().size() == before + 1 &&
                                           placement().GetSelectedSceneObjects().size() == 1);
    ObjectPlacedInLevel& placed = *placement().GetSelectedSceneObjects().front();
    Expect(thing + " stands where it was dropped", (placed.Position() - where).Flat().Length() < 8);
    Click(folderOfLibrary(path.substr(0, path.find('/', first)))); // keeps the list short
    return placed;
}

void EditorHands::Select(const ObjectPlacedInLevel& placed, bool further)
{
    if (further)
        _pilot.Game.Hold(Key::LeftShift), _pilot.Wait(0.05);
    _pilot.Hands.Click(OnScreen(*Rig().Camera, placed.GetCenterOfBoundsPosition())), _pilot.Wait(0.2);
    if (further)
        _pilot.Game.Release(Key::LeftShift), _pilot.Wait(0.05);
    Expect(placed.Name() + " is selected", placed.IsCurrentlySelected());
}

void EditorHands::Pull(const std::string& handle, Vector2 way)
{
    const Collider& grip = *Rig().Self().FindNamed(handle)->Find<Collider>();
    const Vector2 from = OnScreen(*Rig().ToolCamera, grip.Box().Centre());
    Drag(from, from + way);
}

namespace
{
/// Finds the inspector's line for the value with that name.
template <class T>
const T& valueNamed(EditorHands& hands, const std::string& name)
{
    const T* line = firstOf<T>([&](const auto& one) { return one.Label->Text == InspectorField::NameOf(name); });
    hands.Expect("the inspector shows " + name, line);
    return *line;
}

void choose(EditorHands& hands, const Dropdown& from, int which)
{
    hands.Click(from.Self());
    const Object* list = from.Self().FindNamed("Dropdown List");
    hands.Expect("there is something to choose from", list);
    hands.Click(list->AllBelow<Toggle>().at(static_cast<size_t>(which))->Self());
}

void write(Pilot& pilot, EditorHands& hands, const TextInput& field, std::string_view text)
{
    hands.Click(field.Self());
    hands.Strike(Key::A, true);
    pilot.Game.Get<Input>().Type(text), pilot.Wait(0.1);
    hands.Strike(Key::Return);
}

void chooseAnotherSkin(EditorHands& hands, const ObjectPlacedInLevel& block)
{
    const ReplaceMaterial& skin = *block.Find<ReplaceMaterial>();
    const int before = skin.Skin;
    choose(hands, *valueNamed<CustomInspectorDropdownField>(hands, "Skin").DropdownField, before == 1 ? 2 : 1);
    hands.Expect("the block has another skin", skin.Skin != before);
}

/// Makes an enemy wait for the level's only zone.
void wire(EditorHands& hands, const ObjectPlacedInLevel& enemy)
{
    const auto* option = firstOf<CustomInspectorStringToggleChild>([](const auto&) { return true; });
    hands.Expect("an enemy can wait for a zone", option);
    hands.Click(option->Toggle->Self());
    hands.Expect("the enemy waits for a zone", !enemy.Find<LevelEnemySpawner>()->TriggerZones.empty());
}

struct Actors
{
    ObjectPlacedInLevel &Block, &Enemy, &Eye;
};

/// Builds the scene and returns its actors. Their block stands by itself.
Actors build(Pilot& pilot, EditorHands& hands)
{
    ObjectPlacedInLevel& first = hands.Place("Block", {-22, 0, -20});
    ObjectPlacedInLevel& second = hands.Place("Block", {-4, 0, -30});
    chooseAnotherSkin(hands, second);
    hands.Place("SawBlade", {20, 0, -34});
    const ObjectPlacedInLevel& zone = hands.Place("AITriggerArea", {2, 0, -42});
    hands.Click(valueNamed<CustomInspectorCheckBox>(hands, "OnlyTriggerOnce").CheckBox->Self());
    ObjectPlacedInLevel& enemy = hands.Place("Swordsman1", {24, 0, -16});
    wire(hands, enemy);
    ObjectPlacedInLevel& eye = hands.Place("CinematicCamera", {-30, 0, 0});
    for (const bool isShown : {false, true})
    {
        hands.Click(LevelEditorUI::Instance()->HideSpecialItemsToggle->Self());
        hands.Expect("the switch shows and hides zones", zone.Self().IsActive() == isShown);
    }
    hands.Tell("placed, recoloured and connected objects");

    hands.Select(first);
    hands.Strike(Key::Digit2);
    const Vector3 before = first.Position();
    hands.Pull("Arrow X", {40, 0});
    hands.Expect("an arrow moves the block", first.Position().X > before.X + 2);
    hands.Strike(Key::Digit3);
    const Object& wheel = *EditorHands::Rig().Self().FindNamed("Wheel Y");
    const auto onRim = [&](float x) {
        return EditorHands::OnScreen(*EditorHands::Rig().ToolCamera, wheel.PointToWorld({x, 0, -1.06f}));
    };
    hands.Drag(onRim(-1.06f), onRim(1.06f));
    hands.Expect("a wheel turns the block", std::abs(DeltaAngle(0, first.Self().Euler().Y)) > 30);
    hands.Strike(Key::Digit4);
    const float width = first.Self().LocalScale().X;
    hands.Pull("Cube Middle", {30, 0});
    hands.Expect("a cube scales the block", std::abs(first.Self().LocalScale().X - width) > 0.05f);
    hands.Strike(Key::D, true);
    hands.Expect("the block has a copy", placement().GetAllObjectsInLevel().size() == 7);
    hands.Pull("Arrow Z", {0, 30});
    hands.Select(second, true);
    hands.Press("Several selected", "AlignBottom");
    hands.Tell("moved, turned, scaled, copied and aligned objects");
    pilot.Wait(0.2);
    return {second, enemy, eye};
}

/// Records a cutscene that the zone starts: a block moves, a robot raises its arm and speaks, and a camera films it.
/// Returns the block's final position.
Vector3 animate(Pilot& pilot, EditorHands& hands, const Actors& cast)
{
    const LevelEditorAnimationTimeline& timeline = *LevelEditorUI::Instance()->AnimationPanel->Timeline;
    const auto inHeader = [&](int frame)
    {
        const Rectangle& keys = *timeline.KeyframeTrackHolderBG;
        const float unit = keys.OnScreen().Width / keys.Area().Width;
        return Vector2(keys.OnScreen().X + (timeline.GetAnchoredPositionX(frame) - timeline.GetLeftEdgeX()) * unit,
                       keys.OnScreen().Y - 12 * unit);
    };
    const auto goTo = [&](int frame) { pilot.Hands.Click(inHeader(frame)), pilot.Wait(0.2); };
    const auto animation = [] { return LevelEditorAnimationManager::Instance()->GetSelectedAnimation(); };
    const Vector3 before = cast.Block.Position();
    hands.Press("Animation", "Toggle");
    pilot.Wait(0.5);
    hands.Press("Animation", "New");
    hands.Click(firstOf<CustomInspectorStringToggleChild>([](const auto&) { return true; })->Toggle->Self());
    hands.Expect("a zone starts the animation", !animation()->PlayTriggers.empty());

    hands.Select(cast.Eye);
    const auto call = [&](int which)
    {
        const auto* calls = firstOf<CustomInspectorMethodCalledFromAnimationDropdown>([](const auto&) { return true; });
        hands.Expect("an animation can call a camera", calls);
        choose(hands, *calls->DropdownField, which);
    };
    call(1);
    goTo(45);
    call(2);
    hands.Select(cast.Block);
    hands.Strike(Key::Digit2);
    hands.Pull("Arrow X", {60, 0});
    const Vector3 after = cast.Block.Position();
    hands.Expect("an arrow moves the block while it is recorded", Distance(before, after) > 2);

    goTo(0);
    hands.Select(cast.Enemy);
    hands.Click(valueNamed<CustomInspectorCheckBox>(hands, "ManualUpperAnimationOn").CheckBox->Self());
    const auto* poses = firstOf<LevelEditorMethodButton>(
        [](const auto& one) { return one.NameLabel->Text == InspectorField::NameOf("AddUpperBodyKeyframes"); });
    hands.Expect("a robot can be posed", poses);
    hands.Click(poses->Self());
    write(pilot, hands, *valueNamed<CustomInspectorInputField>(hands, "SpeechText").InputField, "Halt");
    goTo(30);
    const auto* arm = animation()->GetChildRotationTrackForObject(cast.Enemy.UniqueIndex,
                                                                  AnimatedPropertyType::ChildRotation, "UpperArmR");
    hands.Expect("its arm has a track", arm != nullptr);
    const auto* name = firstOf<TimelinePropertyNameView>([&](const auto& one) { return one.GetTrack().get() == arm; });
    hands.Expect("the arm's track is listed", name);
    for (int turns = 0; turns < 20 && !pilot.Hands.CanReach(name->Self()); ++turns)
        pilot.Hands.Scroll(timeline.KeyframeTrackHolderBG->Self(), -1), pilot.Wait(0.05);
    pilot.Hands.Click(name->Self()), pilot.Wait(0.2);
    write(pilot, hands, *firstOf<LevelEditorInspector>([](const auto&) { return true; })->RotationPanel->InputZ, "77");
    hands.Expect("the arm moves", arm->Keyframes.size() == 2);

    hands.Drag(inHeader(45), inHeader(15));
    hands.Expect("the timeline takes the block back",
                 Distance(cast.Block.Position(), Lerp(before, after, 1 / 3.0f)) < 0.1f);
    hands.Press("Animation", "Toggle");
    pilot.Wait(0.5);
    hands.Expect("the block is where it was placed", Distance(cast.Block.Position(), before) < 0.01f);
    hands.Tell("animated a block, a robot's arm, a spoken line and a camera");
    return after;
}

const LevelFileRow& fileRow(EditorHands& hands, const std::string& path)
{
    const LevelFileRow* row =
        firstOf<LevelFileRow>([&](const auto& one) { return one.Item().PathUnderLevelsFolder == path; });
    hands.Expect(path + " is among the files", row);
    hands.Reveal(row->Self());
    return *row;
}

/// Leaves two levels to win, and none without enemies.
void copyLevelAndDeleteOther(Pilot& pilot, EditorHands& hands)
{
    const std::string ours = levels().GetCurrentlyEditedLevelPath();
    const auto files = [] { return App::Current().World.All<LevelFilesLevelDisplay>().size(); };
    const LevelFileRow* other =
        firstOf<LevelFileRow>([&](const auto& one) { return one.Item().PathUnderLevelsFolder != ours; });
    hands.Expect("there is the level that the editor began with", other && files() == 2);
    const std::string path = other->Item().PathUnderLevelsFolder;
    hands.Click(fileRow(hands, ours).Self());
    hands.Strike(Key::D, true);
    pilot.WaitFor("the level's copy", [&] { return files() == 3; });
    hands.Click(fileRow(hands, path).Self());
    hands.Strike(Key::Delete);
    hands.Press("Delete", "Yes");
    pilot.WaitFor("the other level to go", [&] { return files() == 2; });
    hands.Click(fileRow(hands, ours).Self());
    pilot.WaitFor("the level again", [&] { return levels().GetCurrentlyEditedLevelPath() == ours; });
    hands.Tell("copied a level and deleted another");
}

void putInFolder(Pilot& pilot, EditorHands& hands)
{
    const std::string name = "Pilot's ground";
    const Vector2 row = MenusApp::MiddleOf(fileRow(hands, levels().GetCurrentlyEditedLevelPath()).Self());
    pilot.Game.Click(row), pilot.Wait(0.1); // a double click is quick
    pilot.Game.Click(row), pilot.Wait(0.2);
    hands.Strike(Key::A, true);
    pilot.Game.Get<Input>().Type(name), pilot.Wait(0.1);
    hands.Strike(Key::Return);
    pilot.WaitFor("the level's new name", [&] { return levels().GetCurrentlyEditedLevelPath() == name; });
    hands.Press("Files", "New folder");
    pilot.Wait(0.3);
    const LevelFilesFolderDisplay* folder = firstOf<LevelFilesFolderDisplay>([](const auto&) { return true; });
    hands.Expect("there is a folder now", folder);
    const std::string inside = folder->Item().PathUnderLevelsFolder + "/" + name;
    hands.Drag(MenusApp::MiddleOf(fileRow(hands, name).Self()), MenusApp::MiddleOf(*folder->Self().FindNamed("Row")));
    pilot.WaitFor("the level in its folder", [&] { return levels().GetCurrentlyEditedLevelPath() == inside; });
    hands.Tell("renamed the level and moved it into a folder: " + inside);
}
} // namespace

void FlyEditor(Pilot& pilot)
{
    EditorHands hands(pilot);
    hands.OpenEditor();
    hands.Press("Bar", "New");
    const Actors cast = build(pilot, hands);
    const int blockID = cast.Block.UniqueIndex;
    const Vector3 goal = animate(pilot, hands, cast);

    hands.Press("Difficulties", "Expand");
    hands.Press("Difficulties", "New");
    hands.Expect("there is a second difficulty", levels().GetCurrentLevelData()->DifficultyConfigurations.size() == 2);
    hands.Place("Hammer1", {12, 0, -22});
    hands.Press("Bar", "Save");
    const size_t things = placement().GetAllObjectsInLevel().size();
    const Vector3 place = EditorHands::Rig().Position(), angles = EditorHands::Rig().Self().Euler();
    hands.Expect("the level is saved", !levels().CurrentLevelNeedsSaving());

    hands.Press("Bar", "Play");
    pilot.WaitFor("the playtest",
                  [&]
                  {
                      const WorkshopLevelManager* workshop = WorkshopLevelManager::Instance();
                      return workshop && workshop->IsPlaytestActive() && pilot.Robot();
                  });
    FlyArenaRounds(pilot, 1);
    hands.Expect("the playtest is won", pilot.LevelsWon == 1);
    hands.Expect(
        "the block went where its animation takes it",
        firstOf<ObjectPlacedInLevel>([&](const auto& one)
                                     { return one.UniqueIndex == blockID && Distance(one.Position(), goal) < 0.1f; }));
    pilot.PressButton("OnBackToLevelEditorClicked");
    pilot.WaitFor("the editor again", isEditorOpen);
    pilot.Wait(0.5);
    hands.Expect("the second difficulty is beaten",
                 levels().GetCurrentLevelData()->DifficultyConfigurations.at(1).IsBeaten());
    hands.Expect("nothing is lost", placement().GetAllObjectsInLevel().size() == things);
    hands.Expect("the view is the same", Distance(EditorHands::Rig().Position(), place) < 0.1f &&
                                             Distance(EditorHands::Rig().Self().Euler(), angles) < 1);
    hands.Tell("played the level, won and returned");

    copyLevelAndDeleteOther(pilot, hands);
    MakeAndWinChallenge(pilot);
    hands.Tell("made a challenge from both levels and won it");

    putInFolder(pilot, hands);
    hands.Press("Bar", "Exit");
    pilot.WaitFor("the title screen",
                  [] { return GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
}

} // namespace tarnwick
