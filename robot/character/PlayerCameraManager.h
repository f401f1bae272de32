#pragma once
#include "core/audio/PointOfView.h"
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/render/Texture.h"

namespace tarnwick
{

/// How colours can look. The numbers stand in levels.
enum class ColorGradingLutTextureID
{
    Default = 0,
    GhostBlue = 1,
    TimeSlowed = 2,
    Desaturated = 3,
    Desaturated_HighContrast = 5,
    Saturated = 6
};

struct ColorGradingLutTextureDescription
{
    ColorGradingLutTextureID TextureID = ColorGradingLutTextureID::Default;
    std::shared_ptr<Texture> LutTexture;

    static void Describe(TypeOf<ColorGradingLutTextureDescription>& type);
};

/// Knows the templates of cameras and looks of the picture, and answers for the camera through which the player sees.
class PlayerCameraManager : public Singleton<PlayerCameraManager, PointOfView>
{
public:
    /// For spectators, while there is no main camera.
    Ref<Object> DefaultGameCameraTemplate;
    // What carries the camera of robots with legs, and of ships.
    Ref<Object> MechCameraTransformTemplate, BattleCruiserCameraTemplate;
    /// Stands in for a player whose mind is on its way: what waits for him wakes up.
    PooledTemplate ConsciousnessTransferTriggerActivatorPool;
    std::vector<ColorGradingLutTextureDescription> LutTextures;

    static void Describe(TypeOf<PlayerCameraManager>& type);

    void OnCreated() override;

    void ShakeCamera(float amount, float duration);
    Camera* GetMainCamera() const override;
    float GetDistanceToCameraFocus(const Vector3& position) const override;
    /// None for one that is not there.
    std::shared_ptr<Texture> GetColorGradingLutTexture(ColorGradingLutTextureID textureID) const;
    /// By its place in LutTextures; the default one for a place beyond.
    std::shared_ptr<Texture> GetColorGradingLutTexture(int lutTextureIndex) const;
    Object* SpawnConsciousnessTransferTriggerActivator()
    {
        return ConsciousnessTransferTriggerActivatorPool.InstantiateNewObject();
    }
};

} // namespace tarnwick
