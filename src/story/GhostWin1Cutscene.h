#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The ghost says goodbye to the first escaped human, and lets the player continue.
class GhostWin1Cutscene : public Component
{
public:
    /// Seconds.
    float DelayBeforeSpeech = 0;

    static void Describe(TypeOf<GhostWin1Cutscene>& type);
    void StartCutscene();
    void OnFrame() override;

private:
    void onSpeechFinished();

    bool _isSpeaking = false;
};

} // namespace tarnwick
