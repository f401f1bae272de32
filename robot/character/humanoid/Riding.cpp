#include "robot/character/humanoid/Riding.h"
#include "core/foundation/GlobalEventManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void Riding::TryUseThingsOrDismount(const CommandStep& step)
{
    if (!step.Input.UseKeyDown || !step.IsFirstExecution || !_robot.IsOwner())
        return;
    GlobalEventManager::Instance()->Dispatch<FirstPersonMover*>(GlobalEvents::PlayerPressUseKey, &_robot);
    NotYet(); // getting on a mount, and off it
}

void Riding::RenderDanglingRotation(float danglingRotationX, float danglingRotationZ)
{
    if (!model() || !model()->SpineTransform || !model()->TorsoTransform)
        return;
    const Vector3 swing(danglingRotationX, 0, danglingRotationZ);
    if (model()->HipsTransform)
        model()->HipsTransform->SetLocalEuler(swing * 2);
    model()->TorsoTransform->SetLocalEuler(-swing);
    model()->SpineTransform->SetLocalEuler(swing * -0.5f);
}

void Riding::Listen()
{
    listen("CharacterWeAreRidingID", &Riding::onMountChanged);
    listen("DanglingX", &Riding::onDanglingChanged);
    listen("DanglingZ", &Riding::onDanglingChanged);
}

void Riding::onDanglingChanged()
{
    const FirstPersonMoverState* shared = uncontrolledState();
    if (!shared)
        return;
    _danglingRotationX = shared->DanglingX;
    _danglingRotationZ = shared->DanglingZ;
    RenderDanglingRotation(_danglingRotationX, _danglingRotationZ);
}

} // namespace tarnwick
