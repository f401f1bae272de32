#pragma once
#include "editor/LevelEditorFilesManager.h"

namespace tarnwick
{

class Graphic;

/// A folder into which selected files can be dropped.
class LevelFolderDropTarget final : public Component
{
public:
    /// The levels folder itself, and no row in it.
    bool IsTopLevelDirectoryDropTarget = false;
    Colour OnDraggingOverColor = Colour::White();
    Ref<Graphic> OnDraggingOverImageToChange;

    static void Describe(TypeOf<LevelFolderDropTarget>& type);

    void SetItem(std::shared_ptr<LevelFileEntry> item);
    /// The topmost one below the pointer, or none.
    static LevelFolderDropTarget* GetTopDroppableObject();
    /// Selected files would fall into it now.
    void OnPointerEnter();
    void StopHighlighting();
    void OnDrop();

    void OnCreated() override;

private:
    std::shared_ptr<LevelFileEntry> _item;
    std::optional<Colour> _preDraggingOverColor;
};

} // namespace tarnwick
