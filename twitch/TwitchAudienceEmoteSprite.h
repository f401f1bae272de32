#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"
#include <memory>

namespace tarnwick
{

class Sprite;

/// An emote of the chat that rises and wobbles.
class TwitchAudienceEmoteSprite : public Component
{
public:
    void OnSpriteLoaded(const std::shared_ptr<Sprite>& /*spriteImage*/) { NotYet(); }
    void StartAnimating() { NotYet(); }
};

} // namespace tarnwick
