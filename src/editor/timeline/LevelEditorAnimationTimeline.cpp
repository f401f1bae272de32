/*
 * Shows the selected animation's tracks as rows, and converts between frames, seconds and
 * positions. The view is defined by a zoom multiplier, the second at which it starts and the
 * vertical offset of the two row holders. The wheel, the slider and the scrollbars change these
 * values, which are limited by the animation's length and the number of rows. The controls are
 * then set from the result, under a flag that keeps their handlers from reacting. To rebuild the
 * rows, call DestroyAllTracks, then AddTrack for each row, then OnTracksRefreshed.
 */
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/timeline/TheAnimations.h"
#include "editor/timeline/TimelineKeyframesTrackView.h"
#include "editor/timeline/TimelinePropertyNameView.h"
#include "engine/ui/Font.h"
#include "engine/ui/Label.h"
#include "level/timeline/LevelEditorAnimation.h"

namespace tarnwick
{

namespace
{
constexpr float samplesPerSecond = LevelEditorAnimationManager::SamplesPerSecond;

const LevelEditorAnimation* selectedAnimation() { return TheAnimations().GetSelectedAnimation(); }
} // namespace

void LevelEditorAnimationTimeline::Describe(TypeOf<LevelEditorAnimationTimeline>& type)
{
    using T = LevelEditorAnimationTimeline;
    type.Field("PropertyNameViewTemplate", &T::PropertyNameViewTemplate);
    type.Field("FolderViewTemplate", &T::FolderViewTemplate);
    type.Field("KeyframesViewTemplate", &T::KeyframesViewTemplate);
    type.Field("PropertyNameViewHolder", &T::PropertyNameViewHolder);
    type.Field("KeyframeTrackHolder", &T::KeyframeTrackHolder);
    type.Field("KeyframeTrackHolderBG", &T::KeyframeTrackHolderBG);
    type.Field("TimelinePositionMarker", &T::TimelinePositionMarker);
    type.Field("DragSelectArea", &T::DragSelectArea);
    type.Field("TrackDragLabel", &T::TrackDragLabel);
    type.Field("VerticalScrollbar", &T::VerticalScrollbar);
    type.Field("HorizontalScrollbar", &T::HorizontalScrollbar);
    type.Field("ZoomSlider", &T::ZoomSlider);
    type.Field("RoomBeforeStart", &T::RoomBeforeStart);
    // The conversions divide by this value, so it must stay above zero.
    type.Field("PixelsPerSecond", &T::PixelsPerSecond).AtLeast(1);
    type.Field("MinSecondsToZoomDownTo", &T::MinSecondsToZoomDownTo).AtLeast(0.1f);
    type.Field("MaxAnimationDurationSeconds", &T::MaxAnimationDurationSeconds);
    type.Field("DefaultMinSecondsToDisplay", &T::DefaultMinSecondsToDisplay);
    type.Field("DefaultZoomSecondsBuffer", &T::DefaultZoomSecondsBuffer);
    type.Field("ZoomChangeFractionPerScrollDelta", &T::ZoomChangeFractionPerScrollDelta);
    type.Field("ScrollYPerMouseDelta", &T::ScrollYPerMouseDelta);
    type.Method("OnTimelineResized", &T::OnTimelineResized);
    type.Method("OnZoomSliderChanged", &T::OnZoomSliderChanged);
    type.Method("OnHorizontalScrollbarChanged", &T::OnHorizontalScrollbarChanged);
    type.Method("OnVerticalScrollbarChanged", &T::OnVerticalScrollbarChanged);
}

void LevelEditorAnimationTimeline::Initialize()
{
    DestroyAllTracks();
    _pixelsPerSecondMultiplier = 1;
    DragSelectArea->Self().SetActive(false);
    TrackDragLabel->Self().SetActive(false);
    // Only the reset above is repeated on later calls.
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    _font = App::Current().Resources.Load<Font>("ui/fonts/Text");
    KeyframeTrackHolderBG->SizeChanged.Add({*this, [this] { OnTimelineResized(); }});
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorAnimationKeyframeChanged, this,
                            &LevelEditorAnimationTimeline::refreshKeyframes);
    for (Event<> changed : {GlobalEvents::LevelEditorTrackSelectionChanged, GlobalEvents::LevelEditorSelectionChanged,
                            GlobalEvents::LevelEditorDisplayNameChanged, GlobalEvents::UILanguageChanged})
        events.AddEventListener(changed, this, &LevelEditorAnimationTimeline::refreshNames);
}

// --- Rows ---

void LevelEditorAnimationTimeline::DestroyAllTracks()
{
    PropertyNameViewHolder->Self().DestroyChildren();
    KeyframeTrackHolder->Self().DestroyChildren();
    // The lists must be emptied together with the holders. Their size also gives the height of all
    // rows, and so the scroll range.
    _trackViews.clear();
    _trackPropertyNameViews.clear();
}

void LevelEditorAnimationTimeline::AddTrack(const std::shared_ptr<AnimatedPropertyTrack>& track,
                                            LevelEditorAnimation& animation)
{
    World& world = App::Current().World;
    // Only the name differs for a folder. It gets a keyframe row too, so the same index means the
    // same row in both lists.
    TimelinePropertyNameView& model = track->IsFolder() ? *FolderViewTemplate : *PropertyNameViewTemplate;
    TimelinePropertyNameView& name = world.Instantiate(model, Placement(PropertyNameViewHolder->Self()));
    name.Initialize(animation, track, *this);
    _trackPropertyNameViews.emplace_back(name);
    TimelineKeyframesTrackView& keyframes =
        world.Instantiate(*KeyframesViewTemplate, Placement(KeyframeTrackHolder->Self()));
    keyframes.Initialize(track, *this);
    _trackViews.emplace_back(keyframes);
}

void LevelEditorAnimationTimeline::OnTracksRefreshed()
{
    const size_t count = _trackPropertyNameViews.size();
    // False past the last row, so that a folder at the very bottom also gets its end.
    const auto isInFolder = [&](size_t row) { return row < count && _trackPropertyNameViews[row]->IsInFolder(); };
    for (size_t row = 0; row < count; ++row)
    {
        const AnimatedPropertyTrack& track = *_trackPropertyNameViews[row]->GetTrack();
        const bool isClosedFolder = track.IsFolder() && !track.IsFolderOpen();
        // A closed folder is both first and last, because its tracks have no rows. For an open
        // folder A with a1 and a2, followed by b, a1 is the first and a2 the last. A single track
        // in an open folder is both.
        if (isClosedFolder || (isInFolder(row) && row > 0 && _trackPropertyNameViews[row - 1]->IsFolder()))
            _trackPropertyNameViews[row]->SetFirstTrackInFolder(), _trackViews[row]->SetFirstTrackInFolder();
        if (isClosedFolder || (isInFolder(row) && !isInFolder(row + 1)))
            _trackPropertyNameViews[row]->SetLastTrackInFolder(), _trackViews[row]->SetLastTrackInFolder();
    }
    _needsRefreshOfZoomAndScrollbar = true;
}

void LevelEditorAnimationTimeline::refreshNames()
{
    for (const auto& row : _trackPropertyNameViews)
        row->Refresh();
}

void LevelEditorAnimationTimeline::refreshKeyframes()
{
    for (const auto& row : _trackViews)
        row->refreshKeyFramesNextFrame();
    // A moved keyframe can change the animation's last frame, on which the limits for zooming and
    // scrolling depend.
    _needsRefreshOfZoomAndScrollbar = true;
}

float LevelEditorAnimationTimeline::GetSpeechLength(const AnimatedPropertyTrack& track, const std::string& text)
{
    // The key contains the object as well as the text, so the same words are measured separately
    // for each object. Only a newly inserted entry is measured.
    const auto [length, isNew] = _speechLengths.try_emplace({track.TargetObjectID, text});
    if (isNew)
        length->second = TheAnimations().GetRealtimeSpeechLength(track, text);
    return length->second;
}

// --- Frames, seconds and positions ---

float LevelEditorAnimationTimeline::GetAnchoredPositionX(int frame) const
{
    return static_cast<float>(frame) / samplesPerSecond * GetPixelsPerSecond();
}

float LevelEditorAnimationTimeline::GetCurrentZoomWindowInSeconds() const
{
    return roomForSeconds() / GetPixelsPerSecond();
}

int LevelEditorAnimationTimeline::frameAt(float x) const
{
    // The reverse of GetAnchoredPositionX, rounded to the nearest frame. Positions left of second
    // 0 give frame 0.
    return std::max(0, static_cast<int>(std::rint(x / GetPixelsPerSecond() * samplesPerSecond)));
}

Vector2 LevelEditorAnimationTimeline::pointer() const
{
    const std::optional<Vector2> place = KeyframeTrackHolderBG->FromScreen(App::Current().Get<Input>().MousePosition());
    const Rect area = KeyframeTrackHolderBG->Area();
    // Subtracting from the area's far edge turns y into a distance from the top, and the holder's
    // offset adds the part scrolled away. GetLeftEdgeX does the same for x.
    return place ? Vector2(place->X - area.X + GetLeftEdgeX(),
                           area.Y + area.Height - place->Y + KeyframeTrackHolder->AnchoredPosition().Y)
                 : Vector2();
}

float LevelEditorAnimationTimeline::rowHeight() const
{
    return KeyframesViewTemplate->Find<Rectangle>()->SizeBeyondAnchors().Y;
}

void LevelEditorAnimationTimeline::UpdateTimeLineMarkerToFrame(int frame)
{
    // Remembered so that scrollToSecond can place the marker again. The marker is positioned
    // relative to the visible edge: unscrolled, frame 0 is at RoomBeforeStart.
    _markedFrame = frame;
    TimelinePositionMarker->SetAnchoredPosition(
        {GetAnchoredPositionX(frame) - GetLeftEdgeX(), TimelinePositionMarker->AnchoredPosition().Y});
}

// --- Zooming and scrolling ---

float LevelEditorAnimationTimeline::idealSeconds() const
{
    const LevelEditorAnimation* animation = selectedAnimation();
    return animation
               ? std::max(DefaultZoomSecondsBuffer + static_cast<float>(animation->GetMaxFrame()) / samplesPerSecond,
                          DefaultMinSecondsToDisplay)
               : DefaultMinSecondsToDisplay;
}

float LevelEditorAnimationTimeline::longestSeconds() const
{
    // Leaves room to add keyframes after the end. If 12 seconds are ideal, the limit is 60;
    // without an animation, the default is 25.
    return std::min(5 * idealSeconds(), MaxAnimationDurationSeconds);
}

void LevelEditorAnimationTimeline::OnSelectedAnimationChanged()
{
    _speechLengths.clear();
    // Scrolls back before zooming, because setZoomMultiplierToDisplaySeconds keeps the second at
    // the left edge.
    scrollToSecond(0);
    scrollDownTo(0);
    if (selectedAnimation())
        setZoomMultiplierToDisplaySeconds(idealSeconds());
    _needsRefreshOfZoomAndScrollbar = true;
}

void LevelEditorAnimationTimeline::setZoomMultiplierToDisplaySeconds(float seconds)
{
    const float width = roomForSeconds();
    // Written as negations, so that NaN is rejected too.
    if (!(width > 0) || !(seconds > 0))
        return; // nothing is visible, so there is nothing to zoom
    // For a width of 500 at 100 pixels per second, showing 10 seconds gives a multiplier of 0.5.
    _pixelsPerSecondMultiplier = width / (PixelsPerSecond * seconds);
    // Zooming out leaves less to scroll, so the start has to be limited again.
    scrollToSecond(_horizontalScrollStartSeconds);
    refreshZoomSliderAndScrollbarValues();
    DispatchEvent(GlobalEvents::LevelEditorTimelineZoomLevelChanged);
}

void LevelEditorAnimationTimeline::scrollToSecond(float seconds)
{
    _horizontalScrollStartSeconds =
        std::clamp(seconds, 0.0f, std::max(0.0f, longestSeconds() - GetCurrentZoomWindowInSeconds()));
    UpdateTimeLineMarkerToFrame(_markedFrame);
}

void LevelEditorAnimationTimeline::scrollDownTo(float distance)
{
    const float y = std::clamp(distance, 0.0f, std::max(0.0f, heightOfAllRows() - KeyframeTrackHolderBG->Height()));
    // Both holders get the same offset, so that names stay beside their keyframes.
    for (Rectangle* rows : {PropertyNameViewHolder.Get(), KeyframeTrackHolder.Get()})
        rows->SetAnchoredPosition({rows->AnchoredPosition().X, y});
}

void LevelEditorAnimationTimeline::refreshZoomSliderAndScrollbarValues()
{
    if (!(roomForSeconds() > 0))
        return;
    // Setting the controls can call their handlers, which would scroll or zoom again from values
    // that are only partly updated.
    _isRefreshingZoomSliderAndScrollbars = true;
    // The end may have moved closer.
    scrollToSecond(_horizontalScrollStartSeconds);
    scrollDownTo(KeyframeTrackHolder->AnchoredPosition().Y);

    const float longest = longestSeconds(), seen = GetCurrentZoomWindowInSeconds();
    ZoomSlider->Minimum = MinSecondsToZoomDownTo;
    ZoomSlider->Maximum = longest;
    ZoomSlider->SetValue(seen);
    HorizontalScrollbar->SetSize(std::max(0.01f, seen / longest));
    // With 25 seconds in total, 5 visible and a start at 10, the size is 0.2 and the value 0.5. If
    // everything is visible, 0 avoids a division by zero.
    HorizontalScrollbar->SetValue(longest > seen ? _horizontalScrollStartSeconds / (longest - seen) : 0);

    const float all = heightOfAllRows(), shown = KeyframeTrackHolderBG->Height();
    VerticalScrollbar->Self().SetActive(all > shown);
    if (all > shown)
    {
        VerticalScrollbar->SetSize(shown / all);
        // The scrollbar's value is 1 at the top, so it is reversed. For 300 of rows, 200 visible
        // and 25 scrolled, it is 0.75.
        VerticalScrollbar->SetValue(1 - KeyframeTrackHolder->AnchoredPosition().Y / (all - shown));
    }
    _isRefreshingZoomSliderAndScrollbars = false;
}

void LevelEditorAnimationTimeline::OnZoomSliderChanged()
{
    if (!_isRefreshingZoomSliderAndScrollbars)
        setZoomMultiplierToDisplaySeconds(ZoomSlider->Value());
}

void LevelEditorAnimationTimeline::OnHorizontalScrollbarChanged()
{
    // Reverses the calculation in refreshZoomSliderAndScrollbarValues: 20 hidden seconds at a
    // value of 0.5 give a start at 10.
    if (!_isRefreshingZoomSliderAndScrollbars)
        scrollToSecond((longestSeconds() - GetCurrentZoomWindowInSeconds()) * HorizontalScrollbar->Value());
}

void LevelEditorAnimationTimeline::OnVerticalScrollbarChanged()
{
    // If all rows fit, the product is not positive, and scrollDownTo limits it to 0.
    if (!_isRefreshingZoomSliderAndScrollbars)
        scrollDownTo((heightOfAllRows() - KeyframeTrackHolderBG->Height()) * (1 - VerticalScrollbar->Value()));
}

void LevelEditorAnimationTimeline::OnWheel(const PointerEvent& event)
{
    // Scrolling or zooming now would move the rows under the pointer in the middle of a gesture.
    if (_isSelectingWithBox || _isDraggingPositionMarker || _isDraggingSelectedKeyframes)
        return;
    if (InputManager::IsAltKeyDown())
        setZoomMultiplierToDisplaySeconds(
            std::clamp(GetCurrentZoomWindowInSeconds() * (1 + event.Wheel.Y * ZoomChangeFractionPerScrollDelta),
                       MinSecondsToZoomDownTo, MaxAnimationDurationSeconds));
    else
    {
        // A positive step moves towards the first row, by three rows with the default setting.
        scrollDownTo(KeyframeTrackHolder->AnchoredPosition().Y - event.Wheel.Y * ScrollYPerMouseDelta * rowHeight());
        // scrollDownTo moves only the rows, so the scrollbar has to follow here. Zooming already
        // includes this.
        refreshZoomSliderAndScrollbarValues();
    }
}

} // namespace tarnwick
