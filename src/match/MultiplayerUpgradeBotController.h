#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class UpgradeStation;

/// The numeric values are sent over the network.
enum class MultiplayerUpgradeBotGrabState : int
{
    None,
    HasGrabbedPlayer,
    HasReleasedPlayer,
    HasReleasedPlayerWithWelding
};

/// Synchronises which player an UpgradeStation is holding in a co-op game. The server decides, and the other peers make
/// their own station do the same.
class MultiplayerUpgradeBotController : public EntityEventListener<MultiplayerUpgradeBotState>
{
public:
    MultiplayerUpgradeBotGrabState GetGrabState() const;
    /// False while it is detached.
    bool HasAnyGrabbedPlayer() const { return GetGrabState() == MultiplayerUpgradeBotGrabState::HasGrabbedPlayer; }
    bool HasGrabbedPlayer(const FirstPersonMover& grabbedPlayer) const;

    // For the server.
    void OnServerGrabbedPlayer(const FirstPersonMover& player);
    void ServerReleaseGrabbedPlayer(bool useWelding);

    void Attached() override;
    void OnDestroyed() override;

private:
    void refreshStation();
    void tryGrab();
    void onGrabStateChanged();
    void onCharacterKilled(Character* killed);
    void onPlayerDisconnected(const std::string& playFabID);

    Ref<UpgradeStation> _targetUpgradeStation;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
