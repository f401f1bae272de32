#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// The emotes and voices that settings can refer to. Every scene that has settings has an implementation.
class EmoteChoices
{
public:
    virtual ~EmoteChoices() = default;
    /// True if all these emotes exist.
    virtual bool AreEmotesValid(const std::vector<std::string>& emoteIDs) const = 0;
    /// The emotes on a new player's emote wheel.
    virtual std::vector<std::string> GetDefaultSelectedEmoteIDs() const = 0;
    /// 1 or higher.
    virtual int GetRandomVoiceID() const = 0;
    virtual float GetRandomPitch() const = 0;
};

} // namespace tarnwick
