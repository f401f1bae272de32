#include "robot/character/PlayerCameraManager.h"
#include "ai/CharacterTracker.h"
#include "engine/render/Camera.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void ColorGradingLutTextureDescription::Describe(TypeOf<ColorGradingLutTextureDescription>& type)
{
    type.Field("TextureID", &ColorGradingLutTextureDescription::TextureID);
    type.Field("LutTexture", &ColorGradingLutTextureDescription::LutTexture);
}

void PlayerCameraManager::Describe(TypeOf<PlayerCameraManager>& type)
{
    type.Field("DefaultGameCameraTemplate", &PlayerCameraManager::DefaultGameCameraTemplate);
    type.Field("MechCameraTransformTemplate", &PlayerCameraManager::MechCameraTransformTemplate);
    type.Field("BattleCruiserCameraTemplate", &PlayerCameraManager::BattleCruiserCameraTemplate);
    type.Field("ConsciousnessTransferTriggerActivatorPool",
               &PlayerCameraManager::ConsciousnessTransferTriggerActivatorPool);
    type.Field("LutTextures", &PlayerCameraManager::LutTextures);
}

void PlayerCameraManager::OnCreated()
{
    Singleton::OnCreated();
    for (const ColorGradingLutTextureDescription& look : LutTextures)
        if (look.LutTexture)
            look.LutTexture->Repeats = false; // white must not bleed into black
}

void PlayerCameraManager::ShakeCamera(float amount, float duration)
{
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    if (CameraShaker* shaker = player ? player->GetCameraShaker() : nullptr)
        shaker->ShakeCamera(amount, duration);
}

Camera* PlayerCameraManager::GetMainCamera() const
{
    const Character* player = CharacterTracker::Instance()->GetPlayer();
    Camera* camera = player ? player->GetPlayerCamera() : nullptr;
    return camera && camera->IsActiveAndEnabled() ? camera : Camera::Main();
}

float PlayerCameraManager::GetDistanceToCameraFocus(const Vector3& position) const
{
    return AdaptivePerformanceManager::Instance()->GetDistanceToCameraFocus(position);
}

std::shared_ptr<Texture> PlayerCameraManager::GetColorGradingLutTexture(ColorGradingLutTextureID textureID) const
{
    for (const ColorGradingLutTextureDescription& look : LutTextures)
        if (look.TextureID == textureID)
            return look.LutTexture;
    return nullptr;
}

std::shared_ptr<Texture> PlayerCameraManager::GetColorGradingLutTexture(int lutTextureIndex) const
{
    if (lutTextureIndex < 0 || static_cast<size_t>(lutTextureIndex) >= LutTextures.size())
        return GetColorGradingLutTexture(ColorGradingLutTextureID::Default);
    return LutTextures[static_cast<size_t>(lutTextureIndex)].LutTexture;
}

} // namespace tarnwick
