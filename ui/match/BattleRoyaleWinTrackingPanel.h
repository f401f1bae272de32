#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;

/// How often the player has won last bot standing, what carries him into the ring for that, and when it will be
/// something better.
class BattleRoyaleWinTrackingPanel : public Component
{
public:
    Ref<Label> WinCount, NextGarbageBotCount;
    Ref<Image> GarbageBotImage;

    static void Describe(TypeOf<BattleRoyaleWinTrackingPanel>& type);
    void OnEnabled() override;
};

} // namespace tarnwick
