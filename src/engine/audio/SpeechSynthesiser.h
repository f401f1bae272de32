#pragma once
#include "engine/audio/Sound.h"
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;

enum class Voicing
{
    Natural,
    Whisper
};

/// Lets a robot speak any text, in a flat metallic voice, through the SoundSource of the same object.
class SpeechSynthesiser : public Component
{
public:
    /// The language of the texts, such as "de" or "zh-CN". If it has no voice, they are read as English.
    std::string Language = "en";

    /// Longer frames mean slower speech; 10 ms is the usual speed. Flutter makes the pitch waver; 0 turns it off.
    void SetUp(int frameMilliseconds, int flutter, float flutterSpeed);

    /// `pitch` is in Hz. Returns false if nothing is spoken, because the text is empty or the source cannot play.
    bool Speak(const std::string& text, int pitch, Voicing voicing = Voicing::Natural);
    bool IsTalking() const;
    /// Returns the sound that Speak would play, for example to know its length in advance, or null if there is nothing
    /// to say. The most recent sounds are cached.
    std::shared_ptr<Sound> Prepare(const std::string& text, int pitch, Voicing voicing = Voicing::Natural);

    /// Loads the voices on another thread, so that the first line does not have to wait for them.
    static void LoadVoicesSoon();

    static void Describe(TypeOf<SpeechSynthesiser>&) {}

private:
    struct Line
    {
        std::string Text, Language;
        int Pitch, FrameLength, Flutter;
        float FlutterSpeed;
        Voicing Voice;
        bool operator==(const Line&) const = default;
    };
    static std::shared_ptr<Sound> synthesise(const Line& line);

    int _frameLength = 10;
    int _flutter = 10;
    float _flutterSpeed = 1;
    std::vector<std::pair<Line, std::shared_ptr<Sound>>> _prepared;
};

} // namespace tarnwick
