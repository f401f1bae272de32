#pragma once
#include "core/util/PooledTemplate.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class KillFeedItem;
class MultiplayerKillEvent;
class MultiplayerPlayerInfoLabel;

/// Who has just beaten whom: a line for each kill, in the corner, or in the list of players while that is open.
class KillFeedUI : public GamePanel
{
public:
    PooledTemplate KillFeedItemPool;
    /// From one line to the next.
    float SpacingY = 0;

    static void Describe(TypeOf<KillFeedUI>& type);

    void Show();
    void Hide() override;
    /// Beside the victim's row of the list of players.
    void CreateKillFeedItemForPlayerInfoLabel(const MultiplayerPlayerInfoLabel& playerLabel,
                                              const MultiplayerKillEvent& killEvent);

    void OnDestroyed() override { clear(); }

private:
    KillFeedItem& addLine(Object& parent, Vector2 place);
    void onKillEventReceived(MultiplayerKillEvent* killEvent);
    void onKillFeedItemFinished();
    void clear();

    bool _hasAddedEventListeners = false;
    /// Since there was none.
    int _numberOfKillFeedItemsCreated = 0;
};

} // namespace tarnwick
