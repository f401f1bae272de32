#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Component.h"
#include <memory>

namespace tarnwick
{

class Sprite;
template <class T>
class TypeOf;

/// An emote from the chat that pops up and wobbles.
class TwitchAudienceEmoteSprite : public Component
{
public:
    /// Units per second. Only used if `MovePosition` is set.
    Vector3 Speed;
    bool MovePosition = false;
    /// It grows from `StartScale` towards `TargetScale`, at a rate that would take one second. Then it alternates
    /// between `TargetScale` and `TargetScale2`.
    float StartScale = 1, TargetScale = 1, TargetScale2 = 1;
    /// Seconds.
    float TimeToScaleUp = 0, WobbleTime = 1;

    static void Describe(TypeOf<TwitchAudienceEmoteSprite>& type);

    /// Returns what is already available of the emote. Its picture appears automatically once it has loaded, unless
    /// another emote has been requested by then.
    std::shared_ptr<Sprite> LoadEmote(const std::string& emoteID);
    /// Null means an emote without a picture. The object's own picture is shown then.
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
