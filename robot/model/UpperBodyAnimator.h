#pragma once
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

/// Hears what the clips of the upper body tell, and passes it on. It stands beside their animator.
class UpperBodyAnimator : public Component
{
public:
    Ref<CharacterModel> OwnerModel;

    static void Describe(TypeOf<UpperBodyAnimator>& type);

    void OnSwordSwingStarted() { OwnerModel->OnSwordSwingStarted(); }
    void OnDualWieldingSwingStarted() { OwnerModel->OnDualWieldingSwingStarted(); }
    void OnSecondaryWeaponSwingStarted() { OwnerModel->OnSecondaryWeaponSwingStarted(); }
    void OnSwordCutFinished() { OwnerModel->OnSwordCutFinished(); }
    void OnAirCleaveIntroFinished() { OwnerModel->OnAirCleaveIntroFinished(); }
    void EnableShieldBashKickProbe() { OwnerModel->SetShieldKickProbeEnabled(true); }
    void DisableShieldBashKickProbe() { OwnerModel->SetShieldKickProbeEnabled(false); }
    void DropSword() { OwnerModel->DropSword(); }
    void PlayWeldingSound();
    /// The props that build it breathe fire for a moment.
    void EngageBussinessFlamethrowers();
    /// Knocks down everybody near, the one who slams too.
    void SpawnDualWieldingSlamShockwave();
    void CreateSpikeWave();
};

} // namespace tarnwick
