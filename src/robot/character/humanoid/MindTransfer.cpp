#include "robot/character/humanoid/MindTransfer.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/render/ParticleSystem.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerCameraMover.h"
#include "robot/character/PlayerInputController.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "ui/GameUIRoot.h"
#include "ui/story/Chapter4BluescreenMessageUI.h"
#include "upgrades/UpgradeCollection.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
/// A mind that is being transferred. Either body can be destroyed before it arrives.
struct MindFlight
{
    Ref<FirstPersonMover> From, To;
    /// Activates whatever waits for the player along the way.
    Ref<Object> Activator;
    bool WakesOldBody = false;

    /// Time has almost stood still during the transfer. Anything that waits for the player at the destination has not
    /// detected them yet, so keep the activator for two more ticks.
    void RetireActivator() const
    {
        for (ParticleSystem* sparks : Activator->AllBelow<ParticleSystem>())
            sparks->Stop();
        PlayerCameraManager& cameras = *PlayerCameraManager::Instance();
        cameras.After(2 * Time().Step,
                      [&cameras, activator = Activator]
                      {
                          if (!activator) // it was destroyed together with the body
                              return;
                          activator->SetParent(nullptr);
                          activator->SetPosition({0, -1000, 0});
                          cameras.ConsciousnessTransferTriggerActivatorPool.DestroyObject(*activator);
                      });
    }

    void Fly() const
    {
        TimeManager::Instance()->SetTimeScaleForSeconds(0.02f, 1);
        PlayerCameraMover* camera = To ? To->GetCameraMover() : Found<PlayerCameraMover>();
        const PlayerCameraMover* start = From ? From->GetCameraMover() : Found<PlayerCameraMover>();
        if (camera && start)
            camera->FlyFrom(*start, [flight = *this] { flight.Arrive(); });
        else
            Arrive();
    }

    void Arrive() const
    {
        if (From && From->IsAlive() && WakesOldBody)
            From->EnableAI();
        if (To)
            To->OnMindTransferFinished();
        if (Activator)
            RetireActivator();
        if (From)
            From->ResumeRotationSmoothing();
        DispatchEvent(GlobalEvents::ConsciousnessTransferComplete);
    }
};

bool isStillBeingBuilt(const FirstPersonMover& robot)
{
    const Object* props = robot.HasCharacterModel() ? robot.GetCharacterModel()->ConstructionProps.Get() : nullptr;
    return props && !props->IsDoomed();
}
} // namespace

// --- Reasons to leave ---

void MindTransfer::Execute(const CommandStep& step)
{
    if (!step.IsFirstExecution || !step.Input.TransferConsciousnessDown || !GameModeManager::IsStoryChapter3() ||
        !_robot.IsAlive() || !_robot.IsMainPlayer() || hasCameraLookAtTarget())
        return;
    auto* ally = dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly());
    if (ally && ally->IsAlive() && ally->IsAIEnabled())
        TransferTo(*ally);
}

void MindTransfer::OnDeath(Character* killer)
{
    if (CutSceneManager::Instance()->ShouldGameIgnoreCharactersDying())
        return;
    if (GameModeManager::ConsciousnessTransferToKillerEnabled() &&
        PlayerAllyManager::Instance()->IsStoryModeAlly(_robot))
        return moveSecondHumanOn(killer);
    const UpgradeStation* station = UpgradeManager::Instance()->UpgradeStation;
    if (hasEverHadLocalControl() && _robot.IsMainPlayer() && !_robot.IsAIControlled() && cameraHolder() &&
        !(station && station->IsRepairInProgress()))
        movePlayerOn(killer);
}

FirstPersonMover* MindTransfer::findTarget(Character* killer) const
{
    auto* robot = dynamic_cast<FirstPersonMover*>(killer);
    if (robot && robot->IsAlive() && !robot->DisableMindTransfers && !robot->IsPlayerTeam)
        return robot;
    return CharacterTracker::Instance()->GetClosestLivingEnemyMindTransferTarget(_robot.Position());
}

void MindTransfer::moveSecondHumanOn(Character* killer)
{
    FirstPersonMover* target = findTarget(killer);
    if (!target)
        return;
    GameDataManager& run = *GameDataManager::Instance();
    if (killer && killer->IsMainPlayer())
    {
        if (run.GetNumConsciousnessTransfersLeft() < 1)
            return;
        run.IncreaseConsciousnessTransfers(-1);
    }
    target->ReplaceEyeColorWithPlayerColor(true);
    target->MindTransferSecondHumanIntoCharacter();
    AudioManager::Instance()->PlayOn("ActivateClone", target->Self());
    run.SetAllyEnemyTypeOfTransferTarget(target->CharacterType);
    target->EnableAI();
}

void MindTransfer::movePlayerOn(Character* killer)
{
    GameDataManager& run = *GameDataManager::Instance();
    if (GameModeManager::ConsciousnessTransferToKillerEnabled() && run.GetNumConsciousnessTransfersLeft() > 0)
    {
        FirstPersonMover* target = findTarget(killer);
        if (!target)
            return;
        TransferTo(*target);
        run.ClearPlayerDamageData();
        DamageSerializationManager::Instance()->CopyDamageFromEnemyToPlayerData(*target);
        run.IncreaseConsciousnessTransfers(-1);
        run.SetEnemyTypeOfTransferTarget(target->CharacterType);
        return;
    }
    auto* ally = GameModeManager::ConsciousnessTransferToAlliesEnabled()
                     ? dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly())
                     : nullptr;
    if (ally && ally->Find<PlayerInputController>())
        TransferTo(*ally);
    else
        _robot.ReparentCameraAndAnimateForDeath(killer);
}

// --- The transfer ---

void MindTransfer::TransferTo(FirstPersonMover& target)
{
    target.MatchSpeedAndUpgradesToPlayerAfterTransfer();
    MindFlight flight{_robot, target, {}, _robot.IsPlayerInputEnabled()};
    _robot.SetToNotBeMainPlayer(true);
    target.SetToBeMainPlayer();
    target.DisableMainPlayerInput();
    target.ResetInputKeys(); // otherwise the robot would continue to run where its AI wanted to go
    target.Self().SetParent(nullptr);
    target.RemoveFromAllSections(); // otherwise a section that is hidden during the transfer would hide the body too
    GameDataManager::Instance()->UpdatePlayerArmorData(target.GetArmorPieces());
    DispatchEvent(GlobalEvents::ConsciousnessTransferStarted);
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::ConsciousnessTransferStartedForCharacter, &target);
    _robot.PauseRotationSmoothing();
    target.PauseRotationSmoothing();
    if (const PlayerCameraMover* camera = target.GetCameraMover())
    {
        flight.Activator = PlayerCameraManager::Instance()->SpawnConsciousnessTransferTriggerActivator();
        flight.Activator->SetParent(&camera->Self());
        flight.Activator->SetLocalPose({}, {});
    }
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (!GameModeManager::ShouldShowChapter4TransferMessage() || !panels || !panels->Chapter4BluescreenMessageUI)
        return flight.Fly();
    flight.WakesOldBody = true;
    TimeManager::Instance()->SetBaseTimeScale(0);
    panels->Chapter4BluescreenMessageUI->Show(
        [flight]
        {
            TimeManager::Instance()->SetBaseTimeScale(1);
            flight.Fly();
        });
}

// --- The new body ---

void MindTransfer::OnArrived()
{
    _robot.MaxOutCurrentEnergy();
    _robot.DisableAI();
    if (!isStillBeingBuilt(_robot)) // otherwise the code that builds the robot enables the input
        _robot.EnableMainPlayerInput(true);
    _robot.SetCameraAnimatorEnabled(true); // it is disabled in robots that an AI drives
    _robot.ResumeRotationSmoothing();
    _robot.DisengageFromRidingPartners();
    _robot.ReplaceEyeColorWithPlayerColor(false);
    _robot.RemoveFromAllSections();
    _robot.RefreshWeaponAnimatorProperties();
    _robot.SetImmuneToDamageForASecond();
}

void MindTransfer::BecomeSecondHuman()
{
    _robot.IsPlayerTeam = true;
    _robot.WaitThenMatchSpeedAndUpgradesToPlayerTemplate();
    _robot.Self().SetParent(nullptr);
    _robot.RemoveFromAllSections();
    _robot.DisengageFromRidingPartners();
    PlayerAllyManager::Instance()->SetSecondHumanAndCreateNametag(_robot);
}

void MindTransfer::MatchPlayer()
{
    if (!_robot.IsAlive())
        return;
    if (const FirstPersonMover* player = GameFlowManager::Instance()->PlayerTemplate)
    {
        _robot.AttackSpeed = player->AttackSpeed;
        // Something may slow it down, such as magnetic boots.
        const float pace = _robot.GetBaseMoveSpeed() / _robot.MaxSpeed;
        _robot.MaxSpeed = player->MaxSpeed;
        _robot.OverrideBaseMoveSpeed(pace * player->MaxSpeed);
        _its.Arsenal.RefreshAnimator();
    }
    if (upgrades())
        for (UpgradeType type : {UpgradeType::Dash, UpgradeType::KickUnlock})
            upgrades()->AddUpgradeIfMissing(type, 1);
}

} // namespace tarnwick
