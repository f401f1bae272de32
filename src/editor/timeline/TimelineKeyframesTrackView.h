#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"
#include "level/timeline/AnimatedPropertyTrack.h"

namespace tarnwick
{

class LevelEditorAnimationTimeline;
class Sprite;

/// The marker of a keyframe. In the row of a closed folder, it is for all keyframes that the folder's tracks have at
/// one frame. It is not an Object, because a row draws thousands of them.
class TimelineKeyframeView
{
public:
    TimelineKeyframeView(std::shared_ptr<AnimatedPropertyKeyframe> keyframe, AnimatedPropertyTrack& track)
    {
        Add(std::move(keyframe), track);
    }
    void Add(std::shared_ptr<AnimatedPropertyKeyframe> keyframe, AnimatedPropertyTrack& track)
    {
        _keyframes.emplace_back(std::move(keyframe), &track);
    }

    int GetFrame() const { return _keyframes.front().first->Frame; }
    bool IsAnyKeyframeSelected() const;
    void SetSelected(bool value) const;

    /// Reads what is shown next to the marker: a text, and the duration of whatever starts there.
    void Refresh(LevelEditorAnimationTimeline& timeline, const Colour& soundLengthColor,
                 const Colour& animationLengthColor);
    const std::string& GetDescription() const { return _description; }
    /// In seconds. 0 if it has no duration.
    float GetLength() const { return _length; }
    const Colour& GetLengthTint() const { return _lengthTint; }

    bool HasSeveral() const { return _keyframes.size() > 1; }
    const AnimatedPropertyKeyframe& GetKeyframe() const { return *_keyframes.front().first; }

private:
    std::vector<std::pair<std::shared_ptr<AnimatedPropertyKeyframe>, AnimatedPropertyTrack*>> _keyframes;
    std::string _description;
    float _length = 0;
    Colour _lengthTint;
};

/// The keyframes of a track. The content is updated only when it is drawn, so rows out of sight cost nothing.
class TimelineKeyframesTrackView final : public Graphic, public PointerReceiver
{
public:
    Colour SelectedBGColor = Colour::White(), NormalBGColor = Colour::White(), FolderBorderColor = Colour::White();
    // Colours of the markers.
    Colour NormalColor = Colour::White(), SelectedColor = Colour::White();
    Colour AnimationLengthColor = Colour::White(), SoundLengthColor = Colour::White();
    Colour DescriptionColor = Colour::White();
    std::shared_ptr<Sprite> OneKeyFrameSprite, MultipleKeyFramesSprite, BoolOnSprite, BoolOffSprite;
    float MarkerSize = 16;

    static void Describe(TypeOf<TimelineKeyframesTrackView>& type);

    void Initialize(const std::shared_ptr<AnimatedPropertyTrack>& track, LevelEditorAnimationTimeline& timeline);
    /// Call this when keyframes have been added, removed or changed.
    void refreshKeyFramesNextFrame() { _needsKeyframeRefresh = true; }
    void SetFirstTrackInFolder() { _isFirstElementInFolder = true; }
    void SetLastTrackInFolder() { _isLastElementInFolder = true; }
    /// Includes both frames. In a closed folder, this applies to the keyframes of all its tracks.
    void SelectKeyframesBetween(int minFrame, int maxFrame) { selectBetween(minFrame, maxFrame, true); }
    void DeselectKeyframesBetween(int minFrame, int maxFrame) { selectBetween(minFrame, maxFrame, false); }
    const std::vector<TimelineKeyframeView>& GetKeyframeViews();

    void Draw(Painter& painter, const Rect& area) override;
    void OnPointerDown(const PointerEvent& event) override;

private:
    void selectBetween(int minFrame, int maxFrame, bool selected);
    void refreshKeyFrames();
    /// Distance from second 0 to where the keyframe is currently drawn.
    float placeOf(const TimelineKeyframeView& keyframe) const;
    const std::shared_ptr<Sprite>& look(const TimelineKeyframeView& keyframe) const;
    void drawDescription(Painter& painter, const std::string& text, Vector2 pen, float end) const;
    void press(const TimelineKeyframeView& keyframe) const;

    std::shared_ptr<AnimatedPropertyTrack> _track;
    Ref<LevelEditorAnimationTimeline> _timeline;
    std::vector<TimelineKeyframeView> _keyframeViews;
    bool _needsKeyframeRefresh = true;
    bool _isFirstElementInFolder = false, _isLastElementInFolder = false;
};

} // namespace tarnwick
