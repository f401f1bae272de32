#include "presentation/arena/ArenaTVManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/NowPlayingWorkshopManager.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/arena/LevelCameras.h"

namespace tarnwick
{

// --- A screen ---

void ArenaTV::Describe(TypeOf<ArenaTV>& type)
{
    type.Field("ScreenRenderer", &ArenaTV::ScreenRenderer);
    type.Field("Channel", &ArenaTV::Channel);
    type.Field("UseForWorkshopInfo", &ArenaTV::UseForWorkshopInfo);
}

void ArenaTV::OnStarted()
{
    ArenaTVManager::Instance()->AddManagedTV(*this);
    _isRegistered = true;
    refreshOnNowPlaying();
    for (Event<> event : {GlobalEvents::WorkshopNowPlayingChanged, GlobalEvents::ArenaLiftStarted})
        GlobalEventManager::Instance()->AddEventListener(event, this, &ArenaTV::refreshOnNowPlaying);
}

void ArenaTV::OnDisabled()
{
    ArenaTVManager* manager = ArenaTVManager::Instance();
    if (std::exchange(_isRegistered, false) && manager)
        manager->RemoveManagedTV(*this);
}

void ArenaTV::refreshOnNowPlaying()
{
    if (UseForWorkshopInfo)
    {
        if (NowPlayingWorkshopManager::IsCurrentlyPlayingWorkshopItem())
            ChangeChannel(ArenaTVChannel::WorkshopLevel);
        else
            BackToPreviousChannel();
    }
    else if (Channel == ArenaTVChannel::HumanFacts && GameModeManager::IsCoop())
        ChangeChannel(ArenaTVChannel::Commentators);
}

void ArenaTV::ChangeChannel(ArenaTVChannel newChannel)
{
    if (newChannel != Channel)
        _lastChannel = Channel;
    Channel = newChannel;
    refresh();
}

void ArenaTV::BackToPreviousChannel()
{
    if (!_lastChannel)
        return;
    Channel = *std::exchange(_lastChannel, std::nullopt);
    refresh();
}

void ArenaTV::refresh()
{
    if (ArenaTVManager* manager = ArenaTVManager::Instance())
        manager->refreshTexture(*this);
}

void ArenaTV::SetRenderMaterial(const std::shared_ptr<Material>& material)
{
    if (ScreenRenderer)
        ScreenRenderer->Material = material;
}

// --- All screens ---

void ArenaTVManager::Describe(TypeOf<ArenaTVManager>& type)
{
    type.Field("CommentatorsMaterial", &ArenaTVManager::CommentatorsMaterial);
    type.Field("CommentatorsMaterial_Unlit", &ArenaTVManager::CommentatorsMaterial_Unlit);
    type.Field("WorkshopLevelInfoMaterial", &ArenaTVManager::WorkshopLevelInfoMaterial);
    type.Field("HighDefArenaCameraMaterial", &ArenaTVManager::HighDefArenaCameraMaterial);
    type.Field("HighDefArenaCameraMaterial_Unlit", &ArenaTVManager::HighDefArenaCameraMaterial_Unlit);
    type.Field("PicturesPerSecond", &ArenaTVManager::PicturesPerSecond).AtLeast(1);
}

void ArenaTVManager::OnCreated()
{
    Singleton::OnCreated();
    _mainChannelMaterial = CommentatorsMaterial;
}

void ArenaTVManager::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ExitingToMainMenu, this,
                                                     &ArenaTVManager::CleanUpAllRenderTextures);
}

void ArenaTVManager::AddManagedTV(ArenaTV& arenaTV)
{
    _arenaTVs.emplace_back(arenaTV);
    refreshTexture(arenaTV);
}

void ArenaTVManager::RemoveManagedTV(ArenaTV& arenaTV) { std::erase(_arenaTVs, Ref<ArenaTV>(arenaTV)); }

void ArenaTVManager::refreshTexture(ArenaTV& arenaTV)
{
    switch (arenaTV.Channel)
    {
    case ArenaTVChannel::Commentators:
        return arenaTV.SetRenderMaterial(CommentatorsMaterial);
    case ArenaTVChannel::Main:
        return arenaTV.SetRenderMaterial(_mainChannelMaterial);
    case ArenaTVChannel::WorkshopLevel:
        return arenaTV.SetRenderMaterial(WorkshopLevelInfoMaterial);
    case ArenaTVChannel::None:
    case ArenaTVChannel::HumanFacts:
        break;
    }
}

void ArenaTVManager::SetMainChannelMaterial(const std::shared_ptr<Material>& material)
{
    _mainChannelMaterial = material;
    for (const Ref<ArenaTV>& screen : _arenaTVs)
        if (screen)
            refreshTexture(*screen);
}

void ArenaTVManager::OnLevelEditorCameraChanged(bool cameraUseHighDefTexture, bool isUnlit)
{
    SetMainChannelMaterial(cameraUseHighDefTexture
                               ? (isUnlit ? HighDefArenaCameraMaterial_Unlit : HighDefArenaCameraMaterial)
                               : (isUnlit ? CommentatorsMaterial_Unlit : CommentatorsMaterial));
}

bool ArenaTVManager::isAnyWatched() const
{
    const Camera* eye = Camera::Main();
    return eye && std::ranges::any_of(_arenaTVs,
                                      [eye](const Ref<ArenaTV>& screen)
                                      {
                                          return screen && screen->ScreenRenderer &&
                                                 (screen->Channel == ArenaTVChannel::Commentators ||
                                                  screen->Channel == ArenaTVChannel::Main) &&
                                                 eye->Sees(screen->ScreenRenderer->Box());
                                      });
}

/// Late, when it is known which camera shows this frame.
void ArenaTVManager::OnLateFrame()
{
    // After a cut, the last picture may be old, or there may be none yet.
    const bool isCut = std::exchange(_lastWatcher, Camera::Main()) != Camera::Main();
    if ((Time().UnscaledNow < _timeOfNextPicture && !isCut) || !isAnyWatched())
        return;
    _timeOfNextPicture = Time().UnscaledNow + 1 / PicturesPerSecond;
    if (ArenaCameraManager* cameras = ArenaCameraManager::Instance())
        if (Camera* filming = cameras->GetFilmingCamera())
            filming->Draw();
}

// --- Cleaning up ---

void ArenaTVManager::AddCameraWithRenderTextureToCleanUpOnExit(Camera& camera)
{
    _camerasWithRenderTexturesToCleanUpOnExit.emplace_back(camera);
}

void ArenaTVManager::AddRendererWithRenderTextureToCleanUpOnExit(MeshRenderer& renderer)
{
    _renderersWithRenderTexturesToCleanUpOnExit.emplace_back(renderer);
}

void ArenaTVManager::CleanUpAllRenderTextures()
{
    for (const Ref<MeshRenderer>& renderer : _renderersWithRenderTexturesToCleanUpOnExit)
        if (renderer)
        {
            App::Current().Log.Message("Destroying renderer! " + renderer->Self().Name);
            renderer->Self().Destroy();
        }
    for (const Ref<Camera>& camera : _camerasWithRenderTexturesToCleanUpOnExit)
        if (camera)
        {
            App::Current().Log.Message("Destroying camera! " + camera->Self().Name);
            camera->Target = nullptr;
            camera->Self().Destroy();
        }
}

void RenderTextureManager::Describe(TypeOf<RenderTextureManager>& type)
{
    using T = RenderTextureManager;
    type.Field("ArenaRenderTexture", &T::ArenaRenderTexture);
    type.Field("ArenaConsoleResolution", &T::ArenaConsoleResolution);
    type.Field("ArenaPcResolutuion", &T::ArenaPcResolutuion);
}

void RenderTextureManager::OnCreated()
{
    const Vector2 size = GameVersionManager::IsConsoleBuild() ? ArenaConsoleResolution : ArenaPcResolutuion;
    for (const std::shared_ptr<Texture>& picture : ArenaRenderTexture)
        picture->Resize(CutToInt(size.X), CutToInt(size.Y));
}

void ReleaseRenderTextureOnMainMenuExit::Describe(TypeOf<ReleaseRenderTextureOnMainMenuExit>& type)
{
    type.Field("Camera", &ReleaseRenderTextureOnMainMenuExit::Camera);
    type.Field("Renderer", &ReleaseRenderTextureOnMainMenuExit::Renderer);
}

void ReleaseRenderTextureOnMainMenuExit::OnFrame()
{
    if (!_hasRegistered)
        tryRegister();
}

void ReleaseRenderTextureOnMainMenuExit::tryRegister()
{
    ArenaTVManager* manager = ArenaTVManager::Instance();
    if (!manager)
        return;
    _hasRegistered = true;
    if (Camera)
        manager->AddCameraWithRenderTextureToCleanUpOnExit(*Camera);
    if (Renderer)
        manager->AddRendererWithRenderTextureToCleanUpOnExit(*Renderer);
}

} // namespace tarnwick
