#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class MoveGroupMemberPreview;
class MovingPlatform;

/// Hangs a placed object on the platform of a move group, once its level is there. What is solid of it then carries and
/// pushes robots and debris as platforms do.
class MoveGroupMember : public Component, public IDropdownOptions
{
public:
    /// The id of the group; empty for none.
    std::string MoveGroup;

    static void Describe(TypeOf<MoveGroupMember>& type);

    bool CanParentToNewGroup() const { return !_blockParentingToNewGroup; }
    /// Somebody has hung it below that platform.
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
