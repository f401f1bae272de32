#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/settings/EmoteChoices.h"

namespace tarnwick
{

/// Knows all emotes and their voices.
class EmoteManager : public Singleton<EmoteManager, EmoteChoices>
{
public:
    void Initialize() { NotYet(); }
    bool AreEmotesValid(const std::vector<std::string>& /*emoteIDs*/) const override
    {
        NotYet();
        return true;
    }
    std::vector<std::string> GetDefaultSelectedEmoteIDs() const override
    {
        NotYet();
        return {};
    }
    int GetRandomVoiceID() const override
    {
        NotYet();
        return 0;
    }
    float GetRandomPitch() const override
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
