#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A volume below where one can be: a player who has fallen into it is put back into the lift, a clone into its row.
/// Ships fly through it.
class FalloutCatcher : public Component
{
public:
    /// The lift's shaft leads through it.
    bool RestrictXZ = false;
    /// And so does the way out through the garbage.
    bool IgnoreDuringGarbageEscape = false;

    static void Describe(TypeOf<FalloutCatcher>& type);
    void OnTriggerStay(Collider& other) override;
};

} // namespace tarnwick
