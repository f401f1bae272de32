#pragma once

#include "core/foundation/Unfinished.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Hangs a placed object on the platform of a move group.
class MoveGroupMember : public Component
{
public:
    /// The id of the group; empty for none.
    std::string MoveGroup;

    static void Describe(TypeOf<MoveGroupMember>& type)
    {
        type.Field("MoveGroup", &MoveGroupMember::MoveGroup).IncludeInLevelEditor();
    }

    void OnStarted() override { NotYet(); }
};

} // namespace tarnwick
