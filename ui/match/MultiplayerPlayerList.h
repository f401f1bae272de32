#pragma once
#include "engine/world/RefValue.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class MultiplayerKillEvent;
class MultiplayerPlayerInfoLabel;
class MultiplayerPlayerInfoState;
class PlayerInfoState;
class Rectangle;
struct SpectateTransitionInfo;

/// Who plays, and how well: those who are still in the match first. A spectator finds in it whom to watch next.
class MultiplayerPlayerList : public GamePanel
{
public:
    /// From one row to the next, while there is room, and where there is none.
    float Spacing = 0, LeastSpacing = 0;
    /// Below the last one.
    float PaddingBottom = 0;
    Ref<Object> PlayerInfoLabelTemplate;
    /// Heads the column of kills.
    Ref<Label> KillLabel;
    /// Where it stands while there are buttons for thumbs at the right.
    Vector2 PlaceBesideButtons;
    /// What else wants to be seen there, at the top and at the left.
    std::vector<Ref<Rectangle>> KeepsBelow;
    Ref<Rectangle> KeepsRightOf;
    /// What is said, everywhere.
    Ref<Rectangle> KeepsAbove;
    /// Where the first row stands.
    Ref<Rectangle> LabelAnchor;

    static void Describe(TypeOf<MultiplayerPlayerList>& type);

    /// Kills are then shown beside their victims, and not in the corner.
    void Show();
    void Hide() override;
    void ToggleVisibility();
    bool IsVisible() const { return Self().IsActiveSelf(); }
    /// In the order in which they are shown.
    const std::vector<Ref<MultiplayerPlayerInfoLabel>>& GetLabels() const { return _labelList; }

    // Whom to watch, among those who are still in the match: by their ids, or empty for nobody.
    int GetNumAlivePlayers() const;
    std::string GetTopAlivePlayer() const { return GetPlayerAt(0); }
    std::string GetBottomAlivePlayer() const { return GetPlayerAt(GetNumAlivePlayers() - 1); }
    /// After the last comes the first, and before the first the last.
    std::string GetNextAlivePlayer(const std::string& currentlySpectatingID) const;
    std::string GetPreviousAlivePlayer(const std::string& currentlySpectatingID) const;
    std::string GetPlayerAt(int index) const;

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void listen();
    void stopListening();
    void onKillReceived(MultiplayerKillEvent* killEvent);
    void onRecordChanged(PlayerInfoState*) { refresh(); }
    void onSpectatedChanged(const SpectateTransitionInfo&) { refresh(); }
    void refresh();
    /// One that is new gets a row.
    MultiplayerPlayerInfoLabel& rowOf(MultiplayerPlayerInfoState& player);
    void arrange();
    /// Returns the room for each row.
    float takePlace();
    /// Below zero for none.
    int indexOf(const std::string& playFabID) const;

    std::vector<Ref<MultiplayerPlayerInfoLabel>> _labelList;
    Vector2 _place;
    float _spacing = 0;
    bool _hasAddedEventListeners = false;
    /// Until then rows stand at once where they belong; later they slide there.
    bool _hasDoneShowRefresh = false;
};

} // namespace tarnwick
