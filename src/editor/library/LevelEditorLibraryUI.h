#pragma once
#include "engine/ui/PointerReceiver.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "ui/widgets/GamePanel.h"
#include <set>

namespace tarnwick
{

class Image;
class Label;
class LevelEditorLibraryUI;
class Rectangle;

/// A folder of the library. A click opens or closes it.
class LibraryFolderDisplay final : public Component, public PointerReceiver, public DragReceiver
{
public:
    Ref<Label> FolderName;
    /// Points down while the folder is open.
    Ref<Object> ArrowTransform;
    /// Indented by the folder's depth.
    Ref<Rectangle> Container;
    float IndentPerDepth = 0;

    static void Describe(TypeOf<LibraryFolderDisplay>& type);
    void Populate(const std::string& folderName, const std::string& folderPath, LevelEditorLibraryUI& libraryUI,
                  int hierarchyDepth, bool isOpen);
    bool IsInFolder(const std::string& folderPath) const { return _folderPath.starts_with(folderPath + "/"); }
    void OnPointerUp(const PointerEvent& event) override;

private:
    void turnArrow();

    Ref<LevelEditorLibraryUI> _libraryUI;
    std::string _folderPath;
    int _hierarchyDepth = 0;
    bool _isOpen = false;
};

/// An object in the library, which can be dragged into the level.
class LibraryListItemDisplay final : public Component, public PointerReceiver, public DragReceiver
{
public:
    Ref<Label> ItemName;
    Ref<Image> ItemPreviewImage;
    Ref<Rectangle> Container;
    float IndentPerHierarchyDepth = 0;

    static void Describe(TypeOf<LibraryListItemDisplay>& type);
    void Populate(std::shared_ptr<LevelObjectEntry> levelObjectEntry, LevelEditorLibraryUI& libraryUI,
                  int hierarchyDepth);
    bool IsUnderFolderPath(const std::string& folderPath) const
    {
        return _item->IsSomewhereUnderneathFolder(folderPath);
    }
    const LevelObjectEntry& Item() const { return *_item; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnDisabled() override;

private:
    Ref<LevelEditorLibraryUI> _libraryUI;
    std::shared_ptr<LevelObjectEntry> _item;
};

/// All objects that players can use in their levels, in the same folders as the templates. The object under the pointer
/// is shown larger beside the list, with a line that describes it.
class LevelEditorLibraryUI : public GamePanel
{
public:
    /// Top-level folders, by their names on disk.
    std::vector<std::string> HiddenFolders;
    std::vector<RenamePair> FolderRenames;
    Ref<LibraryListItemDisplay> DisplayTemplate;
    Ref<LibraryFolderDisplay> FolderTemplate;
    Ref<Object> ItemContainer;
    Ref<Rectangle> Tip;
    Ref<Image> TipPicture;
    Ref<Label> TipName, TipText;

    static void Describe(TypeOf<LevelEditorLibraryUI>& type);

    void Initialize();
    /// All folders are closed afterwards.
    void Populate();
    void OnFolderOpenStateChanged(bool isOpen, const std::string& folderPath, int folderSiblingIndex,
                                  int hierarchyDepth);
    bool IsFolderOpen(const std::string& folderPath) const { return _openFolders.contains(folderPath); }

    void ShowTip(const LibraryListItemDisplay& row);
    void HideTip();

private:
    /// Lists everything anew, in the current language. Open folders stay open.
    void refresh();
    std::string nameOf(const std::string& folder) const;
    void addFolder(const std::string& name, const std::string& path, int depth, int place);
    /// Adds the direct content of a folder, starting at index `place`. Returns the next free index.
    int addItems(const std::string& folderPath, int depth, int place);

    std::set<std::string> _openFolders;
    std::map<std::string, std::vector<std::string>> _parentToSubFolderMapping;
};

} // namespace tarnwick
