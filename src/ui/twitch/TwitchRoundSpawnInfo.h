#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Shows how many robots of this fight have appeared and how many there will be. While the chat is disconnected, it
/// also explains why no viewers take part.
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
