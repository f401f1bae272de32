#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class Dropdown;
class Image;
class LevelEditorAnimationTimeline;
class ResizeHandle;
class Sprite;
class TweenMover;

/// The editor's animation panel, at the bottom of the screen. While it is open, one of the level's animations is being
/// edited, and every change to an object creates keyframes. Closing it restores all objects.
class LevelEditorAnimationPanel : public Component
{
public:
    TweenHash ShowHash, HideHash;
    Ref<Object> ExpandButtonArrows;
    Ref<Dropdown> AnimationDropDown;
    Ref<LevelEditorAnimationTimeline> Timeline;
    /// Shown while the panel is open.
    Ref<tarnwick::ResizeHandle> ResizeHandle;
    /// The icon of the button that starts and stops the animation.
    Ref<Image> PlayButtonImage;
    std::shared_ptr<Sprite> PlaySprite, StopSprite;

    static void Describe(TypeOf<LevelEditorAnimationPanel>& type);

    /// Called when the editor's screen is shown.
    void Initialize();
    bool IsShowing() const { return _isShowing; }
    float GetHeight() const;
    void HideIfOpen();

    // Its controls.
    void OnToggleButtonClicked();
    void OnSelectedAnimationDropdownChanged();
    void CreateNewAnimation();
    /// Asks for confirmation.
    void OnDeleteButtonClicked();
    void OnPlayButtonClicked();
    /// Applies to all selected tracks, at the current frame.
    void OnPlaceKeyframeButtonClicked();
    void OnNewFolderButtonClicked();
    /// Shows the settings in the inspector.
    void ViewSettingsForSelectedAnimation();

    void OnStarted() override;
    void OnLateFrame() override;

private:
    void slideTo(float y, const TweenHash& hash);
    /// Does not show the animation's object in the inspector, because the player has not selected it.
    void selectFirstAnimation();
    void refreshDropdown();
    void onAnimationSelected();
    void onAnimationValuesChanged();
    void onLevelOpened();
    Routine selectFirstAnimationSoon();
    void onObjectDeleted();
    /// Recreates the rows once before the frame is drawn, however many changes there were.
    void refreshTimelineContentThisFrame() { _needsTimelineRefresh = true; }
    void refreshTimelineContent();
    void refreshTimelineMarker();

    bool _isShowing = false, _hasAddedEventListeners = false, _needsTimelineRefresh = false;
    /// True while the drop-down is being set to the current selection.
    bool _isProcessingDropdownSelectionChange = false;
    bool _isProcessingLevelLoadChange = false;
};

} // namespace tarnwick
