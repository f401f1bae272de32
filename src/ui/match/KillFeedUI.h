#pragma once
#include "core/util/PooledTemplate.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class KillFeedItem;
class MultiplayerKillEvent;
class MultiplayerPlayerInfoLabel;

/// Shows who has just beaten whom: one line per kill, in the corner or, while the player list is open, in that list.
class KillFeedUI : public GamePanel
{
public:
    PooledTemplate KillFeedItemPool;
    /// Distance from one line to the next.
    float SpacingY = 0;

    static void Describe(TypeOf<KillFeedUI>& type);

    void Show();
    void Hide() override;
    /// Shows the line beside the victim's row in the player list.
    void CreateKillFeedItemForPlayerInfoLabel(const MultiplayerPlayerInfoLabel& playerLabel,
                                              const MultiplayerKillEvent& killEvent);

    void OnDestroyed() override { clear(); }

private:
    KillFeedItem& addLine(Object& parent, Vector2 place);
    void onKillEventReceived(MultiplayerKillEvent* killEvent);
    void onKillFeedItemFinished();
    void clear();

    bool _hasAddedEventListeners = false;
    /// Counted since the feed was last empty.
    int _numberOfKillFeedItemsCreated = 0;
};

} // namespace tarnwick
