#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// How many robots of this fight have come, and how many there will be; and why no viewer takes part, as long as the
/// chat is away.
class TwitchRoundSpawnInfo : public GamePanel
{
public:
    Ref<Label> RoundInfoLabel, ChatTroubleLabel;

    static void Describe(TypeOf<TwitchRoundSpawnInfo>& type);

    void Show();
    void OnFrame() override;

private:
    void refreshNextFrame() { _needsRefresh = true; }
    void refresh();

    bool _hasAddedEventListeners = false, _needsRefresh = false;
};

} // namespace tarnwick
