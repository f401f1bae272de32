#include "presentation/arena/ArenaCameraManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "core/util/DrawnThings.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "engine/ui/Rectangle.h"
#include "flow/ArenaLiftManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "modes/ArenaCoopManager.h"
#include "presentation/arena/ArenaCameraTarget.h"
#include "presentation/arena/ArenaTVManager.h"
#include "presentation/arena/LevelCameras.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"

namespace tarnwick
{

namespace
{
/// Returns true if the camera would fly through something that belongs to the level.
bool isLevelBetween(const Vector3& viewpoint, const Vector3& camera)
{
    const Object* level = LevelSpecificWorldRoot::Root();
    const Hit hit = App::Current().Get<Physics>().First(Cast::Between(viewpoint, camera).Ball(1));
    return level && hit.Who && hit.Who->Self().IsBelow(*level);
}
} // namespace

void ArenaCameraManager::Describe(TypeOf<ArenaCameraManager>& type)
{
    type.Field("ArenaCameraTransform", &ArenaCameraManager::ArenaCameraTransform);
    type.Field("ArenaCamera", &ArenaCameraManager::ArenaCamera);
    type.Field("ArenaCameraMover", &ArenaCameraManager::ArenaCameraMover);
    type.Field("CommentatorTarget", &ArenaCameraManager::CommentatorTarget);
    type.Field("WideArenaTarget", &ArenaCameraManager::WideArenaTarget);
    type.Field("TitleScreenLevelCamera", &ArenaCameraManager::TitleScreenLevelCamera);
    type.Field("TitleScreenLogoCamera", &ArenaCameraManager::TitleScreenLogoCamera);
    type.Field("TitleScreenLogo", &ArenaCameraManager::TitleScreenLogo);
    type.Field("PanHash", &ArenaCameraManager::PanHash);
}

void ArenaCameraManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::ArenaLiftArrived, this, &ArenaCameraManager::previewInUpgradeRoom);
    events.AddEventListener(GlobalEvents::GameRestarted, this, &ArenaCameraManager::previewInUpgradeRoom);
    events.AddEventListener(GlobalEvents::ScreenDimensionsChanged, this, &ArenaCameraManager::refreshLogoViewport);
}

void ArenaCameraManager::showLayersOf(const ArenaCameraTarget& cameraTarget)
{
    uint32_t seen = cameraTarget.Layers.empty() ? 0xFFFFFFFFu : 0;
    for (const std::string& layer : cameraTarget.Layers)
        seen |= App::Current().Layers.Mask({layer});
    ArenaCamera->Layers = seen;
}

void ArenaCameraManager::SnapToView(const ArenaCameraTarget& cameraTarget)
{
    ArenaCameraMover->StopAllTweens(); // otherwise a pan in progress would move it away again
    ArenaCameraTransform->SetPosition(cameraTarget.Position());
    ArenaCameraTransform->SetRotation(cameraTarget.Self().Rotation());
    ArenaCamera->FieldOfView = cameraTarget.TargetFieldOfView;
    showLayersOf(cameraTarget);
}

void ArenaCameraManager::PanToView(const ArenaCameraTarget& cameraTarget, const TweenHash& panHash)
{
    ArenaCameraMover->MoveTo(cameraTarget.Position(), panHash);
    ArenaCameraMover->RotateTo(cameraTarget.Self().Euler(), panHash);
    ArenaCameraMover->FieldOfViewTo(cameraTarget.TargetFieldOfView, panHash);
    showLayersOf(cameraTarget);
}

void ArenaCameraManager::previewInUpgradeRoom()
{
    SetArenaPreviewModeActive(ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::UpgradeRoom);
}

void ArenaCameraManager::SetArenaPreviewModeActive(bool active)
{
    _isInArenaPreviewMode = active;
    if (active)
    {
        _arenaPreviewActivationTime = Time().Now;
        _hasPannedToLevelPreview = false;
        if (GameModeManager::IsCoop())
            _isWaitingForPreviewCameraToSpawn = true;
    }
    else
        SnapToView(*CommentatorTarget);
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance();
        coop && TheSession().IsServer() && !TheSession().IsSinglePlayer())
        coop->SetArenaPreviewCameraActive(active);
}

void ArenaCameraManager::OnFrame()
{
    constexpr double timeForLevelToStart = 0.2;
    if (!_isInArenaPreviewMode || _hasPannedToLevelPreview ||
        Time().Now <= _arenaPreviewActivationTime + timeForLevelToStart)
        return;
    _hasPannedToLevelPreview = true;
    const DifficultyTier tier = EndlessModeManager::Instance()->GetCurrentDifficultyTier();
    for (const LevelEditorPreviewCamera* viewpoint : App::Current().World.All<LevelEditorPreviewCamera>())
        if (viewpoint->IsCompatibleWithDifficulty(tier))
            return isLevelBetween(viewpoint->CameraTarget->Position(), ArenaCameraTransform->Position())
                       ? SnapToView(*viewpoint->CameraTarget)
                       : PanToView(*viewpoint->CameraTarget);
    PanToView(*WideArenaTarget);
}

void ArenaCameraManager::OnPreviewCameraSpawned(LevelEditorPreviewCamera& previewCamera)
{
    if (!_isWaitingForPreviewCameraToSpawn ||
        !previewCamera.IsCompatibleWithDifficulty(EndlessModeManager::Instance()->GetCurrentDifficultyTier()))
        return;
    PanToView(*previewCamera.CameraTarget);
    _isWaitingForPreviewCameraToSpawn = false;
    _hasPannedToLevelPreview = true;
}

void ArenaCameraManager::ShowTitleScreenCamera()
{
    TitleScreenLogoCamera->Self().SetActive(true);
    refreshLogoViewport();
    Object& eye = TitleScreenLevelCamera->Self();
    eye.SetActive(true);
    eye.SetParent(ArenaCameraTransform, Keep::LocalPose);
    eye.SetLocalPosition({});
    eye.SetLocalEuler({});
}

void ArenaCameraManager::SkipHiddenCommentators()
{
    const Vector3 camera = CommentatorTarget->Position(), booth = camera + CommentatorTarget->Self().Forward() * 12;
    DrawnThings drawn; // not all scenery has colliders
    drawn.Gather(Bounds::Around(camera, Vector3::One() * 24), ~0u);
    if (drawn.First(camera, booth, true).Who)
        SnapToView(*WideArenaTarget);
}

void ArenaCameraManager::HideTitleScreenCamera()
{
    SnapToView(*CommentatorTarget);
    TitleScreenLevelCamera->Self().SetActive(false);
    TitleScreenLogoCamera->Self().SetActive(false);
}

void ArenaCameraManager::SetTitleScreenLogoVisible(bool visible) { TitleScreenLogo->SetActive(visible); }

void ArenaCameraManager::refreshLogoViewport()
{
    if (!TitleScreenLogoCamera || !TitleScreenLogoCamera->Self().IsActive())
        return;
    // Centre the logo above the column of buttons.
    const GameUIRoot& root = *GameUIRoot::Instance();
    const Rectangle& column = *root.TitleScreenUI->RootButtonsContainer;
    const float middle = column.AnchoredPosition().X + column.Size().X / 2, whole = root.Find<Rectangle>()->Size().X;
    if (whole <= 0)
        return;
    TitleScreenLogoCamera->Viewport.X = 0;
    TitleScreenLogoCamera->Viewport.Width = 2 * middle / whole;
}

void ArenaCameraManager::TurnOffArenaCamera()
{
    if (ArenaCamera)
        ArenaCamera->SetEnabled(false);
}

void ArenaCameraManager::TurnOnArenaCamera()
{
    if (ArenaCamera)
        ArenaCamera->SetEnabled(true);
}

void ArenaCameraManager::RegisterArenaCamera(LevelEditorArenaCamera* camera)
{
    _currentLevelEditorArenaCamera = camera;
    if (!camera)
        return;
    TurnOffArenaCamera();
    ArenaTVManager::Instance()->OnLevelEditorCameraChanged(camera->UseHighDefTexture, camera->UseUnlitTexture);
}

void ArenaCameraManager::DeRegisterArenaCamera(const LevelEditorArenaCamera* camera)
{
    if (camera != _currentLevelEditorArenaCamera)
        return;
    _currentLevelEditorArenaCamera = nullptr;
    TurnOnArenaCamera();
    if (ArenaTVManager* screens = ArenaTVManager::Instance())
        screens->SetMainChannelMaterial(screens->CommentatorsMaterial);
}

Camera* ArenaCameraManager::GetFilmingCamera() const
{
    return _currentLevelEditorArenaCamera ? _currentLevelEditorArenaCamera->Camera.Get() : ArenaCamera.Get();
}

void ArenaCameraManager::ReparentPlayerCamera(float travelTime, Callback<> completeCallback)
{
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->ReparentCamera(*ArenaCameraTransform, travelTime, true, std::move(completeCallback));
}

} // namespace tarnwick
