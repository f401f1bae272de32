#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;

/// Shows how often the player has won last bot standing, the garbage bot that this has earned them, and how many wins
/// the next one takes.
class BattleRoyaleWinTrackingPanel : public Component
{
public:
    Ref<Label> WinCount, NextGarbageBotCount;
    Ref<Image> GarbageBotImage;

    static void Describe(TypeOf<BattleRoyaleWinTrackingPanel>& type);
    void OnEnabled() override;
};

} // namespace tarnwick
