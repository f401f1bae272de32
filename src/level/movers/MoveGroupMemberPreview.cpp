#include "level/movers/MoveGroupMemberPreview.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "level/hazards/MovingPlatform.h"
#include "level/movers/MoveGroup.h"
#include "level/movers/MovingPlatformManager.h"

namespace tarnwick
{

namespace
{
void copyRenderers(const Object& source, Object& target)
{
    if (const MeshRenderer* shown = source.Find<MeshRenderer>())
    {
        auto& copy = target.Add<MeshRenderer>();
        copy.Mesh = shown->Mesh;
        copy.Material = MovingPlatformManager::Instance()->LevelEditorPreviewMaterial;
        copy.CastsShadows = copy.ReceivesShadows = false;
    }
    for (const Object* child : source.Children())
    {
        Object& copy = App::Current().World.Create(child->Name, &target);
        copy.SetLocalPose(child->LocalPosition(), child->LocalRotation());
        copy.SetLocalScale(child->LocalScale());
        copyRenderers(*child, copy);
    }
}
} // namespace

void MoveGroupMemberPreview::Initialize(Object& originalTransform, MoveGroup& moveGroup)
{
    _originalTransform = originalTransform;
    _moveGroupOwner = moveGroup;
    Start(waitThenCopyRenderers());
}

bool MoveGroupMemberPreview::IsMoveGroup(const std::string& moveGroupID) const
{
    return _moveGroupOwner && _moveGroupOwner->GroupID == moveGroupID;
}

Routine MoveGroupMemberPreview::waitThenCopyRenderers()
{
    co_await Seconds(0.2); // until the blocks have their meshes
    if (_originalTransform)
        copyRenderers(*_originalTransform, Self());
}

void MoveGroupMemberPreview::OnFrame()
{
    const MovingPlatform* platform = _moveGroupOwner ? _moveGroupOwner->MovingPlatform.Get() : nullptr;
    const Object* end = platform ? platform->EndLocationPreview.Get() : nullptr;
    if (!_originalTransform || !end)
        return Self().Destroy();
    Self().SetPosition(_originalTransform->Position() + end->Position() - _moveGroupOwner->Position());
    Self().SetEuler(_originalTransform->Euler());
    Self().SetLocalScale(_originalTransform->LocalScale());
}

} // namespace tarnwick
