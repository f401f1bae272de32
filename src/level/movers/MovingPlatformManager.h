#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Material;
class MoveGroup;

/// Keeps the list of the level's move groups, and attaches their members once the level has been spawned.
class MovingPlatformManager : public Singleton<MovingPlatformManager>
{
public:
    /// The material of the editor's previews of where members will be.
    std::shared_ptr<Material> LevelEditorPreviewMaterial;

    static void Describe(TypeOf<MovingPlatformManager>& type);

    void OnMoveGroupCreated(MoveGroup& moveGroup);
    void OnMoveGroupDeleted(MoveGroup& moveGroup);
    const std::vector<Ref<MoveGroup>>& GetAllMoveGroups() const { return _allMoveGroups; }
    /// Returns null if there is no such group.
    MoveGroup* GetMoveGroup(const std::string& groupID) const;
    bool HasAnyMoveGroups() const { return !_allMoveGroups.empty(); }

    void OnStarted() override;

private:
    void onLevelSpawned();

    std::vector<Ref<MoveGroup>> _allMoveGroups;
};

} // namespace tarnwick
