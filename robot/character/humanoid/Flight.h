#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Jetpack and dash.
class Flight : public Faculty
{
public:
    using Faculty::Faculty;

    void TryEngageOrDash(const CommandStep&) { NotYet(); }
    /// How far it carries the robot in this command.
    Vector3 Travel(const CommandStep&)
    {
        NotYet();
        return {};
    }
    void Disengage() { NotYet(); }
    bool IsEngaged() const
    {
        NotYet();
        return false;
    }

    void Listen() override { listen("IsJetpackEngaged", &Flight::onEngagedChanged); }

private:
    void onEngagedChanged() { NotYet(); }
};

} // namespace tarnwick
