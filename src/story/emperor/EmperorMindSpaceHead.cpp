/*
 * Turns two groups of objects a little each frame, each group at its own speed, and skips empty
 * references.
 */
#include "story/emperor/EmperorMindSpaceHead.h"
#include "engine/world/App.h"

namespace tarnwick
{

void EmperorMindSpaceHead::Describe(TypeOf<EmperorMindSpaceHead>& type)
{
    type.Field("FacePoints", &EmperorMindSpaceHead::FacePoints);
    type.Field("CrownPoints", &EmperorMindSpaceHead::CrownPoints);
    type.Field("FaceRotationSpeed", &EmperorMindSpaceHead::FaceRotationSpeed);
    type.Field("CrownRotationSpeed", &EmperorMindSpaceHead::CrownRotationSpeed);
}

void EmperorMindSpaceHead::OnFrame()
{
    // Scaling by the frame time keeps the speed independent of the frame rate: 90 degrees per
    // second turns 1.8 degrees in 0.02 seconds.
    for (const auto& [points, speed] :
         {std::pair(&FacePoints, FaceRotationSpeed), std::pair(&CrownPoints, CrownRotationSpeed)})
        for (const Ref<Object>& point : *points)
            if (point)
                point->SetLocalRotation(point->LocalRotation() * Quaternion::FromEuler(speed * Time().Delta));
}

} // namespace tarnwick
