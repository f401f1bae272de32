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

/// A screen in the stadium. What it shows is the material that it wears.
class ArenaTV : public Component
{
public:
    Ref<MeshRenderer> ScreenRenderer;
    ArenaTVChannel Channel = ArenaTVChannel::None;
    /// Tells of the level while that is one made by a player.
    bool UseForWorkshopInfo = false;

    static void Describe(TypeOf<ArenaTV>& type);

    void ChangeChannel(ArenaTVChannel newChannel);
    /// Once; from then on there is none to go back to.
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

/// Says what the screens round the arena show, and lets the camera behind it draw while anybody looks at one.
class ArenaTVManager : public Singleton<ArenaTVManager>
{
public:
    /// What the arena's camera films: the commentators, mostly.
    std::shared_ptr<Material> CommentatorsMaterial, CommentatorsMaterial_Unlit;
    std::shared_ptr<Material> WorkshopLevelInfoMaterial;
    std::shared_ptr<Material> HighDefArenaCameraMaterial, HighDefArenaCameraMaterial_Unlit;
    /// The screens' pictures a second.
    float PicturesPerSecond = 15;

    static void Describe(TypeOf<ArenaTVManager>& type);

    void AddManagedTV(ArenaTV& arenaTV);
    void RemoveManagedTV(ArenaTV& arenaTV);
    void refreshTexture(ArenaTV& arenaTV);

    void SetMainChannelMaterial(const std::shared_ptr<Material>& material);
    void ClearMainChannelMaterial() { SetMainChannelMaterial(CommentatorsMaterial); }
    void OnLevelEditorCameraChanged(bool cameraUseHighDefTexture, bool isUnlit);

    /// What is gone with its picture when the player leaves for the main menu.
    void AddCameraWithRenderTextureToCleanUpOnExit(Camera& camera);
    void AddRendererWithRenderTextureToCleanUpOnExit(MeshRenderer& renderer);
    void CleanUpAllRenderTextures();

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;

private:
    bool isAnyWatched() const;

    std::vector<Ref<ArenaTV>> _arenaTVs;
    std::shared_ptr<Material> _mainChannelMaterial;
    std::vector<Ref<Camera>> _camerasWithRenderTexturesToCleanUpOnExit;
    std::vector<Ref<MeshRenderer>> _renderersWithRenderTexturesToCleanUpOnExit;
    double _timeOfNextPicture = 0;
};

/// Gives the pictures that cameras draw for screens their size.
class RenderTextureManager : public Component
{
public:
    std::vector<std::shared_ptr<Texture>> ArenaRenderTexture;
    Vector2 ArenaConsoleResolution{512, 256}, ArenaPcResolutuion{1024, 512};

    static void Describe(TypeOf<RenderTextureManager>& type);
    void OnCreated() override;
};

/// Names its camera and renderer to be cleaned up.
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
