#include "robot/character/humanoid/Emotes.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "robot/character/humanoid/Faculties.h"

namespace tarnwick
{

void Emotes::PlayCloneActivationAnimation()
{
    if (cameraAnimator())
        cameraAnimator()->Play("ActivateClone");
    AudioManager::Instance()->PlayClipGlobal(*AudioLibrary::Instance()->GetAudioClip("ActivateClone"));
}

void Emotes::SetGrabbedForUpgrade(bool isGrabbed)
{
    _isGrabbedForUpgrade = isGrabbed;
    setBothBools("IsGrabbedForUpgrade", isGrabbed);
    if (FirstPersonMoverState* shared = state())
        shared->Transform.Bind(isGrabbed ? nullptr : &_robot.Self());
    if (!isGrabbed)
        return _robot.MakeNotImmuneToDamage();
    _robot.MakeImmuneToDamage();
    _its.Ranged.UnEquipNockedArrow();
    playBoth("GrabbedForUpgrade");
}

} // namespace tarnwick
