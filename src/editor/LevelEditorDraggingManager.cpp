#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/files/DraggedItemDisplay.h"
#include "editor/files/LevelFolderDropTarget.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"

namespace tarnwick
{

namespace
{
bool isInView(Vector2 pixel)
{
    const Camera* camera = Camera::Main();
    return camera && Rect{0, 0, 1, 1}.Contains(camera->PixelToViewport(pixel));
}
} // namespace

void LevelEditorDraggingManager::Describe(TypeOf<LevelEditorDraggingManager>& type)
{
    type.Field("MinMouseDistanceToStartDrag", &LevelEditorDraggingManager::MinMouseDistanceToStartDrag);
}

void LevelEditorDraggingManager::arm(bool isFile)
{
    _mouseIsDown = true;
    _isDraggingFile = isFile;
    _mouseDownPosition = App::Current().Get<Input>().MousePosition();
}

void LevelEditorDraggingManager::SetCurrentFolderDropTarget(LevelFolderDropTarget* target)
{
    if (_currentFolderDropTarget)
        _currentFolderDropTarget->StopHighlighting();
    _currentFolderDropTarget = target;
}

void LevelEditorDraggingManager::OnFrame()
{
    if (!GameModeManager::IsInLevelEditor())
        return;
    const Input& input = App::Current().Get<Input>();
    if (_mouseIsDown && !_isDragging &&
        Distance(_mouseDownPosition, input.MousePosition()) > MinMouseDistanceToStartDrag)
        startDragging();
    if (_mouseIsDown && _isDragging)
    {
        // Away from all folders there is no target, so that the player can cancel the drag.
        if (LevelFolderDropTarget* target = LevelFolderDropTarget::GetTopDroppableObject())
            target->OnPointerEnter();
        else
            SetCurrentFolderDropTarget(nullptr);
    }
    if (input.MouseWentUp(0))
    {
        // Outside the view, for example behind the library, nobody would see what was placed there.
        if (!_isDraggingFile && !isInView(input.MousePosition()))
            CancelDrag();
        stopDragging();
    }
}

void LevelEditorDraggingManager::startDragging()
{
    _isDragging = true;
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    if (_isDraggingFile)
        LevelEditorDataManager::Instance()->SaveLevel();
    else
    {
        if (screen)
            screen->AnimationPanel->HideIfOpen();
        LevelEditorObjectPlacementManager::Instance()->StartDraggingFromLibrary();
    }
    if (screen)
        screen->DraggedItemDisplay->Show();
}

void LevelEditorDraggingManager::CancelDrag()
{
    if (!_isDragging || !std::exchange(_mouseIsDown, false))
        return;
    if (!_isDraggingFile)
        LevelEditorObjectPlacementManager::Instance()->CancelDraggingFromLibrary();
    if (const LevelEditorUI* screen = LevelEditorUI::Instance())
        screen->DraggedItemDisplay->Hide();
    SetCurrentFolderDropTarget(nullptr);
}

void LevelEditorDraggingManager::stopDragging()
{
    _mouseIsDown = _isDragging = false;
    LevelEditorObjectPlacementManager::Instance()->StopDragging();
    if (const LevelEditorUI* screen = LevelEditorUI::Instance())
        screen->DraggedItemDisplay->Hide();
    if (_currentFolderDropTarget)
        _currentFolderDropTarget->OnDrop();
    SetCurrentFolderDropTarget(nullptr);
}

} // namespace tarnwick
