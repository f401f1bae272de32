#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// How long the team may still stay in the upgrade room.
class CoopUpgradeTimerUI : public GamePanel
{
public:
    Ref<Label> TimeLeftLabel;

    static void Describe(TypeOf<CoopUpgradeTimerUI>& type);
    void Show() { Self().SetActive(true); }

    void OnFrame() override;
};

} // namespace tarnwick
