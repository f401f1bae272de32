#include "ui/menus/WinLoseDialog.h"

#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/KeptOption.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "level/sections/LevelSectionManager.h"
#include "presentation/photo/PhotoManager.h"
#include "story/CutSceneManager.h"
#include "ui/AnalyticsManager.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/LoadingScreen.h"
#include "ui/menus/EscMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
std::string addressOfShop() { return KeptAddress("shop", "demo.shop"); }

/// The id of the text that says why the run is lost, and what that costs.
const char* describeLoss()
{
    if (GameModeManager::ConsciousnessTransferToKillerEnabled() &&
        GameDataManager::Instance()->GetNumConsciousnessTransfersLeft() > 0)
        return "runLostWithoutBody";
    // Other chapters continue at the last checkpoint.
    const bool costsChapter = GameModeManager::UsesStoryModeData() && GameModeManager::ShouldResetGameDataOnLoss();
    return costsChapter ? "runLostWithChapter" : "runLostDescription";
}

Routine restartAfterTwoFrames()
{
    co_await EndOfFrame();
    co_await EndOfFrame();
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true);
}
} // namespace

void WinLoseDialog::Describe(TypeOf<WinLoseDialog>& type)
{
    using T = WinLoseDialog;
    type.Field("Button", &T::Button);
    type.Field("BuyGameButton", &T::BuyGameButton);
    type.Field("BuyGameWidth", &T::BuyGameWidth);
    type.Field("Background", &T::Background);
    type.Field("Description", &T::Description);
    type.Field("ElementToHideInPhotoMode", &T::ElementToHideInPhotoMode);
    type.Method("OnRestartButtonClicked", &T::OnRestartButtonClicked);
    type.Method("OnMenuButtonClicked", &T::OnMenuButtonClicked);
    type.Method("OnBuyGameClicked", &T::OnBuyGameClicked);
}

void WinLoseDialog::OnCreated()
{
    for (Event<> event : {GlobalEvents::EnteredPhotoMode, GlobalEvents::ExitedPhotoMode})
        GlobalEventManager::Instance()->AddEventListener(event, this, &WinLoseDialog::refreshPhotoModeVisibility);
}

void WinLoseDialog::OnOpened()
{
    EscMenu::OnEscMenuOpen().Add(this, &WinLoseDialog::SetDialogEnabled);
    SetDialogEnabled(GameUIRoot::Instance()->EscMenu->IsOpen());
}

void WinLoseDialog::OnClosed() { EscMenu::OnEscMenuOpen().Remove(this, &WinLoseDialog::SetDialogEnabled); }

void WinLoseDialog::SetDialogEnabled(bool isPauseMenuOpen) { Button->Interactable = !isPauseMenuOpen; }

void WinLoseDialog::ShowLoss()
{
    if (CutSceneManager::Instance()->IsCapturingGameFootage)
        return DelegateScheduler::Instance()->Schedule(this, &WinLoseDialog::showLossNow, 5);
    showLossNow();
}

void WinLoseDialog::showLossNow()
{
    Self().SetActive(true);
    Find<Animator>()->Play("Intro");
    Button->Self().SetActive(true);
    refreshPhotoModeVisibility();
    Description->ChangeIDAndTryLocalize(describeLoss());
    if (GameVersionManager::IsDemoVersion() && !addressOfShop().empty())
    {
        BuyGameButton->SetActive(true);
        Background->SetWidth(BuyGameWidth);
    }
    if (GameModeManager::IsStoryChapter5())
        AnalyticsManager::Instance()->LogDebugEvent("DiedInChapter5",
                                                    LevelSectionManager::Instance()->GetLastSectionNameShown());
}

void WinLoseDialog::refreshPhotoModeVisibility()
{
    if (!IsOpen())
        return;
    ElementToHideInPhotoMode->SetActive(!PhotoManager::Instance()->IsInPhotoMode());
}

void WinLoseDialog::OnRestartButtonClicked()
{
    if (GameModeManager::ShowLoadingScreen())
        GameUIRoot::Instance()->LoadingScreen->Show();
    Hide();
    StaticRoutineRunner::StartStaticRoutine(restartAfterTwoFrames());
}

void WinLoseDialog::OnMenuButtonClicked() { GameUIRoot::Instance()->CloseCurrentMenu(false, false, false); }

void WinLoseDialog::OnBuyGameClicked() { OpenInBrowser(addressOfShop()); }

} // namespace tarnwick
