#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// The emotes and voices that settings may name. Every scene with settings has somebody who answers.
class EmoteChoices
{
public:
    virtual ~EmoteChoices() = default;
    /// Whether all of them exist.
    virtual bool AreEmotesValid(const std::vector<std::string>& emoteIDs) const = 0;
    /// What a new player has on the wheel.
    virtual std::vector<std::string> GetDefaultSelectedEmoteIDs() const = 0;
    /// 1 or more.
    virtual int GetRandomVoiceID() const = 0;
    virtual float GetRandomPitch() const = 0;
};

} // namespace tarnwick
