#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"
#include "presentation/speech/RealtimeSpeechManager.h"

namespace tarnwick
{

class Character;

/// Lets the robot of its object, an enemy or the player's, say what the keys of an animation tell it to.
class PlayRealtimeSpeech : public Component, public ICustomHideFields
{
public:
    std::string SpeechText;
    /// What its template says.
    RealtimeVoiceSettings VoiceSettings;

    static void Describe(TypeOf<PlayRealtimeSpeech>& type);

    void Speak(const std::string& speechText);
    /// In seconds, with its voice.
    float GetSoundLength(const std::string& speechText) const;

    bool ShouldHideField(const std::string& fieldName) override;
    void OnStarted() override;

private:
    Character* speaker() const;
    void showKeyOfFrame();
    void onValueChanged(const std::string& fieldName);

    /// So that it says a line once when the timeline comes there, whatever else happens.
    int _shownFrame = -1;
};

} // namespace tarnwick
