#include "editor/tools/SceneViewRotator.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorInputManager.h"
#include "engine/input/Input.h"
#include "engine/render/Material.h"

namespace tarnwick
{

void SceneViewRotator::Describe(TypeOf<SceneViewRotator>& type)
{
    type.Field("CameraController", &SceneViewRotator::CameraController);
    type.Field("MouseOverSpokeMaterial", &SceneViewRotator::MouseOverSpokeMaterial);
    type.Field("Spokes", &SceneViewRotator::Spokes);
}

void SceneViewRotatorSpoke::Describe(TypeOf<SceneViewRotatorSpoke>& type)
{
    type.Field("ViewRotator", &SceneViewRotatorSpoke::ViewRotator);
    type.Field("TargetRotation", &SceneViewRotatorSpoke::TargetRotation);
    type.Field("TargetRotationAlternatives", &SceneViewRotatorSpoke::TargetRotationAlternatives);
}

void SceneViewRotator::OnCreated() { LevelEditorToolManager::Instance()->OnSceneViewRotatorCreated(*this); }

bool SceneViewRotator::IsMouseOverTool() const
{
    return std::ranges::any_of(Spokes, [](const auto& spoke) { return spoke->IsMouseOverTool(); });
}

void SceneViewRotator::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    if (input.WentDown(Key::Space))
        _turnsOnRelease = LevelEditorInputManager::IsViewFree();
    if (input.IsMouseHeld(0))
        _turnsOnRelease = false; // Space and a drag move the view
    if (!input.WentUp(Key::Space) || !std::exchange(_turnsOnRelease, false))
        return;
    std::vector<Vector3> views;
    for (const SceneViewRotatorSpoke* spoke : Spokes)
        if (spoke->TargetRotationAlternatives.empty())
            views.push_back(spoke->TargetRotation);
        else
            views.insert(views.end(), spoke->TargetRotationAlternatives.begin(),
                         spoke->TargetRotationAlternatives.end());
    CameraController->AnimateRotationToClosest(views);
}

void SceneViewRotatorSpoke::take()
{
    if (LevelEditorTool::IsPointerOverCanvas())
        return;
    if (TargetRotationAlternatives.empty())
        ViewRotator->CameraController->AnimateRotationTo(TargetRotation);
    else
        ViewRotator->CameraController->AnimateRotationToClosest(TargetRotationAlternatives);
}

} // namespace tarnwick
