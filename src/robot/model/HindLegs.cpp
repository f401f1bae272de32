#include "robot/model/HindLegs.h"
#include "engine/world/Object.h"

namespace tarnwick
{

void HindLegs::Describe(TypeOf<HindLegs>& type)
{
    type.Field("Front", &HindLegs::Front);
    type.Field("Hind", &HindLegs::Hind);
}

void HindLegs::OnPhysicsStep()
{
    for (size_t i = 0; i < std::min(Front.size(), Hind.size()); ++i)
        if (Front[i] && Hind[i]) // legs can be cut off
            Hind[i]->SetLocalRotation(Front[i]->LocalRotation());
}

} // namespace tarnwick
