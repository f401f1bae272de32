#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Label;
class MultiplayerPlayerInfoState;
class Rectangle;
class TweenMover;
class UIColorSwapper;

/// One player in the MultiplayerPlayerList.
class MultiplayerPlayerInfoLabel : public Component
{
public:
    /// The first colour is for players who are still in the match, the second for all others.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;
    Ref<Label> PlayerNameLabel, KillsLabel, PingLabel;
    /// Beside the player who is being watched.
    Ref<Object> SpectatingIndicator;
    /// Grows and shrinks back when the number of kills changes.
    Ref<TweenMover> KillsMover;
    float KillCounterBigScale = 1;
    TweenHash KillFlashUpHash, KillFlashDownHash;
    Ref<TweenMover> Mover;
    TweenHash LabelMoveHash;

    static void Describe(TypeOf<MultiplayerPlayerInfoLabel>& type);

    void Initialize(MultiplayerPlayerInfoState& playerState);
    void RefreshVisuals(bool isInitialRefresh);
    /// Empty once the player's record has gone.
    std::string GetPlayFabID() const;
    int GetKills() const;
    bool IsPlayerInMatch() const { return _isPlayerStillInMatch; }
    /// Who is still in the match comes first, then who has more kills, then by name.
    static int CompareByAliveKillsAndName(const MultiplayerPlayerInfoLabel& label1,
                                          const MultiplayerPlayerInfoLabel& label2);
    /// Where a line about this player's end begins: just before his name.
    float GetKillFeedXOffset() const;

    void SnapToTargetPosition(Vector2 targetPosition);
    void TweenToTargetPosition(Vector2 targetPosition);

private:
    void refreshKills(bool isInitialRefresh);

    Ref<MultiplayerPlayerInfoState> _playerInfoState;
    bool _isPlayerStillInMatch = false;
    Ref<Rectangle> _frame;
    int _lastKillCountDisplayed = 0;
};

} // namespace tarnwick
