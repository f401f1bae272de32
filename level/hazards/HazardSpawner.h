#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Stands in a level for a hazard that moves and hurts alike on every peer. When the level is played, the server makes
/// the hazard's entity and writes its state once; then the spawner goes, on every peer. In the editor it stays, and
/// shows what it stands for.
class HazardSpawner : public Component
{
public:
    void OnStarted() override;

protected:
    /// On the server.
    virtual void createHazard() = 0;

    /// It goes with the level, and keeps its place.
    static void addToLevel(Object& hazard);
    /// The hazard is shown in the same sections. Gives their ids, for clients; none without any.
    std::string copySectionsTo(Object& hazard) const;
    /// Only a level that is edited or photographed shows its spawners.
    static bool isShownAsPlaceholder();
};

/// The sections of an entity, as its state names them: for those that belong to some.
void FollowSections(Object& hazard, const std::string& sectionIDs);
/// Of an object that may be in none.
std::string SectionsOf(const Object& hazard);

} // namespace tarnwick
