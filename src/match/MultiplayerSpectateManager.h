#pragma once
#include "core/foundation/Singleton.h"
#include "engine/input/Keys.h"

namespace tarnwick
{

class Camera;
class Character;
class FlyingCameraController;
class MultiplayerKillEvent;
class PlayerCameraMover;

/// Why the spectator switched to another player.
enum class SpectateTransitionType
{
    None,
    Nearest,
    Previous,
    Next
};

/// The argument of "CurrentlySpectatingPlayerChanged".
struct SpectateTransitionInfo
{
    tarnwick::SpectateTransitionType SpectateTransitionType = tarnwick::SpectateTransitionType::None;
    /// Empty if the spectator flies freely.
    std::string NextPlayFabID;
};

/// Lets an eliminated player watch the others, through the camera of one of them or by flying around. When the watched
/// player is killed, the view switches to the killer. Spectating ends when the player has a robot again.
class MultiplayerSpectateManager : public Singleton<MultiplayerSpectateManager>
{
public:
    // Both are keys of American keyboards. On others, the keys in the same places count.
    std::vector<Key> KeysToTriggerFreeFlyMode{Key::W, Key::A, Key::S, Key::D};
    /// These select a position in the player list.
    std::vector<std::pair<Key, int>> KeyCodesToArrayIndices{
        {Key::Digit1, 0}, {Key::Digit2, 1}, {Key::Digit3, 2}, {Key::Digit4, 3}, {Key::Digit5, 4},
        {Key::Digit6, 5}, {Key::Digit7, 6}, {Key::Digit8, 7}, {Key::Digit9, 8}, {Key::Digit0, 9}};

    /// First shows the player who killed this one, or otherwise the nearest player.
    void EnterSpectatorMode();
    void ExitSpectatorMode();
    bool IsInMultiplayerSpectatorMode() const { return _isInMultiplayerSpectatorMode; }
    /// The id of the watched player; empty if there is none. If the watched player is gone and nobody can replace them,
    /// the id stays.
    const std::string& GetCurrentlySpectatingCharacter() const { return _currentlySpectatingPlayFabID; }
    void SpectatePlayerIfNotNull(const std::string& playFabIdToSpectate);
    /// For the server. Takes an administrator out of the match so that they can watch it.
    void StartSpectatingForAdmin(const std::string& playfabID);
    bool IsSpectatingAdmin(const std::string& playFabID) const;
    /// Controls the camera of a spectator who follows nobody. Created on demand.
    FlyingCameraController& GetCameraController();

    void OnStarted() override;
    void OnFrame() override;

private:
    /// If that player has no living robot, shows the nearest player instead, or nobody.
    void spectatePlayer(const std::string& nextPlayFabIDToSpectate, SpectateTransitionType transitionType);
    void seeThrough(Character& player, Camera* before, SpectateTransitionInfo& change);
    void flyFrom(const Camera* before);
    void switchToFreeFlySpectate();
    void announce(const SpectateTransitionInfo& change);
    void takeCameraToRig();
    void readKeys();
    /// Returns true if the player pressed one of these buttons.
    bool readThumbs();
    std::string beside(const std::string& watched, bool isNext) const;
    std::string bestLivingPlayer() const;
    bool readListKeys();

    void onCharacterAdded(Character* character);
    void onControlGained();
    void onCharacterKilled(Character* character);
    void onKillReceived(MultiplayerKillEvent* killEvent);
    void onPlayersChanged();

    Ref<FlyingCameraController> _cameraController;
    bool _isInMultiplayerSpectatorMode = false;
    /// The camera while it moves to a player's robot. Keys are ignored until it has arrived.
    Ref<PlayerCameraMover> _cameraInTransfer;
    std::string _ourPlayFabID, _lastKillerPlayFabID, _currentlySpectatingPlayFabID;
    /// A watched player whose death has been reported, but whose robot still stands here.
    std::string _fallingPlayFabID;
    std::vector<std::string> _spectatingAdminPlayfabIDs;
};

} // namespace tarnwick
