/*
 * Draws the name cell of a track's row and turns the mouse on it into track selection, track
 * dragging or, for folders, renaming. A press selects an unselected track and reports to the
 * timeline, which finds out whether a drag follows; the click afterwards settles the selection,
 * unless it ended a drag. The label's text is cached and rebuilt in Draw after a refresh was
 * requested. The folder's cell reuses this course with its own text, and adds a double press that
 * opens an input field for the name.
 */
#include "editor/timeline/TimelinePropertyNameView.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/inspector/InspectorFields.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TheAnimations.h"
#include "engine/ui/Painter.h"
#include "engine/ui/TextInput.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"

namespace tarnwick
{

namespace
{
std::string coloured(const std::string& colour, const std::string& text)
{
    return "<color=" + colour + ">" + text + "</color>";
}
} // namespace

void TimelinePropertyNameView::Describe(TypeOf<TimelinePropertyNameView>& type)
{
    using T = TimelinePropertyNameView;
    type.Base<Graphic>();
    type.Field("TrackNameLabel", &T::TrackNameLabel);
    type.Field("SceneObjectSelectedColor", &T::SceneObjectSelectedColor);
    type.Field("SceneObjectNotSelectedColor", &T::SceneObjectNotSelectedColor);
    type.Field("SelectedColor", &T::SelectedColor);
    type.Field("DeselectedColor", &T::DeselectedColor);
    type.Field("DividerColor", &T::DividerColor);
    type.Field("DragTargetLineColor", &T::DragTargetLineColor);
    type.Field("FolderBorderColor", &T::FolderBorderColor);
}

void TimelinePropertyNameView::Initialize(LevelEditorAnimation& animation,
                                          const std::shared_ptr<AnimatedPropertyTrack>& track,
                                          LevelEditorAnimationTimeline& timeline)
{
    _animation = animation;
    _track = track;
    _timeline = timeline;
}

std::string TimelinePropertyNameView::NameOf(const AnimatedPropertyTrack& track)
{
    // The default language uses the property's own string. Otherwise the name comes from
    // InspectorField, and a child track puts its part in front, so a ChildName of "X" gives "X: "
    // and the name for "Rotation".
    if (!LocalizationManager::Instance()->IsNonDefaultLanguage())
        return track.GetPropertyTypeString();
    if (const auto* part = dynamic_cast<const AnimatedVector3ChildTrack*>(&track))
        return part->ChildName + ": " + InspectorField::NameOf("Rotation");
    return InspectorField::NameOf(track.GetPropertyTypeString());
}

std::string TimelinePropertyNameView::text() const
{
    const ObjectPlacedInLevel* target = _track->GetTargetObject();
    // Without the object there is no display name, so the stored ID identifies the track, as in
    // "Missing Object: 42".
    if (!target)
        return coloured("red", "Missing Object: " + std::to_string(_track->TargetObjectID)) + " : " +
               coloured("grey", EnumName(_track->PropertyType));
    const std::string property = coloured(_track->IsSelectedInLevelEditor() ? "white" : "grey", NameOf(*_track));
    // The object's name stands only at its first track, so a group of tracks shows it once.
    if (!_animation || !_animation->IsFirstTrackForObject(*_track))
        return property;
    const Colour& tint = target->IsCurrentlySelected() ? SceneObjectSelectedColor : SceneObjectNotSelectedColor;
    return coloured("#" + tint.Hex(), target->GetDisplayName() + " : ") + property;
}

bool TimelinePropertyNameView::showsDivider() const { return _animation && _animation->IsLastTrackForObject(*_track); }

void TimelinePropertyNameView::Draw(Painter& painter, const Rect& area)
{
    // The text, including its colours, stays as it is until the next refresh, while the background
    // below reads the selection at each drawing.
    if (std::exchange(_needsRefresh, false))
    {
        TrackNameLabel->Text = text();
        _hasDivider = showsDivider();
    }
    painter.Area(area, _track->IsSelectedInLevelEditor() ? SelectedColor : DeselectedColor);
    if (_hasDivider)
        painter.Area({area.X, area.Y, area.Width, 1}, DividerColor);
    // Index 0 is the bottom edge and index 1 the top, which is why the last element comes first.
    // Where an edge is both a folder's border and the drop target, the target's colour wins.
    const std::array<bool, 2> isBorder{_isLastElementInFolder, _isFirstElementInFolder};
    for (size_t edge = 0; edge < 2; ++edge)
        if (_showsTarget[edge] || isBorder[edge])
            painter.Area({area.X, edge == 0 ? area.Y : area.Y + area.Height - 2, area.Width, 2},
                         _showsTarget[edge] ? DragTargetLineColor : FolderBorderColor);
}

void TimelinePropertyNameView::OnPointerDown(const PointerEvent& event)
{
    if (event.Button == 0)
        onPress();
}

void TimelinePropertyNameView::onPress()
{
    // A track that is already selected keeps the others selected, so that several can be dragged
    // together. With the multi-select key nothing changes yet, because the click toggles the track
    // and would undo a change made here.
    if (!InputManager::IsHoldingMultiSelectKey() && !_track->IsSelectedInLevelEditor())
    {
        TheAnimations().DeselectAllTracksOfSelectedAnimation();
        _track->SetSelectedInLevelEditor(true);
    }
    _timeline->OnMouseDownOnTrackPropertyView();
}

void TimelinePropertyNameView::OnPointerClick(const PointerEvent& event)
{
    if (event.Button == 0)
        OnMouseClick();
}

void TimelinePropertyNameView::OnMouseClick()
{
    // Letting go after a drag can count as a click too, which would reduce the selection that was
    // just moved.
    if (_timeline->IsDraggingTracksOrJustStopped())
        return;
    // Shares ownership for the rest of the method, so the track stays valid even if one of the
    // calls below replaces this row.
    const std::shared_ptr<AnimatedPropertyTrack> track = _track;
    LevelEditorObjectPlacementManager::Instance()->DeselectEverything();
    if (InputManager::IsHoldingMultiSelectKey())
        track->SetSelectedInLevelEditor(!track->IsSelectedInLevelEditor());
    else
    {
        TheAnimations().DeselectAllTracksOfSelectedAnimation();
        track->SetSelectedInLevelEditor(true);
    }
    // Follows the changes to the tracks, because it derives the selected objects from them. The
    // event comes last, so that its receivers find both selections up to date.
    TheAnimations().SynchSceneObjectSelectionToSelectedTracks();
    DispatchEvent(GlobalEvents::LevelEditorTrackSelectionChanged);
}

// --- Folders ---

void TimelineFolderView::Describe(TypeOf<TimelineFolderView>& type)
{
    type.Base<TimelinePropertyNameView>();
    type.Field("OpenArrow", &TimelineFolderView::OpenArrow);
    type.Field("NameChangeInput", &TimelineFolderView::NameChangeInput);
    type.Field("DoubleClickThreshold", &TimelineFolderView::DoubleClickThreshold);
    type.Method("OnOpenArrowClicked", &TimelineFolderView::OnOpenArrowClicked);
    type.Method("OnNameChangeEditingDone", &TimelineFolderView::OnNameChangeEditingDone);
}

void TimelineFolderView::Initialize(LevelEditorAnimation& animation,
                                    const std::shared_ptr<AnimatedPropertyTrack>& track,
                                    LevelEditorAnimationTimeline& timeline)
{
    // The track must be a folder. For another type the cast gives null, and _folder is used
    // without a check below.
    _folder = std::dynamic_pointer_cast<AnimatedTracksFolder>(track);
    TimelinePropertyNameView::Initialize(animation, track, timeline);
    NameChangeInput->Self().SetActive(false);
    // The arrow points by the state at this moment; OnOpenArrowClicked changes the state but does
    // not turn the arrow.
    OpenArrow->SetLocalEuler({0, 0, _folder->IsOpen ? -90.0f : 0.0f});
}

std::string TimelineFolderView::text() const { return coloured("yellow", _folder->FolderName); }

void TimelineFolderView::OnOpenArrowClicked()
{
    _folder->IsOpen = !_folder->IsOpen;
    DispatchEvent(GlobalEvents::LevelEditorAnimationTrackOrderChanged);
}

void TimelineFolderView::onPress()
{
    // Runs for both presses of a double press, so the folder is selected and can be dragged as
    // usual.
    TimelinePropertyNameView::onPress();
    // Stores this press and returns the one before, which is negative if there was none. With a
    // threshold of 0.3, presses at 5.0 s and 5.2 s open the field. The time is not reset, so a
    // third press at 5.4 s counts as double again.
    const double now = Time().Now, last = std::exchange(_timeOfLastMouseDown, now);
    if (last < 0 || now - last >= DoubleClickThreshold)
        return;
    NameChangeInput->Self().SetActive(true);
    NameChangeInput->SetText(_folder->FolderName);
    NameChangeInput->Activate();
}

void TimelineFolderView::OnNameChangeEditingDone()
{
    // The visible field marks a rename in progress. A report that comes while it is hidden is
    // ignored, so it cannot overwrite the name or announce a change.
    if (!NameChangeInput->Self().IsActiveSelf())
        return;
    _folder->FolderName = NameChangeInput->Text();
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    NameChangeInput->Self().SetActive(false);
    // Needed because the label would otherwise keep the old name.
    Refresh();
}

} // namespace tarnwick
