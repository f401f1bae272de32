#include "editor/screen/CinematicCameraPreviewPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Rectangle.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "presentation/arena/LevelCameras.h"
#include "ui/UIManager.h"

namespace tarnwick
{

namespace
{
constexpr std::array events{GlobalEvents::LevelEditorLevelOpened, GlobalEvents::LevelEditorObjectDeleted,
                            GlobalEvents::LevelEditorCinematicCameraPreviewChanged,
                            GlobalEvents::SectionVisibilityChanged};

template <class Camera>
bool isAnyPreviewed()
{
    return std::ranges::any_of(App::Current().World.All<Camera>(),
                               [](const Camera* camera) { return camera->PreviewInLevelEditor; });
}
} // namespace

void CinematicCameraPreviewPanel::Describe(TypeOf<CinematicCameraPreviewPanel>& type)
{
    type.Base<GamePanel>();
    type.Field("PreviewArea", &CinematicCameraPreviewPanel::PreviewArea);
}

void CinematicCameraPreviewPanel::Initalize()
{
    if (!std::exchange(_hasAddedEventListeners, true))
    {
        GlobalEventManager& bus = *GlobalEventManager::Instance();
        for (Event<> event : events)
            bus.AddEventListener(event, this, &CinematicCameraPreviewPanel::onCamerasChanged);
        bus.AddEventListener(GlobalEvents::LevelEditorAnimationCurrentFrameChanged, this,
                             &CinematicCameraPreviewPanel::refreshVisibility);
    }
    findCameras();
}

/// Waits until the next frame, because opening a level sends the event once for each of its cameras.
void CinematicCameraPreviewPanel::onCamerasChanged()
{
    _refreshVisibilityNextFrame = true;
    _refreshAgainAt = Time().Now + 0.2;
}

void CinematicCameraPreviewPanel::findCameras()
{
    const auto cameras = App::Current().World.All<LevelEditorCinematicCamera>();
    _cinematicCameras.assign(cameras.begin(), cameras.end());
    _isAnyPreviewed = isAnyPreviewed<LevelEditorCinematicCamera>() || isAnyPreviewed<LevelEditorPreviewCamera>() ||
                      isAnyPreviewed<LevelEditorArenaCamera>();
    refreshVisibility();
}

void CinematicCameraPreviewPanel::refreshVisibility()
{
    previewCameraOfAnimation();
    PreviewArea->SetActive(_isAnyPreviewed);
}

void CinematicCameraPreviewPanel::previewCameraOfAnimation() const
{
    const LevelEditorAnimation* animation = LevelEditorAnimationManager::Instance()->GetSelectedAnimation();
    if (!animation)
        return;
    const LevelEditorCinematicCamera* chosen = nullptr;
    int chosenFrame = -1;
    for (const LevelEditorCinematicCamera* camera : _cinematicCameras)
    {
        const auto* calls = dynamic_cast<const AnimatedStringTrack*>(
            camera && camera->Self().IsActive()
                ? animation->GetTrackForObject(camera->GetObjectPlacedInLevel(), AnimatedPropertyType::CallMethod)
                : nullptr);
        const AnimatedStringKeyframe* latest =
            calls ? calls->GetValueBeforeOrOn(animation->GetCurrentFrame()) : nullptr;
        if (latest && latest->Value == "TurnOn" && latest->Frame > chosenFrame)
            chosen = camera, chosenFrame = latest->Frame;
    }
    if (chosen)
        for (LevelEditorCinematicCamera* camera : _cinematicCameras)
            if (camera)
                camera->SetPreviewCameraVisibility(camera == chosen);
}

void CinematicCameraPreviewPanel::OnPointerDown(const PointerEvent& event)
{
    if (event.Button != 0)
        return;
    _isDragging = true;
    _dragOffset =
        UIManager::Instance()->GetUIRootAnchoredPositionFromMousePosition() - Find<Rectangle>()->AnchoredPosition();
}

void CinematicCameraPreviewPanel::OnFrame()
{
    const bool isLaterNow = _refreshAgainAt >= 0 && Time().Now >= _refreshAgainAt;
    if (isLaterNow)
        _refreshAgainAt = -1;
    if (std::exchange(_refreshVisibilityNextFrame, false) || isLaterNow)
        findCameras();
    if (!_isDragging)
        return;
    if (App::Current().Get<Input>().MouseWentUp(0))
        _isDragging = false;
    else
        Find<Rectangle>()->SetAnchoredPosition(UIManager::Instance()->GetUIRootAnchoredPositionFromMousePosition() -
                                               _dragOffset);
}

} // namespace tarnwick
