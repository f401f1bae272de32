#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Makes a four-legged robot trot. Each joint of a hind leg copies a joint of the front leg on the other side. The
/// front legs are moved by the clips for two-legged robots.
class HindLegs : public Component
{
public:
    std::vector<Ref<Object>> Front, Hind;

    static void Describe(TypeOf<HindLegs>& type);
    void OnPhysicsStep() override;
};

} // namespace tarnwick
