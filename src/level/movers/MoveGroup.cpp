#include "level/movers/MoveGroup.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "level/hazards/MovingPlatform.h"
#include "level/movers/MoveGroupMember.h"
#include "level/movers/MovingPlatformManager.h"
#include "level/sections/SectionMember.h"

namespace tarnwick
{

namespace
{
std::string nextGroupName(const Component& owner)
{
    return PlacedIdentity::FreeName(static_cast<const MoveGroup&>(owner),
                                    [](int number) { return "M" + std::to_string(number + 1); });
}
} // namespace

void MoveGroup::Describe(TypeOf<MoveGroup>& type)
{
    type.Field("DisplayName", &MoveGroup::DisplayName).IncludeInLevelEditor();
    type.Field("GroupID", &MoveGroup::GroupID).IncludeInLevelEditor({.IsHiddenField = true});
    type.Field("LetterDisplayTemplate", &MoveGroup::LetterDisplayTemplate);
    type.Field("MovingPlatform", &MoveGroup::MovingPlatform);
}

void MoveGroup::AddObjectAsChild(MoveGroupMember& moveGroupMember)
{
    // A group cannot become a descendant of itself or of its own members.
    if (!MovingPlatform || Self().IsBelow(moveGroupMember.Self()))
        return;
    Object& member = moveGroupMember.Self();
    // For a player who comes late, the group is already under way, but its members are still where the level begins.
    if (const Vector3 offset = MovingPlatform->GetOffsetFromStart(); offset != Vector3())
        member.SetPosition(member.Position() + offset);
    const Vector3 scale = member.LocalScale();
    member.SetParent(&Self());
    if (SectionMember* sections = member.Find<SectionMember>())
        sections->OnJoinedMoveGroup(scale);
    moveGroupMember.OnParentedToMoveGroup(*MovingPlatform);
}

void MoveGroup::OnStarted()
{
    MovingPlatformManager::Instance()->OnMoveGroupCreated(*this);
    if (!GameModeManager::IsInLevelEditor())
        return;
    PlacedIdentity::Take(*this, {"GroupID", GroupID}, {"DisplayName", DisplayName}, nextGroupName);
    refreshName();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorLevelChanged, this,
                                                     &MoveGroup::refreshName);
}

void MoveGroup::OnEnabled()
{
    if (HasStarted() && GameModeManager::IsInLevelEditor())
        refreshName();
}

void MoveGroup::OnDisabled() { _identity.Hide(); }

void MoveGroup::OnDestroyed()
{
    if (MovingPlatformManager* platforms = MovingPlatformManager::Instance())
        platforms->OnMoveGroupDeleted(*this);
}

void MoveGroup::refreshName()
{
    if (Self().IsActive())
        _identity.Show(*this, LetterDisplayTemplate, DisplayName);
}

} // namespace tarnwick
