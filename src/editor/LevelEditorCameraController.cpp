#include "editor/LevelEditorCameraController.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "core/settings/SettingsManager.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorInputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/tools/SceneViewRotator.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Screen.h"
#include "engine/ui/Interface.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "ui/UIManager.h"

namespace tarnwick
{

void LevelEditorCameraController::Describe(TypeOf<LevelEditorCameraController>& type)
{
    using T = LevelEditorCameraController;
    type.Field("CursorRotationSpeedHorizontal", &T::CursorRotationSpeedHorizontal);
    type.Field("CursorRotationSpeedVertical", &T::CursorRotationSpeedVertical);
    type.Field("MoveSpeedPerOrthoSize", &T::MoveSpeedPerOrthoSize);
    type.Field("SprintSpeedMultiplier", &T::SprintSpeedMultiplier);
    type.Field("MinCameraTilt", &T::MinCameraTilt);
    type.Field("MaxCameraTilt", &T::MaxCameraTilt);
    type.Field("CameraZDistancePerOrthoSize", &T::CameraZDistancePerOrthoSize);
    type.Field("SceneViewRotatorScalePerOrthSize", &T::SceneViewRotatorScalePerOrthSize);
    type.Field("UseOrtographicView", &T::UseOrtographicView);
    type.Field("MinOrthographicSize", &T::MinOrthographicSize).AtLeast(0.01);
    type.Field("MaxOrthographicSize", &T::MaxOrthographicSize);
    type.Field("OrthographicSizeMultiplierPerScollDelta", &T::OrthographicSizeMultiplierPerScollDelta);
    type.Field("Camera", &T::Camera);
    type.Field("ToolCamera", &T::ToolCamera);
    type.Field("SceneViewRotator", &T::SceneViewRotator);
    type.Field("RotatorViewportTarget", &T::RotatorViewportTarget);
    type.Field("SceneViewRotationHash", &T::SceneViewRotationHash);
    type.Field("CenterMoveHash", &T::CenterMoveHash);
    type.Field("StartRotation", &T::StartRotation);
    type.Field("CenterVFXTemplate", &T::CenterVFXTemplate);
}

void LevelEditorCameraController::OnCreated()
{
    const LevelEditorConfigData& last = LevelEditorDataManager::Instance()->GetLevelEditorConfigData();
    float size = Camera->HalfHeight;
    if (last.LastCameraOrtographicSize > 0)
    {
        Self().SetPosition(last.LastCameraPosition);
        Self().SetEuler(last.LastCameraEulerAngles);
        size = last.LastCameraOrtographicSize;
    }
    else
        Self().SetLocalEuler(StartRotation);
    Camera->Orthographic = ToolCamera->Orthographic = UseOrtographicView;
    setSize(size);
    App::Current().Get<Interface>().PointerEye = ToolCamera;
    LevelEditorCameraManager::Instance()->OnLevelEditorCameraRotationChanged();
    refreshCameraViewportArea();
    for (Event<> event : {GlobalEvents::ScreenDimensionsChanged, GlobalEvents::LevelEditorResizablePanelResized,
                          GlobalEvents::LevelEditorAnimationPanelVisibilityChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this,
                                                         &LevelEditorCameraController::refreshCameraViewportArea);
}

void LevelEditorCameraController::SavePlacement() const
{
    LevelEditorDataManager* levels = LevelEditorDataManager::Instance();
    if (!levels)
        return;
    LevelEditorConfigData& record = levels->GetLevelEditorConfigData();
    record.LastCameraPosition = Position();
    record.LastCameraEulerAngles = Self().Euler();
    record.LastCameraOrtographicSize = Camera->HalfHeight;
    levels->SaveLevelEditorConfigData();
}

void LevelEditorCameraController::setSize(float size)
{
    Camera->HalfHeight = size;
    Camera->Self().SetLocalPosition({0, 0, -size * CameraZDistancePerOrthoSize});
}

void LevelEditorCameraController::refreshCameraViewportArea()
{
    Rect area{0, 0, 1, 1};
    if (const LevelEditorUI* screen = LevelEditorUI::Instance())
    {
        const float left = screen->GetProportionOfWidthTakenUpBySidebar(),
                    below = screen->GetProportionOfHeightTakenUpByAnimationPanel();
        area = {left, below, 1 - left, 1 - below - screen->GetProportionOfHeightTakenUpByTopPanel()};
    }
    Camera->Viewport = ToolCamera->Viewport = area;
    DispatchEvent(GlobalEvents::LevelEditorCameraViewportRefreshed);
}

void LevelEditorCameraController::FocusOnPosition(const Vector3& position)
{
    Find<TweenMover>()->MoveTo(position, CenterMoveHash);
    AttackManager::Instance()->CreateHammerHitEffectVFX(position);
    if (CenterVFXTemplate)
        App::Current().World.Instantiate(*CenterVFXTemplate, Placement(position));
}

void LevelEditorCameraController::AnimateRotationTo(const Vector3& targetRotation)
{
    _isAnimatingRotation = true;
    Find<TweenMover>()->RotateTo(targetRotation, SceneViewRotationHash,
                                 {*this, [this]
                                  {
                                      _isAnimatingRotation = false;
                                      LevelEditorCameraManager::Instance()->OnLevelEditorCameraRotationChanged();
                                  }});
}

void LevelEditorCameraController::AnimateRotationToClosest(const std::vector<Vector3>& targetRotationAlternatives)
{
    const Vector3 now = Self().Euler();
    Vector3 closest;
    float least = std::numeric_limits<float>::max();
    for (const Vector3& target : targetRotationAlternatives)
    {
        const float way = std::abs(DeltaAngle(target.X, now.X)) + std::abs(DeltaAngle(target.Y, now.Y)) +
                          std::abs(DeltaAngle(target.Z, now.Z));
        if (way < least)
            least = way, closest = target;
    }
    AnimateRotationTo(closest);
}

bool LevelEditorCameraController::MouseIsOverAnyUIElement()
{
    const UIManager* panels = UIManager::Instance();
    return panels && panels->IsMouseOverUIElement();
}

void LevelEditorCameraController::OnFrame()
{
    if (!LevelEditorInputManager::IsViewFree())
        return;
    const Input& input = App::Current().Get<Input>();
    move(input);
    focus(input);
    turn(input);
    if (const float wheel = input.Wheel(); wheel != 0 && !MouseIsOverAnyUIElement())
        setSize(std::clamp(Camera->HalfHeight * (1 + wheel * OrthographicSizeMultiplierPerScollDelta),
                           MinOrthographicSize, MaxOrthographicSize));
    placeSceneViewRotator();
}

void LevelEditorCameraController::OnLateFrame()
{
    ToolCamera->Self().SetPosition(PlaceOfTools);
    LevelEditorToolManager::Instance()->RefreshTools();
}

void LevelEditorCameraController::move(const Input& input)
{
    const auto pressed = [&](Key arrow, Key letter)
    { return input.IsHeld(arrow) || input.IsHeld(input.InPlaceOf(letter)); };
    const float right = pressed(Key::Right, Key::D) ? 1.0f : pressed(Key::Left, Key::A) ? -1.0f : 0.0f;
    const float up = pressed(Key::Up, Key::W) ? 1.0f : pressed(Key::Down, Key::S) ? -1.0f : 0.0f;
    const float size = Camera->HalfHeight, sprint = input.IsHeld(Key::LeftShift) ? SprintSpeedMultiplier : 1;
    Vector3 way = (Right() * right + Up() * up) * (MoveSpeedPerOrthoSize * Time().UnscaledDelta * sprint * size);

    // Panning with the mouse keeps the grabbed point under the pointer.
    const Vector2 pointer = input.MousePosition();
    const bool isPanning = input.IsMouseHeld(2) || (input.IsHeld(Key::Space) && input.IsMouseHeld(0));
    if (std::exchange(_isPanning, isPanning) && isPanning)
    {
        const float height = static_cast<float>(App::Current().Kept<Screen>().Height) * Camera->Viewport.Height;
        const Vector2 moved = (pointer - _lastMousePosition) * (2 * size / height);
        way += Up() * moved.Y - Right() * moved.X;
    }
    _lastMousePosition = pointer;
    if (way != Vector3())
        Self().SetPosition(Position() + way);
}

void LevelEditorCameraController::focus(const Input& input)
{
    if (!input.WentDown(Key::F))
        return;
    if (input.IsHeld(Key::LeftShift))
    {
        const auto& selected = LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects();
        if (!selected.empty())
            FocusOnPosition(ObjectPlacedInLevel::GetCenterOfObjects(selected));
        return;
    }
    const Ray ray = Camera->RayThroughPixel(input.MousePosition());
    std::array<Hit, 64> hits;
    for (const Hit& hit :
         App::Current().Get<Physics>().All(Cast::Along(ray.Origin, ray.Direction, Camera->Far - Camera->Near), hits))
        if (hit.What().Name.find("ArenaColliders") == std::string::npos)
            return FocusOnPosition(hit.Point);
}

void LevelEditorCameraController::turn(const Input& input)
{
    if (input.IsMouseHeld(1))
    {
        const SettingsManager& settings = *SettingsManager::Instance();
        const Vector2 moved = input.MouseMovement() * settings.GetMouseSensitivity();
        Vector3 angles = Self().LocalEuler();
        angles.Y += moved.X * CursorRotationSpeedHorizontal;
        const float tilt = angles.X + (settings.GetInvertMouse() ? -1 : 1) * -moved.Y * CursorRotationSpeedVertical;
        angles.X = std::clamp(DeltaAngle(0, tilt), MinCameraTilt, MaxCameraTilt);
        Self().SetLocalEuler(angles);
    }
    if (input.IsMouseHeld(1) || _isAnimatingRotation)
        LevelEditorCameraManager::Instance()->OnLevelEditorCameraRotationChanged();
}

void LevelEditorCameraController::placeSceneViewRotator() const
{
    const float size = ToolCamera->HalfHeight;
    float edge = size * ToolCamera->Aspect();
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    if (screen && screen->IsInspectorVisible())
        edge -= 2 * edge * screen->GetInspectorScreenWidth() / (screen->GetUIWidth() - screen->GetSidebarScreenWidth());
    Object& axes = SceneViewRotator->Self();
    axes.SetLocalScale(Vector3::One() * (size * SceneViewRotatorScalePerOrthSize));
    axes.SetLocalPosition(
        {edge - (1 - RotatorViewportTarget) * size, RotatorViewportTarget * size, axes.LocalPosition().Z});
}

} // namespace tarnwick
