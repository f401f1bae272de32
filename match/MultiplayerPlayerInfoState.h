#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"

namespace tarnwick
{

/// What all peers know of one player. The server alone writes it; every change is told over the event bus.
class MultiplayerPlayerInfoState : public EntityEventListener<PlayerInfoState>
{
public:
    using NameCallback = std::function<void(const std::string&)>;

    /// Hands over the name as it may be shown, at once or when it has been filtered.
    void GetOrPrepareSafeDisplayName(NameCallback onSafeDisplayNameReceived);
    /// Empty until somebody has asked for it.
    const std::string& SafeDisplayName() const { return _safeDisplayName; }
    /// Whoever left before the match had begun was never in it.
    bool ShouldBeVisibleToPlayers() const;
    /// An order for lists: higher team indices come first.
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
