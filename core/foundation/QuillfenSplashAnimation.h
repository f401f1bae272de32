#pragma once
#include "engine/audio/SoundSource.h"

namespace tarnwick
{

/// Stands on the maker's logo: the events of its animation call these.
class QuillfenSplashAnimation : public Component
{
public:
    Ref<SoundSource> WhooshAudio, StampAudio, ZapAudio;

    static void Describe(TypeOf<QuillfenSplashAnimation>& type);
    void PlayWhooshSound();
    void PlayStampSound();
    void PlayZapSound();
    /// The last event: leaves the logo screen as soon as the save store is ready.
    void GoToNextSceneIfNotPaused();

private:
    Routine startGame();
};

} // namespace tarnwick
