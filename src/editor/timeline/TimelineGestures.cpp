/*
 * Turns presses on the timeline's header, keyframe rows and track names into gestures that last
 * until mouse button 0 is up. The press handlers set a flag and, where needed, note when and where
 * the gesture began; OnFrame then advances whatever is flagged and calls endGestures once the
 * button is no longer held. Moves of tracks and keyframes stay a preview until endGestures commits
 * them through TheAnimations, while the position marker acts at once. Horizontal places become
 * frames through frameAt, and vertical places become rows through rowHeight.
 */
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TheAnimations.h"
#include "editor/timeline/TimelineKeyframesTrackView.h"
#include "editor/timeline/TimelinePropertyNameView.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "ui/UIManager.h"
#include <numeric>

// The mouse gestures of the timeline, from the press to the release.

namespace tarnwick
{

namespace
{
/// Seconds and interface units. Shorter gestures are clicks.
constexpr double longestClick = 0.25;
constexpr float clickRadius = 2, leastDragOfTracks = 10;
/// Seconds after a drag in which a click still belongs to it.
constexpr double clickOfDrag = 0.1;

} // namespace

void LevelEditorAnimationTimeline::OnMouseDownOnTimelineHeader() { _isDraggingPositionMarker = true; }

void LevelEditorAnimationTimeline::OnKeyframeTimelineClicked()
{
    _isSelectingWithBox = true;
    _mouseDownOnTimelineStartTime = Time().Now;
    _mouseDownOnTimelineStartPosition = pointer();
}

void LevelEditorAnimationTimeline::StartDraggingSelectedKeyFrames()
{
    _isDraggingSelectedKeyframes = true;
    _keyframeDragCurentOffset = 0;
    _keyframeDragStartFrame = frameAt(pointer().X);
    // The pointer's frame at which the earliest selected keyframe reaches frame 0. Pressing at
    // frame 30 with the earliest one at 12 gives 18, and OnFrame does not let the pointer count as
    // further left than that.
    _minKeyframeDragFrame = _keyframeDragStartFrame - TheAnimations().GetMinFrameOfSelectedKeyFrames();
}

void LevelEditorAnimationTimeline::OnMouseDownOnTrackPropertyView()
{
    // A press alone moves nothing: dragTracks decides from this time and place whether it becomes
    // a drag.
    _isMouseDownOnTrackPropertyView = true;
    _isDraggingTrackPropertyView = false;
    _timeOfMouseDownOnTrackPropertyView = Time().Now;
    _mouseDownOnTrackPropertyViewStartPosition = pointer();
}

bool LevelEditorAnimationTimeline::IsDraggingTracksOrJustStopped() const
{
    // The flag is already cleared when a click arrives after endGestures, so the time of release
    // covers that gap. After a release at 5.00 s, a click at 5.05 s still belongs to the drag and
    // one at 5.20 s does not. A negative time means that there was no drag yet.
    return _isDraggingTrackPropertyView ||
           (_timeOfMouseUpOnTrackPropertyView >= 0 && Time().Now - _timeOfMouseUpOnTrackPropertyView < clickOfDrag);
}

void LevelEditorAnimationTimeline::OnFrame()
{
    if (std::exchange(_needsRefreshOfZoomAndScrollbar, false))
        refreshZoomSliderAndScrollbarValues();
    if (_isMouseDownOnTrackPropertyView)
        dragTracks();
    // At most one of these three runs in a frame. For keyframes, the limit applies to the
    // pointer's frame before the start is subtracted: with start 30 and limit 18, a pointer at
    // frame 10 gives 18 - 30 = -12.
    if (_isSelectingWithBox)
        showDragSelectArea();
    else if (_isDraggingPositionMarker)
        TheAnimations().SetCurrentFrameForSelectedAnimation(frameAt(pointer().X));
    else if (_isDraggingSelectedKeyframes)
        _keyframeDragCurentOffset = std::max(frameAt(pointer().X), _minKeyframeDragFrame) - _keyframeDragStartFrame;
    // Comes last, so the offset and the drop target already follow the pointer of this frame when
    // they are committed.
    if (!App::Current().Get<Input>().IsMouseHeld(0))
        endGestures();
}

void LevelEditorAnimationTimeline::endGestures()
{
    // The second flag is read and cleared only if the first was set. A press that never became a
    // drag ends here without a release time, so its click is not swallowed.
    if (std::exchange(_isMouseDownOnTrackPropertyView, false) && std::exchange(_isDraggingTrackPropertyView, false))
    {
        _timeOfMouseUpOnTrackPropertyView = Time().Now;
        TrackDragLabel->Self().SetActive(false);
        for (const auto& row : _trackPropertyNameViews)
            row->SetDragIndicatorsVisible(false, false);
        // The target is null if the pointer was away from the rows at the last update, and then
        // the tracks stay where they are.
        if (const auto target = std::exchange(_dragTargetTrack, nullptr))
            TheAnimations().TryCommitTrackDragging(*target, _isDragPropertyViewTargetPlacementAbove, _dragIntoFolder);
    }
    if (std::exchange(_isSelectingWithBox, false))
    {
        // A quick press that hardly moved clears the selection even while Alt or the multi-select
        // key is held, which the box selection below would not do.
        if (Time().Now - _mouseDownOnTimelineStartTime < longestClick &&
            Distance(pointer(), _mouseDownOnTimelineStartPosition) < clickRadius)
            TheAnimations().DeselectAllKeyframesForSelectedAnimation();
        changeKeyFrameSelectionBasedOnDragSelect();
        DragSelectArea->Self().SetActive(false);
    }
    _isDraggingPositionMarker = false;
    if (std::exchange(_isDraggingSelectedKeyframes, false) && _keyframeDragCurentOffset != 0)
        TheAnimations().CommitDraggedKeyframeValues(_keyframeDragCurentOffset);
}

// --- Box selection ---

void LevelEditorAnimationTimeline::showDragSelectArea()
{
    const Vector2 from = _mouseDownOnTimelineStartPosition, to = pointer();
    const float top = KeyframeTrackHolder->AnchoredPosition().Y;
    DragSelectArea->Self().SetActive(true);
    // The pointer's X counts from second 0, so the scrolled distance is taken off. Its Y grows
    // downwards while the anchored position grows upwards: a drag from Y 40 to Y 10 puts the area
    // at top - 10.
    DragSelectArea->SetAnchoredPosition({std::min(from.X, to.X) - GetLeftEdgeX(), top - std::min(from.Y, to.Y)});
    DragSelectArea->SetSize({std::abs(to.X - from.X), std::abs(to.Y - from.Y)});
}

void LevelEditorAnimationTimeline::changeKeyFrameSelectionBasedOnDragSelect()
{
    const Vector2 from = _mouseDownOnTimelineStartPosition, to = pointer();
    // The braces matter: this form of minmax returns values, while the one with two arguments
    // would return references to temporaries that are gone after this line.
    const auto [firstFrame, lastFrame] = std::minmax({frameAt(from.X), frameAt(to.X)});
    const auto [top, bottom] = std::minmax({from.Y, to.Y});
    // Alt wins over the multi-select key. Without either, the box replaces the old selection.
    const bool deselects = InputManager::IsAltKeyDown();
    if (!deselects && !InputManager::IsHoldingMultiSelectKey())
        TheAnimations().DeselectAllKeyframesForSelectedAnimation();
    for (size_t row = 0; row < _trackViews.size(); ++row)
    {
        // A row counts when its middle is inside the box. With rows 30 high, a box from 40 to 80
        // takes rows 1 and 2, with middles at 45 and 75, but not row 0 at 15. The index stands for
        // the place on screen, so _trackViews must be in the order of the rows.
        const float middle = (static_cast<float>(row) + 0.5f) * rowHeight();
        if (middle < top || middle > bottom)
            continue;
        if (deselects)
            _trackViews[row]->DeselectKeyframesBetween(firstFrame, lastFrame);
        else
            _trackViews[row]->SelectKeyframesBetween(firstFrame, lastFrame);
    }
}

// --- Tracks ---

void LevelEditorAnimationTimeline::dragTracks()
{
    const Vector2 place = pointer();
    if (!_isDraggingTrackPropertyView)
    {
        // Both limits must be passed. A fast pull over 50 units starts the drag only after the
        // quarter second is over.
        if (Time().Now - _timeOfMouseDownOnTrackPropertyView <= longestClick ||
            Distance(place, _mouseDownOnTrackPropertyViewStartPosition) <= leastDragOfTracks)
            return;
        _isDraggingTrackPropertyView = true;
        const auto tracks = TheAnimations().GetSelectedPropertyTracks();
        TrackDragLabel->Text = tracks.size() == 1
                                   ? tracks.front()->GetObjectDisplayName()
                                   : Format(LocalizationManager::Instance()->GetTranslatedString("{0} tracks"),
                                            static_cast<int>(tracks.size()));
        TrackDragLabel->Self().SetActive(true);
    }
    const Vector2 mouse = UIManager::Instance()->GetUIRootAnchoredPositionFromMousePosition();
    TrackDragLabel->Frame()->SetPosition({mouse.X, mouse.Y, 0});
    // Dragging tracks drops the keyframe selection unless one of the keys is held.
    if (!InputManager::IsHoldingMultiSelectKey() && !InputManager::IsAltKeyDown() &&
        TheAnimations().HasSelectedKeyframes())
        TheAnimations().DeselectAllKeyframesForSelectedAnimation();
    findDragTarget(place.Y);
}

void LevelEditorAnimationTimeline::findDragTarget(float down)
{
    // Starting from null means that each early return below leaves no target to commit.
    _dragTargetTrack = nullptr;
    for (const auto& row : _trackPropertyNameViews)
        row->SetDragIndicatorsVisible(false, false);
    const float height = rowHeight();
    const auto count = static_cast<int>(_trackPropertyNameViews.size()),
               over = static_cast<int>(std::floor(down / height));
    // One row's height below the last row is still accepted. With 5 rows of 30, Y 160 gives row 5,
    // which means below row 4, and Y 185 gives row 6, which is no target.
    if (count == 0 || over < 0 || over > count)
        return;
    int target = std::min(over, count - 1);
    const auto rowAt = [&](int row) -> TimelinePropertyNameView&
    { return *_trackPropertyNameViews[static_cast<size_t>(row)]; };
    if (over == count)
        _isDragPropertyViewTargetPlacementAbove = _dragIntoFolder = false; // just below the last row
    else if (rowAt(over).IsFolder())
    {
        // The upper third of a folder's row places the tracks above it, the rest puts them inside.
        // For row 2 with height 30, the border is at 70.
        _isDragPropertyViewTargetPlacementAbove = down < (static_cast<float>(over) + 1.0f / 3) * height;
        _dragIntoFolder = !_isDragPropertyViewTargetPlacementAbove;
    }
    else
    {
        // The tracks of an object stay together, so the target is above the first or below the last of them.
        std::vector<int> rows;
        // The row under the pointer matches itself, so the list has at least one entry and the
        // average below never divides by zero.
        for (int row = 0; row < count; ++row)
            if (rowAt(row).GetTargetObjectID() == rowAt(over).GetTargetObjectID())
                rows.push_back(row);
        const float average =
            static_cast<float>(std::accumulate(rows.begin(), rows.end(), 0)) / static_cast<float>(rows.size());
        // The border is the middle of the object's block. Rows 2, 3 and 4 with height 30 average
        // 3, so it is at 105: Y 100 targets the top of row 2, and Y 110 the bottom of row 4.
        _isDragPropertyViewTargetPlacementAbove = down < (average + 0.5f) * height;
        target = _isDragPropertyViewTargetPlacementAbove ? rows.front() : rows.back();
        _dragIntoFolder = rowAt(target).IsInFolder();
    }
    _dragTargetTrack = rowAt(target).GetTrack();
    rowAt(target).SetDragIndicatorsVisible(_isDragPropertyViewTargetPlacementAbove,
                                           !_isDragPropertyViewTargetPlacementAbove);
}

} // namespace tarnwick
