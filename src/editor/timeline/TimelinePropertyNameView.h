#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"
#include "level/timeline/AnimatedPropertyTrack.h"

namespace tarnwick
{

class Label;
class LevelEditorAnimationTimeline;
class TextInput;

/// The name of a track, on the left of the timeline. The first track of an object also shows the object's name. A press
/// or click selects the track and its object; dragging moves the track.
class TimelinePropertyNameView : public Graphic, public PointerReceiver
{
public:
    Ref<Label> TrackNameLabel;
    Colour SceneObjectSelectedColor = Colour::White(), SceneObjectNotSelectedColor = Colour::White();
    Colour SelectedColor = Colour::White(), DeselectedColor = Colour::White();
    Colour DividerColor = Colour::White(), DragTargetLineColor = Colour::White(), FolderBorderColor = Colour::White();

    static void Describe(TypeOf<TimelinePropertyNameView>& type);
    /// The name of the animated property in the player's language, the same as in the inspector.
    static std::string NameOf(const AnimatedPropertyTrack& track);

    virtual void Initialize(LevelEditorAnimation& animation, const std::shared_ptr<AnimatedPropertyTrack>& track,
                            LevelEditorAnimationTimeline& timeline);
    const std::shared_ptr<AnimatedPropertyTrack>& GetTrack() const { return _track; }
    int GetTargetObjectID() const { return _track->TargetObjectID; }
    bool IsFolder() const { return _track->IsFolder(); }
    bool IsInFolder() const { return _track->IsInFolder; }

    /// Call this when the displayed data has changed. The row is updated only when it is drawn, so rows out of sight
    /// cost nothing.
    void Refresh() { _needsRefresh = true; }
    /// Position within a folder. The folder's border surrounds its rows from the first to the last.
    void SetFirstTrackInFolder() { _isFirstElementInFolder = true; }
    void SetLastTrackInFolder() { _isLastElementInFolder = true; }
    /// Shows where dragged tracks would be inserted.
    void SetDragIndicatorsVisible(bool top, bool bottom) { _showsTarget = {bottom, top}; }

    void OnMouseClick();
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void Draw(Painter& painter, const Rect& area) override;

protected:
    virtual std::string text() const;
    virtual bool showsDivider() const;
    virtual void onPress();

    Ref<LevelEditorAnimation> _animation;
    Ref<LevelEditorAnimationTimeline> _timeline;

private:
    std::shared_ptr<AnimatedPropertyTrack> _track;
    bool _needsRefresh = true, _hasDivider = false;
    bool _isFirstElementInFolder = false, _isLastElementInFolder = false;
    std::array<bool, 2> _showsTarget{}; // at the lower edge, and at the upper edge
};

/// The name of a folder, which can be opened and closed. A double click renames it.
class TimelineFolderView final : public TimelinePropertyNameView
{
public:
    Ref<Object> OpenArrow;
    Ref<TextInput> NameChangeInput;
    /// In seconds.
    float DoubleClickThreshold = 0.4f;

    static void Describe(TypeOf<TimelineFolderView>& type);

    void Initialize(LevelEditorAnimation& animation, const std::shared_ptr<AnimatedPropertyTrack>& track,
                    LevelEditorAnimationTimeline& timeline) override;
    bool IsFolderOpen() const { return _folder->IsOpen; }
    void OnOpenArrowClicked();
    void OnNameChangeEditingDone();

protected:
    std::string text() const override;
    bool showsDivider() const override { return true; }
    void onPress() override;

private:
    std::shared_ptr<AnimatedTracksFolder> _folder;
    double _timeOfLastMouseDown = -1;
};

} // namespace tarnwick
