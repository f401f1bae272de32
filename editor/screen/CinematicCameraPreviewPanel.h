#pragma once
#include "engine/ui/PointerReceiver.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class LevelEditorCinematicCamera;

/// Shows what the level's cameras see that are to be previewed. While an animation is edited, that is the camera which
/// films in its current frame. It can be pulled anywhere.
class CinematicCameraPreviewPanel : public GamePanel, public PointerReceiver
{
public:
    Ref<Object> PreviewArea;

    static void Describe(TypeOf<CinematicCameraPreviewPanel>& type);

    void Initalize();

    void OnPointerDown(const PointerEvent& event) override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void onCamerasChanged();
    void findCameras();
    void refreshVisibility();
    void previewCameraOfAnimation() const;

    /// Looking for them takes too long for each frame of an animation.
    std::vector<Ref<LevelEditorCinematicCamera>> _cinematicCameras;
    bool _isAnyPreviewed = false;
    bool _refreshVisibilityNextFrame = false;
    /// What comes and goes with the same event is there, or gone, a little later.
    double _refreshAgainAt = -1;
    bool _isDragging = false, _hasAddedEventListeners = false;
    Vector2 _dragOffset;
};

} // namespace tarnwick
