#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"

namespace tarnwick
{

/// What all peers know about one player. Only the server writes it. Changes are announced on the event bus.
class MultiplayerPlayerInfoState : public EntityEventListener<PlayerInfoState>
{
public:
    using NameCallback = std::function<void(const std::string&)>;

    /// Passes the filtered display name to the callback, either immediately or when it has been filtered.
    void GetOrPrepareSafeDisplayName(NameCallback onSafeDisplayNameReceived);
    /// Empty until somebody has requested the name.
    const std::string& SafeDisplayName() const { return _safeDisplayName; }
    /// False for players who left before the match started.
    bool ShouldBeVisibleToPlayers() const;
    /// Sort order for lists: higher team indices come first.
    static int CompareByTeamIndex(const MultiplayerPlayerInfoState& a, const MultiplayerPlayerInfoState& b);

    void Attached() override;
    void Detached() override;
    void SimulateOwner() override;

private:
    void onPlayFabIDChanged();
    void onDisplayNameChanged();
    void onSafeDisplayNamePrepared(const std::string& name);
    void onIsDisconnectedChanged();
    void onTimeStartedSelectingUpgradesChanged();

    std::string _safeDisplayName;
    bool _isSafeDisplayNameBeingPrepared = false;
    std::vector<NameCallback> _onSafeDisplayNamePrepared;
};

} // namespace tarnwick
