#include "upgrades/UpgradeStation.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/FireManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/TweenMover.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Label.h"
#include "flow/ArenaLiftManager.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/WorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "match/MultiplayerUpgradeBotController.h"
#include "modes/ArenaCoopManager.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/EnergySource.h"
#include "upgrades/RepairIncinerator.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// The tutorials for players who buy something for the first time, in the order in which they are shown.
struct UpgradeTutorial
{
    UpgradeType Kind;
    bool (SettingsManager::*HasSeen)() const;
    void (SettingsManager::*MarkSeen)();
    Ref<TutorialOverlay> GameUIRoot::*Overlay;
};
const UpgradeTutorial upgradeTutorials[] = {
    {UpgradeType::BowUnlock, &SettingsManager::HasSeenTutorialOverlayBow, &SettingsManager::MarkTutorialOverlayBowSeen,
     &GameUIRoot::TutorialOverlayBow},
    {UpgradeType::Jetpack, &SettingsManager::HasSeenJetpackTutorial, &SettingsManager::MarkTutorialOverlayJetpackSeen,
     &GameUIRoot::TutorialOverlayJetpack},
    {UpgradeType::KickUnlock, &SettingsManager::HasSeenKickTutorial, &SettingsManager::MarkTutorialOverlayKickSeen,
     &GameUIRoot::TutorialOverlayKick},
    {UpgradeType::Hammer, &SettingsManager::HasSeenHammerTutorial, &SettingsManager::MarkTutorialOverlayHammerSeen,
     &GameUIRoot::TutorialOverlayHammer},
    {UpgradeType::FlameBreath, &SettingsManager::HasSeenFlameBreathTutorial,
     &SettingsManager::MarkTutorialOverlayFlameBreathSeen, &GameUIRoot::TutorialOverlayFlameBreath},
    {UpgradeType::AimTime, &SettingsManager::HasSeenAimTimeTutorial, &SettingsManager::MarkTutorialOverlayAimTimeSeen,
     &GameUIRoot::TutorialOverlayAimTime},
};
} // namespace

void UpgradeStation::Describe(TypeOf<UpgradeStation>& type)
{
    type.Field("MultiplayerID", &UpgradeStation::MultiplayerID);
    type.Field("IsArmorOnly", &UpgradeStation::IsArmorOnly);
    type.Field("PressETarget", &UpgradeStation::PressETarget);
    type.Field("MaxActivationDistance", &UpgradeStation::MaxActivationDistance);
    type.Field("RobotAnimator", &UpgradeStation::RobotAnimator);
    type.Field("RobotSpine", &UpgradeStation::RobotSpine);
    type.Field("FacePlayerHash", &UpgradeStation::FacePlayerHash);
    type.Field("FaceForwardHash", &UpgradeStation::FaceForwardHash);
    type.Field("PlayerHandParent", &UpgradeStation::PlayerHandParent);
    type.Field("MoveToHandTime", &UpgradeStation::MoveToHandTime).AtLeast(0.01);
    type.Field("UpgradeCamera", &UpgradeStation::UpgradeCamera);
    type.Field("CameraMoveTime_Grab", &UpgradeStation::CameraMoveTime_Grab).AtLeast(0.01);
    type.Field("CameraMoveTime_Release", &UpgradeStation::CameraMoveTime_Release);
    type.Field("CameraMoveTime_ReleaseAfterUpgrade", &UpgradeStation::CameraMoveTime_ReleaseAfterUpgrade);
    type.Field("CameraMoveTime_Clone", &UpgradeStation::CameraMoveTime_Clone);
    type.Field("UpgradeLabel", &UpgradeStation::UpgradeLabel);
    type.Field("WaitBetweenGrabs", &UpgradeStation::WaitBetweenGrabs);
    type.Field("EnergyFillRateWhileInHands", &UpgradeStation::EnergyFillRateWhileInHands);
    type.Field("RepairCloneTargetLocation", &UpgradeStation::RepairCloneTargetLocation);
    type.Field("RepairIncinerator", &UpgradeStation::RepairIncinerator);
    type.Field("UpgradePressETemplate", &UpgradeStation::UpgradePressETemplate);
    type.Method("ReparentPlayerCamera", &UpgradeStation::ReparentPlayerCamera).ClipsMayCall();
    type.Method("ReleasePlayerAfterUpgrade", &UpgradeStation::ReleasePlayerAfterUpgrade).ClipsMayCall();
    type.Method("ReleasePlayerAfterClone", &UpgradeStation::ReleasePlayerAfterClone).ClipsMayCall();
    type.Method("RepairStartFlameKilling", &UpgradeStation::RepairStartFlameKilling).ClipsMayCall();
    type.Method("RepairStopFlameKilling", &UpgradeStation::RepairStopFlameKilling).ClipsMayCall();
    type.Method("RepairDropAndKillPlayer", &UpgradeStation::RepairDropAndKillPlayer).ClipsMayCall();
    type.Method("RepairCreateAndSwitchToCloneCamera", &UpgradeStation::RepairCreateAndSwitchToCloneCamera)
        .ClipsMayCall();
    type.Method("RepairCompleted", &UpgradeStation::RepairCompleted).ClipsMayCall();
}

void UpgradeStation::OnStarted()
{
    if (GameUIRoot* root = GameUIRoot::Instance(); root && UpgradePressETemplate)
    {
        _myUpgradePressE = App::Current().World.Instantiate(*UpgradePressETemplate, Placement(root->Self()));
        _myUpgradePressE->MakeFirst();
        _myUpgradePressE->SetActive(false);
    }
    if (GameModeManager::IsInLevelEditor())
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (Event<> name : {GlobalEvents::AvailableSkillPointsChanged, GlobalEvents::MultiplayerSkillPointsUpdated,
                         GlobalEvents::UILanguageChanged})
        events.AddEventListener(name, this, &UpgradeStation::refreshUpgradeRobot);
    if (IsArmorOnly)
        for (Event<> name : {GlobalEvents::ArenaLiftArrivedAtArena, GlobalEvents::SectionMadeVisible})
            events.AddEventListener(name, this, &UpgradeStation::refreshUpgradeRobot);
    events.AddEventListener(GlobalEvents::GameRestarted, this, &UpgradeStation::onGameRestarted);
    events.AddEventListener(GlobalEvents::UpgradeCompleted, this, &UpgradeStation::onUpgradeCompleted);
    events.AddEventListener(GlobalEvents::UpgradeUIClosed, this, &UpgradeStation::onUpgradeUIClosed);
    events.AddEventListener(GlobalEvents::PlayerPressUseKey, this, &UpgradeStation::onPlayerPressUseKey);
    events.AddEventListener(GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged,
                            Callback<>(*this, [this] { _playUpgradeAnimationOnUIClosed = true; }));
    refreshUpgradeRobot();
}

void UpgradeStation::OnEnabled()
{
    if (HasStarted())
        refreshUpgradeRobot();
}

void UpgradeStation::OnDisabled() { showPrompt(false); }

void UpgradeStation::OnDestroyed()
{
    if (_myUpgradePressE)
        _myUpgradePressE->Destroy();
}

void UpgradeStation::onGameRestarted()
{
    _playUpgradeAnimationOnUIClosed = _playCloneAnimationOnUIClosed = _playRepairAnimationOnUIClosed = false;
    _playRandomUpgradeSpeechOnUIClosed = _isHoldingPlayer = _isWaitingForScreen = _isRepairing = false;
    _tutorialsOnClose.clear();
    _playerBeingRepaired = nullptr;
    refreshUpgradeRobot();
}

void UpgradeStation::refreshUpgradeRobot()
{
    const bool hasUpgrades = GameModeManager::IsUpgradeBotUsed() &&
                             (IsArmorOnly || UpgradeManager::Instance()->HasAnyUpgradesAvailable(
                                                 MultiplayerLoginManager::Instance()->GetLocalPlayFabIDForUpgrades()));
    if (RobotAnimator && RobotAnimator->IsActiveAndEnabled())
        RobotAnimator->SetBool("HasUpgrades", hasUpgrades);
    if (!UpgradeLabel)
        return;
    const char* id = IsArmorOnly ? "Want Armor?" : hasUpgrades ? "Upgrade Available!" : "Go Fight!";
    UpgradeLabel->Text = _isHoldingPlayer ? std::string() : LocalizationManager::Instance()->GetTranslatedString(id);
}

// --- Who can be picked up ---

FirstPersonMover* UpgradeStation::GetGrabbedPlayer() const { return _grabbedPlayer; }

FirstPersonMover* UpgradeStation::GetPlayerBeingRepaired() const { return _playerBeingRepaired; }

bool UpgradeStation::HasLivingGrabbedPlayer() const { return _grabbedPlayer && _grabbedPlayer->IsAttachedAndAlive(); }

bool UpgradeStation::notActivatable() const
{
    const ArenaCoopManager* coop = ArenaCoopManager::Instance();
    const ArenaLiftManager* lift = ArenaLiftManager::Instance();
    return (GameFlowManager::Instance()->HasRoundStarted() && !IsArmorOnly && !GameModeManager::IsCoop()) ||
           !Self().IsActive() || GameModeManager::IsInLevelEditor() || !GameModeManager::IsUpgradeBotUsed() ||
           (coop && (coop->IsTooLateToGetUpgrades() || (!IsArmorOnly && lift && !lift->IsLiftWaitingBelow())));
}

float UpgradeStation::GetHorizontalActivationDistanceToPlayer(const FirstPersonMover& player) const
{
    return (PressETarget->Position() - player.Position()).Flat().Length();
}

bool UpgradeStation::getCanBeActivated(const FirstPersonMover& player) const
{
    const float distance = GetHorizontalActivationDistanceToPlayer(player);
    const InputManager* input = InputManager::Instance();
    if (_grabbedPlayer || _isHoldingPlayer || _isRepairing || distance >= MaxActivationDistance ||
        std::abs(PressETarget->Position().Y - player.Position().Y) >= MaxActivationDistance ||
        (input && input->IsCursorEnabled()) || Time().Now <= _lastPlayerReleaseTime + WaitBetweenGrabs)
        return false;
    return !GameModeManager::IsCoop() ||
           std::ranges::none_of(UpgradeManager::Instance()->CoopUpgradeStations,
                                [&](const UpgradeStation* other) {
                                    return other && other->Self().IsActive() &&
                                           other->GetHorizontalActivationDistanceToPlayer(player) < distance;
                                });
}

bool UpgradeStation::CanGrab(const FirstPersonMover& player) const
{
    return player.IsAlive() && !notActivatable() && getCanBeActivated(player);
}

void UpgradeStation::OnFrame()
{
    // Handles a player who dies in its hands from earlier injuries: no screen would open then, so none would close
    // either. In a match, the controller does this.
    if (_isHoldingPlayer && !_isRepairing && !_multiplayerController && !HasLivingGrabbedPlayer())
    {
        RobotSpine->RotateTo({}, FaceForwardHash);
        releasePlayerAndRestoreCamera(false);
    }
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    showPrompt(player && CanGrab(*player));
}

void UpgradeStation::showPrompt(bool isShown)
{
    if (!_myUpgradePressE || _myUpgradePressE->IsActiveSelf() == isShown)
        return;
    _myUpgradePressE->SetActive(isShown);
    if (!isShown)
        return;
    FollowWorldTransform& follower = *_myUpgradePressE->Find<FollowWorldTransform>();
    follower.TargetTransform = PressETarget;
    follower.OnLateFrame();
    _myUpgradePressE->Find<Animator>()->Play("Show");
}

void UpgradeStation::onPlayerPressUseKey(FirstPersonMover* player)
{
    if (player && !TheSession().IsClient() && CanGrab(*player))
        ActivateUpgradeStation(*player);
}

// --- Picking up ---

void UpgradeStation::ActivateUpgradeStation(FirstPersonMover& player)
{
    _grabbedPlayer = player;
    _isHoldingPlayer = true;
    _playUpgradeAnimationOnUIClosed = false;
    if (isMultiplayerServer())
        _multiplayerController->OnServerGrabbedPlayer(player);
    if (player.IsMainPlayer())
    {
        _hasDisabledMainPlayerInputs = true;
        PhotoManager::Instance()->SetPhotoModeActivatable(false);
        if (GameUIRoot* root = GameUIRoot::Instance())
        {
            root->SetEscMenuDisabled(true);
            root->SetCursorEnabledLockedOn(true);
        }
    }
    player.PauseRotationSmoothing();
    player.StopJetpackingAndAimingBow();
    refreshUpgradeRobot();
    RobotAnimator->SetBool("GrabPlayer", true);
    const float angle = DeltaAngle(Self().Euler().Y, YawOf(player.Position() - Position()));
    RobotSpine->RotateTo({0, angle, 0}, FacePlayerHash, {this, &UpgradeStation::onRotationComplete});
    _isWaitingForScreen = !IsArmorOnly && !isMultiplayerServer();
    if (player.IsMainPlayer())
        DispatchEvent(GlobalEvents::PlayerGrabbedForUpgrade);
}

void UpgradeStation::onRotationComplete()
{
    if (!_isHoldingPlayer)
        return;
    RobotSpine->RotateTo({}, FaceForwardHash);
    if (!HasLivingGrabbedPlayer())
    {
        if (isMultiplayerServer())
            _multiplayerController->ServerReleaseGrabbedPlayer(false);
        return releasePlayerAndRestoreCamera(false);
    }
    FirstPersonMover& player = *_grabbedPlayer;
    player.Self().SetParent(PlayerHandParent);
    player.PlayGrabbedForUpgradeAnimation();
    player.StopJetpackingAndAimingBow();
    player.SetMovementSimulationDisabled(true);
    player.Self().Add<MoveLocalToZero>().StartMoving(MoveToHandTime);
    if (EnergySource* energy = player.GetEnergySource())
        energy->SetFillRateOverride(EnergyFillRateWhileInHands);
}

void UpgradeStation::ReparentPlayerCamera()
{
    if (!_grabbedPlayer || !_grabbedPlayer->IsMainPlayer())
        return;
    _grabbedPlayer->ReparentCamera(*UpgradeCamera, CameraMoveTime_Grab, true, {this, &UpgradeStation::onCameraMoved});
    _grabbedPlayer->PlayGrabbedForUpgradeCameraAnimation();
}

void UpgradeStation::onCameraMoved()
{
    if (!_grabbedPlayer)
        return;
    if (!IsArmorOnly)
        return UpgradeUI::OfScene()->Show();
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->UpgradeButtonClicked);
    _playUpgradeAnimationOnUIClosed = true;
    _upgradeReleaseAction = [this]
    {
        if (!_grabbedPlayer)
            return;
        ArmorManager::Instance()->AddArmorToPlayerData(); // for the player's next body
        ArmorManager::Instance()->ApplyArmorTo(*_grabbedPlayer, true);
    };
    DelegateScheduler::Instance()->Schedule(this, &UpgradeStation::finishChoosing,
                                            UpgradeManager::Instance()->CloseUIDelay);
}

// --- The player's choice ---

void UpgradeStation::onUpgradeCompleted(UpgradeDescription* upgrade)
{
    if (!_isHoldingPlayer) // it was bought at another station or in a cutscene
        return;
    if (dynamic_cast<CloneUpgrade*>(upgrade))
        _playCloneAnimationOnUIClosed = true;
    else if (dynamic_cast<RepairUpgrade*>(upgrade))
    {
        _playRepairAnimationOnUIClosed = true;
        // The repair is paid for. If the player leaves the game before getting the new body, they have it at the next
        // start.
        GameDataManager::Instance()->ClearPlayerDamageData();
    }
    else
        _playUpgradeAnimationOnUIClosed = true;
    if (ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::UpgradesAreRandom))
        _playRandomUpgradeSpeechOnUIClosed = true;
    const SettingsManager& settings = *SettingsManager::Instance();
    for (const UpgradeTutorial& tutorial : upgradeTutorials)
        if (tutorial.Kind == upgrade->UpgradeType && !(settings.*tutorial.HasSeen)())
            _tutorialsOnClose.insert(tutorial.Kind);
}

void UpgradeStation::onUpgradeUIClosed()
{
    if (std::exchange(_isWaitingForScreen, false))
        finishChoosing();
}

void UpgradeStation::finishChoosing()
{
    if (!GameModeManager::IsCoop() || !TheSession().IsClient() || !_grabbedPlayer || !_grabbedPlayer->IsMainPlayer())
        startReleasingPlayerWithUpgradeBotAnimation();
    else if (_multiplayerController && _multiplayerController->HasAnyGrabbedPlayer())
        ClientRequestsUpgradeBotRelease::Post(GlobalTargets::OnlyServer,
                                              std::exchange(_playUpgradeAnimationOnUIClosed, false));
}

// --- Releasing the player ---

void UpgradeStation::startReleasingPlayerWithUpgradeBotAnimation()
{
    _isWaitingForScreen = false;
    if (!_grabbedPlayer)
        return ReleasePlayerIfDisconnected();
    FirstPersonMover& player = *_grabbedPlayer;
    if (EnergySource* energy = player.GetEnergySource())
        energy->SetFillRateOverride({});
    if (GameUIRoot* root = GameUIRoot::Instance(); root && _hasDisabledMainPlayerInputs)
        root->SetCursorEnabledLockedOn(false);

    const bool welds = std::exchange(_playUpgradeAnimationOnUIClosed, false);
    if (std::exchange(_playCloneAnimationOnUIClosed, false))
    {
        turnToStation(player);
        player.RestoreCameraAnimation();
        player.MovePlayerCameraBack(CameraMoveTime_Clone);
        RobotAnimator->Play("MakeClone");
    }
    else if (std::exchange(_playRepairAnimationOnUIClosed, false))
    {
        _isRepairing = true;
        _playerBeingRepaired = player;
        player.MakeNotImmuneToDamage(HeldBy::UpgradeStation);
        _repairHadArmor = ArmorManager::Instance()->HasAnyArmor(&player);
        player.RestoreCameraAnimation();
        RobotAnimator->Play("PerformRepair");
    }
    else if (welds)
        RobotAnimator->Play("PerformUpgrade");
    else
    {
        turnToStation(player);
        releasePlayerAndRestoreCamera(false);
    }
}

/// Call this before the camera returns to the player. Behind a player who faces the room, it would be inside the
/// station.
void UpgradeStation::turnToStation(FirstPersonMover& player) const
{
    player.Self().SetEuler({0, Self().Euler().Y + 180, 0});
}

void UpgradeStation::ReleasePlayerAfterUpgrade()
{
    FirstPersonMover* player = _grabbedPlayer;
    if (!player)
        return ReleasePlayerIfDisconnected();
    turnToStation(*player);
    player->RollbackAsIfKicked();
    releasePlayerAndRestoreCamera(true);
    Vector3 place = Position() + Forward() * (player->Position() - Position()).Flat().Length();
    place.Y = player->Position().Y;
    player->Self().SetPosition(place);
}

void UpgradeStation::releasePlayerAndRestoreCamera(bool performedUpgrade)
{
    _lastPlayerReleaseTime = Time().Now;
    std::exchange(_upgradeReleaseAction, {})();
    if (_isRepairing)
        dropRemains();
    else if (_grabbedPlayer && !_grabbedPlayer->IsDetached())
        putDown(*_grabbedPlayer, performedUpgrade);
    RobotAnimator->SetBool("GrabPlayer", false);
    _isHoldingPlayer = _isWaitingForScreen = false;
    _grabbedPlayer = nullptr;
    refreshUpgradeRobot();
    if (std::exchange(_hasDisabledMainPlayerInputs, false))
    {
        if (GameUIRoot* root = GameUIRoot::Instance())
        {
            root->UpgradeUI->Hide();
            root->SetEscMenuDisabled(false);
            root->SetCursorEnabledLockedOn(false);
        }
        PhotoManager::Instance()->SetPhotoModeActivatable(true);
    }
    if (!_tutorialsOnClose.empty())
        Start(showTutorials(std::exchange(_tutorialsOnClose, {})));
    if (std::exchange(_playRandomUpgradeSpeechOnUIClosed, false))
        SpeechAudioManager::Instance()->PlaySequence("UpgradeBotSelectedUpgrade", true, 0);
    DispatchEvent(GlobalEvents::PlayerReleasedFromUpgradeGrip);
}

void UpgradeStation::putDown(FirstPersonMover& player, bool performedUpgrade)
{
    if (MoveLocalToZero* sliding = player.Find<MoveLocalToZero>())
        sliding->DestroyNow();
    player.ClearCameraLookAtTarget();
    player.MovePlayerCameraBack(performedUpgrade ? CameraMoveTime_ReleaseAfterUpgrade : CameraMoveTime_Release);
    if (player.IsAlive())
        player.RestoreCameraAnimation();
    if (player.Self().Parent() == PlayerHandParent.Get())
        player.Self().SetParent(nullptr);
    player.Self().SetEuler({0, player.Self().Euler().Y, 0});
    player.RefreshSizeUpgrades();
    player.StopGrabbedForUpgradeAnimation();
    player.ResumeRotationSmoothing();
    player.SetMovementSimulationDisabled(false);
}

Routine UpgradeStation::showTutorials(std::set<UpgradeType> bought)
{
    for (const UpgradeTutorial& tutorial : upgradeTutorials)
    {
        if (!bought.contains(tutorial.Kind))
            continue;
        SettingsManager& settings = *SettingsManager::Instance();
        (settings.*tutorial.MarkSeen)();
        co_await Seconds(1); // the game is paused while a tutorial is open, so this also waits for that
        if (GameUIRoot* root = GameUIRoot::Instance())
            (root->*tutorial.Overlay)->Show();
    }
}

// --- A repair ---

void UpgradeStation::RepairStartFlameKilling() { RepairIncinerator->StartIncinerating(); }

void UpgradeStation::RepairStopFlameKilling() { RepairIncinerator->StopIncincerating(); }

void UpgradeStation::RepairDropAndKillPlayer()
{
    if (!_playerBeingRepaired)
        return;
    // Whatever the flames have left burns up on the floor.
    const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(FireType::Lava);
    for (MechBodyPart* part : _playerBeingRepaired->GetAllBodyParts())
        part->TrySetOnFire(RepairIncinerator->Position(), fire, DamageSourceType::RepairFire);
    _playerBeingRepaired->Kill(nullptr, DamageSourceType::RepairFire, -1);
}

void UpgradeStation::dropRemains()
{
    if (_playerBeingRepaired)
        _playerBeingRepaired->Find<RigidBody>()->SetKinematic(false);
    for (int i = PlayerHandParent->ChildCount(); i-- > 0;)
        PlayerHandParent->Child(i).SetParent(WorldRoot::Root());
}

void UpgradeStation::RepairCompleted()
{
    RepairIncinerator->Disable();
    _isRepairing = false;
    _playerBeingRepaired = nullptr;
    refreshUpgradeRobot();
}

// --- Co-op ---

bool UpgradeStation::isMultiplayerServer() const { return _multiplayerController && TheSession().IsServer(); }

void UpgradeStation::SetMultiplayerController(MultiplayerUpgradeBotController* controller)
{
    _multiplayerController = controller;
}

void UpgradeStation::PerformUpgradeAndimationAndReleasePlayer()
{
    _playUpgradeAnimationOnUIClosed = true;
    startReleasingPlayerWithUpgradeBotAnimation();
}

void UpgradeStation::ReleasePlayerWithNoAnimation()
{
    _playUpgradeAnimationOnUIClosed = false; // a client sets this whenever its player buys something
    startReleasingPlayerWithUpgradeBotAnimation();
}

void UpgradeStation::ServerLetGo()
{
    if (!isMultiplayerServer() || !_isHoldingPlayer)
        return;
    _multiplayerController->ServerReleaseGrabbedPlayer(false);
    ReleasePlayerWithNoAnimation();
}

void UpgradeStation::ServerReleaseAnyGrabbedPlayer()
{
    if (_multiplayerController && _multiplayerController->HasAnyGrabbedPlayer())
        _multiplayerController->ServerReleaseGrabbedPlayer(false);
}

void UpgradeStation::ServerReleasePlayerOf(const Connection* sender, bool useWelding)
{
    if (sender && isMultiplayerServer() && _grabbedPlayer &&
        _grabbedPlayer->GetControllerConnectionServer() == sender && _multiplayerController->HasAnyGrabbedPlayer())
        _multiplayerController->ServerReleaseGrabbedPlayer(useWelding);
}

void UpgradeStation::ReleasePlayerIfDisconnected()
{
    if (_grabbedPlayer ? _grabbedPlayer->IsDetached() : _isHoldingPlayer)
        releasePlayerAndRestoreCamera(false);
}

// --- Animation events ---

void UpgradeRobotAnimator::Describe(TypeOf<UpgradeRobotAnimator>& type)
{
    type.Field("UpgradeStation", &UpgradeRobotAnimator::UpgradeStation);
    type.Method("ReparentPlayerCamera", &UpgradeRobotAnimator::ReparentPlayerCamera).ClipsMayCall();
    type.Method("StartWelding", &UpgradeRobotAnimator::StartWelding).ClipsMayCall();
    type.Method("StopWelding", &UpgradeRobotAnimator::StopWelding).ClipsMayCall();
    type.Method("ReleasePlayerAfterUpgrade", &UpgradeRobotAnimator::ReleasePlayerAfterUpgrade).ClipsMayCall();
    type.Method("ReleasePlayerAfterClone", &UpgradeRobotAnimator::ReleasePlayerAfterClone).ClipsMayCall();
    type.Method("RepairCreateRepairClone", &UpgradeRobotAnimator::RepairCreateRepairClone).ClipsMayCall();
    type.Method("RepairStartFlameKilling", &UpgradeRobotAnimator::RepairStartFlameKilling).ClipsMayCall();
    type.Method("StopFlameKilling", &UpgradeRobotAnimator::StopFlameKilling).ClipsMayCall();
    type.Method("RepairDropAndKillPlayer", &UpgradeRobotAnimator::RepairDropAndKillPlayer).ClipsMayCall();
    type.Method("RepairCreateAndSwitchToCloneCamera", &UpgradeRobotAnimator::RepairCreateAndSwitchToCloneCamera)
        .ClipsMayCall();
    type.Method("RepairSayRepairCompleted", &UpgradeRobotAnimator::RepairSayRepairCompleted).ClipsMayCall();
}

void UpgradeRobotAnimator::ReparentPlayerCamera()
{
    if (UpgradeStation->HasLivingGrabbedPlayer())
        UpgradeStation->ReparentPlayerCamera();
}

void UpgradeRobotAnimator::StartWelding()
{
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->Welding, Position());
}

void UpgradeRobotAnimator::RepairCreateRepairClone() { CloneManager::Instance()->CreateRepairClone(); }

void UpgradeRobotAnimator::RepairSayRepairCompleted()
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->AnnounceRepairComplete);
    UpgradeStation->RepairCompleted();
}

} // namespace tarnwick
