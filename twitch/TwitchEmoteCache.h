#pragma once
#include "engine/world/Callback.h"
#include <map>
#include <memory>
#include <string>

namespace tarnwick
{

class Sprite;
struct WebAnswer;

/// Pictures of the chat's emotes. They come from an address that is a setting; without one there are none. Each sprite
/// has its picture as a texture.
class TwitchEmoteCache
{
public:
    using WhenLoaded = Callback<const std::shared_ptr<Sprite>&>;
    /// Beyond it, those that were loaded first are forgotten.
    static constexpr size_t MostKept = 300;
    static constexpr int LongestSide = 512;

    /// The emote; or a sign that it is on its way, and `whenLoaded` follows once it is there. Null, and no call, where
    /// there is no such picture.
    std::shared_ptr<Sprite> GetSprite(const std::string& emoteID, WhenLoaded whenLoaded = {});

private:
    struct Picture
    {
        /// None while it is on its way.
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
    /// Answers that come after the end of this find nobody.
    std::shared_ptr<TwitchEmoteCache*> _self = std::make_shared<TwitchEmoteCache*>(this);
};

} // namespace tarnwick
