#pragma once
#include "core/foundation/Unfinished.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// The flight of its player's mind into another body.
class MindTransfer : public Faculty
{
public:
    using Faculty::Faculty;

    /// May kill the robot.
    void Execute(const CommandStep&) { NotYet(); }
};

} // namespace tarnwick
