#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class MeshRenderer;

/// Sits on the camera that shows the logo. It receives the events of the logo's animation clips, scales the logo to the
/// width of its part of the screen, and fades the shade behind it.
class TitleScreenLogoAnimator : public Component
{
public:
    Ref<Object> InnerLogo;
    float VibrateAmount = 0, VibrateDuration = 0;
    /// Distance from the camera to the logo, and the width that must be visible at that distance.
    float LogoDistance = 1, VisibleWidth = 1;
    Ref<Object> Logo;
    /// Also darkens what is behind the buttons. So it fades in and out like them, although the logo comes and goes at
    /// once.
    Ref<MeshRenderer> Shade;

    static void Describe(TypeOf<TitleScreenLogoAnimator>& type);

    void VibrateLogo();
    void PlayExplosionAudio();
    void PlayBrassmothAudio();

    void OnLateFrame() override;

private:
    void fadeShade();

    float _shadeOpacity = 0;
};

} // namespace tarnwick
