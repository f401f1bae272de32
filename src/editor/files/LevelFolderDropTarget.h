#pragma once
#include "editor/LevelEditorFilesManager.h"

namespace tarnwick
{

class Graphic;

/// A folder that selected files can be dropped into.
class LevelFolderDropTarget final : public Component
{
public:
    /// True for the levels folder itself, which has no row.
    bool IsTopLevelDirectoryDropTarget = false;
    Colour OnDraggingOverColor = Colour::White();
    Ref<Graphic> OnDraggingOverImageToChange;

    static void Describe(TypeOf<LevelFolderDropTarget>& type);

    void SetItem(std::shared_ptr<LevelFileEntry> item);
    /// The topmost target under the pointer, or null.
    static LevelFolderDropTarget* GetTopDroppableObject();
    /// Makes this the folder that selected files would be dropped into.
    void OnPointerEnter();
    void StopHighlighting();
    void OnDrop();

    void OnCreated() override;

private:
    std::shared_ptr<LevelFileEntry> _item;
    std::optional<Colour> _preDraggingOverColor;
};

} // namespace tarnwick
