#include "robot/model/MechLegsAnimator.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/AnalysisBotCharacterModel.h"
#include "robot/model/RaptorCharacterModel.h"

namespace tarnwick
{

void MechLegsAnimator::Describe(TypeOf<MechLegsAnimator>& type)
{
    type.Field("OwnerModel", &MechLegsAnimator::OwnerModel);
    type.Method("OnFootAboutToBeDownRight", &MechLegsAnimator::OnFootAboutToBeDownRight).ClipsMayCall();
    type.Method("OnFootAboutToBeDownLeft", &MechLegsAnimator::OnFootAboutToBeDownLeft).ClipsMayCall();
    type.Method("OnFootDownRight", &MechLegsAnimator::OnFootDownRight).ClipsMayCall();
    type.Method("OnFootDownLeft", &MechLegsAnimator::OnFootDownLeft).ClipsMayCall();
    type.Method("EnableRightLegKickProbe", &MechLegsAnimator::EnableRightLegKickProbe).ClipsMayCall();
    type.Method("DisableRightLegKickProbe", &MechLegsAnimator::DisableRightLegKickProbe).ClipsMayCall();
    type.Method("EnableLeftLegKickProbe", &MechLegsAnimator::EnableLeftLegKickProbe).ClipsMayCall();
    type.Method("DisableLeftLegKickProbe", &MechLegsAnimator::DisableLeftLegKickProbe).ClipsMayCall();
    type.Method("EnableTailKickProbe", &MechLegsAnimator::EnableTailKickProbe).ClipsMayCall();
    type.Method("DisableTailKickProbe", &MechLegsAnimator::DisableTailKickProbe).ClipsMayCall();
    type.Method("EnableBodyKickProbe", &MechLegsAnimator::EnableBodyKickProbe).ClipsMayCall();
}

void MechLegsAnimator::footAboutToBeDown(bool isRightFoot)
{
    if (OwnerModel)
        OwnerModel->OnFootAboutToBeDown(isRightFoot);
}

void MechLegsAnimator::footDown(bool isRightFoot)
{
    // During a blow, the legs of an enemy that follows somebody can begin to run many times a second.
    constexpr double shortestStep = 0.15;
    if (!OwnerModel)
        return;
    const FirstPersonMover* robot = OwnerModel->GetOwner();
    if (robot && !robot->IsPlayer() && robot->IsSwingingMeleeWeapon() && Time().Now < _timeOfLastStep + shortestStep)
        return;
    _timeOfLastStep = Time().Now;
    OwnerModel->OnFootDown(isRightFoot);
}

void MechLegsAnimator::EnableBodyKickProbe()
{
    if (AnalysisBotCharacterModel* bot = OwnerModel->As<AnalysisBotCharacterModel>())
        bot->EnableBodyKickProbe();
}

void MechLegsAnimator::setTailKickProbe(bool value)
{
    if (RaptorCharacterModel* raptor = OwnerModel->As<RaptorCharacterModel>())
        raptor->SetTailkickProbeEnabled(value);
}

} // namespace tarnwick
