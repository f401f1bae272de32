#include "twitch/TwitchAudienceEmoteSprite.h"
#include "engine/ui/Image.h"
#include "engine/world/App.h"
#include "twitch/TwitchChatClient.h"

namespace tarnwick
{

void TwitchAudienceEmoteSprite::Describe(TypeOf<TwitchAudienceEmoteSprite>& type)
{
    using T = TwitchAudienceEmoteSprite;
    type.Field("Speed", &T::Speed);
    type.Field("MovePosition", &T::MovePosition);
    type.Field("StartScale", &T::StartScale);
    type.Field("TargetScale", &T::TargetScale);
    type.Field("TargetScale2", &T::TargetScale2);
    type.Field("TimeToScaleUp", &T::TimeToScaleUp).AtLeast(0);
    type.Field("WobbleTime", &T::WobbleTime).AtLeast(0.01);
}

std::shared_ptr<Sprite> TwitchAudienceEmoteSprite::LoadEmote(const std::string& emoteID)
{
    return TwitchChatClient::Instance()->GetEmoteCache().GetSprite(
        emoteID,
        Callback<const std::shared_ptr<Sprite>&>(*this,
                                                 [this, emote = ++_emote](const std::shared_ptr<Sprite>& picture)
                                                 {
                                                     if (emote == _emote)
                                                         OnSpriteLoaded(picture);
                                                 }));
}

void TwitchAudienceEmoteSprite::OnSpriteLoaded(const std::shared_ptr<Sprite>& spriteImage)
{
    Image& image = *Find<Image>();
    if (!_ownPicture)
        _ownPicture = image.Sprite;
    image.Sprite = spriteImage ? spriteImage : _ownPicture;
}

void TwitchAudienceEmoteSprite::StartAnimating()
{
    setScale(StartScale);
    _startScaleTime = Time().Now;
    _isWobblingToFirst = true;
}

void TwitchAudienceEmoteSprite::setScale(float scale) { Self().SetLocalScale({scale, scale, scale}); }

void TwitchAudienceEmoteSprite::OnFrame()
{
    const double now = Time().Now;
    if (MovePosition)
        Self().SetPosition(Position() + Speed * Time().Delta);
    if (const auto grown = static_cast<float>(now - _startScaleTime); grown < TimeToScaleUp)
        return setScale(StartScale + grown * (TargetScale - StartScale));
    if (now - _startWobbleTime > WobbleTime)
    {
        _isWobblingToFirst = !_isWobblingToFirst;
        _startWobbleTime = now;
    }
    const float way = static_cast<float>(now - _startWobbleTime) / WobbleTime;
    setScale(_isWobblingToFirst ? Lerp(TargetScale2, TargetScale, way) : Lerp(TargetScale, TargetScale2, way));
}

} // namespace tarnwick
