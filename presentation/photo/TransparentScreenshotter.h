#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Camera;

/// Takes pictures of robots and projectiles alone, on a clear ground. It rides on the free camera.
class TransparentScreenshotter : public Component
{
public:
    Ref<Camera> WhiteCameraTemplate, BlackCameraTemplate;

    static void Describe(TypeOf<TransparentScreenshotter>& type);

    /// That camera, too, sees nothing else from now on.
    void MatchCamera(Camera& cameraToMatch);
    /// Writes a file into the folder Screenshots when this frame is drawn.
    void TakeShot();
    /// Takes what the pointer is on out of the pictures.
    void HideTargetFromCamera();
    /// Everything is as it was before.
    void FinishedWithPhotoMode();

private:
    Routine takeShot();
    /// With all below it that is active, until photo mode ends.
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

/// Films on a clear ground: a picture a frame, at its own pace, until C is pressed again or there are enough.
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
