#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// How many robots of this fight have come, and how many there will be.
class TwitchRoundSpawnInfo : public GamePanel
{
public:
    Ref<Label> RoundInfoLabel;

    static void Describe(TypeOf<TwitchRoundSpawnInfo>& type);

    void Show();
    void OnFrame() override;

private:
    void refreshNextFrame() { _needsRefresh = true; }
    void refresh();

    bool _hasAddedEventListeners = false, _needsRefresh = false;
};

} // namespace tarnwick
