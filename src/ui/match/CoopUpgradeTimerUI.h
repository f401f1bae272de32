#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class LocalizedTextField;

/// Shows how long the team may still stay in the upgrade room, or how long it waits for others before the run.
class CoopUpgradeTimerUI : public GamePanel
{
public:
    Ref<Label> TimeLeftLabel;
    Ref<LocalizedTextField> Caption;

    static void Describe(TypeOf<CoopUpgradeTimerUI>& type);
    void Show();

    void OnFrame() override;
};

} // namespace tarnwick
