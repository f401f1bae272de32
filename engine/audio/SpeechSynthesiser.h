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

/// Lets a robot say any text, in a flat metal voice, through the SoundSource of the same object.
class SpeechSynthesiser : public Component
{
public:
    /// Longer frames speak slower; 10 ms is the usual pace. Flutter lets the pitch waver, 0 not at all.
    void SetUp(int frameMilliseconds, int flutter, float flutterSpeed);

    /// `pitch` in Hz. False when nothing is said: an empty text, a source that cannot play.
    bool Speak(const std::string& text, int pitch, Voicing voicing = Voicing::Natural);
    bool IsTalking() const;
    /// What Speak would say, to know its length ahead; null for nothing. The last ones are kept.
    std::shared_ptr<Sound> Prepare(const std::string& text, int pitch, Voicing voicing = Voicing::Natural);

    /// Loads the voices on another thread, so that no first line waits for them.
    static void LoadVoicesSoon();

    static void Describe(TypeOf<SpeechSynthesiser>&) {}

private:
    struct Line
    {
        std::string Text;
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
