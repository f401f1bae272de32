#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class MoveGroup;

/// Shows in the editor where a member will be when its group's platform has reached the end of its track.
class MoveGroupMemberPreview : public Component
{
public:
    void Initialize(Object& originalTransform, MoveGroup& moveGroup);
    bool IsMoveGroup(const std::string& moveGroupID) const;
    void OnFrame() override;

private:
    Routine waitThenCopyRenderers();

    Ref<Object> _originalTransform;
    Ref<MoveGroup> _moveGroupOwner;
};

} // namespace tarnwick
