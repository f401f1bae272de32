/*
 * Loads the list of placeable objects on first use and derives from it the lists for players and
 * for enemies. The lists hold shared pointers to the same entries, so a change to an entry shows
 * in all of them. Lookups by path search the full list, including entries that players are not
 * offered.
 */
#include "level/objects/LevelObjectsLibraryManager.h"
#include "engine/base/Text.h"
#include "level/objects/RaptorRider.h"

namespace tarnwick
{

namespace
{
template <class T>
void readBaked(const char* path, std::vector<T>& list)
{
    App& app = App::Current();
    const std::optional<std::string> text = app.Resources.Text(path);
    // A missing list stops with an exception, so that it can't pass for an empty library.
    if (!text)
        throw std::runtime_error(std::string("A list of the level objects is missing: ") + path);
    ReadRecord(app.Types, *text, list, {}, path);
}
} // namespace

void RenamePair::Describe(TypeOf<RenamePair>& type)
{
    type.Field("From", &RenamePair::From);
    type.Field("To", &RenamePair::To);
}

void LevelObjectsLibraryManager::Describe(TypeOf<LevelObjectsLibraryManager>& type)
{
    type.Field("RenamedLibraryPaths", &LevelObjectsLibraryManager::RenamedLibraryPaths);
}

void LevelObjectsLibraryManager::Initialize()
{
    readBaked(ManifestPath, _levelObjects);
    _visibleLevelObjects = _levelObjects;
    std::erase_if(_visibleLevelObjects, [](const auto& entry) { return entry->IsDevEditorOnly(); });
}

const LevelObjectsLibraryManager::Entries& LevelObjectsLibraryManager::GetLevelObjectsInLibrary()
{
    if (_levelObjects.empty())
        Initialize();
    return _levelObjects;
}

const LevelObjectsLibraryManager::Entries& LevelObjectsLibraryManager::GetVisibleLevelEditorObjects()
{
    // Called for its side effect: it fills both lists if they are not loaded yet.
    GetLevelObjectsInLibrary();
    return _visibleLevelObjects;
}

LevelObjectsLibraryManager::Entries LevelObjectsLibraryManager::GetAllEnemyLevelObjects()
{
    Entries enemies = GetLevelObjectsInLibrary();
    std::erase_if(enemies, [](const auto& entry) { return !entry->IsEnemy(); });
    return enemies;
}

std::shared_ptr<LevelObjectEntry> LevelObjectsLibraryManager::GetEntry(std::string_view pathUnderResources)
{
    for (const auto& entry : GetLevelObjectsInLibrary())
        if (entry->PathUnderResources == pathUnderResources)
            return entry;
    return nullptr;
}

std::string LevelObjectsLibraryManager::GetRenamedPath(std::string pathUnderResources) const
{
    // Each pair works on the result of the one before, so their order counts: with A to B followed
    // by B to C, a path containing A ends up with C.
    for (const RenamePair& pair : RenamedLibraryPaths)
        pathUnderResources = Replace(pathUnderResources, pair.From, pair.To);
    return pathUnderResources;
}

const std::vector<DropdownOptionData>& LevelObjectsLibraryManager::GetRaptorRiderDropdownOptions()
{
    std::vector<DropdownOptionData>& options = _raptorRiderDropdownOptions;
    if (!options.empty())
        return options;
    // Reading into a local list keeps the cached options empty if this throws, so the next call
    // tries again.
    std::vector<RaptorRider> riders;
    readBaked(RaptorRider::ListPath, riders);
    for (const RaptorRider& rider : riders)
        options.push_back(DropdownIntOptionData(rider.DisplayName, static_cast<int>(rider.CharacterType)));
    std::ranges::stable_sort(options, [](const auto& a, const auto& b) { return CompareNames(a.Text, b.Text) < 0; });
    // Inserted after sorting to keep "None" on top. It also makes the list non-empty without any
    // riders, so the file is read only once.
    options.insert(options.begin(), DropdownIntOptionData("None", 0));
    return options;
}

} // namespace tarnwick
