#include "robot/model/UpperBodyAnimator.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "level/hazards/FloorSpikeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "story/ConstructionProps.h"
#include "story/garbage/GarbageManager.h"
#include "upgrades/RepairIncinerator.h"

namespace tarnwick
{

void UpperBodyAnimator::Describe(TypeOf<UpperBodyAnimator>& type)
{
    type.Field("OwnerModel", &UpperBodyAnimator::OwnerModel);
    type.Method("OnSwordSwingStarted", &UpperBodyAnimator::OnSwordSwingStarted).ClipsMayCall();
    type.Method("OnDualWieldingSwingStarted", &UpperBodyAnimator::OnDualWieldingSwingStarted).ClipsMayCall();
    type.Method("OnSecondaryWeaponSwingStarted", &UpperBodyAnimator::OnSecondaryWeaponSwingStarted).ClipsMayCall();
    type.Method("OnSwordCutFinished", &UpperBodyAnimator::OnSwordCutFinished).ClipsMayCall();
    type.Method("OnAirCleaveIntroFinished", &UpperBodyAnimator::OnAirCleaveIntroFinished).ClipsMayCall();
    type.Method("EnableShieldBashKickProbe", &UpperBodyAnimator::EnableShieldBashKickProbe).ClipsMayCall();
    type.Method("DisableShieldBashKickProbe", &UpperBodyAnimator::DisableShieldBashKickProbe).ClipsMayCall();
    type.Method("DropSword", &UpperBodyAnimator::DropSword).ClipsMayCall();
    type.Method("PlayWeldingSound", &UpperBodyAnimator::PlayWeldingSound).ClipsMayCall();
    type.Method("EngageBussinessFlamethrowers", &UpperBodyAnimator::EngageBussinessFlamethrowers).ClipsMayCall();
    type.Method("SpawnDualWieldingSlamShockwave", &UpperBodyAnimator::SpawnDualWieldingSlamShockwave).ClipsMayCall();
    type.Method("CreateSpikeWave", &UpperBodyAnimator::CreateSpikeWave).ClipsMayCall();
}

void UpperBodyAnimator::PlayWeldingSound() { AudioManager::Instance()->PlayAt("Welding", Position()); }

void UpperBodyAnimator::EngageBussinessFlamethrowers()
{
    const Object* machinery = OwnerModel->ConstructionProps;
    Ref<ConstructionProps> props = machinery ? machinery->Find<ConstructionProps>() : Found<ConstructionProps>();
    if (!props)
        return;
    for (RepairIncinerator* incinerator : props->Incinerators)
        incinerator->StartIncinerating();
    props->UnparentThingsForIncineration();
    props->After(1.5,
                 [props]
                 {
                     for (RepairIncinerator* incinerator : props->Incinerators)
                         if (incinerator)
                             incinerator->StopIncincerating();
                     props->RestoreUnparentedIncinerationObjects();
                 });
}

void UpperBodyAnimator::SpawnDualWieldingSlamShockwave()
{
    if (!OwnerModel->ShockwaveSpawnPoint)
        return;
    const Vector3 centre = OwnerModel->ShockwaveSpawnPoint->Position();
    AttackManager& attacks = *AttackManager::Instance();
    attacks.CreateDualWieldingSlamShockwaveVFX(centre);
    AudioManager::Instance()->PlayAt("DualWieldingSmashExplosion", centre);
    const float range = attacks.DualWieldingShockwaveRange;
    for (Character* robot : CharacterTracker::Instance()->GetAllLivingCharactersInRange(centre, range))
        robot->SendFalling((robot->Position() - centre).Unit(), 3, 1, 1, OwnerModel->GetOwner());
    PlayerCameraManager::Instance()->ShakeCamera(0.2f, 1);
    GarbageManager::Instance()->SendGarbageFlyingAround(centre, range, 50);
}

void UpperBodyAnimator::CreateSpikeWave()
{
    FirstPersonMover* robot = OwnerModel->GetOwner();
    if (OwnerModel->ShockwaveSpawnPoint && robot && robot->HasUpgrade(UpgradeType::HammerSpikeWave))
        FloorSpikeManager::Instance()->CreateSpikeWave(OwnerModel->ShockwaveSpawnPoint->Position(), robot->Forward(),
                                                       robot->Right(), *robot);
}

} // namespace tarnwick
