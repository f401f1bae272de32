#include "editor/library/LevelEditorLibraryUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

namespace
{
std::string pathAbove(const std::string& path)
{
    const size_t slash = path.rfind('/');
    return slash == std::string::npos ? std::string() : path.substr(0, slash);
}

std::string lastPartOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

std::shared_ptr<Sprite> previewOf(const LevelObjectEntry& entry)
{
    const std::string& path = entry.PreviewPathUnderResources;
    auto picture = App::Current().Resources.Load<Sprite>(path.substr(0, path.rfind(".png")));
    if (!picture)
        TheLog().Warning("PNGPathToSprite, No texture with path: " + path);
    return picture;
}
} // namespace

// --- Folders ---

void LibraryFolderDisplay::Describe(TypeOf<LibraryFolderDisplay>& type)
{
    type.Field("FolderName", &LibraryFolderDisplay::FolderName);
    type.Field("ArrowTransform", &LibraryFolderDisplay::ArrowTransform);
    type.Field("Container", &LibraryFolderDisplay::Container);
    type.Field("IndentPerDepth", &LibraryFolderDisplay::IndentPerDepth);
}

void LibraryFolderDisplay::Populate(const std::string& folderName, const std::string& folderPath,
                                    LevelEditorLibraryUI& libraryUI, int hierarchyDepth, bool isOpen)
{
    FolderName->SetText(folderName);
    _folderPath = folderPath;
    _libraryUI = libraryUI;
    _hierarchyDepth = hierarchyDepth;
    _isOpen = isOpen;
    Container->SetInsets(IndentPerDepth * static_cast<float>(hierarchyDepth), 0, 0, 0);
    turnArrow();
}

void LibraryFolderDisplay::turnArrow() { ArrowTransform->SetLocalEuler({0, 0, _isOpen ? -90.0f : 0.0f}); }

void LibraryFolderDisplay::OnPointerUp(const PointerEvent& event)
{
    if (event.Button != 0 || !event.Over || !event.Over->IsBelow(Self()))
        return;
    _isOpen = !_isOpen;
    turnArrow();
    _libraryUI->OnFolderOpenStateChanged(_isOpen, _folderPath, Self().SiblingIndex(), _hierarchyDepth);
}

// --- Objects ---

void LibraryListItemDisplay::Describe(TypeOf<LibraryListItemDisplay>& type)
{
    type.Field("ItemName", &LibraryListItemDisplay::ItemName);
    type.Field("ItemPreviewImage", &LibraryListItemDisplay::ItemPreviewImage);
    type.Field("Container", &LibraryListItemDisplay::Container);
    type.Field("IndentPerHierarchyDepth", &LibraryListItemDisplay::IndentPerHierarchyDepth);
}

void LibraryListItemDisplay::Populate(std::shared_ptr<LevelObjectEntry> levelObjectEntry,
                                      LevelEditorLibraryUI& libraryUI, int hierarchyDepth)
{
    _item = std::move(levelObjectEntry);
    _libraryUI = libraryUI;
    ItemName->SetText(_item->GetShownName());
    ItemPreviewImage->Sprite = previewOf(*_item);
    ItemPreviewImage->SetEnabled(ItemPreviewImage->Sprite != nullptr);
    Container->SetInsets(IndentPerHierarchyDepth * static_cast<float>(hierarchyDepth), 0, 0, 0);
}

void LibraryListItemDisplay::OnPointerDown(const PointerEvent& event)
{
    if (event.Button == 0 && !_item->CanPlaceAnotherOfObject())
        return _libraryUI->ShowTip(*this); // the tip explains why
    if (event.Button == 0)
        LevelEditorSelectionManager::Instance()->SetLibraryItemPointerDown(_item);
    _libraryUI->HideTip();
}

void LibraryListItemDisplay::OnPointerEnter(const PointerEvent& event)
{
    if (!event.Pressed) // otherwise something is being dragged over the row
        _libraryUI->ShowTip(*this);
}

void LibraryListItemDisplay::OnPointerExit(const PointerEvent&) { _libraryUI->HideTip(); }

void LibraryListItemDisplay::OnDisabled()
{
    if (_libraryUI)
        _libraryUI->HideTip();
}

// --- The panel ---

void LevelEditorLibraryUI::Describe(TypeOf<LevelEditorLibraryUI>& type)
{
    type.Base<GamePanel>();
    type.Field("HiddenFolders", &LevelEditorLibraryUI::HiddenFolders);
    type.Field("FolderRenames", &LevelEditorLibraryUI::FolderRenames);
    type.Field("DisplayTemplate", &LevelEditorLibraryUI::DisplayTemplate);
    type.Field("FolderTemplate", &LevelEditorLibraryUI::FolderTemplate);
    type.Field("ItemContainer", &LevelEditorLibraryUI::ItemContainer);
    type.Field("Tip", &LevelEditorLibraryUI::Tip);
    type.Field("TipPicture", &LevelEditorLibraryUI::TipPicture);
    type.Field("TipName", &LevelEditorLibraryUI::TipName);
    type.Field("TipText", &LevelEditorLibraryUI::TipText);
}

void LevelEditorLibraryUI::Initialize()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::UILanguageChanged, this,
                                                     &LevelEditorLibraryUI::refresh);
}

void LevelEditorLibraryUI::Populate()
{
    _openFolders.clear();
    refresh();
}

void LevelEditorLibraryUI::refresh()
{
    HideTip();
    _parentToSubFolderMapping.clear();
    ItemContainer->DestroyChildren();

    // Leave out the part of the path that all objects share.
    const auto& entries = LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects();
    std::optional<std::string> root;
    for (const auto& entry : entries)
        for (std::string path = entry->GetParentFolderPath(); path.find('/') != std::string::npos;
             path = pathAbove(path))
        {
            const std::string above = pathAbove(path);
            std::vector<std::string>& folders = _parentToSubFolderMapping[above];
            if (std::ranges::find(folders, path) == folders.end())
                folders.push_back(path);
            if (!root || above.size() < root->size())
                root = above;
        }
    if (!root)
        return;

    std::vector<std::pair<std::string, std::string>> shown;
    for (const std::string& path : _parentToSubFolderMapping[*root])
        if (const std::string folder = lastPartOf(path);
            std::ranges::find(HiddenFolders, folder) == HiddenFolders.end())
            shown.emplace_back(nameOf(folder), path);
    std::ranges::stable_sort(shown, [](const auto& a, const auto& b) { return CompareNames(a.first, b.first) < 0; });
    for (const auto& [name, path] : shown)
    {
        const int place = ItemContainer->ChildCount();
        addFolder(name, path, 0, place);
        if (IsFolderOpen(path))
            OnFolderOpenStateChanged(true, path, place, 0);
    }
}

std::string LevelEditorLibraryUI::nameOf(const std::string& folder) const
{
    const auto renamed = std::ranges::find(FolderRenames, folder, &RenamePair::From);
    if (renamed != FolderRenames.end())
        return renamed->To;
    const LocalizationManager& texts = *LocalizationManager::Instance();
    const std::string id = "folder" + folder;
    return texts.HasTranslatedString(id) ? texts.GetTranslatedString(id) : folder;
}

void LevelEditorLibraryUI::addFolder(const std::string& name, const std::string& path, int depth, int place)
{
    Object& row = App::Current().World.Instantiate(FolderTemplate->Self(), *ItemContainer);
    row.SetSiblingIndex(place);
    row.Find<LibraryFolderDisplay>()->Populate(name, path, *this, depth, IsFolderOpen(path));
}

int LevelEditorLibraryUI::addItems(const std::string& folderPath, int depth, int place)
{
    for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects())
        if (entry->IsVisuallyInFolder(folderPath))
        {
            Object& row = App::Current().World.Instantiate(DisplayTemplate->Self(), *ItemContainer);
            row.SetSiblingIndex(place++);
            row.Find<LibraryListItemDisplay>()->Populate(entry, *this, depth);
        }
    return place;
}

void LevelEditorLibraryUI::OnFolderOpenStateChanged(bool isOpen, const std::string& folderPath, int folderSiblingIndex,
                                                    int hierarchyDepth)
{
    if (!isOpen)
    {
        _openFolders.erase(folderPath);
        for (Object* row : ItemContainer->Children())
        {
            const LibraryFolderDisplay* folder = row->Find<LibraryFolderDisplay>();
            if (folder ? folder->IsInFolder(folderPath)
                       : row->Find<LibraryListItemDisplay>()->IsUnderFolderPath(folderPath))
                row->SetActive(false), row->Destroy();
        }
        return;
    }
    _openFolders.insert(folderPath);
    int place = folderSiblingIndex + 1;
    for (const std::string& path : std::vector(_parentToSubFolderMapping[folderPath]))
    {
        addFolder(nameOf(lastPartOf(path)), path, hierarchyDepth + 1, place++);
        if (IsFolderOpen(path))
            place = addItems(path, hierarchyDepth + 1, place);
    }
    addItems(folderPath, hierarchyDepth, place);
}

// --- The tip ---

void LevelEditorLibraryUI::ShowTip(const LibraryListItemDisplay& row)
{
    TipPicture->Sprite = row.ItemPreviewImage->Sprite;
    TipPicture->Self().SetActive(TipPicture->Sprite != nullptr);
    TipName->SetText(row.Item().GetShownName());
    TipText->SetText(row.Item().CanPlaceAnotherOfObject()
                         ? row.Item().GetShownTip()
                         : LocalizationManager::Instance()->GetTranslatedString("editorNoMoreOfThese"));
    TipText->Self().SetActive(!TipText->Text.empty());
    Tip->Self().SetActive(true);
    // Next to the row, but never beyond the edge of the screen.
    const Rectangle& place = *row.Find<Rectangle>();
    const float highest = place.OnCanvas()->Find<Rectangle>()->Height();
    Vector3 position = Tip->Position();
    position.Y = std::clamp(place.Position().Y + place.Height() / 2, std::min(Tip->Height() + 8, highest), highest);
    Tip->SetPosition(position);
}

void LevelEditorLibraryUI::HideTip() { Tip->Self().SetActive(false); }

} // namespace tarnwick
