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

/// The robot of the upgrade room. It picks the player up when he asks for it, and holds him while he chooses. Then it
/// welds, makes a clone, burns a damaged body and has a new one brought, or just puts him down; the events of its clips
/// (see UpgradeRobotAnimator) say when.
///
/// In a co-op game the server decides whom it holds, and its controller tells the others.
class UpgradeStation : public Component
{
public:
    /// Among those of a co-op game.
    int MultiplayerID = 0;
    /// It offers no choice: whom it holds gets armour.
    bool IsArmorOnly = false;
    /// Where the prompt is, and how near to that a robot must be: across, and in height.
    Ref<Object> PressETarget;
    float MaxActivationDistance = 0;
    Ref<Animator> RobotAnimator;
    Ref<TweenMover> RobotSpine;
    TweenHash FacePlayerHash, FaceForwardHash;
    Ref<Object> PlayerHandParent;
    float MoveToHandTime = 0;
    /// Carries the player's camera meanwhile.
    Ref<Object> UpgradeCamera;
    float CameraMoveTime_Grab = 0, CameraMoveTime_Release = 0, CameraMoveTime_ReleaseAfterUpgrade = 0,
          CameraMoveTime_Clone = 0;
    Ref<Label> UpgradeLabel;
    float WaitBetweenGrabs = 0;
    float EnergyFillRateWhileInHands = 0;
    /// Where the new body lands.
    Ref<Object> RepairCloneTargetLocation;
    Ref<tarnwick::RepairIncinerator> RepairIncinerator;
    Ref<Object> UpgradePressETemplate;

    static void Describe(TypeOf<UpgradeStation>& type);

    /// Picks that robot up.
    void ActivateUpgradeStation(FirstPersonMover& player);
    FirstPersonMover* GetGrabbedPlayer() const;
    bool HasLivingGrabbedPlayer() const;
    bool HasForceUpgrade() const { return IsArmorOnly; }
    /// Whether the use key would do it now.
    bool CanGrab(const FirstPersonMover& player) const;
    float GetHorizontalActivationDistanceToPlayer(const FirstPersonMover& player) const;

    // A repair. The death that is a part of it is no defeat.
    bool IsRepairInProgress() const { return _isRepairing; }
    FirstPersonMover* GetPlayerBeingRepaired() const;
    /// The new body gets armour too.
    bool RepairHadArmor() const { return _repairHadArmor; }
    void UnsetRepairHadArmor() { _repairHadArmor = false; }

    // For its clips.
    void ReparentPlayerCamera();
    void ReleasePlayerAfterUpgrade();
    void ReleasePlayerAfterClone() { ReleasePlayerAfterUpgrade(); }
    void RepairStartFlameKilling();
    void RepairStopFlameKilling();
    void RepairDropAndKillPlayer();
    void RepairCreateAndSwitchToCloneCamera() { releasePlayerAndRestoreCamera(true); }
    void RepairCompleted();

    // For its controller in a co-op game.
    void SetMultiplayerController(MultiplayerUpgradeBotController* controller);
    void PerformUpgradeAndimationAndReleasePlayer();
    void ReleasePlayerWithNoAnimation() { startReleasingPlayerWithUpgradeBotAnimation(); }
    void ServerReleaseAnyGrabbedPlayer();
    /// A client asks for it: nothing happens unless the robot in the hand is his own.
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
    /// What he has bought and has never been shown how to use.
    std::set<UpgradeType> _tutorialsOnClose;
    bool _isHoldingPlayer = false;
    bool _isWaitingForScreen = false;
    double _lastPlayerReleaseTime = 0;
    Ref<FirstPersonMover> _grabbedPlayer, _playerBeingRepaired;
    /// Longer than the burnt body may be there.
    bool _isRepairing = false;
    bool _repairHadArmor = false;
    Ref<Object> _myUpgradePressE;
    Callback<> _upgradeReleaseAction;
    Ref<MultiplayerUpgradeBotController> _multiplayerController;
    bool _hasDisabledMainPlayerInputs = false;
};

/// On the station's animated model: hears the events of its clips.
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
