#include "editor/files/DraggedItemDisplay.h"
#include "editor/LevelEditorSelectionManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "level/objects/LevelObjectEntry.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void DraggedItemDisplay::Describe(TypeOf<DraggedItemDisplay>& type)
{
    type.Base<GamePanel>();
    type.Field("DraggedTitleLabel", &DraggedItemDisplay::DraggedTitleLabel);
}

void DraggedItemDisplay::Show()
{
    const LevelEditorSelectionManager& selection = *LevelEditorSelectionManager::Instance();
    const auto& files = selection.GetSelectedFileItems();
    if (const auto& item = selection.GetSelectedLibraryItem())
        DraggedTitleLabel->Text = item->GetShownName();
    else if (!files.empty())
        DraggedTitleLabel->Text =
            files.size() > 1 ? Translated("editorMultipleItems") : files.front().PathUnderLevelsFolder;
    _rectTransform = Find<Rectangle>();
    _parentTransform = Self().Parent()->Find<Rectangle>();
    Self().SetActive(true);
    OnFrame();
}

void DraggedItemDisplay::OnFrame()
{
    if (!_parentTransform)
        return;
    // Relative to the parent's lower left corner, where this panel is anchored.
    const Rect area = _parentTransform->Area();
    if (const auto point = _parentTransform->FromScreen(App::Current().Get<Input>().MousePosition()))
        _rectTransform->SetAnchoredPosition({point->X - area.X, point->Y - area.Y});
}

} // namespace tarnwick
