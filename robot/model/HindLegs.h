#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Makes a robot with four legs trot: each joint of a hind leg bends as one of the front leg on the other side, which
/// the clips of robots with two legs move.
class HindLegs : public Component
{
public:
    std::vector<Ref<Object>> Front, Hind;

    static void Describe(TypeOf<HindLegs>& type);
    void OnPhysicsStep() override;
};

} // namespace tarnwick
