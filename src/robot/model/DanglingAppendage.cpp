#include "robot/model/DanglingAppendage.h"
#include "engine/world/App.h"

namespace tarnwick
{

void DanglingAppendage::Describe(TypeOf<DanglingAppendage>& type)
{
    type.Field("ZRotationPerMoveX", &DanglingAppendage::ZRotationPerMoveX);
    type.Field("MinZRotation", &DanglingAppendage::MinZRotation);
    type.Field("MaxZRotation", &DanglingAppendage::MaxZRotation);
    type.Field("DownRotationPerSec", &DanglingAppendage::DownRotationPerSec);
}

void DanglingAppendage::OnFrame()
{
    Vector3 movement = Position() - std::exchange(_lastPosition, Position());
    if (const Object* parent = Self().Parent())
        movement = parent->DirectionToLocal(movement);
    const float swung = DeltaAngle(0, Self().LocalEuler().Z + movement.X * ZRotationPerMoveX);
    const float back = DeltaAngle(Self().Euler().Z, 0) * Clamp01(Time().Delta * DownRotationPerSec);
    Self().SetLocalEuler({0, 0, std::min(std::max(swung, MinZRotation), MaxZRotation) + back});
}

} // namespace tarnwick
