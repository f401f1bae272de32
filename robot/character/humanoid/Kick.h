#pragma once
#include "core/foundation/Unfinished.h"
#include "robot/character/FacingDirection.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Kicks, and blows with the shield.
class Kick : public Faculty
{
public:
    using Faculty::Faculty;

    void Execute(const CommandStep&) { NotYet(); }
    /// In each frame.
    void EndWhenOver() { NotYet(); }
    bool IsKicking() const
    {
        NotYet();
        return false;
    }
    FacingDirection GetDirection() const
    {
        NotYet();
        return FacingDirection::Forward;
    }

    void Listen() override
    {
        listen("LatestKickServerFrame", &Kick::onLatestKickServerFrameChanged);
        listen("AttackDirection", &Kick::onAttackDirectionChanged);
    }

private:
    void onLatestKickServerFrameChanged() { NotYet(); }
    void onAttackDirectionChanged() { NotYet(); }
};

} // namespace tarnwick
