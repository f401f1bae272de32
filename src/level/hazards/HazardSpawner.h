#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks the place of a hazard whose movement and damage must be the same on every peer. When the level is played, the
/// server creates the hazard's entity and writes its state once. The spawner is then destroyed on every peer. In the
/// editor it stays and shows where the hazard will be.
class HazardSpawner : public Component
{
public:
    void OnStarted() override;

protected:
    /// Called on the server only.
    virtual void createHazard() = 0;

    /// The hazard is removed together with the level. It keeps its position.
    static void addToLevel(Object& hazard);
    /// Puts the hazard into the sections of this spawner. Returns their ids, which clients need; empty if there are
    /// none.
    std::string copySectionsTo(Object& hazard) const;
    /// True while a level is edited or photographed. Spawners are visible only then.
    static bool isShownAsPlaceholder();
};

/// Puts an entity into the sections that its state names. An entity without sections gets no SectionMember.
void FollowSections(Object& hazard, const std::string& sectionIDs);
/// The ids of the object's sections; empty if it has none.
std::string SectionsOf(const Object& hazard);

} // namespace tarnwick
