#include "presentation/photo/TransparentScreenshotter.h"
#include "combat/weapons/WeaponModel.h"
#include "engine/base/Guid.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/WorldRoot.h"
#include "presentation/photo/TransparentPicture.h"
#include <ranges>

namespace tarnwick
{

namespace
{
/// A layer that none of the capturing cameras sees.
constexpr int unseenLayer = 1;

/// Makes the camera draw into its own texture when this frame is drawn.
void askForPicture(Camera& camera, const Screen& screen)
{
    camera.Target = Texture::MakeTarget(screen.Width, screen.Height);
    camera.DrawsEachFrame = false;
    camera.SetEnabled(true);
    camera.Draw();
}

void writePicture(const Camera& white, const Camera& black, const std::filesystem::path& file)
{
    Renderer* renderer = App::Current().Find<Renderer>();
    if (!renderer)
        return;
    const auto onWhite = renderer->ReadPixels(*white.Target), onBlack = renderer->ReadPixels(*black.Target);
    const std::vector<Colour32> pixels = WithoutBackground(onWhite->Pixels(), onBlack->Pixels());
    std::filesystem::create_directories(file.parent_path());
    Texture::Make(onBlack->Width(), onBlack->Height(), pixels.data())->WritePng(file);
}
} // namespace

void TransparentScreenshotter::Describe(TypeOf<TransparentScreenshotter>& type)
{
    type.Field("WhiteCameraTemplate", &TransparentScreenshotter::WhiteCameraTemplate);
    type.Field("BlackCameraTemplate", &TransparentScreenshotter::BlackCameraTemplate);
}

void TransparentScreenshotter::MatchCamera(Camera& cameraToMatch)
{
    FinishedWithPhotoMode();
    const auto make = [&](const Ref<Camera>& source, const Colour& background)
    {
        Camera& camera = App::Current().World.Instantiate(*source, cameraToMatch.Self());
        camera.Behind = Camera::Backdrop::Colour;
        camera.Background = background;
        camera.SetEnabled(false); // otherwise it would cover the screen until it has its own texture
        return &camera;
    };
    _whiteCamera = make(WhiteCameraTemplate, {1, 1, 1, 1});
    _blackCamera = make(BlackCameraTemplate, {0, 0, 0, 1});
    _matchedCamera = cameraToMatch;
    _layersBefore = cameraToMatch.Layers;
    const uint32_t robots = App::Current().Layers.Mask({"BodyPart", "Projectile"});
    cameraToMatch.Layers = _whiteCamera->Layers = _blackCamera->Layers = robots;
    for (const WeaponModel* weapon : App::Current().World.All<WeaponModel>())
        for (const Ref<Object>& part : weapon->PartsToDrop)
            if (part)
                moveToLayer(*part, App::Current().Layers.Of("BodyPart"));
}

void TransparentScreenshotter::moveToLayer(Object& object, int layer)
{
    if (!object.IsActive())
        return;
    _objectsToResetLayer.push_back({object, object.Layer()});
    object.SetLayer(layer);
    for (Object* child : object.Children())
        moveToLayer(*child, layer);
}

void TransparentScreenshotter::TakeShot() { Start(takeShot()); }

Routine TransparentScreenshotter::takeShot()
{
    const Screen& screen = App::Current().Kept<Screen>();
    for (const Ref<Camera>* camera : {&_whiteCamera, &_blackCamera})
    {
        (*camera)->FieldOfView = _matchedCamera->FieldOfView;
        askForPicture(**camera, screen);
    }
    co_await EndOfFrame();
    const std::string file = "Screenshots/" + NewGuid() + ".png";
    writePicture(*_whiteCamera, *_blackCamera, file);
    App::Current().Log.Message("Picture: " + file);
}

void TransparentScreenshotter::HideTargetFromCamera()
{
    constexpr float reach = 100;
    const Camera* eye = Camera::Main();
    if (!eye)
        return;
    const Ray ray = eye->RayThroughPixel(App::Current().Get<Input>().MousePosition());
    const Hit hit = App::Current().Get<Physics>().First(Cast::Along(ray.Origin, ray.Direction, reach));
    if (!hit)
        return;
    Object* target = &hit.Who->Self();
    while (target->Parent() && target->Parent() != WorldRoot::Root() &&
           target->Parent() != LevelSpecificWorldRoot::Root())
        target = target->Parent();
    moveToLayer(*target, unseenLayer);
}

void TransparentScreenshotter::FinishedWithPhotoMode()
{
    if (_matchedCamera)
        _matchedCamera->Layers = _layersBefore;
    _matchedCamera = nullptr;
    for (const Ref<Camera>* camera : {&_whiteCamera, &_blackCamera})
        if (*camera)
            (*camera)->Self().Destroy();
    for (const Moved& one :
         _objectsToResetLayer |
             std::views::reverse) // reversed, so that objects that were moved twice get their first layer back
        if (one.Target)
            one.Target->SetLayer(one.Layer);
    _objectsToResetLayer.clear();
}

// --- Recording ---

void TransparentBackgroundShotController::Describe(TypeOf<TransparentBackgroundShotController>& type)
{
    using T = TransparentBackgroundShotController;
    type.Field("FolderBasePath", &T::FolderBasePath);
    type.Field("FramesPerSecond", &T::FramesPerSecond).AtLeast(1);
    type.Field("CaptureNFrames", &T::CaptureNFrames);
    type.Field("WhiteCamera", &T::WhiteCamera);
    type.Field("BlackCamera", &T::BlackCamera);
}

void TransparentBackgroundShotController::OnStarted()
{
    WhiteCamera->Background = {1, 1, 1, 1};
    BlackCamera->Background = {0, 0, 0, 1};
    for (const Ref<Camera>* camera : {&WhiteCamera, &BlackCamera})
        (*camera)->Behind = Camera::Backdrop::Colour;
}

void TransparentBackgroundShotController::OnFrame()
{
    if (App::Current().Get<Input>().WentDown(Key::C))
        _runningCapture ? stop() : start();
    if (_runningCapture)
        Start(capture());
}

void TransparentBackgroundShotController::start()
{
    _numFramesRendered = 0;
    _runningCapture = true;
    Clocks& time = App::Current().Time;
    _fixedFrameBefore = std::exchange(time.FixedFrame, 1.0f / static_cast<float>(FramesPerSecond));
    time.Settle();
    int number = 0;
    do
        _outputFolderPath = FolderBasePath + "/" + std::to_string(number++);
    while (std::filesystem::exists(_outputFolderPath));
    std::filesystem::create_directories(_outputFolderPath);
}

void TransparentBackgroundShotController::stop()
{
    if (!std::exchange(_runningCapture, false))
        return;
    Clocks& time = App::Current().Time;
    time.FixedFrame = _fixedFrameBefore;
    time.Settle();
    App::Current().Log.Message("Pictures: " + std::to_string(_numFramesRendered) + " in " + _outputFolderPath);
}

Routine TransparentBackgroundShotController::capture()
{
    if (_numFramesRendered >= CaptureNFrames)
    {
        stop();
        co_return;
    }
    const Screen& screen = App::Current().Kept<Screen>();
    askForPicture(*BlackCamera, screen);
    askForPicture(*WhiteCamera, screen);
    co_await EndOfFrame();
    if (!_runningCapture)
        co_return;
    writePicture(*WhiteCamera, *BlackCamera, _outputFolderPath + "/" + std::to_string(_numFramesRendered) + ".png");
    ++_numFramesRendered;
}

} // namespace tarnwick
