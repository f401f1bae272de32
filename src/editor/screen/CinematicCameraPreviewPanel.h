#pragma once
#include "engine/ui/PointerReceiver.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class LevelEditorCinematicCamera;

/// Shows the view of the level's cameras that have the preview turned on. While an animation is being edited, that is
/// the camera that films its current frame. The panel can be dragged anywhere.
class CinematicCameraPreviewPanel : public GamePanel, public PointerReceiver
{
public:
    Ref<Object> PreviewArea;

    static void Describe(TypeOf<CinematicCameraPreviewPanel>& type);

    void Initalize();

    void OnPointerDown(const PointerEvent& event) override;
    void OnFrame() override;

private:
    void onCamerasChanged();
    void findCameras();
    void refreshVisibility();
    void previewCameraOfAnimation() const;

    /// Cached, because searching for the cameras in each frame of an animation would take too long.
    std::vector<Ref<LevelEditorCinematicCamera>> _cinematicCameras;
    bool _isAnyPreviewed = false;
    bool _refreshVisibilityNextFrame = false;
    /// Time of a second refresh, because objects that the same event adds or removes may change a little later.
    double _refreshAgainAt = -1;
    bool _isDragging = false, _hasAddedEventListeners = false;
    Vector2 _dragOffset;
};

} // namespace tarnwick
