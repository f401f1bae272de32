/*
 * Runs the challenge menu: Show stores the mode, switches the parts that belong to it and ends on
 * the tab of the game's own challenges, whose cards are built anew from ChallengeManager each
 * time. Both tabs go through showTab, which sets what is visible before either fills or empties
 * its holder. The stored mode outlives Show, since later tab changes and the way out depend on it.
 */
#include "ui/editor/ChallengeSelectionUI.h"

#include "editor/challenges/ChallengeManager.h"
#include "engine/ui/Button.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeDisplay.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void ChallengeSelectionUI::Describe(TypeOf<ChallengeSelectionUI>& type)
{
    using T = ChallengeSelectionUI;
    type.Base<GamePanel>();
    type.Field("SingleplayerMenu", &T::SingleplayerMenu);
    type.Field("PublicCoopMenu", &T::PublicCoopMenu);
    type.Field("PrivateCoopMenu", &T::PrivateCoopMenu);
    type.Field("JoinUndefeatedChallengeMenu", &T::JoinUndefeatedChallengeMenu);
    type.Field("DisplayHolder", &T::DisplayHolder);
    type.Field("DisplayHolderRoot", &T::DisplayHolderRoot);
    type.Field("DisplayTemplate", &T::DisplayTemplate);
    type.Field("WorkshopDisplayHolder", &T::WorkshopDisplayHolder);
    type.Field("WorkshopDisplayHolderRoot", &T::WorkshopDisplayHolderRoot);
    type.Field("NoWorkshopChallengesUI", &T::NoWorkshopChallengesUI);
    type.Field("WorkshopLoadingSpinner", &T::WorkshopLoadingSpinner);
    type.Field("ChallengesTab", &T::ChallengesTab);
    type.Field("WorkshopChallengesTab", &T::WorkshopChallengesTab);
    type.Field("GetMoreButton", &T::GetMoreButton);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("ViewChallengeItems", &T::ViewChallengeItems);
    type.Method("ViewWorkshopItems", &T::ViewWorkshopItems);
    type.Method("OnJoinAnyCoopGameClicked", &T::OnJoinAnyCoopGameClicked);
    type.Method("OnJoinUndefeatedCoopGameClicked", &T::OnJoinUndefeatedCoopGameClicked);
}

void ChallengeSelectionUI::Show(bool isCoop, bool isPrivateCoop)
{
    // Stored first, because ViewChallengeItems below reads both to choose the list and fill the
    // cards.
    _isCoop = isCoop;
    _isPrivateCoop = isPrivateCoop;
    Self().SetActive(true);
    // The private flag outranks the other: (true, true) shows PrivateCoopMenu alone, (true, false)
    // PublicCoopMenu, (false, false) SingleplayerMenu.
    SingleplayerMenu->SetActive(!isCoop && !isPrivateCoop);
    PublicCoopMenu->SetActive(isCoop && !isPrivateCoop);
    PrivateCoopMenu->SetActive(isPrivateCoop);
    JoinUndefeatedChallengeMenu->SetActive(!ChallengeManager::Instance()->HasCompletedAllCoopChallenges());
    ViewChallengeItems();
}

void ChallengeSelectionUI::OnExitButtonClicked()
{
    Hide();
    TitleScreenUI& title = *GameUIRoot::Instance()->TitleScreenUI;
    // Still the value from the last Show, so the player returns to the mode buttons of that
    // branch.
    if (_isCoop)
        title.SetMultiplayerPlayerModeSelectButtonsVisibile(true);
    else
        title.SetSinglePlayerModeSelectButtonsVisibile(true);
}

void ChallengeSelectionUI::showTab(bool isWorkshop)
{
    DisplayHolderRoot->SetActive(!isWorkshop);
    WorkshopDisplayHolderRoot->SetActive(isWorkshop);
    GetMoreButton->Self().SetActive(isWorkshop);
    NoWorkshopChallengesUI->SetActive(false);
    WorkshopLoadingSpinner->SetActive(false);
    // The open tab's own button is disabled and the other enabled, so the player can only press to
    // switch.
    ChallengesTab->Interactable = isWorkshop;
    WorkshopChallengesTab->Interactable = !isWorkshop;
}

// Can run again while the menu is open, so old cards go first. The children are copied to a vector
// because destroying them may change the list being walked.
void ChallengeSelectionUI::ViewChallengeItems()
{
    showTab(false);
    // At once: the controller is to find the new cards alone.
    for (Object* old : std::vector(DisplayHolder->Children().begin(), DisplayHolder->Children().end()))
        old->DestroyNow();
    const ChallengeDisplay* first = nullptr;
    for (const ChallengeDefinition& challenge : ChallengeManager::Instance()->GetChallenges(_isCoop))
    {
        ChallengeDisplay& card = App::Current().World.Instantiate(*DisplayTemplate, Placement(*DisplayHolder));
        card.Populate(challenge, _isCoop, _isPrivateCoop);
        // The exchange returns the old value of first, which is null for the first card alone, so
        // that card gets the focus; from the second on first keeps its value. With an empty list
        // nothing is focused.
        if (!std::exchange(first, first ? first : &card))
            FocusOn(*card.PlayButton);
    }
}

void ChallengeSelectionUI::ViewWorkshopItems()
{
    showTab(true);
    WorkshopDisplayHolder->DestroyChildren();
}

void ChallengeSelectionUI::OnJoinAnyCoopGameClicked()
{
    ChallengeManager::Instance()->JoinRandomPublicCoopChallenge(false);
}

// Same request as OnJoinAnyCoopGameClicked, with the flag set to true.
void ChallengeSelectionUI::OnJoinUndefeatedCoopGameClicked()
{
    ChallengeManager::Instance()->JoinRandomPublicCoopChallenge(true);
}

} // namespace tarnwick
