#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Component.h"
#include <memory>

namespace tarnwick
{

class Sprite;
template <class T>
class TypeOf;

/// An emote of the chat that pops up and wobbles.
class TwitchAudienceEmoteSprite : public Component
{
public:
    /// Units a second, while it may move.
    Vector3 Speed;
    bool MovePosition = false;
    /// It grows from the first towards the second, by the whole way in a second, and then goes to and fro between the
    /// last two.
    float StartScale = 1, TargetScale = 1, TargetScale2 = 1;
    /// Seconds.
    float TimeToScaleUp = 0, WobbleTime = 1;

    static void Describe(TypeOf<TwitchAudienceEmoteSprite>& type);

    /// What the chat has of that emote now. Its picture comes by itself as soon as it is there, unless another emote
    /// has been asked for by then.
    std::shared_ptr<Sprite> LoadEmote(const std::string& emoteID);
    /// None stands for an emote without a picture: then its own is shown.
    void OnSpriteLoaded(const std::shared_ptr<Sprite>& spriteImage);
    void StartAnimating();

    void OnFrame() override;

private:
    void setScale(float scale);

    std::shared_ptr<Sprite> _ownPicture;
    double _startScaleTime = 0, _startWobbleTime = 0;
    bool _isWobblingToFirst = true;
    int _emote = 0;
};

} // namespace tarnwick
