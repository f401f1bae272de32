#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A volume below the accessible area. A player who falls into it is put back into the lift, and a clone is put back
/// into its row. Other robots die, and so do players in levels without the arena, except in chapter 3, where they
/// return to their booths. Ships can fly through it.
class FalloutCatcher : public Component
{
public:
    /// Set if the lift's shaft passes through the volume.
    bool RestrictXZ = false;
    /// Set if the escape route through the garbage passes through the volume.
    bool IgnoreDuringGarbageEscape = false;

    static void Describe(TypeOf<FalloutCatcher>& type);
    void OnTriggerStay(Collider& other) override;
};

} // namespace tarnwick
