#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;

/// Shows how many seconds players in a match have left to choose upgrades. Empty while there is no countdown.
class MultiplayerUpgradeCountdownLabel : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<MultiplayerUpgradeCountdownLabel>& type);
    void OnFrame() override;
};

} // namespace tarnwick
