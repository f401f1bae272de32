#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "presentation/speech/SpeakerNames.h"

namespace tarnwick
{

class FollowWorldTransform;
class Image;
class Rectangle;
class Sprite;

/// Shows the player where a ship is, and who is speaking there.
class BattleCruiserLocationUIMarker : public Component
{
public:
    Ref<Image> CharacterPortrait;
    /// The distance of the portrait from the edge of the screen while the ship is off screen.
    float CharacterPortraitSideHuggingDistance = 0;
    float TimeToShowPortraitAfterSpeechEnd = 0;

    static void Describe(TypeOf<BattleCruiserLocationUIMarker>& type);

    void Initialize(const std::shared_ptr<Sprite>& portraitSprite);
    void ShowPortraitUntilNoLongerSpeaking();
    void OnFrame() override;

private:
    void placePortrait();

    bool _isSpeaking = false;
    SpeakerNames _ourSpeaker = SpeakerNames::None;
    Ref<Rectangle> _portraitTransform, _rectTransform;
    Ref<FollowWorldTransform> _followWorldTransform;
    Vector2 _portraitStartPosition;
    double _timeToStopSpeaking = -1;
};

} // namespace tarnwick
