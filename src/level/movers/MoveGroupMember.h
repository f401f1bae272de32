#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class MoveGroupMemberPreview;
class MovingPlatform;

/// Attaches a placed object to the platform of a move group once the level has loaded. Its solid parts then carry and
/// push robots and debris like those of a platform.
class MoveGroupMember : public Component, public IDropdownOptions
{
public:
    /// The id of the group; empty if it belongs to none.
    std::string MoveGroup;

    static void Describe(TypeOf<MoveGroupMember>& type);

    bool CanParentToNewGroup() const { return !_blockParentingToNewGroup; }
    /// Called after this object has become a descendant of that platform.
    void OnParentedToMoveGroup(MovingPlatform& movingPlatform);

    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string& fieldName) override;
    bool HasDropDownForValue(const std::string&) override { return true; }

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void onLevelCleanupStarted() { _blockParentingToNewGroup = true; }
    void refreshPreview();
    void destroyPreview();

    bool _blockParentingToNewGroup = false;
    Ref<MoveGroupMemberPreview> _editorPreviewObject;
};

} // namespace tarnwick
