/*
 * Turns the entries of the levels folder into rows that are nested like the folders. build()
 * removes the old rows, sorts the entries, puts each row into the container of its folder, and
 * finally sets which folders are open. A callback is handed on to the level rows and turns the
 * tree into one for choosing.
 */
#include "editor/files/LevelFileTree.h"
#include "editor/files/LevelFileRows.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "level/document/LevelEditorDataManager.h"

namespace tarnwick
{

void LevelFileTree::Describe(TypeOf<LevelFileTree>& type)
{
    type.Base<GamePanel>();
    type.Field("DisplayTemplate", &LevelFileTree::DisplayTemplate);
    type.Field("FolderTemplate", &LevelFileTree::FolderTemplate);
    type.Field("ItemContainer", &LevelFileTree::ItemContainer);
}

char32_t LevelFileTree::FileCharValidation(char32_t charToValidate)
{
    // The character is tested between two letters, so that rules for the start or end of a name do
    // not reject it. A space, for example, is judged as part of "a a".
    const std::string name = "a" + FromCodePoints(std::u32string(1, charToValidate)) + "a";
    return Files::SafeName(name) == name ? charToValidate : 0;
}

void LevelFileTree::clear()
{
    ItemContainer->DestroyChildren();
    _rows.clear();
}

void LevelFileTree::build(const Callback<const LevelFileEntry&>& onItemSelected)
{
    clear();
    std::vector<LevelFileEntry> entries = LevelEditorFilesManager::Instance()->GetLevelFilesAndFolders(true);
    std::ranges::stable_sort(entries, [](const LevelFileEntry& a, const LevelFileEntry& b)
                             { return CompareIgnoringCase(a.PathUnderLevelsFolder, b.PathUnderLevelsFolder) < 0; });
    World& world = App::Current().World;
    std::map<std::string, LevelFilesFolderDisplay*> folders;
    for (const LevelFileEntry& entry : entries) // a folder comes before its content
    {
        const std::string& path = entry.PathUnderLevelsFolder;
        const size_t slash = path.rfind('/');
        // The entry "a/b/c" goes into the row of "a/b". Without a slash, or without a row for the
        // folder, it goes to the top level.
        const auto folder = slash == path.npos ? folders.end() : folders.find(path.substr(0, slash));
        Object& parent = folder == folders.end() ? *ItemContainer : *folder->second->LayoutContainer;
        auto item = std::make_shared<LevelFileEntry>(entry);
        if (entry.IsFolder)
        {
            LevelFilesFolderDisplay& row = world.Instantiate(*FolderTemplate, parent);
            row.Populate(item, static_cast<bool>(onItemSelected));
            _rows.emplace_back(folders[path] = &row);
            continue;
        }
        LevelFilesLevelDisplay& row = world.Instantiate(*DisplayTemplate, parent);
        row.Populate(item,
                     onItemSelected ? Callback<>([onItemSelected, item] { onItemSelected(*item); }) : Callback<>());
        _rows.emplace_back(&row);
    }
    // Waits until all rows exist, because the height of an open folder comes from its rows.
    for (const auto& [path, folder] : folders)
        folder->SetIsOpen(LevelEditorDataManager::Instance()->IsFolderPathToggledOpen(path), false);
}

} // namespace tarnwick
