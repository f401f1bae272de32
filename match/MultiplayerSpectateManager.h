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

/// Why a spectator sees somebody else now.
enum class SpectateTransitionType
{
    None,
    Nearest,
    Previous,
    Next
};

/// Tells of a spectator who watches somebody else.
struct SpectateTransitionInfo
{
    tarnwick::SpectateTransitionType SpectateTransitionType = tarnwick::SpectateTransitionType::None;
    /// Empty for a spectator who flies by himself.
    std::string NextPlayFabID;
};

/// Lets a player who is out watch the others: through the camera of one of them, or flying about. Whoever beats the one
/// who is watched is watched next. It ends when he is in a robot again.
class MultiplayerSpectateManager : public Singleton<MultiplayerSpectateManager>
{
public:
    std::vector<Key> KeysToTriggerFreeFlyMode{Key::W, Key::A, Key::S, Key::D};
    /// They choose a place in the list of players.
    std::vector<std::pair<Key, int>> KeyCodesToArrayIndices{
        {Key::Digit1, 0}, {Key::Digit2, 1}, {Key::Digit3, 2}, {Key::Digit4, 3}, {Key::Digit5, 4},
        {Key::Digit6, 5}, {Key::Digit7, 6}, {Key::Digit8, 7}, {Key::Digit9, 8}, {Key::Digit0, 9}};

    /// He sees the one who has beaten him, else whoever is nearest.
    void EnterSpectatorMode();
    void ExitSpectatorMode();
    bool IsInMultiplayerSpectatorMode() const { return _isInMultiplayerSpectatorMode; }
    /// The watched player's id; empty for nobody. Of one whom nobody could take the place of it stays.
    const std::string& GetCurrentlySpectatingCharacter() const { return _currentlySpectatingPlayFabID; }
    void SpectatePlayerIfNotNull(const std::string& playFabIdToSpectate);
    /// On the server: takes an administrator out of the match, so that he can watch it.
    void StartSpectatingForAdmin(const std::string& playfabID);
    bool IsSpectatingAdmin(const std::string& playFabID) const;
    /// Flies the camera of one who watches nobody. Made when it is first needed.
    FlyingCameraController& GetCameraController();

    void OnStarted() override;
    void OnFrame() override;

private:
    /// Or the nearest player, when that one is in no living robot; or nobody.
    void spectatePlayer(const std::string& nextPlayFabIDToSpectate, SpectateTransitionType transitionType);
    void seeThrough(Character& player, Camera* before, SpectateTransitionInfo& change);
    void flyFrom(const Camera* before);
    void switchToFreeFlySpectate();
    void announce(const SpectateTransitionInfo& change);
    void takeCameraToRig();
    void readKeys();
    /// Whether that was what the player wanted.
    bool readThumbs();
    std::string beside(const std::string& watched, bool isNext) const;
    bool readListKeys();

    void onCharacterAdded(Character* character);
    void onControlGained();
    void onCharacterKilled(Character* character);
    void onKillReceived(MultiplayerKillEvent* killEvent);
    void onPlayersChanged();

    Ref<FlyingCameraController> _cameraController;
    bool _isInMultiplayerSpectatorMode = false;
    /// On its way to a player's robot; keys wait until it is there.
    Ref<PlayerCameraMover> _cameraInTransfer;
    std::string _ourPlayFabID, _lastKillerPlayFabID, _currentlySpectatingPlayFabID;
    std::vector<std::string> _spectatingAdminPlayfabIDs;
};

} // namespace tarnwick
