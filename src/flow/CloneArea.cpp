#include "flow/CloneArea.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "flow/ArenaLiftManager.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/WorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "level/movers/StraightMovers.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
/// The index of the last place in a row, which is closest to the door. Further bodies stand in additional rows.
constexpr int lastPlaceInRow = 8;

/// Runs until the clone has arrived. Ends early if the clone dies.
Routine slideClone(Ref<FirstPersonMover> clone, Vector3 to, float seconds)
{
    const Ref<SimplePositionMover> mover = clone->Self().Add<SimplePositionMover>();
    mover->StartMoving(to, seconds);
    while (mover)
    {
        co_await NextFrame();
        if (mover && !clone->IsAlive())
            mover->Destroy();
    }
}
} // namespace

void CloneArea::Describe(TypeOf<CloneArea>& type)
{
    type.Field("DoorAnimator", &CloneArea::DoorAnimator);
    type.Field("DoorCollider", &CloneArea::DoorCollider);
    type.Field("PlayerSpawnPoint", &CloneArea::PlayerSpawnPoint);
    type.Field("PlayerEndPoint", &CloneArea::PlayerEndPoint);
    type.Field("CloneRotation", &CloneArea::CloneRotation);
    type.Field("DistanceBetweenClones", &CloneArea::DistanceBetweenClones);
}

void CloneArea::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::GameRestarted, this, &CloneArea::onGameRestarted);
}

void CloneArea::onGameRestarted()
{
    RemoveAllClones();
    if (GameModeManager::IsSinglePlayer())
        for (int i = 0; i < CloneManager::Instance()->GetNumClones(); ++i)
            spawnClone().Self().SetPosition(GetClonePosition(i));
}

// --- The row ---

Vector3 CloneArea::GetClonePosition(int cloneIndex) const
{
    const auto [row, place] = std::div(cloneIndex, lastPlaceInRow + 1);
    const Vector3 behind = Quaternion::FromEuler(CloneRotation) * Vector3(0, 0, -DistanceBetweenClones.Length());
    return PlayerEndPoint->Position() + DistanceBetweenClones * static_cast<float>(place) +
           behind * static_cast<float>(row % 4);
}

int CloneArea::GetNumBodies() const
{
    return static_cast<int>(
        std::ranges::count_if(_clones, [](const FirstPersonMover* one) { return one && one->IsAlive(); }));
}

void CloneArea::ForgetDeadClones()
{
    std::erase_if(_clones, [](const FirstPersonMover* one) { return !one || !one->IsAlive(); });
}

void CloneArea::RemoveAllClones()
{
    for (FirstPersonMover* clone : std::exchange(_clones, {}))
        if (clone)
            clone->Self().Destroy();
}

void CloneArea::PutAllClonesBackToStartingPositions()
{
    ForgetDeadClones();
    int place = 0;
    for (FirstPersonMover* clone : _clones)
    {
        clone->Self().SetPosition(GetClonePosition(place++));
        clone->SetVelocity({});
    }
}

// --- New bodies ---

FirstPersonMover& CloneArea::spawnClone()
{
    FirstPersonMover& clone = *Found<FirstPersonMover>(
        GameFlowManager::Instance()->SpawnPlayer(*PlayerSpawnPoint, {.AssignMainPlayer = false}));
    clone.Self().SetParent(WorldRoot::Root());
    clone.Self().SetEuler(CloneRotation);
    clone.IsNeutral = true;
    clone.SetCameraHolderEnabled(false);
    clone.DisableMainPlayerInput();
    clone.SetEquippedWeaponType(WeaponType::Sword, true);
    clone.Self().Add<CloneUpgradeRoomController>();
    if (GameModeManager::IsSinglePlayer())
        clone.Net().TakeControl();
    _clones.emplace_back(clone);
    return clone;
}

void CloneArea::setDoorOpen(bool isOpen)
{
    DoorAnimator->Play(isOpen ? "Open" : "Close");
    DoorCollider->SetActive(!isOpen);
}

void CloneArea::CreateNewClone(bool initiatedByPlayer) { Start(cloneSequence(initiatedByPlayer)); }

Routine CloneArea::cloneSequence(bool initiatedByPlayer)
{
    const Ref<Character> watcher = initiatedByPlayer ? CharacterTracker::Instance()->GetPlayer() : nullptr;
    setDoorOpen(true);
    if (watcher)
        watcher->SetCameraLookAtTarget(&DoorAnimator->Self());
    co_await Seconds(0.5);

    Ref<FirstPersonMover> clone;
    // The player may have died in the meantime and used this clone.
    if (const int place = GetNumBodies(); place < CloneManager::Instance()->GetNumBodiesWanted())
    {
        clone = spawnClone();
        clone->SetMovementSimulationDisabled(true);
        Start(slideClone(clone, GetClonePosition(place), 1.5f));
        if (watcher)
            watcher->SetCameraLookAtTarget(&clone->Self());
    }
    co_await Seconds(0.5);
    setDoorOpen(false);
    co_await Seconds(0.5);
    if (watcher)
        watcher->ClearCameraLookAtTarget();
    co_await Seconds(2);
    if (clone && clone->IsClone())
        clone->SetMovementSimulationDisabled(false);
}

void CloneArea::CreateNewRepairClone() { Start(repairSequence()); }

Routine CloneArea::repairSequence()
{
    const Ref<UpgradeStation> station = UpgradeManager::Instance()->UpgradeStation;
    setDoorOpen(true);
    const Ref<FirstPersonMover> clone = spawnClone();
    if (station->RepairHadArmor())
        ArmorManager::Instance()->ApplyArmorTo(*clone, true);
    co_await slideClone(clone, GetClonePosition(lastPlaceInRow), 0.5f);
    co_await Seconds(0.01);
    if (clone)
    {
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->PushEnergy, clone->Position());
        clone->RepairSendFlyingTowards(station->RepairCloneTargetLocation->Position());
    }
    setDoorOpen(false);
}

// --- Continuing in a clone ---

void CloneArea::ActivateNextClone()
{
    ForgetDeadClones();
    if (_clones.empty())
        spawnClone().Self().SetPosition(GetClonePosition(0));
    if (Camera* old = Camera::Main())
    {
        old->Self().SetActive(false);
        old->Self().Destroy();
    }
    AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::Idle);
    if (PhotoManager& photo = *PhotoManager::Instance(); photo.IsInPhotoMode())
        photo.TriggerPhotoModeOnOff(false);

    FirstPersonMover& body = *_clones.back();
    _clones.pop_back();
    // A new body may still be on its way through the door, which is about to close.
    if (SimplePositionMover* mover = body.Find<SimplePositionMover>())
        mover->Finish();
    body.Net().TakeControl();
    body.SetMovementSimulationDisabled(false);
    body.SetToBeMainPlayer();
    GameDataManager::Instance()->SetEnemyTypeOfTransferTarget(EnemyType::None); // this is no enemy's body
    body.PlayCloneActivationAnimation();

    ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    lift.PushEnemiesAwayFromLift();
    lift.SetToUpgradeRoom();
    const UpgradeManager& upgrades = *UpgradeManager::Instance();
    if (UpgradeStation* station = upgrades.UpgradeStation; station && station->RepairHadArmor())
    {
        ArmorManager::Instance()->AddArmorToPlayerData();
        ArmorManager::Instance()->ApplyArmorTo(body, true);
        station->UnsetRepairHadArmor();
    }
    if (!upgrades.IsRepairInProgress())
    {
        SpeechAudioManager& speech = *SpeechAudioManager::Instance();
        speech.PlayOneOffAudioClip("AnnounceCloneActivated",
                                   std::max(0.5f, speech.GetTimeRemainingOfCurrentSentence()));
    }
    DispatchEvent(GlobalEvents::CloneActivated);
}

void CloneUpgradeRoomController::OnCreated() { _firstPersonMover = Find<FirstPersonMover>(); }

void CloneUpgradeRoomController::OnFrame()
{
    const bool isSpare = _firstPersonMover && _firstPersonMover->IsNeutral;
    if (_firstPersonMover)
        _firstPersonMover->SetUpKeyDown(isSpare && _firstPersonMover->IsOnFloorFromKick());
    if (!isSpare)
        Destroy();
}

} // namespace tarnwick
