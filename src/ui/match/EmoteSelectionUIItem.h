#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Animator;
class Image;
class Label;
struct EmoteDefinition;

/// An emote on the wheel, or in the emote settings.
class EmoteSelectionUIItem : public Component
{
public:
    Ref<Label> EmoteNameLabel;
    Ref<Image> EmoteImage;
    Ref<Object> SelectedFrame;
    /// Shown while the emote is locked. Optional.
    Ref<Object> LockedRoot;
    /// Names the achievement that unlocks it.
    Ref<Label> LockedDescription;

    static void Describe(TypeOf<EmoteSelectionUIItem>& type);

    /// `layoutAngle` is the icon's position on its circle, in degrees anticlockwise from the right.
    void Initialize(const EmoteDefinition& emoteDefinition, float layoutAngle);
    void SetSelected(bool value);
    bool IsSelected() const { return _isSelected; }
    float GetLayoutAngle() const { return _layoutAngle; }
    const EmoteDefinition& GetEmoteDefinition() const { return *_emoteDefinition; }
    void SetIconClickedCallback(Callback<EmoteSelectionUIItem&> callback)
    {
        _iconClickedCallback = std::move(callback);
    }
    /// A locked emote shakes its head.
    void OnMouseClick();

private:
    bool isLocked() const;

    Ref<Animator> _animator;
    bool _isSelected = false;
    float _layoutAngle = 0;
    const EmoteDefinition* _emoteDefinition = nullptr;
    Callback<EmoteSelectionUIItem&> _iconClickedCallback;
};

/// Places the icons of emotes on a circle, anticlockwise. The first one is at `offset` degrees.
std::vector<Ref<EmoteSelectionUIItem>> PlaceEmotesOnCircle(const std::vector<const EmoteDefinition*>& emotes,
                                                           const Object& itemTemplate, Object& parent, float radius,
                                                           float offset);

} // namespace tarnwick
