#pragma once
#include "engine/ui/PointerReceiver.h"
#include "engine/ui/Scrollbar.h"
#include "engine/ui/Slider.h"
#include "level/timeline/AnimatedPropertyTrack.h"

namespace tarnwick
{

class Font;
class Label;
class TimelineFolderView;
class TimelineKeyframesTrackView;
class TimelinePropertyNameView;

/// The tracks of the selected animation over time: their names at the left and beside them a row of keyframes for each,
/// below a header of seconds. Knows which frame lies where, scrolls and zooms, and does what the mouse begins here:
/// scrubbing, selecting with a box, and dragging keyframes and tracks.
class LevelEditorAnimationTimeline : public Component, public WheelReceiver
{
public:
    /// Of names and of keyframes; all rows are as high as the latter.
    Ref<TimelinePropertyNameView> PropertyNameViewTemplate;
    Ref<TimelineFolderView> FolderViewTemplate;
    Ref<TimelineKeyframesTrackView> KeyframesViewTemplate;
    /// Hold the rows, and scroll.
    Ref<Rectangle> PropertyNameViewHolder, KeyframeTrackHolder;
    /// What is seen of the keyframes.
    Ref<Rectangle> KeyframeTrackHolderBG;
    /// A line at the current frame. Its parent has the same left edge as those.
    Ref<Rectangle> TimelinePositionMarker;
    Ref<Rectangle> DragSelectArea;
    /// Names beside the pointer what is being dragged.
    Ref<Label> TrackDragLabel;
    Ref<Scrollbar> VerticalScrollbar, HorizontalScrollbar;
    /// Over the seconds that are seen.
    Ref<Slider> ZoomSlider;

    /// Left of second 0, where the markers of frame 0 begin.
    float RoomBeforeStart = 12;
    /// While it is neither zoomed in nor out.
    float PixelsPerSecond = 100;
    /// Seconds that can be seen at once.
    float MinSecondsToZoomDownTo = 0.5f, MaxAnimationDurationSeconds = 600;
    /// Seconds for an animation that was just selected: at least so many, and so many after its end.
    float DefaultMinSecondsToDisplay = 5, DefaultZoomSecondsBuffer = 2;
    /// For each step of the wheel: the part by which what is seen grows, and rows.
    float ZoomChangeFractionPerScrollDelta = -0.15f, ScrollYPerMouseDelta = 3;

    static void Describe(TypeOf<LevelEditorAnimationTimeline>& type);

    void Initialize();

    // Rows, from the top.
    void DestroyAllTracks();
    void AddTrack(const std::shared_ptr<AnimatedPropertyTrack>& track, LevelEditorAnimation& animation);
    /// After the last one: folders get their borders.
    void OnTracksRefreshed();

    // Frames, seconds and places.
    float GetPixelsPerSecond() const { return _pixelsPerSecondMultiplier * PixelsPerSecond; }
    /// From second 0.
    float GetAnchoredPositionX(int frame) const;
    float GetCurrentZoomWindowInSeconds() const;
    /// Of what is seen, from second 0.
    float GetLeftEdgeX() const { return _horizontalScrollStartSeconds * GetPixelsPerSecond() - RoomBeforeStart; }
    void UpdateTimeLineMarkerToFrame(int frame);
    /// Shows it from its beginning, as a whole.
    void OnSelectedAnimationChanged();
    void OnTimelineResized() { refreshZoomSliderAndScrollbarValues(); }

    // What is pressed. All of it ends when the left button is let go.
    void OnMouseDownOnTimelineHeader();
    void OnKeyframeTimelineClicked();
    void StartDraggingSelectedKeyFrames();
    void OnMouseDownOnTrackPropertyView();
    bool IsDraggingKeyframes() const { return _isDraggingSelectedKeyframes; }
    int GetCurrentKeyframeDragOffset() const { return _keyframeDragCurentOffset; }
    /// The click that ends a drag is none.
    bool IsDraggingTracksOrJustStopped() const;

    void OnZoomSliderChanged();
    void OnHorizontalScrollbarChanged();
    void OnVerticalScrollbarChanged();
    void OnWheel(const PointerEvent& event) override;
    void OnFrame() override;

    /// In seconds, of what a key lets a robot say. Measuring it takes long, so that is done once.
    float GetSpeechLength(const AnimatedPropertyTrack& track, const std::string& text);
    const std::shared_ptr<Font>& GetFont() const { return _font; }

private:
    float roomForSeconds() const { return KeyframeTrackHolderBG->Width() - RoomBeforeStart; }
    /// Of the pointer among the rows: across from second 0, down from the top of the first one.
    Vector2 pointer() const;
    int frameAt(float x) const;
    float rowHeight() const;
    float heightOfAllRows() const { return rowHeight() * static_cast<float>(_trackViews.size()); }

    float idealSeconds() const;
    /// That one may zoom out to by the slider, and scroll over.
    float longestSeconds() const;
    void setZoomMultiplierToDisplaySeconds(float seconds);
    void scrollToSecond(float seconds);
    /// From the top, in units.
    void scrollDownTo(float distance);
    void refreshZoomSliderAndScrollbarValues();
    void refreshNames();
    void refreshKeyframes();

    void endGestures();
    void changeKeyFrameSelectionBasedOnDragSelect();
    void showDragSelectArea();
    void dragTracks();
    void findDragTarget(float down);

    std::vector<Ref<TimelineKeyframesTrackView>> _trackViews;
    std::vector<Ref<TimelinePropertyNameView>> _trackPropertyNameViews;
    std::shared_ptr<Font> _font;
    std::map<std::pair<int, std::string>, float> _speechLengths;
    bool _hasAddedEventListeners = false;

    float _pixelsPerSecondMultiplier = 1, _horizontalScrollStartSeconds = 0;
    int _markedFrame = 0;
    bool _isRefreshingZoomSliderAndScrollbars = false, _needsRefreshOfZoomAndScrollbar = false;

    bool _isDraggingPositionMarker = false;
    bool _isSelectingWithBox = false;
    double _mouseDownOnTimelineStartTime = 0;
    Vector2 _mouseDownOnTimelineStartPosition;
    bool _isDraggingSelectedKeyframes = false;
    int _keyframeDragStartFrame = 0, _keyframeDragCurentOffset = 0, _minKeyframeDragFrame = 0;

    bool _isMouseDownOnTrackPropertyView = false, _isDraggingTrackPropertyView = false;
    double _timeOfMouseDownOnTrackPropertyView = 0, _timeOfMouseUpOnTrackPropertyView = -1;
    Vector2 _mouseDownOnTrackPropertyViewStartPosition;
    std::shared_ptr<AnimatedPropertyTrack> _dragTargetTrack;
    bool _isDragPropertyViewTargetPlacementAbove = false, _dragIntoFolder = false;
};

} // namespace tarnwick
