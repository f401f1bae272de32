/*
 * Switches the editor's tool with the number keys, passes calls on to the tools, and can undo a
 * drag. Tools register themselves through the On...Created methods, and until then their
 * references are null. Each left mouse press records the transforms of the selected objects, and
 * CancelDrag puts those back. RefreshTools and the end of a scene drag reach the registered tools
 * through tools().
 */
#include "editor/LevelEditorToolManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/tools/MoveToolArrows.h"
#include "editor/tools/RotationTool.h"
#include "editor/tools/ScaleTool.h"
#include "editor/tools/SceneViewRotator.h"
#include "engine/input/Input.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void LevelEditorToolManager::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorSceneDraggingStopped, this,
                                                     &LevelEditorToolManager::onSceneDraggingStopped);
}

void LevelEditorToolManager::SetActiveTool(LevelEditorToolType toolType)
{
    // std::exchange returns the old tool, so choosing the active one again sends no event.
    if (std::exchange(_toolType, toolType) != toolType)
        DispatchEvent(GlobalEvents::LevelEditorToolChanged);
}

bool LevelEditorToolManager::IsMouseOverAnyTool() const
{
    return _moveTool && _sceneViewRotator && _scaleTool && _rotationTool &&
           (_moveTool->IsMouseOverTool() || _sceneViewRotator->IsMouseOverTool() || _scaleTool->IsMouseOverTool() ||
            _rotationTool->IsMouseOverTool());
}

bool LevelEditorToolManager::IsAnyToolActive() const
{
    // Free dragging has no tool object here, so the placement manager is asked for it.
    return _moveTool && _scaleTool && _rotationTool &&
           (_moveTool->IsDragging() || _scaleTool->IsScaling() || _rotationTool->IsRotating() ||
            LevelEditorObjectPlacementManager::Instance()->IsDraggingObjectsFreely());
}

std::vector<Vector3> LevelEditorToolManager::GetNonSelectedMoveToolDirections() const
{
    // The move tool must have been registered before this is called.
    return _moveTool->GetNonSelectedMoveToolDirections();
}

void LevelEditorToolManager::OnMoveToolCreated(MoveToolArrows& moveTool) { _moveTool = moveTool; }
void LevelEditorToolManager::OnSceneViewRotatorCreated(SceneViewRotator& rotator) { _sceneViewRotator = rotator; }
void LevelEditorToolManager::OnScaleToolCreated(ScaleTool& scaleTool) { _scaleTool = scaleTool; }
void LevelEditorToolManager::OnRotationToolCreated(RotationTool& rotationTool) { _rotationTool = rotationTool; }
void LevelEditorToolManager::OnSelectToolCreated(SelectTool& selectTool) { _selectTool = selectTool; }

// Leaves out tools that don't exist yet, so that callers need no null checks. The scene view
// rotator is not among them, so it gets neither Refresh nor FinishDrag from here.
std::vector<LevelEditorTool*> LevelEditorToolManager::tools() const
{
    std::vector<LevelEditorTool*> all{_moveTool, _scaleTool, _rotationTool, _selectTool};
    std::erase(all, nullptr);
    return all;
}

void LevelEditorToolManager::RefreshTools()
{
    for (LevelEditorTool* tool : tools())
        tool->Refresh();
}

void LevelEditorToolManager::onSceneDraggingStopped()
{
    for (LevelEditorTool* tool : tools())
        tool->FinishDrag();
}

void LevelEditorToolManager::OnLateFrame()
{
    // Recorded at each press, whether or not a drag follows, and replaces the previous record.
    if (!App::Current().Get<Input>().MouseWentDown(0))
        return;
    _held.clear();
    for (ObjectPlacedInLevel* placed : LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects())
    {
        // If a child of the object is selected, its transform is recorded instead of the root's.
        // The values are local, and CancelDrag must restore them as such.
        Object& part = placed->GetSelectedChildOrRootTransform();
        _held.push_back({placed, part, part.LocalPosition(), part.LocalRotation(), part.LocalScale()});
    }
}

void LevelEditorToolManager::CancelDrag()
{
    // The drag ends first, so that it is over before the old transforms are put back.
    LevelEditorObjectPlacementManager::Instance()->StopDragging();
    // Taking the list leaves it empty, so a second cancel without a new press restores nothing.
    for (const Held& before : std::exchange(_held, {}))
    {
        // The object or its part may be gone since the press.
        if (!before.Placed || !before.Part)
            continue;
        ObjectPlacedInLevel& placed = *before.Placed;
        Object& part = *before.Part;
        // Position, rotation and scale are handled separately, so that the object is notified only
        // of what differs. Each change must stay between its AboutToChange and Changed calls.
        if (part.LocalPosition() != before.Position)
        {
            placed.OnPositionAboutToChange();
            part.SetLocalPosition(before.Position);
            placed.OnPositionChanged();
        }
        if (part.LocalRotation() != before.Rotation)
        {
            placed.OnRotationAboutToChange();
            part.SetLocalRotation(before.Rotation);
            placed.OnRotationChanged();
        }
        if (part.LocalScale() != before.Scale)
        {
            placed.OnScaleAboutToChange();
            part.SetLocalScale(before.Scale);
            placed.OnScaleChanged();
        }
    }
    DispatchEvent(GlobalEvents::LevelEditorItemMovedScaledOrRotated);
}

void LevelEditorToolManager::OnFrame()
{
    using Tool = LevelEditorToolType;
    const Input& input = App::Current().Get<Input>();
    // The keys don't follow the order of the enum: 1 is DragFreely, although Move is listed
    // between it and Scale on 4. If several go down in one frame, the first in this list wins, so
    // 2 beats 1.
    for (const auto& [key, tool] : {std::pair(Key::Digit2, Tool::Move), std::pair(Key::Digit4, Tool::Scale),
                                    std::pair(Key::Digit1, Tool::DragFreely), std::pair(Key::Digit3, Tool::Rotate),
                                    std::pair(Key::Digit5, Tool::Select)})
        if (input.WentDown(input.InPlaceOf(key)))
        {
            InputManager* keys = InputManager::Instance();
            const LevelEditorUI* screen = LevelEditorUI::Instance();
            // Hot keys need an InputManager, but a missing LevelEditorUI counts as having no
            // dialogue open. Combinations with Control or Apple don't switch tools.
            if (keys && keys->HotKeysEnabled() && !InputManager::IsControlOrAppleDown() &&
                !(screen && screen->IsAnyDialogueOpen()))
                SetActiveTool(tool);
            return;
        }
}

} // namespace tarnwick
