/*
 * Shows one player in a list of the pause menu and slides the report and block buttons in and out.
 * Rows are reused: Initialize binds one to a player, Reset frees it, and the stored id tells a
 * late callback whether the row still has the same player. `_currentT` runs from 0 (closed) to 1
 * (open), and setSliderPosition turns it into the width of the panel. Opening and closing also
 * deal with the menu's navigation state and the controller focus.
 */
#include "ui/online/BlockListMultiplayerEntryUI.h"
#include "core/foundation/GameVersionManager.h"
#include "core/input/InputManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Rectangle.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/online/BlockUserButton.h"
#include "ui/online/ReportUserMenu.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/PlatformIcon.h"

namespace tarnwick
{

namespace
{
EscMenu& pauseMenu() { return *GameUIRoot::Instance()->EscMenu; }
} // namespace

void BlockListMultiplayerEntryUI::Describe(TypeOf<BlockListMultiplayerEntryUI>& type)
{
    using T = BlockListMultiplayerEntryUI;
    type.Field("DisplayNameText", &T::DisplayNameText);
    type.Field("OptionsButton", &T::OptionsButton);
    type.Field("ReportButton", &T::ReportButton);
    type.Field("MuteButton", &T::MuteButton);
    type.Field("PlatformIcon", &T::PlatformIcon);
    type.Field("BlockButton", &T::BlockButton);
    type.Field("BlockReportCanvasGroup", &T::BlockReportCanvasGroup);
    type.Field("MaskSliderPanel", &T::MaskSliderPanel);
    type.Field("MaskSliderButtonContainer", &T::MaskSliderButtonContainer);
    type.Field("MaskSliderButtonWidth", &T::MaskSliderButtonWidth);
    type.Field("MaskSliderButtonSpacing", &T::MaskSliderButtonSpacing);
    type.Field("SliderAnimationCurve", &T::SliderAnimationCurve);
    // With a step of 0, slide() would never reach its target.
    type.Field("SliderStep", &T::SliderStep).AtLeast(0.001);
}

void BlockListMultiplayerEntryUI::OnCreated()
{
    OptionsButton->Clicked.Add(this, &BlockListMultiplayerEntryUI::toggleOptions);
    ReportButton->Clicked.Add(this, &BlockListMultiplayerEntryUI::report);
    if (MuteButton)
        MuteButton->SetActive(GameVersionManager::IsXboxOneBuild());
}

void BlockListMultiplayerEntryUI::Initialize(const std::string& displayName, const std::string& playfabId,
                                             LoginIdentityProvider platformId)
{
    // Going on for the same player would close options that are open.
    if (playfabId == _playfabId && displayName == _displayName)
        return; // another player has joined or left
    // Sending a report disables the button. Only another id enables it again, not a mere change of
    // name.
    if (playfabId != _playfabId)
        ReportButton->Interactable = true;
    if (_optionsVisible)
        HideOptions();
    // HideOptions may just have started a slide, which would go on moving the row after it is set
    // to closed below.
    _slide.Stop();
    _displayName = displayName;
    _playfabId = playfabId;
    DisplayNameText->Text = displayName;
    PlatformIcon->Initialize(playfabId, platformId);
    BlockButton->Initialize(playfabId, displayName, platformId);
    BlockReportCanvasGroup->Interactable = false;
    setOptionsShown(false);
    _currentT = 0;
    setSliderPosition(0);
}

void BlockListMultiplayerEntryUI::Reset()
{
    if (_optionsVisible)
        HideOptions();
    // An empty id lets the next Initialize get past its early exit even for the same player, and
    // makes a pending report callback return.
    _playfabId.clear();
    _displayName.clear();
    Self().SetActive(false);
}

void BlockListMultiplayerEntryUI::setOptionsShown(bool shown)
{
    ReportButton->Self().SetActive(shown);
    BlockButton->Self().SetActive(shown);
}

// --- Sliding out ---

void BlockListMultiplayerEntryUI::ShowOptions()
{
    pauseMenu().SetMenuNavigationCanvasState(EscMenu::NavigationState::MultiplayerPlayerOptions);
    _optionsVisible = true;
    BlockReportCanvasGroup->Interactable = true;
    setOptionsShown(true);
    // The fallback, in case the block button has no active button to focus on.
    FocusOn(*OptionsButton);
    if (Button* block = BlockButton->ActiveButton())
        FocusOn(*block);
    // Starts from closed even if the row was still sliding shut.
    _currentT = 0;
    slideTo(1);
    OnOptionsVisibilityChanged(*this, true);
}

void BlockListMultiplayerEntryUI::HideOptions()
{
    _optionsVisible = false;
    // If the selection is already outside this row, its focus and the navigation state are left as
    // they are.
    if (const Object* selected = InputManager::Instance()->GetCurrentControllerTarget();
        selected && (selected == &Self() || selected->IsBelow(Self())))
    {
        pauseMenu().SetMenuNavigationCanvasState(EscMenu::NavigationState::Default);
        FocusOn(*OptionsButton);
    }
    BlockReportCanvasGroup->Interactable = false;
    slideTo(0);
    OnOptionsVisibilityChanged(*this, false);
}

void BlockListMultiplayerEntryUI::slideTo(float target)
{
    _slide.Stop();
    // An inactive row takes its final state at once instead of starting a routine.
    if (Self().IsActive())
    {
        _slide = Start(slide(target));
        return;
    }
    _currentT = target;
    setSliderPosition(target);
    setOptionsShown(target > 0);
}

Routine BlockListMultiplayerEntryUI::slide(float target)
{
    while (_currentT != target)
    {
        co_await NextFrame();
        // SliderStep is the progress per frame at 60 frames per second. With 0.1, a frame at 30
        // per second advances by 0.2, so the slide takes about a sixth of a second at either rate.
        const float step = SliderStep * 60 * Time().UnscaledDelta;
        // The last step lands exactly on the target, which the loop condition needs. The factor
        // 1.001 absorbs rounding, when the rest is a hair longer than a step.
        _currentT =
            std::abs(target - _currentT) <= step * 1.001f ? target : _currentT + (target > _currentT ? step : -step);
        setSliderPosition(EaseAt(SliderAnimationCurve, _currentT));
    }
    // Closing hides the buttons only at the end, so they remain visible while they slide.
    if (target == 0)
        setOptionsShown(false);
}

void BlockListMultiplayerEntryUI::setSliderPosition(float t)
{
    const float width = MaskSliderButtonWidth, spacing = MaskSliderButtonSpacing;
    // With width 40 and spacing 5, two active children go to x = 5 and x = 50, and `full` ends at
    // 95, so t = 0.5 makes the panel 47.5 wide. Inactive children take no space.
    float full = 0;
    for (const auto& child : MaskSliderButtonContainer->Children())
    {
        if (!child->IsActiveSelf())
            continue;
        Rectangle& place = *child->Find<Rectangle>();
        full = std::max(full, spacing);
        place.SetWidth(width);
        place.SetAnchoredPosition({full, place.AnchoredPosition().Y});
        full += width + spacing;
    }
    MaskSliderPanel->Preferred.X = t * full;
}

// --- Reporting ---

void BlockListMultiplayerEntryUI::report()
{
    FocusOn(*ReportButton);
    pauseMenu().SetMenuNavigationCanvasState(EscMenu::NavigationState::Report);
    const auto onSent = [this, playfabId = _playfabId]
    {
        if (playfabId != _playfabId)
            return; // the player has left in the meantime, and the row belongs to another
        ReportButton->Interactable = false;
        pauseMenu().SetMenuNavigationCanvasState(EscMenu::NavigationState::MultiplayerPlayerOptions);
        if (Button* block = BlockButton->ActiveButton())
            FocusOn(*block);
    };
    pauseMenu().ReportUserMenu->Show(_displayName, _playfabId, Callback<>(*this, onSent));
}

} // namespace tarnwick
