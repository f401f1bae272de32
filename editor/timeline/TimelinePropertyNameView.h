#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"
#include "level/timeline/AnimatedPropertyTrack.h"

namespace tarnwick
{

class Label;
class LevelEditorAnimationTimeline;
class TextInput;

/// Names a track at the left of the timeline, and with it the object when it is that one's first. Presses and clicks
/// select the track, and with it the object; by dragging it is put elsewhere.
class TimelinePropertyNameView : public Graphic, public PointerReceiver
{
public:
    Ref<Label> TrackNameLabel;
    Colour SceneObjectSelectedColor = Colour::White(), SceneObjectNotSelectedColor = Colour::White();
    Colour SelectedColor = Colour::White(), DeselectedColor = Colour::White();
    Colour DividerColor = Colour::White(), DragTargetLineColor = Colour::White(), FolderBorderColor = Colour::White();

    static void Describe(TypeOf<TimelinePropertyNameView>& type);
    /// What a track moves, in the player's language like the values in the inspector.
    static std::string NameOf(const AnimatedPropertyTrack& track);

    virtual void Initialize(LevelEditorAnimation& animation, const std::shared_ptr<AnimatedPropertyTrack>& track,
                            LevelEditorAnimationTimeline& timeline);
    const std::shared_ptr<AnimatedPropertyTrack>& GetTrack() const { return _track; }
    int GetTargetObjectID() const { return _track->TargetObjectID; }
    bool IsFolder() const { return _track->IsFolder(); }
    bool IsInFolder() const { return _track->IsInFolder; }

    /// Something that it shows has changed. It looks again when it is drawn, so rows out of sight cost nothing.
    void Refresh() { _needsRefresh = true; }
    /// Where it stands in a folder: its border goes round the first and the last.
    void SetFirstTrackInFolder() { _isFirstElementInFolder = true; }
    void SetLastTrackInFolder() { _isLastElementInFolder = true; }
    /// Where dragged tracks would land.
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
    std::array<bool, 2> _showsTarget{}; // at its lower edge, and its upper one
};

/// The same for a folder, which can be opened and closed, and gets another name after a double click.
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
