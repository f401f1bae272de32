#pragma once
#include "core/foundation/Singleton.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/objects/LevelObjectEntry.h"

namespace tarnwick
{

/// A piece of the paths of templates that have moved since levels were made of them.
struct RenamePair
{
    std::string From, To;

    static void Describe(TypeOf<RenamePair>& type);
};

/// All that can be placed in a level, by the manifest that the build makes of the templates.
class LevelObjectsLibraryManager : public Singleton<LevelObjectsLibraryManager>
{
public:
    using Entries = std::vector<std::shared_ptr<LevelObjectEntry>>;
    static constexpr const char* ManifestPath = "Data/LevelObjects/LevelObjectManifest";

    std::vector<RenamePair> RenamedLibraryPaths;

    static void Describe(TypeOf<LevelObjectsLibraryManager>& type);

    /// Reads the manifest, and throws without one. The first question for the lists does it by itself.
    void Initialize();
    const Entries& GetLevelObjectsInLibrary();
    /// Those that players are offered.
    const Entries& GetVisibleLevelEditorObjects();
    Entries GetAllEnemyLevelObjects();
    /// By its very path; or none.
    std::shared_ptr<LevelObjectEntry> GetEntry(std::string_view pathUnderResources);
    std::string GetRenamedPath(std::string pathUnderResources) const;
    /// "None", then the robots that can ride others.
    const std::vector<DropdownOptionData>& GetRaptorRiderDropdownOptions();

private:
    Entries _levelObjects, _visibleLevelObjects;
    std::vector<DropdownOptionData> _raptorRiderDropdownOptions;
};

} // namespace tarnwick
