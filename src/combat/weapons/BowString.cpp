#include "combat/weapons/BowString.h"
#include "engine/render/Lines.h"
#include "engine/world/App.h"

namespace tarnwick
{

void BowString::Describe(TypeOf<BowString>& type)
{
    type.Field("Line", &BowString::Line);
    type.Field("ArrowHolder", &BowString::ArrowHolder);
    type.Field("DrawLength", &BowString::DrawLength);
    type.Field("DrawTime", &BowString::DrawTime).AtLeast(0.01);
}

void BowString::OnCreated()
{
    _drawnHolder = ArrowHolder->LocalPosition();
    _restZ = Line->Points[1].Z;
    pull(0);
}

void BowString::OnPhysicsStep()
{
    const bool isNocked = ArrowHolder->IsActiveSelf();
    if (isNocked || _drawn > 0)
        pull(isNocked ? std::min(1.0f, _drawn + Time().Step / DrawTime) : 0);
}

void BowString::pull(float drawn)
{
    _drawn = drawn;
    Line->Points[1].Z = _restZ - drawn * DrawLength;
    ArrowHolder->SetLocalPosition(_drawnHolder + Vector3::Forward() * ((1 - drawn) * DrawLength));
}

} // namespace tarnwick
