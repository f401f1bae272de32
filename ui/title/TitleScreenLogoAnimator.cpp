/*
 * Fits the title logo to the width of the camera's view and serves the logo's animation clips: the
 * shake is done here, while both sounds are passed on to the title screen UI.
 */
#include "ui/title/TitleScreenLogoAnimator.h"

#include "engine/animation/Tween.h"
#include "engine/render/Camera.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"

namespace tarnwick
{

void TitleScreenLogoAnimator::Describe(TypeOf<TitleScreenLogoAnimator>& type)
{
    using T = TitleScreenLogoAnimator;
    type.Field("InnerLogo", &T::InnerLogo);
    type.Field("VibrateAmount", &T::VibrateAmount);
    type.Field("VibrateDuration", &T::VibrateDuration);
    type.Field("LogoDistance", &T::LogoDistance);
    type.Field("VisibleWidth", &T::VisibleWidth);
    type.Method("VibrateLogo", &T::VibrateLogo).ClipsMayCall();
    type.Method("PlayExplosionAudio", &T::PlayExplosionAudio).ClipsMayCall();
    type.Method("PlayBrassmothAudio", &T::PlayBrassmothAudio).ClipsMayCall();
}

void TitleScreenLogoAnimator::VibrateLogo()
{
    Tween::Shake(*InnerLogo, Vector3::One() * VibrateAmount, {.Time = VibrateDuration, .IsLocal = true});
}

void TitleScreenLogoAnimator::PlayExplosionAudio() { GameUIRoot::Instance()->TitleScreenUI->PlayExplosionAudio(); }

void TitleScreenLogoAnimator::PlayBrassmothAudio() { GameUIRoot::Instance()->TitleScreenUI->PlayBrassmothAudio(); }

void TitleScreenLogoAnimator::OnLateFrame()
{
    Camera& camera = *Find<Camera>();
    // Half the visible width divided by the aspect gives half the height: width 4 at aspect 2
    // makes 1, which at distance 1 is a vertical angle of 90 degrees. The floor of 0.01 prevents a
    // division by zero.
    const float halfHeight = VisibleWidth / 2 / std::max(camera.Aspect(), 0.01f);
    camera.FieldOfView = 2 * std::atan(halfHeight / LogoDistance) * RadiansToDegrees;
}

} // namespace tarnwick
