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
    /// Colour 0 is for players who are still in the match, colour 1 for all others.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;
    Ref<Label> PlayerNameLabel, KillsLabel, PingLabel;
    /// Shown on the row of the player who is being watched.
    Ref<Object> SpectatingIndicator;
    /// Makes the number of kills grow and shrink back when it changes.
    Ref<TweenMover> KillsMover;
    float KillCounterBigScale = 1;
    TweenHash KillFlashUpHash, KillFlashDownHash;
    Ref<TweenMover> Mover;
    TweenHash LabelMoveHash;

    static void Describe(TypeOf<MultiplayerPlayerInfoLabel>& type);

    void Initialize(MultiplayerPlayerInfoState& playerState);
    void RefreshVisuals(bool isInitialRefresh);
    /// Empty once the player's record has been removed.
    std::string GetPlayFabID() const;
    int GetKills() const;
    bool IsPlayerInMatch() const { return _isPlayerStillInMatch; }
    /// Players who are still in the match come first. They are sorted by kills, most first, and then by name.
    static int CompareByAliveKillsAndName(const MultiplayerPlayerInfoLabel& label1,
                                          const MultiplayerPlayerInfoLabel& label2);
    /// Where a line about this player's death begins: just before the name.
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
