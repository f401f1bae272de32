/*
 * Plays the logo animation's sounds and, at its end, hands over to SplashScreenFlowManager, which
 * leads on to the next scene. The animation's events call the methods, so Describe has to register
 * them.
 */
#include "core/foundation/QuillfenSplashAnimation.h"
#include "core/foundation/SplashScreenFlowManager.h"
#include "core/persistence/DataRepository.h"

namespace tarnwick
{

void QuillfenSplashAnimation::Describe(TypeOf<QuillfenSplashAnimation>& type)
{
    using T = QuillfenSplashAnimation;
    type.Field("WhooshAudio", &T::WhooshAudio);
    type.Field("StampAudio", &T::StampAudio);
    type.Field("ZapAudio", &T::ZapAudio);
    type.Method("PlayWhooshSound", &T::PlayWhooshSound).ClipsMayCall();
    type.Method("PlayStampSound", &T::PlayStampSound).ClipsMayCall();
    type.Method("PlayZapSound", &T::PlayZapSound).ClipsMayCall();
    type.Method("GoToNextSceneIfNotPaused", &T::GoToNextSceneIfNotPaused).ClipsMayCall();
}

void QuillfenSplashAnimation::PlayWhooshSound() { WhooshAudio->Play(); }

void QuillfenSplashAnimation::PlayStampSound() { StampAudio->Play(); }

void QuillfenSplashAnimation::PlayZapSound() { ZapAudio->Play(); }

void QuillfenSplashAnimation::GoToNextSceneIfNotPaused()
{
    // Once the save data panel has been opened, its buttons call GoToNextScene, and the animation
    // must not leave the screen by itself.
    if (!SplashScreenFlowManager::Instance()->IsPausedForSaveDataManagement())
        Start(startGame());
}

Routine QuillfenSplashAnimation::startGame()
{
    // The null test comes first because the repository may not exist yet.
    while (!DataRepository::Instance() || !DataRepository::Instance()->IsInitialized)
        co_await NextFrame();
    SplashScreenFlowManager::Instance()->GoToNextScene();
}

} // namespace tarnwick
