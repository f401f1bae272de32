#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "robot/control/Character.h"

namespace tarnwick
{

void Character::createPlayerCamera(bool startEnabled)
{
    Object* holder = GetCameraHolderTemplate();
    if (!holder)
        return;
    _cameraHolderTransform = App::Current().World.Instantiate(*holder, Placement(Self()));
    _cameraHolderDefaultPosition = _cameraHolderTransform->LocalPosition();
    _cameraHolderAnimator = _cameraHolderTransform->FindBelow<Animator>(Look::Everywhere);
    _playerCamera = _cameraHolderTransform->FindBelow<Camera>(Look::Everywhere);
    SetPlayerCameraEnabled(startEnabled && !_disablePlayerCameraWhenCreated);
}

void Character::SetPlayerCameraEnabled(bool isEnabled)
{
    if (!_playerCamera)
    {
        _disablePlayerCameraWhenCreated |= !isEnabled;
        return;
    }
    _playerCamera->Self().SetActive(isEnabled);
    if (!isEnabled)
        return;
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->Dispatch<Camera*>(GlobalEvents::PlayerCameraEnabled, _playerCamera.Get());
}

void Character::SetCameraAnimatorEnabled(bool value)
{
    if (_cameraHolderAnimator)
        _cameraHolderAnimator->SetEnabled(value);
}

void Character::updateCameraLookAt() {}

} // namespace tarnwick
