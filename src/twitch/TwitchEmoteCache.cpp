#include "twitch/TwitchEmoteCache.h"
#include "engine/base/Text.h"
#include "engine/render/PictureSize.h"
#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"
#include "engine/web/Web.h"
#include "engine/world/App.h"
#include "twitch/TwitchAddresses.h"

namespace tarnwick
{

std::shared_ptr<Sprite> TwitchEmoteCache::GetSprite(const std::string& emoteID, WhenLoaded whenLoaded)
{
    const std::string address = TwitchAddresses::EmotePictures();
    if (address.empty() || emoteID.empty())
        return nullptr;
    const auto [place, isNew] = _pictures.try_emplace(emoteID);
    Picture& picture = place->second;
    if (isNew)
    {
        picture.Number = ++_lastNumber;
        const auto take = [self = std::weak_ptr(_self), emoteID](const WebAnswer& answer)
        {
            if (const auto cache = self.lock())
                (*cache)->take(emoteID, answer);
        };
        App::Current().Get<Web>().Get(Replace(address, "{0}", Web::Escaped(emoteID)), Callback<const WebAnswer&>(take));
    }
    if (picture.Sprite || picture.IsMissing)
        return picture.Sprite;
    if (whenLoaded)
        picture.Loaded.Add(std::move(whenLoaded));
    return loadingSign();
}

void TwitchEmoteCache::take(const std::string& emoteID, const WebAnswer& answer)
{
    const bool isMissing = answer.Status == 404 || answer.Status == 410;
    if (!answer.Error.empty() && !isMissing)
    {
        _pictures.erase(emoteID); // when somebody posts it again, it may load
        return;
    }
    Picture& picture = _pictures[emoteID];
    const std::span bytes(reinterpret_cast<const uint8_t*>(answer.Body.data()), answer.Body.size());
    std::shared_ptr<Texture> texture;
    if (!isMissing && IsPictureWithin(LongestSide, bytes))
        texture = Texture::Decode(bytes);
    picture.IsMissing = !texture;
    if (texture)
    {
        texture->Repeats = false;
        picture.Sprite = Sprite::Of(texture);
        auto loaded = std::exchange(picture.Loaded, {});
        loaded(picture.Sprite);
    }
    while (_pictures.size() > MostKept)
        _pictures.erase(std::ranges::min_element(_pictures, {}, [](const auto& kept) { return kept.second.Number; }));
}

const std::shared_ptr<Sprite>& TwitchEmoteCache::loadingSign()
{
    constexpr int side = 56;
    if (!_loadingSign)
    {
        const auto recipe = App::Current().Resources.Load<Sprite>("ui/sprites/Spinner");
        const std::shared_ptr<Texture> texture = Texture::Make(side, side, recipe->Paint(side, side).data());
        texture->Repeats = false;
        _loadingSign = Sprite::Of(texture);
    }
    return _loadingSign;
}

} // namespace tarnwick
