#include "ui/title/TitleScreenLogoAnimator.h"

#include "engine/animation/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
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
    type.Field("Logo", &T::Logo);
    type.Field("Shade", &T::Shade);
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
    const float halfHeight = VisibleWidth / 2 / std::max(camera.Aspect(), 0.01f);
    camera.FieldOfView = 2 * std::atan(halfHeight / LogoDistance) * RadiansToDegrees;
    fadeShade();
}

void TitleScreenLogoAnimator::fadeShade()
{
    constexpr float secondsToAppear = 0.28f, secondsToLeave = 0.12f;
    const bool isWanted = Logo->IsActive();
    _shadeOpacity = MoveTowards(_shadeOpacity, isWanted ? 1 : 0,
                                Time().UnscaledDelta / (isWanted ? secondsToAppear : secondsToLeave));
    Shade->Self().SetActive(_shadeOpacity > 0);
    Shade->OwnMaterial().SetColour("_Color", Colour::White().WithAlpha(_shadeOpacity));
}

} // namespace tarnwick
