#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class LevelFolderDropTarget;

/// Turns a press on a row of the library or the file list into a drag once the pointer has moved far enough. Library
/// objects are dragged into the level, files into the folder under the pointer. Releasing the button here ends every
/// drag in the editor.
class LevelEditorDraggingManager : public Singleton<LevelEditorDraggingManager>
{
public:
    /// In pixels.
    float MinMouseDistanceToStartDrag = 0;

    static void Describe(TypeOf<LevelEditorDraggingManager>& type);

    void OnLibraryItemPointerDown() { arm(false); }
    void OnFileItemSingleClick() { arm(true); }
    /// True until the button is released, even if the drag has been cancelled. The release must not count as a click.
    bool IsDragging() const { return _isDragging; }
    /// Removes the dragged object from the level again, or leaves the dragged files in their folder.
    void CancelDrag();
    /// The folder that selected files would be dropped into now. May be null.
    void SetCurrentFolderDropTarget(LevelFolderDropTarget* target);

    void OnFrame() override;

private:
    void arm(bool isFile);
    void startDragging();
    void stopDragging();

    bool _mouseIsDown = false, _isDragging = false, _isDraggingFile = false;
    Vector2 _mouseDownPosition;
    Ref<LevelFolderDropTarget> _currentFolderDropTarget;
};

} // namespace tarnwick
