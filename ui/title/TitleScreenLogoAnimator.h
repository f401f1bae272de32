#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Sits on the camera that shows the logo. It receives the events of the logo's animation clips, and scales the logo to
/// the width of its part of the screen.
class TitleScreenLogoAnimator : public Component
{
public:
    Ref<Object> InnerLogo;
    float VibrateAmount = 0, VibrateDuration = 0;
    /// Distance from the camera to the logo, and the width that must be visible at that distance.
    float LogoDistance = 1, VisibleWidth = 1;

    static void Describe(TypeOf<TitleScreenLogoAnimator>& type);

    void VibrateLogo();
    void PlayExplosionAudio();
    void PlayBrassmothAudio();

    void OnLateFrame() override;
};

} // namespace tarnwick
