#include "level/movers/MovingPlatformManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Material.h"
#include "flow/GameModeManager.h"
#include "level/movers/MoveGroup.h"
#include "level/movers/MoveGroupMember.h"

namespace tarnwick
{

void MovingPlatformManager::Describe(TypeOf<MovingPlatformManager>& type)
{
    type.Field("LevelEditorPreviewMaterial", &MovingPlatformManager::LevelEditorPreviewMaterial);
}

void MovingPlatformManager::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelSpawned, this,
                                                     &MovingPlatformManager::onLevelSpawned);
}

void MovingPlatformManager::OnMoveGroupCreated(MoveGroup& moveGroup)
{
    if (std::ranges::find(_allMoveGroups, &moveGroup, &Ref<MoveGroup>::Get) == _allMoveGroups.end())
        _allMoveGroups.emplace_back(moveGroup);
}

void MovingPlatformManager::OnMoveGroupDeleted(MoveGroup& moveGroup)
{
    std::erase_if(_allMoveGroups, [&](const MoveGroup* group) { return !group || group == &moveGroup; });
}

MoveGroup* MovingPlatformManager::GetMoveGroup(const std::string& groupID) const
{
    for (MoveGroup* group : _allMoveGroups)
        if (group && group->GroupID == groupID)
            return group;
    return nullptr;
}

void MovingPlatformManager::onLevelSpawned()
{
    if (GameModeManager::IsInLevelEditor())
        return;
    const World& world = App::Current().World;
    _allMoveGroups.clear();
    for (MoveGroup* group : world.All<MoveGroup>(Look::Everywhere))
        if (!group->IsDoomed()) // a group with the same id, if a level is followed by itself
            _allMoveGroups.emplace_back(*group);
    for (MoveGroupMember* member : world.All<MoveGroupMember>(Look::Everywhere))
        if (MoveGroup* group = member->CanParentToNewGroup() && !member->MoveGroup.empty() && !member->IsDoomed()
                                   ? GetMoveGroup(member->MoveGroup)
                                   : nullptr)
            group->AddObjectAsChild(*member);
}

} // namespace tarnwick
