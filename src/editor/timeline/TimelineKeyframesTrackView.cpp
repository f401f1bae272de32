/*
 * Shows the keyframes of one track as a row of markers, with bars for durations and short texts,
 * and turns presses on them into selection or dragging. The markers are a cache: drawing, hit
 * testing and box selection by frame all leave the keyframes in the track, and GetKeyframeViews
 * rebuilds the markers when they are marked as stale. A closed folder merges the keyframes of its
 * tracks by frame, while an open one has no markers. Drawing and hit testing share placeOf, so a
 * marker is hit where it is seen. Initialize must come first, because the track and the timeline
 * are used without a check.
 */
#include "editor/timeline/TimelineKeyframesTrackView.h"
#include "core/input/InputManager.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TheAnimations.h"
#include "engine/base/Text.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Sprite.h"
#include "level/objects/ICharacterReference.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// Length of a clip that the track's robot plays. 0 if there is no robot.
float animationLength(const AnimatedPropertyTrack& track, const std::string& clip)
{
    // Each step passes a null on to the next, so one test at the end covers a missing target, a
    // target without a character, and a robot without a model.
    const ObjectPlacedInLevel* target = track.GetTargetObject();
    ICharacterReference* reference = target ? target->Find<ICharacterReference>() : nullptr;
    const FirstPersonMover* robot = reference ? reference->GetFirstPersonMover() : nullptr;
    const CharacterModel* model = robot ? robot->GetCharacterModel() : nullptr;
    if (!model)
        return 0;
    const auto controller = track.PropertyType == AnimatedPropertyType::PlayUpperAnimation
                                ? model->GetUpperAnimationController()
                                : model->GetLowerAnimationController();
    CharacterAnimationManager& catalogue = *CharacterAnimationManager::Instance();
    catalogue.CacheAnimationDurations(controller); // robots that are only on display have not done this yet
    return catalogue.GetAnimationDuration(controller, clip);
}
} // namespace

// --- Markers ---

bool TimelineKeyframeView::IsAnyKeyframeSelected() const
{
    return std::ranges::any_of(_keyframes, [](const auto& pair) { return pair.first->IsSelected(); });
}

void TimelineKeyframeView::SetSelected(bool value) const
{
    // Walks over a copy, which keeps the loop valid and the keyframes alive even if a change of
    // selection leads to changes in _keyframes.
    for (const auto& [keyframe, track] : std::vector(_keyframes))
        keyframe->SetSelected(value);
}

void TimelineKeyframeView::Refresh(LevelEditorAnimationTimeline& timeline, const Colour& soundLengthColor,
                                   const Colour& animationLengthColor)
{
    // Expects a newly built marker: the tint is set here, but an earlier length or description
    // would remain.
    _lengthTint = soundLengthColor;
    bool isLengthKnown = false;
    for (const auto& [keyframe, track] : _keyframes)
    {
        const auto* words = dynamic_cast<const AnimatedStringKeyframe*>(keyframe.get());
        if (!words)
            continue;
        // In a merged marker, the last string keyframe provides the text, while the first one with
        // a type handled below provides the length.
        _description = words->Value;
        if (isLengthKnown)
            continue;
        // Set before the length is looked up, so a keyframe of these types settles the matter even
        // if its length turns out to be 0.
        isLengthKnown = true;
        switch (track->PropertyType)
        {
        case AnimatedPropertyType::PlayUpperAnimation:
        case AnimatedPropertyType::PlayLegsAnimation:
            _length = animationLength(*track, words->Value);
            _lengthTint = animationLengthColor;
            break;
        case AnimatedPropertyType::PlaySpeechSentence:
        {
            // The value is the name of a sequence and the index of a sentence, such as "intro|3".
            // A plain "intro" has one part, so the length stays 0 and the raw value stays as the
            // description.
            const std::vector<std::string> parts = Split(words->Value, '|');
            const std::optional<int> index = parts.size() == 2 ? ToInt(parts[1]) : std::nullopt;
            if (!index)
                break;
            const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
            _length = speech.GetPlayTimeOfSentence(parts[0], *index);
            const auto sequence = speech.GetSequence(parts[0]);
            // If the sequence or the sentence does not exist, the raw value and the general sound
            // colour remain.
            if (const SpeechSentence* sentence = sequence ? sequence->GetSentence(*index) : nullptr)
            {
                _description = sentence->SpeechText;
                _lengthTint = speech.GetSubtitleColorForSpeaker(sentence->SpeakerName).WithAlpha(0.2f);
            }
            break;
        }
        case AnimatedPropertyType::Speak:
            _length = timeline.GetSpeechLength(*track, words->Value);
            break;
        case AnimatedPropertyType::PlaySound:
            _length = LevelEditorAnimationManager::GetDurationForPlaySoundKeyframe(words->Value, *track);
            break;
        default:
            // Gives the turn back, so that a later keyframe at the same frame can still provide
            // the length.
            isLengthKnown = false;
        }
    }
}

// --- Rows ---

void TimelineKeyframesTrackView::Describe(TypeOf<TimelineKeyframesTrackView>& type)
{
    using T = TimelineKeyframesTrackView;
    type.Base<Graphic>();
    type.Field("SelectedBGColor", &T::SelectedBGColor);
    type.Field("NormalBGColor", &T::NormalBGColor);
    type.Field("FolderBorderColor", &T::FolderBorderColor);
    type.Field("NormalColor", &T::NormalColor);
    type.Field("SelectedColor", &T::SelectedColor);
    type.Field("AnimationLengthColor", &T::AnimationLengthColor);
    type.Field("SoundLengthColor", &T::SoundLengthColor);
    type.Field("DescriptionColor", &T::DescriptionColor);
    type.Field("OneKeyFrameSprite", &T::OneKeyFrameSprite);
    type.Field("MultipleKeyFramesSprite", &T::MultipleKeyFramesSprite);
    type.Field("BoolOnSprite", &T::BoolOnSprite);
    type.Field("BoolOffSprite", &T::BoolOffSprite);
    type.Field("MarkerSize", &T::MarkerSize);
}

void TimelineKeyframesTrackView::Initialize(const std::shared_ptr<AnimatedPropertyTrack>& track,
                                            LevelEditorAnimationTimeline& timeline)
{
    _track = track;
    _timeline = timeline;
}

const std::vector<TimelineKeyframeView>& TimelineKeyframesTrackView::GetKeyframeViews()
{
    // The flag is cleared before the rebuild, so a request made during it is kept for the next
    // call. The returned reference shows the new content after a rebuild, but pointers to single
    // markers do not survive one.
    if (std::exchange(_needsKeyframeRefresh, false))
        refreshKeyFrames();
    return _keyframeViews;
}

void TimelineKeyframesTrackView::refreshKeyFrames()
{
    _keyframeViews.clear();
    // Markers of a plain track keep the order of its keyframes. Draw relies on that order when it
    // takes the following marker as the limit for a text.
    if (!_track->IsFolder())
        for (const auto& keyframe : _track->Keyframes)
            _keyframeViews.emplace_back(keyframe, *_track);
    else if (!_track->IsFolderOpen())
    {
        // The map merges by frame and sorts at the same time. Tracks with keyframes at 10 and 20
        // and at 20 and 35 give three markers, at 10, 20 and 35, and the one at 20 holds two
        // keyframes.
        std::map<int, TimelineKeyframeView> byFrame;
        for (const auto& track : TheAnimations().GetAllTracksInFolder(*_track))
            for (const auto& keyframe : track->Keyframes)
                if (const auto [place, isNew] = byFrame.try_emplace(keyframe->Frame, keyframe, *track); !isNew)
                    place->second.Add(keyframe, *track);
        for (auto& [frame, view] : byFrame)
            _keyframeViews.push_back(std::move(view));
    }
    // Must follow the merging, because a marker's text and length depend on all keyframes it
    // holds.
    for (TimelineKeyframeView& view : _keyframeViews)
        view.Refresh(*_timeline, SoundLengthColor, AnimationLengthColor);
}

void TimelineKeyframesTrackView::selectBetween(int minFrame, int maxFrame, bool selected)
{
    // Follows what the row shows: an open folder has no markers, so it changes nothing.
    if (!_track->IsFolder())
        _track->SetSelectedOnKeyframesBetween(minFrame, maxFrame, selected);
    else if (!_track->IsFolderOpen())
        for (const auto& track : TheAnimations().GetAllTracksInFolder(*_track))
            track->SetSelectedOnKeyframesBetween(minFrame, maxFrame, selected);
}

// --- Drawing ---

float TimelineKeyframesTrackView::placeOf(const TimelineKeyframeView& keyframe) const
{
    // A merged marker moves as a whole if even one of its keyframes is selected. At frame 12 with
    // a drag offset of -4, it is drawn at frame 8; the keyframe itself keeps its frame.
    const bool isDragged = _timeline->IsDraggingKeyframes() && keyframe.IsAnyKeyframeSelected();
    return _timeline->GetAnchoredPositionX(keyframe.GetFrame() +
                                           (isDragged ? _timeline->GetCurrentKeyframeDragOffset() : 0));
}

const std::shared_ptr<Sprite>& TimelineKeyframesTrackView::look(const TimelineKeyframeView& keyframe) const
{
    // Tested first, because the value of the first flag would not speak for the others in a merged
    // marker.
    if (keyframe.HasSeveral())
        return MultipleKeyFramesSprite;
    if (const auto* flag = dynamic_cast<const AnimatedBoolKeyframe*>(&keyframe.GetKeyframe()))
        return flag->Value ? BoolOnSprite : BoolOffSprite;
    return OneKeyFrameSprite;
}

void TimelineKeyframesTrackView::Draw(Painter& painter, const Rect& area)
{
    // Written as a negated comparison so that NaN is turned away too, along with zero and negative
    // values.
    if (!(_timeline->GetPixelsPerSecond() > 0) || !(area.Width > 0))
        return;
    if (!_track->IsFolderOpen())
        painter.Area(area, _track->IsSelectedInLevelEditor() ? SelectedBGColor : NormalBGColor);
    // Y grows upwards here, so the top edge of the first track is at area.Y + area.Height - 2 and
    // the bottom edge of the last one at area.Y.
    if (_isFirstElementInFolder)
        painter.Area({area.X, area.Y + area.Height - 2, area.Width, 2}, FolderBorderColor);
    if (_isLastElementInFolder)
        painter.Area({area.X, area.Y, area.Width, 2}, FolderBorderColor);

    const std::vector<TimelineKeyframeView>& views = GetKeyframeViews();
    const float perSecond = _timeline->GetPixelsPerSecond(), half = MarkerSize / 2;
    // Where second 0 lies on the painter's scale. With the area at 200 and the view scrolled by
    // 150, it is at 50, and a marker placed at 180 is drawn at 230.
    const float start = area.X - _timeline->GetLeftEdgeX(), end = area.X + area.Width;
    const float middle = area.Y + area.Height / 2;
    // Bars and texts get their own pass before the markers, so that a long bar cannot cover the
    // marker of a later keyframe.
    for (size_t i = 0; i < views.size(); ++i)
    {
        const TimelineKeyframeView& view = views[i];
        const bool hasMore = view.GetLength() > 0 || !view.GetDescription().empty();
        if (!hasMore)
            continue;
        // A text may run up to the next marker, or to the end of the row after the last one. A
        // marker dragged past its successor gets a limit left of its own place, and
        // drawDescription then draws nothing.
        const float x = start + placeOf(view), next = i + 1 < views.size() ? start + placeOf(views[i + 1]) : end;
        // A bar that began left of the visible part is still drawn while its end reaches into it.
        // At 100 units per second, a length of 2.5 s is 250 wide.
        if (view.GetLength() > 0 && x < end && x + view.GetLength() * perSecond > area.X)
            painter.Area({x, area.Y + 4, view.GetLength() * perSecond, area.Height - 8}, view.GetLengthTint());
        if (x < end && next > area.X)
            drawDescription(painter, view.GetDescription(), {x + half + 4, middle - 6}, std::min(next - half, end));
    }
    for (const TimelineKeyframeView& view : views)
        if (const float x = start + placeOf(view); x + half > area.X && x - half < end)
            painter.Picture(look(view), {x - half, middle - half, MarkerSize, MarkerSize},
                            view.IsAnyKeyframeSelected() ? SelectedColor : NormalColor);
}

void TimelineKeyframesTrackView::drawDescription(Painter& painter, const std::string& text, Vector2 pen,
                                                 float end) const
{
    constexpr float size = 18;
    // Also handles a negative width, which occurs when markers are close together.
    if (text.empty() || end - pen.X < size)
        return;
    const std::shared_ptr<Font>& font = _timeline->GetFont();
    // Goes by code points, so a character of several bytes is one letter. Letters that would cross
    // the end are dropped with all that follow: if each advances 0.5 * 18 = 9, a width of 40 holds
    // four.
    for (const char32_t character : ToCodePoints(text))
    {
        const Font::Letter& letter = font->Find(character);
        if (pen.X + letter.Advance * size > end)
            return;
        painter.Letter(font, letter, size, pen, DescriptionColor);
        pen.X += letter.Advance * size;
    }
}

// --- The pointer ---

void TimelineKeyframesTrackView::OnPointerDown(const PointerEvent& event)
{
    if (event.Button != 0)
        return;
    const Rectangle& frame = *Frame();
    // Brings the pointer to the scale of placeOf, which counts from second 0, by adding the
    // scrolled distance back.
    const float x = frame.FromScreen(event.Position)->X - frame.Area().X + _timeline->GetLeftEdgeX();
    const TimelineKeyframeView* nearest = nullptr;
    // Half a marker is the reach, 8 units at the default size. The nearest marker wins, and at
    // equal distance the later one, which Draw paints on top. With markers at 100 and 106, a press
    // at 104 takes the second.
    float least = MarkerSize / 2;
    for (const TimelineKeyframeView& view : GetKeyframeViews())
        if (const float distance = std::abs(placeOf(view) - x); distance <= least)
            nearest = &view, least = distance;
    // Passes a copy, because nearest points into the cached markers and would dangle if they were
    // rebuilt during the press.
    if (nearest)
        press(TimelineKeyframeView(*nearest));
    else
        _timeline->OnKeyframeTimelineClicked();
}

void TimelineKeyframesTrackView::press(const TimelineKeyframeView& keyframe) const
{
    const bool isMultiSelecting = InputManager::IsHoldingMultiSelectKey();
    // A press on an unselected marker only selects it. Dragging takes a plain press on one that is
    // already selected, which leaves the selection alone so that all its keyframes move together.
    // A merged marker counts as selected if one of its keyframes is.
    if (!keyframe.IsAnyKeyframeSelected())
    {
        // Has to happen before the new selection, which it would otherwise remove as well.
        if (!isMultiSelecting)
            TheAnimations().DeselectAllKeyframesForSelectedAnimation();
        keyframe.SetSelected(true);
    }
    else if (isMultiSelecting)
        keyframe.SetSelected(false);
    else
        _timeline->StartDraggingSelectedKeyFrames();
}

} // namespace tarnwick
