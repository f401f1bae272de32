#pragma once
#include "engine/audio/SoundSource.h"

namespace tarnwick
{

/// Sits on the studio's logo. The events of the logo's animation call these methods.
class QuillfenSplashAnimation : public Component
{
public:
    Ref<SoundSource> WhooshAudio, StampAudio, ZapAudio;

    static void Describe(TypeOf<QuillfenSplashAnimation>& type);
    void PlayWhooshSound();
    void PlayStampSound();
    void PlayZapSound();
    /// Called by the last event. Leaves the logo screen as soon as the save store is ready.
    void GoToNextSceneIfNotPaused();

private:
    Routine startGame();
};

} // namespace tarnwick
