#pragma once

namespace tarnwick
{

class Object;

/// What robots' models ask of the enemy factory: templates of the volumes that their limbs kick and shatter with. Ask
/// through Neighbour<RobotProbes>(); while there is none, limbs touch nothing.
class RobotProbes
{
public:
    virtual ~RobotProbes() = default;
    virtual Object* GetKickTriggerProbeTemplate() const { return nullptr; }
    virtual Object* GetShieldKickTriggerProbeTemplate() const { return nullptr; }
    virtual Object* GetTailKickTriggerProbeTemplate() const { return nullptr; }
    virtual Object* GetAnalysisBotBodyKickProbeTemplate() const { return nullptr; }
    virtual Object* GetShatterFootProbeTemplate() const { return nullptr; }
    /// Clears a way through what lies about.
    virtual Object* GetGarbagePusherTemplate() const { return nullptr; }
};

} // namespace tarnwick
