#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;

/// How many seconds the player still has to choose upgrades in a match. Empty while nothing counts down.
class MultiplayerUpgradeCountdownLabel : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<MultiplayerUpgradeCountdownLabel>& type);
    void OnFrame() override;
};

} // namespace tarnwick
