#pragma once
#include "robot/character/FirstPersonMover.h"
#include "robot/character/humanoid/Abilities.h"
#include "robot/character/humanoid/Arsenal.h"
#include "robot/character/humanoid/Blocking.h"
#include "robot/character/humanoid/Emotes.h"
#include "robot/character/humanoid/Flight.h"
#include "robot/character/humanoid/Kick.h"
#include "robot/character/humanoid/Knockdown.h"
#include "robot/character/humanoid/LimbLoss.h"
#include "robot/character/humanoid/Locomotion.h"
#include "robot/character/humanoid/Melee.h"
#include "robot/character/humanoid/MindTransfer.h"
#include "robot/character/humanoid/Posture.h"
#include "robot/character/humanoid/Ranged.h"
#include "robot/character/humanoid/Riding.h"
#include "robot/character/humanoid/SpinLimit.h"
#include "robot/character/humanoid/Turning.h"

namespace tarnwick
{

/// Everything that a FirstPersonMover can do. Only the robot and its faculties have access to this; other code calls
/// the robot.
struct Faculties
{
    explicit Faculties(FirstPersonMover& robot) : Robot(robot) {}

    FirstPersonMover& Robot;
    std::vector<Faculty*> All;

    tarnwick::Locomotion Locomotion{*this};
    tarnwick::Posture Posture{*this};
    tarnwick::Turning Turning{*this};
    tarnwick::SpinLimit SpinLimit{*this};
    tarnwick::Flight Flight{*this};
    tarnwick::Knockdown Knockdown{*this};
    tarnwick::Arsenal Arsenal{*this};
    tarnwick::Melee Melee{*this};
    tarnwick::Blocking Blocking{*this};
    tarnwick::Kick Kick{*this};
    tarnwick::Ranged Ranged{*this};
    tarnwick::Abilities Abilities{*this};
    tarnwick::LimbLoss LimbLoss{*this};
    tarnwick::Riding Riding{*this};
    tarnwick::MindTransfer MindTransfer{*this};
    tarnwick::Emotes Emotes{*this};
};

} // namespace tarnwick
