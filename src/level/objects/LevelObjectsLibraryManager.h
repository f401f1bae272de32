#pragma once
#include "core/foundation/Singleton.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/objects/LevelObjectEntry.h"

namespace tarnwick
{

/// A part of a template path that has changed since levels were made with it.
struct RenamePair
{
    std::string From, To;

    static void Describe(TypeOf<RenamePair>& type);
};

/// Everything that can be placed in a level, as listed in the manifest that the build creates from the templates.
class LevelObjectsLibraryManager : public Singleton<LevelObjectsLibraryManager>
{
public:
    using Entries = std::vector<std::shared_ptr<LevelObjectEntry>>;
    static constexpr const char* ManifestPath = "Data/LevelObjects/LevelObjectManifest";

    std::vector<RenamePair> RenamedLibraryPaths;

    static void Describe(TypeOf<LevelObjectsLibraryManager>& type);

    /// Reads the manifest, and throws if it is missing. Called automatically when the lists are first needed.
    void Initialize();
    const Entries& GetLevelObjectsInLibrary();
    /// The objects that players are offered.
    const Entries& GetVisibleLevelEditorObjects();
    Entries GetAllEnemyLevelObjects();
    /// Looks for an exact path. Returns null if there is none.
    std::shared_ptr<LevelObjectEntry> GetEntry(std::string_view pathUnderResources);
    std::string GetRenamedPath(std::string pathUnderResources) const;
    /// "None", followed by the robots that can ride others.
    const std::vector<DropdownOptionData>& GetRaptorRiderDropdownOptions();

private:
    Entries _levelObjects, _visibleLevelObjects;
    std::vector<DropdownOptionData> _raptorRiderDropdownOptions;
};

} // namespace tarnwick
