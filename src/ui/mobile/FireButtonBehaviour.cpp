#include "ui/mobile/FireButtonBehaviour.h"
#include "engine/render/Camera.h"

namespace tarnwick
{

void FireButtonBehaviour::Describe(TypeOf<FireButtonBehaviour>& type)
{
    type.Field("cube", &FireButtonBehaviour::cube);
    type.Field("character", &FireButtonBehaviour::character);
}

bool FireButtonBehaviour::IsInView(const Object& target) const
{
    const Camera* camera = Camera::Main();
    if (!camera || Dot(target.Position() - character->Position(), character->Forward()) <= 0)
        return false;
    const Vector3 place = camera->ToViewport(target.Position());
    return place.X >= 0 && place.X <= 1 && place.Y >= 0 && place.Y <= 1;
}

void FireButtonBehaviour::OnPointerDown(const PointerEvent&)
{
    Object& thing = cube->Self();
    if (!IsInView(thing))
        return;
    cube->SetKinematic(true);
    thing.SetParent(character);
    thing.SetLocalScale(thing.LocalScale() * 1.2f);
}

void FireButtonBehaviour::OnPointerUp(const PointerEvent&)
{
    cube->Self().SetParent(nullptr);
    cube->Self().SetLocalScale({1, 1, 1});
    cube->SetKinematic(false);
}

} // namespace tarnwick
