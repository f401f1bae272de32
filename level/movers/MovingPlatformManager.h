#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Material;
class MoveGroup;

/// Knows the move groups of the level, and brings their members to them when it has been spawned.
class MovingPlatformManager : public Singleton<MovingPlatformManager>
{
public:
    /// What shows in the editor where members will be.
    std::shared_ptr<Material> LevelEditorPreviewMaterial;

    static void Describe(TypeOf<MovingPlatformManager>& type);

    void OnMoveGroupCreated(MoveGroup& moveGroup);
    void OnMoveGroupDeleted(MoveGroup& moveGroup);
    const std::vector<Ref<MoveGroup>>& GetAllMoveGroups() const { return _allMoveGroups; }
    /// May be none.
    MoveGroup* GetMoveGroup(const std::string& groupID) const;
    bool HasAnyMoveGroups() const { return !_allMoveGroups.empty(); }

    void OnStarted() override;

private:
    void onLevelSpawned();

    std::vector<Ref<MoveGroup>> _allMoveGroups;
};

} // namespace tarnwick
