#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/PlacedIdentity.h"

namespace tarnwick
{

class MoveGroupMember;
class MovingPlatform;

/// Rides on a platform and carries every placed object that has joined it; see MoveGroupMember.
class MoveGroup : public Component
{
public:
    /// Starts before its members.
    static constexpr int StartStage = 20;

    /// The name that people see: M1, M2, …
    std::string DisplayName;
    /// Members refer to the group by this id.
    std::string GroupID;
    /// Shows the name in the editor.
    Ref<Object> LetterDisplayTemplate;
    Ref<tarnwick::MovingPlatform> MovingPlatform;

    static void Describe(TypeOf<MoveGroup>& type);
    void AddObjectAsChild(MoveGroupMember& moveGroupMember);

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void refreshName();

    PlacedIdentity _identity;
};

} // namespace tarnwick
