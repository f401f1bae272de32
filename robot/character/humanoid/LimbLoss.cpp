#include "robot/character/humanoid/LimbLoss.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void LimbLoss::OnModelCreated()
{
    if (const MechBodyPart* head = _robot.KillOnHeadDamage ? FindHead() : nullptr)
        _headArrayPositionsForLethalDamage =
            head->GetArrayPositionsOfCubeWithYOffsetFromParentConnectors(model()->HeadLethalDamageOffsetFromNeck, 2);
}

const MechBodyPart* LimbLoss::FindHead() const
{
    for (const MechBodyPart* part : _robot.Self().AllBelow<MechBodyPart>())
        if (part->PartType == MechBodyPartType::Head)
            return part;
    return nullptr;
}

} // namespace tarnwick
