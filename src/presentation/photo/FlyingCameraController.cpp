#include "presentation/photo/FlyingCameraController.h"
#include "core/foundation/TimeManager.h"
#include "core/input/InputManager.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/photo/TransparentScreenshotter.h"
#include "robot/character/PlayerCameraMover.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/MobileTouchPadLib.h"

namespace tarnwick
{

namespace
{
// The player's actions, by their numbers in data/input.
constexpr int forwards = 0, sideways = 1, climb = 4, lookUp = 6, lookSideways = 7, sprint = 8;
/// This many pixels of finger movement turn the view as far as ten pixels of mouse movement.
constexpr float fingerPerLook = 5;

/// True for a key that does nothing else here. On some keyboards, players walk with E or Q.
bool isHeldForItself(Key key)
{
    Input& input = App::Current().Get<Input>();
    const auto uses = [&](int action)
    {
        return std::ranges::any_of(input.Player().MappingsOf(action, input.Keyboard()),
                                   [key](const ElementMapping& each) { return each.Element == static_cast<int>(key); });
    };
    return input.IsHeld(key) && std::ranges::none_of(std::array{forwards, sideways, climb, sprint}, uses);
}
} // namespace

void FlyingCameraController::Describe(TypeOf<FlyingCameraController>& type)
{
    using T = FlyingCameraController;
    type.Field("CursorRotationSpeedHorizontal", &T::CursorRotationSpeedHorizontal);
    type.Field("CursorRotationSpeedVertical", &T::CursorRotationSpeedVertical);
    type.Field("TiltRotationSpeed", &T::TiltRotationSpeed);
    type.Field("MoveSpeed", &T::MoveSpeed);
    type.Field("SprintSpeedMultiplier", &T::SprintSpeedMultiplier);
    type.Field("MoveUpDownSpeed", &T::MoveUpDownSpeed);
    type.Field("MinCameraTilt", &T::MinCameraTilt);
    type.Field("MaxCameraTilt", &T::MaxCameraTilt);
    type.Field("MinFieldOfView", &T::MinFieldOfView);
    type.Field("MaxFieldOfView", &T::MaxFieldOfView);
    type.Field("FieldOfViewMultiplier", &T::FieldOfViewMultiplier);
}

// --- The camera ---

void FlyingCameraController::SetCameraReference(Camera* camera)
{
    _referenceCamera = camera;
    if (camera && PhotoManager::Instance()->UseTransparentScreenshotter)
        Find<TransparentScreenshotter>()->MatchCamera(*camera);
}

void FlyingCameraController::SetCameraEnabled()
{
    if (_referenceCamera)
        _referenceCamera->Self().SetActive(true);
}

void FlyingCameraController::UnsetTransparentCamera() { Find<TransparentScreenshotter>()->FinishedWithPhotoMode(); }

void FlyingCameraController::MatchTransform(const Object& transformToMatch)
{
    Self().SetPosition(transformToMatch.Position());
    Self().SetEuler(transformToMatch.Euler());
}

void FlyingCameraController::ReparentCameraToController(Camera& playerCamera)
{
    Self().SetActive(true);
    MatchTransform(playerCamera.Self());
    SetCameraReference(&playerCamera);
    ReparentPlayerCamera(playerCamera.Self(), Self(), 0, true);
    _cameraTransform = playerCamera.Self();
}

void FlyingCameraController::DestroyParentedCamera()
{
    if (_cameraTransform && _cameraTransform->Parent() == &Self())
        _cameraTransform->Destroy();
    _cameraTransform = nullptr;
}

void FlyingCameraController::ReparentPlayerCamera(Object& cameraTransform, Object& newCameraParent, float moveTime,
                                                  bool updateRotation, Callback<> completeCallback)
{
    MoveLocalToZero::Into(cameraTransform, newCameraParent, moveTime, updateRotation, std::move(completeCallback));
    if (PlayerCameraMover* follower = cameraTransform.Find<PlayerCameraMover>())
        follower->SetEnabled(false);
}

// --- Flying ---

void FlyingCameraController::OnFrame()
{
    if ((TimeManager::Instance()->IsGamePaused() && !PhotoManager::Instance()->IsInPhotoMode()) ||
        _isMovementDisabled || InputManager::Instance()->IsCursorEnabled())
        return;
    const float seconds = Time().UnscaledDelta;
    move(seconds);
    turn(seconds);
    const float wheel = App::Current().Get<Input>().Wheel();
    if (wheel != 0 && _referenceCamera)
        _referenceCamera->FieldOfView =
            std::clamp(_referenceCamera->FieldOfView + wheel * FieldOfViewMultiplier * Time().Step, MinFieldOfView,
                       MaxFieldOfView);
}

void FlyingCameraController::move(float seconds)
{
    Input& input = App::Current().Get<Input>();
    const InputPlayer& player = input.Player();
    const float way = seconds * (player.IsHeld(sprint) ? SprintSpeedMultiplier : 1);
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    const Vector2 push =
        Vector2(player.Axis(sideways), player.Axis(forwards)) + (thumbs ? thumbs->Pushed() : Vector2());
    Vector3 position = Self().Position();
    position += (Self().Forward() * push.Y + Self().Right() * push.X).Unit() * MoveSpeed * way;
    if (player.IsHeld(climb))
        position.Y += MoveUpDownSpeed * way;
    else if (isHeldForItself(Key::LeftControl))
        position.Y -= MoveUpDownSpeed * way;
    Self().SetPosition(position);
}

void FlyingCameraController::turn(float seconds)
{
    const InputPlayer& player = App::Current().Get<Input>().Player();
    const InputManager& inputs = *InputManager::Instance();
    const auto isHeldInPlaceOf = [](Key letter)
    { return isHeldForItself(App::Current().Get<Input>().InPlaceOf(letter)); };
    const float tilt = isHeldInPlaceOf(Key::E) ? TiltRotationSpeed : isHeldInPlaceOf(Key::Q) ? -TiltRotationSpeed : 0;
    float look = inputs.GetCurrentLookSensitivity();
    if (inputs.IsControllerActive())
        look *= seconds * InputManager::NORMALIZE_CONTROLLER_LOOK_TO_FPS;
    Vector2 view(player.Axis(lookSideways), player.Axis(lookUp));
    if (const MobileTouchPadLib* pad = MobileTouchPadLib::Instance())
        view += Vector2(pad->Horizontal(), pad->Vertical()) / fingerPerLook;
    view = view * look;
    if (inputs.GetCurrentLookInvert())
        view.Y = -view.Y;
    Vector3 angles = Self().LocalEuler() + Vector3(view.Y * CursorRotationSpeedVertical,
                                                   view.X * CursorRotationSpeedHorizontal, tilt * seconds);
    if (angles.X > 180)
        angles.X -= 360;
    else if (angles.X < -180)
        angles.X += 360;
    angles.X = std::clamp(angles.X, MinCameraTilt, MaxCameraTilt);
    Self().SetLocalEuler(angles);
}

} // namespace tarnwick
