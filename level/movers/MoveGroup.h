#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/PlacedIdentity.h"

namespace tarnwick
{

class MoveGroupMember;
class MovingPlatform;

/// Rides a platform, and carries along whatever placed objects have joined it; see MoveGroupMember.
class MoveGroup : public Component
{
public:
    /// Before those who join it.
    static constexpr int StartStage = 20;

    /// For people: M1, M2, …
    std::string DisplayName;
    /// By which members name it.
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
