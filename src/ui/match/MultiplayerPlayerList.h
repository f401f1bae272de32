#pragma once
#include "engine/world/RefValue.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Character;
class Label;
class MultiplayerKillEvent;
class MultiplayerPlayerInfoLabel;
class MultiplayerPlayerInfoState;
class PlayerInfoState;
class Rectangle;
struct SpectateTransitionInfo;

/// Lists the players and their kills, with those who are still in the match first. Spectators use its order to switch
/// from one player to the next.
class MultiplayerPlayerList : public GamePanel
{
public:
    /// Distance from one row to the next. `LeastSpacing` is the minimum when there is little room.
    float Spacing = 0, LeastSpacing = 0;
    /// Space below the last row.
    float PaddingBottom = 0;
    Ref<Object> PlayerInfoLabelTemplate;
    /// Heading of the kills column.
    Ref<Label> KillLabel;
    /// Position of the list while touch buttons cover the right side.
    Vector2 PlaceBesideButtons;
    /// Elements at the top. The list stays below them, because lines about kills reach far to its left.
    std::vector<Ref<Rectangle>> KeepsBelow;
    /// An element at the left that the list must not cover while it is beside touch buttons.
    Ref<Rectangle> KeepsRightOf;
    /// The subtitles. The list never covers them, with or without touch buttons.
    Ref<Rectangle> KeepsAbove;
    /// Position of the first row.
    Ref<Rectangle> LabelAnchor;

    static void Describe(TypeOf<MultiplayerPlayerList>& type);

    /// While the list is open, kills are shown beside their victims instead of in the corner.
    void Show();
    void Hide() override;
    void ToggleVisibility();
    bool IsVisible() const { return Self().IsActiveSelf(); }
    /// In display order.
    const std::vector<Ref<MultiplayerPlayerInfoLabel>>& GetLabels() const { return _labelList; }

    // Players who can be watched, which are those still in the match. They are identified by their ids; empty means
    // nobody.
    int GetNumAlivePlayers() const;
    std::string GetTopAlivePlayer() const { return GetPlayerAt(0); }
    std::string GetBottomAlivePlayer() const { return GetPlayerAt(GetNumAlivePlayers() - 1); }
    /// The list wraps around: the first player follows the last one.
    std::string GetNextAlivePlayer(const std::string& currentlySpectatingID) const;
    std::string GetPreviousAlivePlayer(const std::string& currentlySpectatingID) const;
    std::string GetPlayerAt(int index) const;

    void OnCreated() override;
    void OnFrame() override;

private:
    void listen();
    void stopListening();
    void onKillReceived(MultiplayerKillEvent* killEvent);
    /// The report of a kill often arrives before the robot falls here.
    void onCharacterKilled(Character*) { refresh(); }
    void onRecordChanged(PlayerInfoState*) { refresh(); }
    void onSpectatedChanged(const SpectateTransitionInfo&) { refresh(); }
    void refresh();
    /// Creates a row if the player has none.
    MultiplayerPlayerInfoLabel& rowOf(MultiplayerPlayerInfoState& player);
    void arrange();
    /// Positions the list, and returns the distance between its rows.
    float takePlace();
    /// Negative if the player is not in the list.
    int indexOf(const std::string& playFabID) const;

    std::vector<Ref<MultiplayerPlayerInfoLabel>> _labelList;
    Vector2 _place;
    float _spacing = 0;
    bool _hasAddedEventListeners = false;
    /// While false, rows jump to their places. Later they slide.
    bool _hasDoneShowRefresh = false;
};

} // namespace tarnwick
