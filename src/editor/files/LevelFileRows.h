#pragma once
#include "editor/LevelEditorFilesManager.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

class Image;
class Label;
class LevelEditorLevelFilesUI;
class LevelFolderDropTarget;
class Rectangle;
class TextInput;

/// A row in the tree of level files. A second click soon after the first one renames the item, if the panel allows
/// that. The row handles drags that begin on it, so that they do not scroll the list.
class LevelFileRow : public Component, public PointerReceiver, public DragReceiver
{
public:
    Ref<Label> ItemName;
    /// A template. It replaces the name while that is being edited.
    Ref<TextInput> ItemNameInput;
    Ref<Image> ItemBackground;
    Colour SelectedColor = Colour::White(), SelectedBGColor = Colour::White();
    /// In seconds.
    float DoubleClickThreshold = 0;

    static void Describe(TypeOf<LevelFileRow>& type);

    const LevelFileEntry& Item() const { return *_item; }
    void SetSelected(bool value);
    void OnFileItemRenamed(const LevelFileEntry& before, const std::string& newPath);
    void UpdateText(const std::string& inputValue);

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

protected:
    void show(std::shared_ptr<LevelFileEntry> item, bool isForChoosing);
    /// `press` is called when the button goes down, `click` when it goes up again without a drag.
    virtual void press() = 0;
    virtual void click() = 0;

    std::shared_ptr<LevelFileEntry> _item;
    /// True in the level picker, which has no selection and no renaming.
    bool _isForChoosing = false;

private:
    void refreshName();
    void editName();

    Colour _normalTextColor, _normalBGColor;
    double _lastPointerUpTime = 0;
};

/// A folder. While it is open, it has its own rows below it.
class LevelFilesFolderDisplay final : public LevelFileRow
{
public:
    Ref<Object> ArrowTransform;
    Ref<Object> LayoutContainer;
    /// Height of each row.
    float ItemHeight = 0;

    static void Describe(TypeOf<LevelFilesFolderDisplay>& type);

    /// If `foldingOnly` is set, clicks only open and close the folder, and that state is not saved.
    void Populate(std::shared_ptr<LevelFileEntry> item, bool foldingOnly);
    void SetIsOpen(bool shouldBeOpen, bool shouldStoreState);
    void ToggleOpen() { SetIsOpen(!_isOpen, true); }
    /// Includes the folder's own row and, while it is open, all rows below it.
    float GetLayoutContainerHeight() const;

private:
    void press() override {}
    void click() override { ToggleOpen(); }

    bool _isOpen = false;
};

/// A level. A click opens it in the editor, or chooses it in the level picker.
class LevelFilesLevelDisplay final : public LevelFileRow
{
public:
    /// Marks the level that is open.
    Ref<Image> LevelIcon;
    Colour OpenIconColor = Colour::White();

    static void Describe(TypeOf<LevelFilesLevelDisplay>& type);

    /// If there is a callback, the first press calls it and does nothing else.
    void Populate(std::shared_ptr<LevelFileEntry> levelFileEntry, const Callback<>& onItemSelected);
    void RefreshOpenMark();
    void OpenThisLevel() const;

private:
    void press() override { _onItemSelected(); }
    void click() override
    {
        if (!_isForChoosing)
            OpenThisLevel();
    }

    Callback<> _onItemSelected;
    Colour _normalIconColor;
};

} // namespace tarnwick
