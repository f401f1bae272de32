/*
 * Handles clicks on the rows of the level file tree and keeps their looks up to date. All rows
 * share one record of the last press, which decides whether two presses belong together and which
 * row gets the release. Populate() has to come first, since it hands over the item and remembers
 * the normal colours. A press leads to press(), and a release leads to click() or to editing the
 * name. Opening or closing a folder also resizes the folders around it.
 */
#include "editor/files/LevelFileRows.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/files/LevelEditorLevelFilesUI.h"
#include "editor/files/LevelFolderDropTarget.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "level/document/LevelEditorDataManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
/// The row that was pressed last, and where.
struct LastPress
{
    Ref<LevelFileRow> Row;
    Vector2 Position;
};
} // namespace

void LevelFileRow::Describe(TypeOf<LevelFileRow>& type)
{
    using T = LevelFileRow;
    type.Field("ItemName", &T::ItemName);
    type.Field("ItemNameInput", &T::ItemNameInput);
    type.Field("ItemBackground", &T::ItemBackground);
    type.Field("SelectedColor", &T::SelectedColor);
    type.Field("SelectedBGColor", &T::SelectedBGColor);
    type.Field("DoubleClickThreshold", &T::DoubleClickThreshold);
}

void LevelFileRow::show(std::shared_ptr<LevelFileEntry> item, bool isForChoosing)
{
    _item = std::move(item);
    _isForChoosing = isForChoosing;
    // The normal colours are read before SetSelected() can replace them, so this is meant to run
    // once for each row.
    _normalTextColor = ItemName->Tint;
    _normalBGColor = ItemBackground->Tint;
    refreshName();
    SetSelected(!_isForChoosing && LevelEditorSelectionManager::Instance()->IsFileItemSelected(*_item));
}

void LevelFileRow::SetSelected(bool value)
{
    ItemName->Tint = value ? SelectedColor : _normalTextColor;
    ItemBackground->Tint = value ? SelectedBGColor : _normalBGColor;
}

void LevelFileRow::OnFileItemRenamed(const LevelFileEntry& before, const std::string& newPath)
{
    _item->MoveWith(before, newPath);
    refreshName();
}

void LevelFileRow::refreshName()
{
    constexpr size_t mostLetters = 60; // two lines
    ItemName->Text = ShortLine(_item->GetLevelName(), mostLetters);
}

void LevelFileRow::editName()
{
    TextInput& input = App::Current().World.Instantiate(*ItemNameInput, ItemName->Self());
    input.SetText(_item->GetLevelName());
    input.Filter = [](const std::string&, int, char32_t character)
    { return LevelEditorLevelFilesUI::FileCharValidation(character); };
    // The input field is removed before the rename starts. Leaving it without a change also ends
    // here, and UpdateText() then just shows the name again.
    input.EndEdit.Add({*this, [this, field = Ref<Object>(&input.Self())](const std::string& text)
                       {
                           field->Destroy();
                           UpdateText(text);
                       }});
    input.Activate();
}

void LevelFileRow::UpdateText(const std::string& inputValue)
{
    if (inputValue != _item->GetLevelName() && !IsDoomed())
        FindAbove<LevelEditorLevelFilesUI>()->Rename(_item, inputValue);
    // Shows the name that the item has now, which is the old one if the rename was refused.
    refreshName();
}

void LevelFileRow::OnPointerDown(const PointerEvent& event)
{
    if (event.Button != 0)
        return;
    // When the first click of a double click closes a folder at the end of the list, the second one is on another row.
    constexpr float steady = 5;
    LastPress& last = App::Current().Kept<LastPress>();
    // A second press comes soon after the release of the last row and close to where that row was
    // pressed. With a threshold of 0.3, a release at 10.0 and a press at 10.2 belong together,
    // whichever row is under the pointer now. The record then keeps the first row, so press and
    // release both go there.
    const bool isSecond = !_isForChoosing && last.Row &&
                          Time().Now - last.Row->_lastPointerUpTime < DoubleClickThreshold &&
                          (event.Position - last.Position).Length() < steady;
    if (!isSecond)
        last = {*this, event.Position};
    last.Row->press();
    if (!_isForChoosing)
        LevelEditorSelectionManager::Instance()->SetFileItemPointerDown(*last.Row->_item);
}

void LevelFileRow::OnPointerUp(const PointerEvent& event)
{
    if (event.Button != 0)
        return;
    // The release belongs to the row that took the press. The forwarded call finds itself in the
    // record and so goes no further.
    if (const LastPress& last = App::Current().Kept<LastPress>(); last.Row && last.Row.Get() != this)
        return last.Row->OnPointerUp(event);
    if (_isForChoosing)
        return click();
    LevelEditorSelectionManager::Instance()->SetFileItemPointerUp(*_item);
    // Such a release concerns only the selection. Its time is not stored, so it does not begin a
    // double click.
    if (InputManager::IsHoldingMultiSelectKey() || LevelEditorDraggingManager::Instance()->IsDragging())
        return;
    const double now = Time().Now;
    // The first click has already had its effect by now, such as folding a folder.
    if (now - _lastPointerUpTime < DoubleClickThreshold)
        return editName();
    _lastPointerUpTime = now;
    click();
}

// --- Folders ---

void LevelFilesFolderDisplay::Describe(TypeOf<LevelFilesFolderDisplay>& type)
{
    using T = LevelFilesFolderDisplay;
    type.Base<LevelFileRow>();
    type.Field("ArrowTransform", &T::ArrowTransform);
    type.Field("LayoutContainer", &T::LayoutContainer);
    type.Field("ItemHeight", &T::ItemHeight);
}

void LevelFilesFolderDisplay::Populate(std::shared_ptr<LevelFileEntry> item, bool foldingOnly)
{
    // Row and drop target share one item, so a rename reaches both. The target must get it before
    // the move below empties the pointer.
    Find<LevelFolderDropTarget>()->SetItem(item);
    show(std::move(item), foldingOnly);
}

void LevelFilesFolderDisplay::SetIsOpen(bool shouldBeOpen, bool shouldStoreState)
{
    _isOpen = shouldBeOpen;
    ArrowTransform->SetLocalRotation(Quaternion::FromEuler({0, 0, _isOpen ? -90.0f : 0.0f}));
    // The level picker stores nothing, even when ToggleOpen() asks for it.
    if (shouldStoreState && !_isForChoosing)
        LevelEditorDataManager::Instance()->StoreFolderState(_item->PathUnderLevelsFolder, _isOpen);
    LayoutContainer->SetActive(_isOpen);
    // The folders that contain this one grow with it: each is the parent of a container.
    for (LevelFilesFolderDisplay* folder = this; folder;)
    {
        Rectangle& frame = *folder->Find<Rectangle>();
        frame.SetSizeBeyondAnchors({frame.SizeBeyondAnchors().X, folder->GetLayoutContainerHeight()});
        // Two steps up from a row, past the container, is the folder that holds it. At the top
        // level no folder is found there, which ends the loop.
        const Object* row = folder->Self().Parent()->Parent();
        folder = row ? row->Find<LevelFilesFolderDisplay>() : nullptr;
    }
}

// Adds up the rows recursively. With an ItemHeight of 20, a closed folder counts 20, and 80 when
// it is open with three levels. A folder around it with one more level then grows from 60 to 120.
float LevelFilesFolderDisplay::GetLayoutContainerHeight() const
{
    float height = ItemHeight;
    if (_isOpen)
        for (const Object* row : LayoutContainer->Children())
        {
            const LevelFilesFolderDisplay* folder = row->Find<LevelFilesFolderDisplay>();
            height += folder ? folder->GetLayoutContainerHeight() : ItemHeight;
        }
    return height;
}

// --- Levels ---

void LevelFilesLevelDisplay::Describe(TypeOf<LevelFilesLevelDisplay>& type)
{
    type.Base<LevelFileRow>();
    type.Field("LevelIcon", &LevelFilesLevelDisplay::LevelIcon);
    type.Field("OpenIconColor", &LevelFilesLevelDisplay::OpenIconColor);
}

void LevelFilesLevelDisplay::Populate(std::shared_ptr<LevelFileEntry> levelFileEntry, const Callback<>& onItemSelected)
{
    _onItemSelected = onItemSelected;
    // Must be read before RefreshOpenMark() tints the icon.
    _normalIconColor = LevelIcon->Tint;
    show(std::move(levelFileEntry), static_cast<bool>(onItemSelected));
    RefreshOpenMark();
}

void LevelFilesLevelDisplay::RefreshOpenMark()
{
    const bool isOpen =
        _item->PathUnderLevelsFolder == LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath();
    LevelIcon->Self().SetLocalRotation(Quaternion::FromEuler({0, 0, isOpen ? 90.0f : 0.0f}));
    LevelIcon->Tint = isOpen ? OpenIconColor : _normalIconColor;
}

void LevelFilesLevelDisplay::OpenThisLevel() const
{
    // A copy, so that the lambda does not depend on this row if it runs later. Clicking the level
    // that is already open does nothing.
    const std::string path = _item->PathUnderLevelsFolder;
    if (path != LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath())
        LevelEditorUI::Instance()->ConfirmSavedBeforeLeavingLevel(
            [path] { LevelEditorDataManager::Instance()->LoadOrCreateAndLoadLevel(path); });
}

} // namespace tarnwick
