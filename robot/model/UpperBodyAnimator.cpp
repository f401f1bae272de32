#include "robot/model/UpperBodyAnimator.h"
#include "core/audio/AudioManager.h"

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
}

void UpperBodyAnimator::PlayWeldingSound() { AudioManager::Instance()->PlayAt("Welding", Position()); }

} // namespace tarnwick
