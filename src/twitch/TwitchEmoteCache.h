#pragma once
#include "engine/world/Callback.h"
#include <map>
#include <memory>
#include <string>

namespace tarnwick
{

class Sprite;
struct WebAnswer;

/// Pictures of the chat's emotes. They are loaded from an address in the settings; without one, there are none. Each
/// sprite has its picture as a texture.
class TwitchEmoteCache
{
public:
    using WhenLoaded = Callback<const std::shared_ptr<Sprite>&>;
    /// If there are more, those that were loaded first are removed.
    static constexpr size_t MostKept = 300;
    static constexpr int LongestSide = 512;

    /// Returns the emote if it has loaded. Otherwise returns a placeholder, and calls `whenLoaded` later. If there is
    /// no such picture, returns null and does not call back.
    std::shared_ptr<Sprite> GetSprite(const std::string& emoteID, WhenLoaded whenLoaded = {});

private:
    struct Picture
    {
        /// Null while the picture is loading.
        std::shared_ptr<tarnwick::Sprite> Sprite;
        bool IsMissing = false;
        uint64_t Number = 0;
        Signal<const std::shared_ptr<tarnwick::Sprite>&> Loaded;
    };
    void take(const std::string& emoteID, const WebAnswer& answer);
    const std::shared_ptr<Sprite>& loadingSign();

    std::map<std::string, Picture> _pictures;
    uint64_t _lastNumber = 0;
    std::shared_ptr<Sprite> _loadingSign;
    /// Lets answers that arrive after this object's end detect that.
    std::shared_ptr<TwitchEmoteCache*> _self = std::make_shared<TwitchEmoteCache*>(this);
};

} // namespace tarnwick
