#include "level/movers/MoveGroupMember.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/SphereCollider.h"
#include "flow/GameModeManager.h"
#include "level/hazards/MovingPlatform.h"
#include "level/hazards/PlatformCarriers.h"
#include "level/movers/MoveGroup.h"
#include "level/movers/MoveGroupMemberPreview.h"
#include "level/movers/MovingPlatformManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/SectionMember.h"

namespace tarnwick
{

void MoveGroupMember::Describe(TypeOf<MoveGroupMember>& type)
{
    type.Field("MoveGroup", &MoveGroupMember::MoveGroup).IncludeInLevelEditor();
}

void MoveGroupMember::OnStarted()
{
    if (!GameModeManager::IsInLevelEditor())
    {
        if (!MoveGroup.empty()) // otherwise, the groups of the next level would find it as well
            GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelCleanupStarted, this,
                                                             &MoveGroupMember::onLevelCleanupStarted);
        return;
    }
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->AddValueChangedListener(
            Callback<const std::string&>(*this, [this](const std::string&) { refreshPreview(); }));
    refreshPreview();
}

// --- In play ---

namespace
{
/// Adds trigger volumes in the shape of an object's solid colliders: one box around all boxes, and one volume per
/// sphere and mesh.
void addVolumes(const std::vector<Collider*>& solids, Object& carrier)
{
    Bounds boxes;
    for (const Collider* solid : solids)
        if (const auto* box = dynamic_cast<const BoxCollider*>(solid))
        {
            boxes.Add(box->Centre() - box->Size() / 2);
            boxes.Add(box->Centre() + box->Size() / 2);
        }
        else if (const auto* ball = dynamic_cast<const SphereCollider*>(solid))
        {
            auto& volume = carrier.Add<SphereCollider>();
            volume.SetTrigger(true);
            volume.SetCentre(ball->Centre());
            volume.SetRadius(ball->Radius());
        }
        else if (const auto* mesh = dynamic_cast<const MeshCollider*>(solid))
        {
            auto& volume = carrier.Add<MeshCollider>();
            volume.SetTrigger(true);
            volume.SetConvex(true);
            volume.SetMesh(mesh->Source());
        }
    if (boxes.IsEmpty())
        return;
    auto& volume = carrier.Add<BoxCollider>();
    volume.SetTrigger(true);
    volume.SetCentre((boxes.Min + boxes.Max) / 2);
    volume.SetSize(boxes.Size());
}

/// For every solid descendant, adds an object next to it that carries and pushes like the sides of the platform itself.
void addCarriers(Object& solid, MovingPlatform& movingPlatform)
{
    const std::vector<Object*> children(solid.Children().begin(), solid.Children().end());
    std::vector<Collider*> solids = solid.All<Collider>();
    std::erase_if(solids, [](const Collider* collider) { return collider->IsTrigger(); });
    if (!solids.empty())
    {
        Object& carrier = App::Current().World.Create("Carrier", solid.Parent());
        carrier.SetLocalPose(solid.LocalPosition(), solid.LocalRotation());
        carrier.SetLocalScale(solid.LocalScale());
        auto& pusher = carrier.Add<MovingPlatformCharacterPusher>();
        pusher.MovingPlatform = movingPlatform;
        pusher.SetOwnerTransform(&solid);
        carrier.Add<PlatformMoveArea>().MovingPlatform = movingPlatform;
        addVolumes(solids, carrier);
        // Otherwise, a hidden block would still carry robots.
        if (const SectionMember* sections = solid.Find<SectionMember>(); sections && !sections->Sections.empty())
            sections->CopyTo(carrier);
    }
    for (Object* child : children)
        addCarriers(*child, movingPlatform);
}
} // namespace

void MoveGroupMember::OnParentedToMoveGroup(MovingPlatform& movingPlatform)
{
    addCarriers(Self(), movingPlatform);
    _blockParentingToNewGroup = true;
}

// --- In the editor ---

void MoveGroupMember::OnEnabled()
{
    if (HasStarted() && GameModeManager::IsInLevelEditor())
        refreshPreview();
}

void MoveGroupMember::OnDisabled() { destroyPreview(); }

void MoveGroupMember::refreshPreview()
{
    if (_editorPreviewObject && !_editorPreviewObject->IsMoveGroup(MoveGroup))
        destroyPreview();
    tarnwick::MoveGroup* group = MovingPlatformManager::Instance()->GetMoveGroup(MoveGroup);
    if (_editorPreviewObject || MoveGroup.empty() || !group || !Self().IsActive())
        return;
    _editorPreviewObject = App::Current().World.Create(Name() + " at the end").Add<MoveGroupMemberPreview>();
    _editorPreviewObject->Initialize(Self(), *group);
}

void MoveGroupMember::destroyPreview()
{
    if (_editorPreviewObject)
        _editorPreviewObject->Self().Destroy();
    _editorPreviewObject = nullptr;
}

std::vector<DropdownOptionData> MoveGroupMember::GetDropdownOptions(const std::string&)
{
    std::vector<DropdownOptionData> options{DropdownStringOptionData("None", "")};
    for (const tarnwick::MoveGroup* group : MovingPlatformManager::Instance()->GetAllMoveGroups())
        if (group)
            options.push_back(DropdownStringOptionData(group->DisplayName, group->GroupID));
    return options;
}

bool MoveGroupMember::ShouldShowDropdownOptions(const std::string&)
{
    return MovingPlatformManager::Instance()->HasAnyMoveGroups();
}

} // namespace tarnwick
