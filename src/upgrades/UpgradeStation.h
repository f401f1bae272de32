#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/Callback.h"
#include "engine/world/RefValue.h"
#include <set>

namespace tarnwick
{

class Animator;
class Connection;
class FirstPersonMover;
class Label;
class MultiplayerUpgradeBotController;
class RepairIncinerator;
class TweenMover;
class UpgradeDescription;
enum class UpgradeType : int;

/// The robot of the upgrade room. It picks players up when they press the use key, and holds them while they choose. It
/// then welds, makes a clone, burns a damaged body and has it replaced, or simply puts the player down. The events of
/// its animations control the timing (see UpgradeRobotAnimator).
///
/// In a co-op game, the server decides which player it holds, and its controller tells the clients.
class UpgradeStation : public Component
{
public:
    /// Its number among the stations of a co-op game.
    int MultiplayerID = 0;
    /// Offers no choice, but gives armour to anyone it holds.
    bool IsArmorOnly = false;
    /// The position of the prompt, and the maximum distance of a robot from it, both horizontally and vertically.
    Ref<Object> PressETarget;
    float MaxActivationDistance = 0;
    Ref<Animator> RobotAnimator;
    Ref<TweenMover> RobotSpine;
    TweenHash FacePlayerHash, FaceForwardHash;
    Ref<Object> PlayerHandParent;
    float MoveToHandTime = 0;
    /// Holds the player's camera in the meantime.
    Ref<Object> UpgradeCamera;
    float CameraMoveTime_Grab = 0, CameraMoveTime_Release = 0, CameraMoveTime_ReleaseAfterUpgrade = 0,
          CameraMoveTime_Clone = 0;
    Ref<Label> UpgradeLabel;
    float WaitBetweenGrabs = 0;
    float EnergyFillRateWhileInHands = 0;
    /// The place where the new body lands.
    Ref<Object> RepairCloneTargetLocation;
    Ref<tarnwick::RepairIncinerator> RepairIncinerator;
    Ref<Object> UpgradePressETemplate;

    static void Describe(TypeOf<UpgradeStation>& type);

    /// Picks that robot up.
    void ActivateUpgradeStation(FirstPersonMover& player);
    FirstPersonMover* GetGrabbedPlayer() const;
    bool HasLivingGrabbedPlayer() const;
    bool HasForceUpgrade() const { return IsArmorOnly; }
    /// True if pressing the use key would pick the player up now.
    bool CanGrab(const FirstPersonMover& player) const;
    float GetHorizontalActivationDistanceToPlayer(const FirstPersonMover& player) const;

    // Repair. The death during a repair does not count as a defeat.
    bool IsRepairInProgress() const { return _isRepairing; }
    FirstPersonMover* GetPlayerBeingRepaired() const;
    /// True if the new body also gets armour.
    bool RepairHadArmor() const { return _repairHadArmor; }
    void UnsetRepairHadArmor() { _repairHadArmor = false; }

    // Called by its animations.
    void ReparentPlayerCamera();
    void ReleasePlayerAfterUpgrade();
    void ReleasePlayerAfterClone() { ReleasePlayerAfterUpgrade(); }
    void RepairStartFlameKilling();
    void RepairStopFlameKilling();
    void RepairDropAndKillPlayer();
    void RepairCreateAndSwitchToCloneCamera() { releasePlayerAndRestoreCamera(true); }
    void RepairCompleted();

    // Called by its controller in a co-op game.
    void SetMultiplayerController(MultiplayerUpgradeBotController* controller);
    void PerformUpgradeAndimationAndReleasePlayer();
    void ReleasePlayerWithNoAnimation();
    /// On the server. Puts the player down at once, even in the middle of an animation.
    void ServerLetGo();
    void ServerReleaseAnyGrabbedPlayer();
    /// Called at the request of a client. Does nothing unless the robot being held belongs to that client.
    void ServerReleasePlayerOf(const Connection* sender, bool useWelding);
    void ReleasePlayerIfDisconnected();

    void OnStarted() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    bool isMultiplayerServer() const;
    bool notActivatable() const;
    bool getCanBeActivated(const FirstPersonMover& player) const;
    void refreshUpgradeRobot();
    void showPrompt(bool isShown);
    void onPlayerPressUseKey(FirstPersonMover* player);
    void onRotationComplete();
    void onCameraMoved();
    void onUpgradeCompleted(UpgradeDescription* upgrade);
    void onUpgradeUIClosed();
    void finishChoosing();
    void onGameRestarted();
    void startReleasingPlayerWithUpgradeBotAnimation();
    void releasePlayerAndRestoreCamera(bool performedUpgrade);
    void putDown(FirstPersonMover& player, bool performedUpgrade);
    void turnToStation(FirstPersonMover& player) const;
    void dropRemains();
    Routine showTutorials(std::set<UpgradeType> bought);

    bool _playUpgradeAnimationOnUIClosed = false, _playCloneAnimationOnUIClosed = false,
         _playRepairAnimationOnUIClosed = false, _playRandomUpgradeSpeechOnUIClosed = false;
    /// Upgrades that the player has bought and whose tutorials they have not seen.
    std::set<UpgradeType> _tutorialsOnClose;
    bool _isHoldingPlayer = false;
    bool _isWaitingForScreen = false;
    double _lastPlayerReleaseTime = 0;
    Ref<FirstPersonMover> _grabbedPlayer, _playerBeingRepaired;
    /// Remains true even after the burnt body has been removed.
    bool _isRepairing = false;
    bool _repairHadArmor = false;
    Ref<Object> _myUpgradePressE;
    Callback<> _upgradeReleaseAction;
    Ref<MultiplayerUpgradeBotController> _multiplayerController;
    bool _hasDisabledMainPlayerInputs = false;
};

/// On the animated model of the station. Receives the events of its animations.
class UpgradeRobotAnimator : public Component
{
public:
    Ref<tarnwick::UpgradeStation> UpgradeStation;

    static void Describe(TypeOf<UpgradeRobotAnimator>& type);

    void ReparentPlayerCamera();
    void StartWelding();
    void StopWelding() {}
    void ReleasePlayerAfterUpgrade() { UpgradeStation->ReleasePlayerAfterUpgrade(); }
    void ReleasePlayerAfterClone() { UpgradeStation->ReleasePlayerAfterClone(); }
    void RepairCreateRepairClone();
    void RepairStartFlameKilling() { UpgradeStation->RepairStartFlameKilling(); }
    void StopFlameKilling() { UpgradeStation->RepairStopFlameKilling(); }
    void RepairDropAndKillPlayer() { UpgradeStation->RepairDropAndKillPlayer(); }
    void RepairCreateAndSwitchToCloneCamera() { UpgradeStation->RepairCreateAndSwitchToCloneCamera(); }
    void RepairSayRepairCompleted();
};

} // namespace tarnwick
