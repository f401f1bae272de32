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

/// A row in the tree of level files. A second click soon after the first changes its name, where its panel lets people
/// do that. It takes the drags that begin on it, so that they do not pull the list.
class LevelFileRow : public Component, public PointerReceiver, public DragReceiver
{
public:
    Ref<Label> ItemName;
    /// A template: stands in place of the name while that is being changed.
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
    /// A press that is nothing but a press; a click, not the end of a drag.
    virtual void press() = 0;
    virtual void click() = 0;

    std::shared_ptr<LevelFileEntry> _item;
    /// Of the level picker: no selection, no renaming.
    bool _isForChoosing = false;

private:
    void refreshName();
    void editName();

    Colour _normalTextColor, _normalBGColor;
    double _lastPointerUpTime = 0;
};

/// A folder, with rows of its own below it. They are there while it is open.
class LevelFilesFolderDisplay final : public LevelFileRow
{
public:
    Ref<Object> ArrowTransform;
    Ref<Object> LayoutContainer;
    /// Of each row.
    float ItemHeight = 0;

    static void Describe(TypeOf<LevelFilesFolderDisplay>& type);

    /// With `foldingOnly` it opens and closes, and nothing of that is remembered.
    void Populate(std::shared_ptr<LevelFileEntry> item, bool foldingOnly);
    void SetIsOpen(bool shouldBeOpen, bool shouldStoreState);
    void ToggleOpen() { SetIsOpen(!_isOpen, true); }
    /// Its own row and, while it is open, all below it.
    float GetLayoutContainerHeight() const;

private:
    void press() override {}
    void click() override { ToggleOpen(); }

    bool _isOpen = false;
};

/// A level. A click opens it in the editor; or says that it is chosen.
class LevelFilesLevelDisplay final : public LevelFileRow
{
public:
    /// Shows which level is open.
    Ref<Image> LevelIcon;
    Colour OpenIconColor = Colour::White();

    static void Describe(TypeOf<LevelFilesLevelDisplay>& type);

    /// With a callback the first press chooses it, and nothing else happens.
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
