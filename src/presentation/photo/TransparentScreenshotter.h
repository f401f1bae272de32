#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Camera;

/// Takes pictures of only the robots and projectiles, on a transparent background. It sits on the free camera.
class TransparentScreenshotter : public Component
{
public:
    Ref<Camera> WhiteCameraTemplate, BlackCameraTemplate;

    static void Describe(TypeOf<TransparentScreenshotter>& type);

    /// From now on, that camera also shows only those.
    void MatchCamera(Camera& cameraToMatch);
    /// Writes a file to the Screenshots folder at the end of this frame.
    void TakeShot();
    /// Removes the object under the pointer from the pictures.
    void HideTargetFromCamera();
    /// Restores everything to its previous state.
    void FinishedWithPhotoMode();

private:
    Routine takeShot();
    /// Includes all active children. Reverted when photo mode ends.
    void moveToLayer(Object& object, int layer);

    Ref<Camera> _matchedCamera, _whiteCamera, _blackCamera;
    uint32_t _layersBefore = 0;
    struct Moved
    {
        Ref<Object> Target;
        int Layer;
    };
    std::vector<Moved> _objectsToResetLayer;
};

/// Records pictures on a transparent background, one per frame at a fixed frame rate. It starts when C is pressed, and
/// stops when C is pressed again or there are enough pictures.
class TransparentBackgroundShotController : public Component
{
public:
    std::string FolderBasePath = "Screenshots";
    int FramesPerSecond = 48;
    int CaptureNFrames = 100;
    Ref<Camera> WhiteCamera, BlackCamera;

    static void Describe(TypeOf<TransparentBackgroundShotController>& type);

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override { stop(); }

private:
    void start();
    void stop();
    Routine capture();

    std::string _outputFolderPath;
    int _numFramesRendered = 0;
    bool _runningCapture = false;
    float _fixedFrameBefore = 0;
};

} // namespace tarnwick
