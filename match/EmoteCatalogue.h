#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// What the settings ask of the emote manager. Ask through Neighbour<EmoteCatalogue>(); while there is none, nothing is
/// chosen for the player, and nothing that he chose is doubted.
class EmoteCatalogue
{
public:
    virtual ~EmoteCatalogue() = default;
    /// Whether all of them exist.
    virtual bool AreEmotesValid(const std::vector<std::string>& /*emoteIDs*/) const { return true; }
    /// What a new player has on the wheel.
    virtual std::vector<std::string> GetDefaultSelectedEmoteIDs() const { return {}; }
    /// 1 or more; 0 for none.
    virtual int GetRandomVoiceID() const { return 0; }
    virtual float GetRandomPitch() const { return 0; }
};

} // namespace tarnwick
