#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Stands on the camera that shows the logo: hears the events of the logo's clips, and keeps the logo as wide as its
/// part of the screen.
class TitleScreenLogoAnimator : public Component
{
public:
    Ref<Object> InnerLogo;
    float VibrateAmount = 0, VibrateDuration = 0;
    /// How far before the camera the logo stands, and how much is to be seen there from side to side.
    float LogoDistance = 1, VisibleWidth = 1;

    static void Describe(TypeOf<TitleScreenLogoAnimator>& type);

    void VibrateLogo();
    void PlayExplosionAudio();
    void PlayBrassmothAudio();

    void OnLateFrame() override;
};

} // namespace tarnwick
