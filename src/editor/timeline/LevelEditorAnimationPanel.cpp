/*
 * Connects the buttons of the animation panel and the editor's global events with the selection
 * kept by TheAnimations(). Opening the panel selects the first animation and closing it selects
 * none. A changed selection arrives in onAnimationSelected, which updates the drop-down, the
 * current frame and the timeline. Changes to tracks only set a flag, and OnLateFrame then rebuilds
 * the rows. Two further flags separate selections made by the code from choices made in the
 * drop-down, so that one does not trigger the other.
 */
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "editor/screen/ResizablePanel.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TheAnimations.h"
#include "engine/ui/Dropdown.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"

namespace tarnwick
{

void LevelEditorAnimationPanel::Describe(TypeOf<LevelEditorAnimationPanel>& type)
{
    using T = LevelEditorAnimationPanel;
    type.Field("ShowHash", &T::ShowHash);
    type.Field("HideHash", &T::HideHash);
    type.Field("ExpandButtonArrows", &T::ExpandButtonArrows);
    type.Field("AnimationDropDown", &T::AnimationDropDown);
    type.Field("Timeline", &T::Timeline);
    type.Field("ResizeHandle", &T::ResizeHandle);
    type.Field("PlayButtonImage", &T::PlayButtonImage);
    type.Field("PlaySprite", &T::PlaySprite);
    type.Field("StopSprite", &T::StopSprite);
    type.Method("OnToggleButtonClicked", &T::OnToggleButtonClicked);
    type.Method("OnSelectedAnimationDropdownChanged", &T::OnSelectedAnimationDropdownChanged);
    type.Method("CreateNewAnimation", &T::CreateNewAnimation);
    type.Method("OnDeleteButtonClicked", &T::OnDeleteButtonClicked);
    type.Method("OnPlayButtonClicked", &T::OnPlayButtonClicked);
    type.Method("OnPlaceKeyframeButtonClicked", &T::OnPlaceKeyframeButtonClicked);
    type.Method("OnNewFolderButtonClicked", &T::OnNewFolderButtonClicked);
    type.Method("ViewSettingsForSelectedAnimation", &T::ViewSettingsForSelectedAnimation);
}

void LevelEditorAnimationPanel::Initialize()
{
    Timeline->Initialize();
    // The timeline is reset on each call, but the listeners are added once, so showing the screen
    // again does not register them a second time.
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    using T = LevelEditorAnimationPanel;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorAnimationSelectionChanged, this, &T::onAnimationSelected);
    events.AddEventListener(GlobalEvents::LevelEditorAnimationValuesChanged, this, &T::onAnimationValuesChanged);
    events.AddEventListener(GlobalEvents::LevelEditorLevelOpened, this, &T::onLevelOpened);
    events.AddEventListener(GlobalEvents::LevelEditorObjectDeleted, this, &T::onObjectDeleted);
    for (Event<> changed :
         {GlobalEvents::LevelEditorAnimationTrackCreated, GlobalEvents::LevelEditorAnimationTrackDeleted,
          GlobalEvents::LevelEditorAnimationTrackOrderChanged, GlobalEvents::LevelEditorAnimationKeyframesDeleted})
        events.AddEventListener(changed, this, &T::refreshTimelineContentThisFrame);
    // These move only the marker, so the rows need not be rebuilt.
    for (Event<> changed :
         {GlobalEvents::LevelEditorAnimationCurrentFrameChanged, GlobalEvents::LevelEditorTimelineZoomLevelChanged})
        events.AddEventListener(changed, this, &T::refreshTimelineMarker);
}

void LevelEditorAnimationPanel::OnStarted()
{
    Rectangle& frame = *Find<Rectangle>();
    // Starts closed, moved down by its own height. With a height of 300, y is -300, the same place
    // that closing slides to.
    frame.SetAnchoredPosition({frame.AnchoredPosition().X, -frame.Height()});
    ExpandButtonArrows->SetLocalEuler({0, 0, 90});
    ResizeHandle->Self().SetActive(false);
}

float LevelEditorAnimationPanel::GetHeight() const { return Find<Rectangle>()->Height(); }

// --- Opening and closing ---

void LevelEditorAnimationPanel::HideIfOpen()
{
    // Goes through the toggle, so that the animation is deselected and the visibility event is
    // sent as after a click.
    if (_isShowing)
        OnToggleButtonClicked();
}

void LevelEditorAnimationPanel::slideTo(float y, const TweenHash& hash)
{
    // Keeps x and moves only y. The arrows below depend on _isShowing, so callers must change it
    // first.
    Find<TweenMover>()->AnchoredPositionTo({Find<Rectangle>()->AnchoredPosition().X, y}, hash);
    ExpandButtonArrows->SetLocalEuler({0, 0, _isShowing ? -90.0f : 90.0f});
}

void LevelEditorAnimationPanel::OnToggleButtonClicked()
{
    _isShowing = !_isShowing;
    ResizeHandle->Self().SetActive(_isShowing);
    if (_isShowing)
    {
        slideTo(0, ShowHash);
        // The options are filled before an animation is selected, because the list may be
        // outdated: value changes do not refresh it while the panel is closed.
        refreshDropdown();
        selectFirstAnimation();
        LevelEditorUI::Instance()->DifficultyConfigurationPanel->HideIfOpen();
    }
    else
    {
        slideTo(-GetHeight(), HideHash);
        TheAnimations().SelectAnimation(nullptr);
    }
    DispatchEvent(GlobalEvents::LevelEditorAnimationPanelVisibilityChanged);
}

// --- Choosing an animation ---

void LevelEditorAnimationPanel::selectFirstAnimation()
{
    // While this is true, onAnimationSelected leaves the selected objects alone and the
    // drop-down's handler returns early. It covers only events that arrive during the call.
    _isProcessingLevelLoadChange = true;
    TheAnimations().SelectFirstAnimation();
    _isProcessingLevelLoadChange = false;
}

void LevelEditorAnimationPanel::refreshDropdown()
{
    // An option's position is the animation's index in GetAnimationsInLevel().
    // OnSelectedAnimationDropdownChanged uses it to find the animation again, so both must keep
    // the same order.
    AnimationDropDown->Options.clear();
    for (const LevelEditorAnimation* animation : TheAnimations().GetAnimationsInLevel())
        AnimationDropDown->Options.push_back({.Text = animation->AnimationName, .Picture = {}, .Data = {}});
    // The old value is restored instead of false, because this can run inside
    // OnSelectedAnimationDropdownChanged, through the selection event. The flag must then stay set
    // until that method has finished.
    const bool wasProcessing = std::exchange(_isProcessingDropdownSelectionChange, true);
    AnimationDropDown->SetValue(TheAnimations().GetSelectedAnimationIndex());
    _isProcessingDropdownSelectionChange = wasProcessing;
    AnimationDropDown->RefreshShownValue();
}

void LevelEditorAnimationPanel::OnSelectedAnimationDropdownChanged()
{
    const auto all = TheAnimations().GetAnimationsInLevel();
    const int chosen = AnimationDropDown->Value();
    // The range check also covers a level without animations. With three animations, 0 to 2 are
    // accepted, while -1 and 3 are ignored.
    if (_isProcessingDropdownSelectionChange || _isProcessingLevelLoadChange || chosen < 0 || chosen >= std::ssize(all))
        return;
    _isProcessingDropdownSelectionChange = true;
    TheAnimations().SelectAnimation(all[static_cast<size_t>(chosen)]);
    _isProcessingDropdownSelectionChange = false;
}

void LevelEditorAnimationPanel::onAnimationSelected()
{
    refreshDropdown();
    if (!_isProcessingLevelLoadChange)
        ViewSettingsForSelectedAnimation();
    // Editing starts at frame 0. While the panel is closed the pointer is null, and no frame is
    // set.
    if (LevelEditorAnimation* animation = _isShowing ? TheAnimations().GetSelectedAnimation() : nullptr)
        animation->SetCurrentFrame(0);
    Timeline->OnSelectedAnimationChanged();
    refreshTimelineContentThisFrame();
}

void LevelEditorAnimationPanel::onAnimationValuesChanged()
{
    if (_isShowing)
        refreshDropdown();
}

void LevelEditorAnimationPanel::onLevelOpened()
{
    // An open panel moves on to the new level's first animation, after a delay. A closed one must
    // have no animation selected.
    if (_isShowing)
        Start(selectFirstAnimationSoon());
    else
        TheAnimations().SelectAnimation(nullptr);
}

/// Waits until the objects of the level have started.
Routine LevelEditorAnimationPanel::selectFirstAnimationSoon()
{
    co_await Seconds(0.05);
    // The panel may have been closed during the wait. Selecting now would leave an animation
    // selected behind a closed panel.
    if (!_isShowing)
        co_return;
    refreshDropdown();
    selectFirstAnimation();
}

void LevelEditorAnimationPanel::onObjectDeleted()
{
    if (!_isShowing)
        return;
    refreshDropdown();
    // Deleting an unrelated object keeps the current animation. Another one is chosen only if none
    // is selected any more.
    if (!TheAnimations().HasSelectedAnimation())
        TheAnimations().SelectFirstAnimation();
}

void LevelEditorAnimationPanel::CreateNewAnimation()
{
    LevelEditorAnimation* animation = TheAnimations().CreateNewAnimation();
    // The new animation needs its option in the list before it is selected. If none was created,
    // the selection stays as it was.
    refreshDropdown();
    if (animation)
        TheAnimations().SelectAnimation(animation);
}

void LevelEditorAnimationPanel::ViewSettingsForSelectedAnimation()
{
    LevelEditorAnimation* animation = TheAnimations().GetSelectedAnimation();
    ObjectPlacedInLevel* placed = animation ? animation->GetObjectPlacedInLevel() : nullptr;
    // Returns before anything is deselected, so the player's selection survives if there is
    // nothing to show.
    if (!placed)
        return;
    LevelEditorObjectPlacementManager& objects = *LevelEditorObjectPlacementManager::Instance();
    objects.DeselectEverything();
    LevelEditorToolManager::Instance()->SetActiveTool(LevelEditorToolType::DragFreely);
    objects.Select(*placed, true);
}

// --- Other buttons ---

void LevelEditorAnimationPanel::OnDeleteButtonClicked()
{
    if (!TheAnimations().HasSelectedAnimation())
        return;
    // DeleteCurrentSelection works on the selected objects, so the animation's object has to be
    // selected first.
    ViewSettingsForSelectedAnimation();
    LevelEditorObjectPlacementManager::Instance()->DeleteCurrentSelection();
}

void LevelEditorAnimationPanel::OnPlayButtonClicked()
{
    if (LevelEditorAnimation* animation = TheAnimations().GetSelectedAnimation())
        animation->IsPlaying() ? animation->StopPlaying() : animation->Play();
}

void LevelEditorAnimationPanel::OnPlaceKeyframeButtonClicked() { TheAnimations().TryPlaceKeyframesForSelectedTracks(); }

void LevelEditorAnimationPanel::OnNewFolderButtonClicked() { TheAnimations().TryCreateNewFolderForCurrentAnimation(); }

// --- The timeline ---

void LevelEditorAnimationPanel::OnLateFrame()
{
    // The flag is cleared before the rebuild, so a request made during the rebuild is kept for the
    // next frame.
    if (std::exchange(_needsTimelineRefresh, false))
        refreshTimelineContent();
    const LevelEditorAnimation* animation = _isShowing ? TheAnimations().GetSelectedAnimation() : nullptr;
    // The icon follows the animation's state in each frame instead of the click, so it is also
    // right when playing ends in another way.
    PlayButtonImage->Sprite = animation && animation->IsPlaying() ? StopSprite : PlaySprite;
}

void LevelEditorAnimationPanel::refreshTimelineContent()
{
    Timeline->DestroyAllTracks();
    if (LevelEditorAnimation* animation = TheAnimations().GetSelectedAnimation())
    {
        // The folder that the current track belongs to, found by order: tracks in a folder follow
        // it directly, and the first track outside resets this to null. For a closed folder A with
        // a1 and a2, followed by b, rows are made for A and b. If A is open, all four get one.
        const AnimatedPropertyTrack* folder = nullptr;
        for (const auto& track : animation->GetTracks())
        {
            if (track->IsFolder())
                folder = track.get();
            else if (!track->IsInFolder)
                folder = nullptr;
            if (track->IsFolder() || !track->IsInFolder || (folder && folder->IsFolderOpen()))
                Timeline->AddTrack(track, *animation);
        }
    }
    Timeline->OnTracksRefreshed();
    // Rebuilding also follows a new selection, whose current frame may differ, so the marker is
    // placed again.
    refreshTimelineMarker();
}

void LevelEditorAnimationPanel::refreshTimelineMarker()
{
    const LevelEditorAnimation* animation = TheAnimations().GetSelectedAnimation();
    Timeline->UpdateTimeLineMarkerToFrame(animation ? animation->GetCurrentFrame() : 0);
}

} // namespace tarnwick
