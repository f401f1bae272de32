#pragma once
#include "core/foundation/Singleton.h"
#include "engine/render/Material.h"

namespace tarnwick
{

class Camera;
class MeshRenderer;

enum class ArenaTVChannel
{
    None,
    Commentators,
    Main,
    WorkshopLevel,
    HumanFacts
};

/// A screen in the stadium. Its material determines what it shows.
class ArenaTV : public Component
{
public:
    Ref<MeshRenderer> ScreenRenderer;
    ArenaTVChannel Channel = ArenaTVChannel::None;
    /// If true, it shows information about the level while that is one by another player.
    bool UseForWorkshopInfo = false;

    static void Describe(TypeOf<ArenaTV>& type);

    void ChangeChannel(ArenaTVChannel newChannel);
    /// Works only once after each change of channel.
    void BackToPreviousChannel();
    void SetRenderMaterial(const std::shared_ptr<Material>& material);

    void OnStarted() override;
    void OnDisabled() override;

private:
    void refreshOnNowPlaying();
    void refresh();

    std::optional<ArenaTVChannel> _lastChannel = ArenaTVChannel::Main;
    bool _isRegistered = false;
};

/// Decides what the screens in the arena show. The camera for them draws only while a screen is in view.
class ArenaTVManager : public Singleton<ArenaTVManager>
{
public:
    /// Shows what the arena's camera films, usually the commentators.
    std::shared_ptr<Material> CommentatorsMaterial, CommentatorsMaterial_Unlit;
    std::shared_ptr<Material> WorkshopLevelInfoMaterial;
    std::shared_ptr<Material> HighDefArenaCameraMaterial, HighDefArenaCameraMaterial_Unlit;
    /// How many pictures per second the screens show.
    float PicturesPerSecond = 15;

    static void Describe(TypeOf<ArenaTVManager>& type);

    void AddManagedTV(ArenaTV& arenaTV);
    void RemoveManagedTV(ArenaTV& arenaTV);
    void refreshTexture(ArenaTV& arenaTV);

    void SetMainChannelMaterial(const std::shared_ptr<Material>& material);
    void ClearMainChannelMaterial() { SetMainChannelMaterial(CommentatorsMaterial); }
    void OnLevelEditorCameraChanged(bool cameraUseHighDefTexture, bool isUnlit);

    /// These are cleaned up, together with their textures, when the player leaves for the main menu.
    void AddCameraWithRenderTextureToCleanUpOnExit(Camera& camera);
    void AddRendererWithRenderTextureToCleanUpOnExit(MeshRenderer& renderer);
    void CleanUpAllRenderTextures();

    void OnCreated() override;
    void OnStarted() override;
    void OnLateFrame() override;

private:
    bool isAnyWatched() const;

    std::vector<Ref<ArenaTV>> _arenaTVs;
    std::shared_ptr<Material> _mainChannelMaterial;
    std::vector<Ref<Camera>> _camerasWithRenderTexturesToCleanUpOnExit;
    std::vector<Ref<MeshRenderer>> _renderersWithRenderTexturesToCleanUpOnExit;
    double _timeOfNextPicture = 0;
    Ref<Camera> _lastWatcher;
};

/// Sets the size of the textures into which cameras draw for the screens.
class RenderTextureManager : public Component
{
public:
    std::vector<std::shared_ptr<Texture>> ArenaRenderTexture;
    Vector2 ArenaConsoleResolution{512, 256}, ArenaPcResolutuion{1024, 512};

    static void Describe(TypeOf<RenderTextureManager>& type);
    void OnCreated() override;
};

/// Registers its camera and renderer for that cleanup.
class ReleaseRenderTextureOnMainMenuExit : public Component
{
public:
    Ref<tarnwick::Camera> Camera;
    Ref<MeshRenderer> Renderer;

    static void Describe(TypeOf<ReleaseRenderTextureOnMainMenuExit>& type);
    void OnCreated() override { tryRegister(); }
    void OnFrame() override;

private:
    void tryRegister();
    bool _hasRegistered = false;
};

} // namespace tarnwick
