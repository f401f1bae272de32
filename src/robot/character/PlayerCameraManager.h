#pragma once
#include "core/audio/PointOfView.h"
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/render/Texture.h"

namespace tarnwick
{

/// Colour gradings of the picture. Levels store the numbers.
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

/// Has the templates of cameras and the colour gradings, and gives access to the camera that the player sees through.
class PlayerCameraManager : public Singleton<PlayerCameraManager, PointOfView>
{
public:
    /// For spectators, while there is no main camera.
    Ref<Object> DefaultGameCameraTemplate;
    // The camera holders of legged robots, and of ships.
    Ref<Object> MechCameraTransformTemplate, BattleCruiserCameraTemplate;
    /// Stands in for a player whose mind is being transferred, and activates whatever waits for the player.
    PooledTemplate ConsciousnessTransferTriggerActivatorPool;
    std::vector<ColorGradingLutTextureDescription> LutTextures;

    static void Describe(TypeOf<PlayerCameraManager>& type);

    void OnCreated() override;

    void ShakeCamera(float amount, float duration);
    Camera* GetMainCamera() const override;
    float GetDistanceToCameraFocus(const Vector3& position) const override;
    /// null if there is none.
    std::shared_ptr<Texture> GetColorGradingLutTexture(ColorGradingLutTextureID textureID) const;
    /// Takes an index into LutTextures. Returns the default one if the index is out of range.
    std::shared_ptr<Texture> GetColorGradingLutTexture(int lutTextureIndex) const;
    Object* SpawnConsciousnessTransferTriggerActivator()
    {
        return ConsciousnessTransferTriggerActivatorPool.InstantiateNewObject();
    }
};

} // namespace tarnwick
