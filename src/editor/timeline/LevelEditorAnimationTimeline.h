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

/// The tracks of the selected animation over time: their names on the left, a row of keyframes for each, and a header
/// with seconds on top. It converts between frames and positions, scrolls and zooms, and handles the mouse gestures
/// that begin here: scrubbing, box selection, and dragging keyframes and tracks.
class LevelEditorAnimationTimeline : public Component, public WheelReceiver
{
public:
    /// Templates for the names and the keyframes. All rows have the height of KeyframesViewTemplate.
    Ref<TimelinePropertyNameView> PropertyNameViewTemplate;
    Ref<TimelineFolderView> FolderViewTemplate;
    Ref<TimelineKeyframesTrackView> KeyframesViewTemplate;
    /// Parents of the rows. They are moved for scrolling.
    Ref<Rectangle> PropertyNameViewHolder, KeyframeTrackHolder;
    /// The visible area of the keyframes.
    Ref<Rectangle> KeyframeTrackHolderBG;
    /// A line at the current frame. The left edge of its parent is that of the keyframes.
    Ref<Rectangle> TimelinePositionMarker;
    Ref<Rectangle> DragSelectArea;
    /// Shows the name of the dragged track next to the pointer.
    Ref<Label> TrackDragLabel;
    Ref<Scrollbar> VerticalScrollbar, HorizontalScrollbar;
    /// Its value is the number of visible seconds.
    Ref<Slider> ZoomSlider;

    /// Space to the left of second 0, for the left half of the markers at frame 0.
    float RoomBeforeStart = 12;
    /// At a zoom factor of 1.
    float PixelsPerSecond = 100;
    /// Limits for the number of visible seconds.
    float MinSecondsToZoomDownTo = 0.5f, MaxAnimationDurationSeconds = 600;
    /// Visible seconds for a newly selected animation: the minimum, and the number of seconds after the animation's
    /// end.
    float DefaultMinSecondsToDisplay = 5, DefaultZoomSecondsBuffer = 2;
    /// Per step of the wheel: the fraction by which the visible time grows, and the number of rows to scroll.
    float ZoomChangeFractionPerScrollDelta = -0.15f, ScrollYPerMouseDelta = 3;

    static void Describe(TypeOf<LevelEditorAnimationTimeline>& type);

    void Initialize();

    // Rows, from top to bottom.
    void DestroyAllTracks();
    void AddTrack(const std::shared_ptr<AnimatedPropertyTrack>& track, LevelEditorAnimation& animation);
    /// Call this after adding the last track. It sets the borders of the folders.
    void OnTracksRefreshed();

    // Conversion between frames, seconds and positions.
    float GetPixelsPerSecond() const { return _pixelsPerSecondMultiplier * PixelsPerSecond; }
    /// Distance from second 0.
    float GetAnchoredPositionX(int frame) const;
    float GetCurrentZoomWindowInSeconds() const;
    /// Left edge of the visible area, as a distance from second 0.
    float GetLeftEdgeX() const { return _horizontalScrollStartSeconds * GetPixelsPerSecond() - RoomBeforeStart; }
    void UpdateTimeLineMarkerToFrame(int frame);
    /// Shows the whole animation from its beginning.
    void OnSelectedAnimationChanged();
    void OnTimelineResized() { refreshZoomSliderAndScrollbarValues(); }

    // Mouse gestures. All of them end when the left button is released.
    void OnMouseDownOnTimelineHeader();
    void OnKeyframeTimelineClicked();
    void StartDraggingSelectedKeyFrames();
    void OnMouseDownOnTrackPropertyView();
    bool IsDraggingKeyframes() const { return _isDraggingSelectedKeyframes; }
    int GetCurrentKeyframeDragOffset() const { return _keyframeDragCurentOffset; }
    /// The click at the end of a drag must be ignored.
    bool IsDraggingTracksOrJustStopped() const;

    void OnZoomSliderChanged();
    void OnHorizontalScrollbarChanged();
    void OnVerticalScrollbarChanged();
    void OnWheel(const PointerEvent& event) override;
    void OnFrame() override;

    /// Length in seconds of what a robot says at a keyframe. The result is cached, because measuring takes long.
    float GetSpeechLength(const AnimatedPropertyTrack& track, const std::string& text);
    const std::shared_ptr<Font>& GetFont() const { return _font; }

private:
    float roomForSeconds() const { return KeyframeTrackHolderBG->Width() - RoomBeforeStart; }
    /// The pointer's position among the rows: x from second 0, y down from the top of the first row.
    Vector2 pointer() const;
    int frameAt(float x) const;
    float rowHeight() const;
    float heightOfAllRows() const { return rowHeight() * static_cast<float>(_trackViews.size()); }

    float idealSeconds() const;
    /// Maximum number of seconds for zooming out with the slider and for scrolling.
    float longestSeconds() const;
    void setZoomMultiplierToDisplaySeconds(float seconds);
    void scrollToSecond(float seconds);
    /// Distance from the top, in interface units.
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
