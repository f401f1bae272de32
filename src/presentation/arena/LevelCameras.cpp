/*
 * Runs the cameras that a level can contain, in the editor and in play. At the start the field of
 * view is settled first, then the arena and preview cameras report to the ArenaCameraManager. In
 * the level editor they also listen to changed values: an edit picks the arena camera's texture
 * again or switches the preview on or off, followed by a global event about the preview. Outside
 * the editor, PreviewInLevelEditor has no effect here. A preview camera can also tell whether it
 * suits a given difficulty.
 */
#include "presentation/arena/LevelCameras.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/arena/ArenaCameraTarget.h"
#include "presentation/arena/ArenaTVManager.h"

namespace tarnwick
{

namespace
{
/// The values of a placed object change only in the editor.
void listenToEdits(Component& part, Callback<const std::string&> listener)
{
    // Does nothing for a component without a placed object or outside the editor, so callers need
    // no check of their own.
    if (ObjectPlacedInLevel* placed = part.Find<ObjectPlacedInLevel>(); placed && GameModeManager::IsInLevelEditor())
        placed->AddValueChangedListener(std::move(listener));
}
} // namespace

void LevelEditorCameraOptionsTweaker::Describe(TypeOf<LevelEditorCameraOptionsTweaker>& type)
{
    type.Field("FieldOfView", &LevelEditorCameraOptionsTweaker::FieldOfView).IncludeInLevelEditor();
    type.Field("TargetCamera", &LevelEditorCameraOptionsTweaker::TargetCamera);
}

void LevelEditorCameraOptionsTweaker::OnStarted()
{
    // The replacement has to come before the clamp below, which would turn 0 into 1 degree.
    if (FieldOfView == 0)
        FieldOfView = 60;
    // The clamped value goes back into the field as well, so field and camera agree: 200 becomes
    // 179 in both.
    auto apply = [this](const std::string&)
    { TargetCamera->FieldOfView = FieldOfView = std::clamp(FieldOfView, 1.0f, 179.0f); };
    apply({});
    listenToEdits(*this, {*this, apply});
}

void LevelEditorArenaCamera::Describe(TypeOf<LevelEditorArenaCamera>& type)
{
    type.Field("PreviewInLevelEditor", &LevelEditorArenaCamera::PreviewInLevelEditor).IncludeInLevelEditor();
    type.Field("UseHighDefTexture", &LevelEditorArenaCamera::UseHighDefTexture).IncludeInLevelEditor();
    type.Field("UseUnlitTexture", &LevelEditorArenaCamera::UseUnlitTexture).IncludeInLevelEditor();
    type.Field("Camera", &LevelEditorArenaCamera::Camera);
    type.Field("ArenaRenderTexture", &LevelEditorArenaCamera::ArenaRenderTexture);
    type.Field("PreviewRenderTexture", &LevelEditorArenaCamera::PreviewRenderTexture);
    type.Field("HighDefRenderTexture", &LevelEditorArenaCamera::HighDefRenderTexture);
}

void LevelEditorArenaCamera::OnStarted()
{
    _hasStarted = true; // the level's values are only set now
    if (ArenaCameraManager* cameras = ArenaCameraManager::Instance())
        cameras->RegisterArenaCamera(this);
    listenToEdits(*this, {this, &LevelEditorArenaCamera::onValueChanged});
    refreshTarget();
}

// This can run before OnStarted, when the level's values are not set yet, so the target is left
// alone until then.
void LevelEditorArenaCamera::OnEnabled()
{
    if (_hasStarted)
        refreshTarget();
}

void LevelEditorArenaCamera::OnDestroyed()
{
    if (ArenaCameraManager* cameras = ArenaCameraManager::Instance())
        cameras->DeRegisterArenaCamera(this);
}

void LevelEditorArenaCamera::refreshTarget()
{
    // In the editor the preview wins: with both flags set, the camera draws into
    // PreviewRenderTexture there and into HighDefRenderTexture in play.
    Camera->Target = UseHighDefTexture ? HighDefRenderTexture : ArenaRenderTexture;
    if (!GameModeManager::IsInLevelEditor())
        return;
    if (PreviewInLevelEditor)
        Camera->Target = PreviewRenderTexture;
    DispatchEvent(GlobalEvents::LevelEditorCinematicCameraPreviewChanged);
}

void LevelEditorArenaCamera::onValueChanged(const std::string& fieldName)
{
    refreshTarget();
    // The manager of the screens is told about these two flags. Other edits stop at the camera's
    // own target.
    if (fieldName == "UseHighDefTexture" || fieldName == "UseUnlitTexture")
        ArenaTVManager::Instance()->OnLevelEditorCameraChanged(UseHighDefTexture, UseUnlitTexture);
}

void LevelEditorPreviewCamera::Describe(TypeOf<LevelEditorPreviewCamera>& type)
{
    type.Field("PreviewInLevelEditor", &LevelEditorPreviewCamera::PreviewInLevelEditor).IncludeInLevelEditor();
    type.Field("AllDifficulties", &LevelEditorPreviewCamera::AllDifficulties).IncludeInLevelEditor();
    type.Field("Bronze", &LevelEditorPreviewCamera::Bronze).IncludeInLevelEditor();
    type.Field("Silver", &LevelEditorPreviewCamera::Silver).IncludeInLevelEditor();
    type.Field("Gold", &LevelEditorPreviewCamera::Gold).IncludeInLevelEditor();
    type.Field("Diamond", &LevelEditorPreviewCamera::Diamond).IncludeInLevelEditor();
    type.Field("Titanium", &LevelEditorPreviewCamera::Titanium).IncludeInLevelEditor();
    type.Field("Uranium", &LevelEditorPreviewCamera::Uranium).IncludeInLevelEditor();
    type.Field("Insanium", &LevelEditorPreviewCamera::Insanium).IncludeInLevelEditor();
    type.Field("Story_Normal", &LevelEditorPreviewCamera::Story_Normal).IncludeInLevelEditor();
    type.Field("Story_Hard", &LevelEditorPreviewCamera::Story_Hard).IncludeInLevelEditor();
    type.Field("Story_Insane", &LevelEditorPreviewCamera::Story_Insane).IncludeInLevelEditor();
    type.Field("OptionsTweaker", &LevelEditorPreviewCamera::OptionsTweaker);
    type.Field("CameraTarget", &LevelEditorPreviewCamera::CameraTarget);
    type.Field("PreviewCamera", &LevelEditorPreviewCamera::PreviewCamera);
}

void LevelEditorPreviewCamera::OnStarted()
{
    // Relies on the tweaker having started already, since that replaces a stored 0 and clamps the
    // value.
    CameraTarget->TargetFieldOfView = OptionsTweaker->FieldOfView;
    listenToEdits(*this, {this, &LevelEditorPreviewCamera::onValueChanged});
    if (GameModeManager::IsInLevelEditor())
        refreshPreview();
    else
        PreviewCamera->Self().SetActive(false);
    // Reported last, once the target has its field of view and the preview camera has been
    // switched on or off.
    if (ArenaCameraManager* cameras = ArenaCameraManager::Instance())
        cameras->OnPreviewCameraSpawned(*this);
}

void LevelEditorPreviewCamera::onValueChanged(const std::string& fieldName)
{
    if (fieldName == "PreviewInLevelEditor")
        refreshPreview();
}

void LevelEditorPreviewCamera::refreshPreview()
{
    PreviewCamera->Self().SetActive(PreviewInLevelEditor);
    DispatchEvent(GlobalEvents::LevelEditorCinematicCameraPreviewChanged);
}

bool LevelEditorPreviewCamera::IsCompatibleWithDifficulty(DifficultyTier difficultyTier) const
{
    if (AllDifficulties)
        return true;
    if (GameModeManager::UsesStoryModeDifficultySettings())
    {
        // The tier plays no part here, and a level other than these three gives false.
        const DifficultyLevel level = SettingsManager::Instance()->GetStoryDifficultyLevel();
        return (level == DifficultyLevel::Normal && Story_Normal) || (level == DifficultyLevel::Hard && Story_Hard) ||
               (level == DifficultyLevel::Insane && Story_Insane);
    }
    // The order must follow the values of DifficultyTier, which serve as the index: value 3 reads
    // Gold. Value 0 has no flag and gives false.
    const bool byTier[] = {false, Bronze, Silver, Gold, Diamond, Titanium, Uranium, Insanium};
    const auto tier = static_cast<size_t>(difficultyTier);
    // A negative value becomes huge in the cast and so fails the size check, like one past
    // Insanium.
    return tier < std::size(byTier) && byTier[tier];
}

} // namespace tarnwick
