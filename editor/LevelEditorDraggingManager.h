#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class LevelFolderDropTarget;

/// Turns a press on a row of the library or of the files into a drag, once the pointer has moved far enough: a thing of
/// the library goes into the level, files go into the folder below the pointer. Its end ends every drag of the editor.
class LevelEditorDraggingManager : public Singleton<LevelEditorDraggingManager>
{
public:
    /// In pixels.
    float MinMouseDistanceToStartDrag = 0;

    static void Describe(TypeOf<LevelEditorDraggingManager>& type);

    void OnLibraryItemPointerDown() { arm(false); }
    void OnFileItemSingleClick() { arm(true); }
    bool IsDragging() const { return _isDragging; }
    /// Into which selected files would fall now; or none.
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
