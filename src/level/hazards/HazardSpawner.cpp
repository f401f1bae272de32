#include "level/hazards/HazardSpawner.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/sections/SectionMember.h"

namespace tarnwick
{

bool HazardSpawner::isShownAsPlaceholder() { return GameModeManager::IsInLevelEditorOrTakingScreenshots(); }

void HazardSpawner::OnStarted()
{
    if (isShownAsPlaceholder())
        return;
    if (TheSession().IsServer())
        createHazard();
    Self().Destroy();
}

void HazardSpawner::addToLevel(Object& hazard) { hazard.SetParent(LevelSpecificWorldRoot::Root()); }

std::string HazardSpawner::copySectionsTo(Object& hazard) const
{
    if (const SectionMember* member = Find<SectionMember>())
        member->CopyTo(hazard);
    return SectionsOf(hazard);
}

void FollowSections(Object& hazard, const std::string& sectionIDs)
{
    SectionMember* member = hazard.Find<SectionMember>();
    if (!member && sectionIDs.empty())
        return;
    (member ? *member : hazard.Add<SectionMember>()).SetSectionIDs(sectionIDs);
}

std::string SectionsOf(const Object& hazard)
{
    const SectionMember* member = hazard.Find<SectionMember>();
    return member ? member->Sections : std::string();
}

} // namespace tarnwick
