#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"
#include "presentation/speech/RealtimeSpeechManager.h"

namespace tarnwick
{

class Character;

/// Lets the robot of its object, which may be an enemy or the player's, say the lines in the keys of an animation.
class PlayRealtimeSpeech : public Component, public ICustomHideFields
{
public:
    std::string SpeechText;
    /// Defined by the template.
    RealtimeVoiceSettings VoiceSettings;

    static void Describe(TypeOf<PlayRealtimeSpeech>& type);

    void Speak(const std::string& speechText);
    /// The duration in seconds, when spoken with this voice.
    float GetSoundLength(const std::string& speechText) const;

    bool ShouldHideField(const std::string& fieldName) override;
    void OnStarted() override;

private:
    Character* speaker() const;
    void showKeyOfFrame();
    void onValueChanged(const std::string& fieldName);

    /// Ensures that a line is spoken only once when the timeline reaches its frame, even if other events refresh the
    /// inspector.
    int _shownFrame = -1;
};

} // namespace tarnwick
