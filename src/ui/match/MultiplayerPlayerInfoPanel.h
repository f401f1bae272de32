#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class GridLayout;
class Label;
class MultiplayerPlayerInfoState;
class PlayerInfoState;

/// One player in the MultiplayerPlayerInfoPanel. It is removed together with the player's record.
class MultiplayerPlayerInfoItem : public Component
{
public:
    Ref<Label> Username, Ping;

    static void Describe(TypeOf<MultiplayerPlayerInfoItem>& type);

    void SubscribeToState(PlayerInfoState& state);
    void UpdateUsername();
    void UpdatePing();
    void OnDestroyed() override;

private:
    void onDetached(PlayerInfoState* state);
    void forget();

    /// Cleared before the record is destroyed.
    PlayerInfoState* _multiplayerPlayerInfoState = nullptr;
};

/// A grid of players' names and pings.
class MultiplayerPlayerInfoPanel : public Component
{
public:
    Ref<Object> PlayerInfoItemTemplate;
    Ref<GridLayout> PlayerGridLayoutGroup;

    static void Describe(TypeOf<MultiplayerPlayerInfoPanel>& type);

    void OnStarted() override;

private:
    void onAttached(PlayerInfoState* state);
};

} // namespace tarnwick
