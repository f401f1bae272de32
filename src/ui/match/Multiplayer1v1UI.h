#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

class Multiplayer1v1ResultScreen;
class PlayerStatusPanel1v1;

/// What a player sees during a duel: that the opponent is missing, how both are doing, and who has won.
class Multiplayer1v1UI : public InteractableBehaviour
{
public:
    Ref<Object> WaitingOnOpponentLabel;
    /// For the time after that, in which the opponent may still be choosing upgrades.
    Ref<Object> NoticeInDuel;
    Ref<Multiplayer1v1ResultScreen> WinUI;
    Ref<PlayerStatusPanel1v1> PlayerStatsPanel;

    static void Describe(TypeOf<Multiplayer1v1UI>& type);

    /// Shows the panel, which follows the duel from then on.
    void Show();
    void Hide() override;
    bool ShouldEnableMouseCursor() const;
    bool NeedsPointer() const override { return ShouldEnableMouseCursor(); }

    void OnFrame() override;

private:
    void refreshUIVisibility();

    bool _hasAddedEventListeners = false, _hasShownInitialPlayerStatus = false;
};

} // namespace tarnwick
