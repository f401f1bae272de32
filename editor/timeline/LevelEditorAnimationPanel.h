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

/// The editor's panel for animations, along the lower edge of the screen. While it is open one of the level's
/// animations is being edited: what is moved or set then becomes keyframes. Closed, it puts everything back.
class LevelEditorAnimationPanel : public Component
{
public:
    TweenHash ShowHash, HideHash;
    Ref<Object> ExpandButtonArrows;
    Ref<Dropdown> AnimationDropDown;
    Ref<LevelEditorAnimationTimeline> Timeline;
    /// Shown while it is open.
    Ref<tarnwick::ResizeHandle> ResizeHandle;
    /// On the button that plays and stops.
    Ref<Image> PlayButtonImage;
    std::shared_ptr<Sprite> PlaySprite, StopSprite;

    static void Describe(TypeOf<LevelEditorAnimationPanel>& type);

    /// When the editor's screen is shown.
    void Initialize();
    bool IsShowing() const { return _isShowing; }
    float GetHeight() const;
    void HideIfOpen();

    // Its controls.
    void OnToggleButtonClicked();
    void OnSelectedAnimationDropdownChanged();
    void CreateNewAnimation();
    /// Asks first.
    void OnDeleteButtonClicked();
    void OnPlayButtonClicked();
    /// For all selected tracks, at the current frame.
    void OnPlaceKeyframeButtonClicked();
    void OnNewFolderButtonClicked();
    /// In the inspector.
    void ViewSettingsForSelectedAnimation();

    void OnStarted() override;
    void OnLateFrame() override;

private:
    void slideTo(float y, const TweenHash& hash);
    /// Without showing its object in the inspector: nobody has chosen it.
    void selectFirstAnimation();
    void refreshDropdown();
    void onAnimationSelected();
    void onAnimationValuesChanged();
    void onLevelOpened();
    Routine selectFirstAnimationSoon();
    void onObjectDeleted();
    /// Bursts of changes make the rows anew once, before the frame is drawn.
    void refreshTimelineContentThisFrame() { _needsTimelineRefresh = true; }
    void refreshTimelineContent();
    void refreshTimelineMarker();

    bool _isShowing = false, _hasAddedEventListeners = false, _needsTimelineRefresh = false;
    /// The dropdown shows what is selected already.
    bool _isProcessingDropdownSelectionChange = false;
    bool _isProcessingLevelLoadChange = false;
};

} // namespace tarnwick
