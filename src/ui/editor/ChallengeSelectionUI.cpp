/*
 * Fills the challenge menu with cards and leads from it to a workshop list, to random co-op games
 * or back to the title screen. Show stores the kind of game, picks the matching submenu and opens
 * the game's own challenges. The two lists share one panel: showTab swaps them, and each view
 * method then rebuilds its own. Built-in cards are made at once, while workshop cards appear when
 * the service answers, by which time the player may have changed tabs.
 */
#include "ui/editor/ChallengeSelectionUI.h"

#include "editor/WorkshopLevelManager.h"
#include "editor/WorkshopService.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/ui/Button.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeDisplay.h"
#include "ui/editor/WorkshopChallengeDisplay.h"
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
    type.Field("WorkshopDisplayTemplate", &T::WorkshopDisplayTemplate);
    type.Field("NoWorkshopChallengesUI", &T::NoWorkshopChallengesUI);
    type.Field("WorkshopLoadingSpinner", &T::WorkshopLoadingSpinner);
    type.Field("Tabs", &T::Tabs);
    type.Field("ChallengesTab", &T::ChallengesTab);
    type.Field("WorkshopChallengesTab", &T::WorkshopChallengesTab);
    type.Field("GetMoreButton", &T::GetMoreButton);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("ViewChallengeItems", &T::ViewChallengeItems);
    type.Method("ViewWorkshopItems", &T::ViewWorkshopItems);
    type.Method("OnGetMoreButtonClicked", &T::OnGetMoreButtonClicked);
    type.Method("OnJoinAnyCoopGameClicked", &T::OnJoinAnyCoopGameClicked);
    type.Method("OnJoinUndefeatedCoopGameClicked", &T::OnJoinUndefeatedCoopGameClicked);
}

void ChallengeSelectionUI::Show(bool isCoop, bool isPrivateCoop)
{
    // Both flags must be stored before ViewChallengeItems runs below, because it reads them to
    // choose the challenges and to populate the cards. The exit button reads _isCoop later.
    _isCoop = isCoop;
    _isPrivateCoop = isPrivateCoop;
    Self().SetActive(true);
    // Exactly one of the three menus is active. The private flag outranks the other: (false,
    // false) gives single player, (true, false) public co-op, and a true second flag gives private
    // co-op whatever the first one is.
    SingleplayerMenu->SetActive(!isCoop && !isPrivateCoop);
    PublicCoopMenu->SetActive(isCoop && !isPrivateCoop);
    PrivateCoopMenu->SetActive(isPrivateCoop);
    JoinUndefeatedChallengeMenu->SetActive(!ChallengeManager::Instance()->HasCompletedAllCoopChallenges());
    showTabs(!isCoop && !isPrivateCoop && WorkshopService::Current().IsThere());
    ViewChallengeItems();
}

void ChallengeSelectionUI::showTabs(bool isShown)
{
    Tabs->SetActive(isShown);
    // Both lists get the same inset, 84 with tabs and 0 without, so switching tabs needs no new
    // layout.
    for (const Ref<Object>& list : {DisplayHolderRoot, WorkshopDisplayHolderRoot})
        list->Find<Rectangle>()->SetInsets(0, isShown ? 84.0f : 0.0f, 0, 0);
}

void ChallengeSelectionUI::OnExitButtonClicked()
{
    Hide();
    TitleScreenUI& title = *GameUIRoot::Instance()->TitleScreenUI;
    if (_isCoop)
        title.SetMultiplayerPlayerModeSelectButtonsVisibile(true);
    else
        title.SetSinglePlayerModeSelectButtonsVisibile(true);
}

void ChallengeSelectionUI::showTab(bool isWorkshop)
{
    // The tab already open can't be clicked again. The spinner and the "none" message are reset
    // here, so callers must call this before LoadWorkshopItems, which turns the spinner on.
    DisplayHolderRoot->SetActive(!isWorkshop);
    WorkshopDisplayHolderRoot->SetActive(isWorkshop);
    GetMoreButton->Self().SetActive(isWorkshop && !WorkshopLevelManager::Instance()->WorkshopSiteAddress.empty());
    NoWorkshopChallengesUI->SetActive(false);
    WorkshopLoadingSpinner->SetActive(false);
    ChallengesTab->Interactable = isWorkshop;
    WorkshopChallengesTab->Interactable = !isWorkshop;
}

void ChallengeSelectionUI::ViewChallengeItems()
{
    showTab(false);
    // Destroy them at once, so that a controller finds only the new cards.
    for (Object* old : std::vector(DisplayHolder->Children().begin(), DisplayHolder->Children().end()))
        old->DestroyNow();
    // The exchange returns the old value of first: null for the first card, which takes the focus,
    // and non-null for later ones. An empty list focuses nothing.
    const ChallengeDisplay* first = nullptr;
    for (const ChallengeDefinition& challenge : ChallengeManager::Instance()->GetChallenges(_isCoop))
    {
        ChallengeDisplay& card = App::Current().World.Instantiate(*DisplayTemplate, Placement(*DisplayHolder));
        card.Populate(challenge, _isCoop, _isPrivateCoop);
        if (!std::exchange(first, first ? first : &card))
            FocusOn(*card.PlayButton);
    }
}

void ChallengeSelectionUI::ViewWorkshopItems()
{
    showTab(true);
    WorkshopDisplayHolder->DestroyChildren();
    LoadWorkshopItems(true);
}

void ChallengeSelectionUI::LoadWorkshopItems(bool selectOnLoad)
{
    WorkshopService& service = WorkshopService::Current();
    if (!service.IsThere())
        return;
    // Turned on before the request, so that even an immediate answer finds it on and can turn it
    // off.
    WorkshopLoadingSpinner->SetActive(true);
    auto show = [this, selectOnLoad](const std::vector<WorkshopService::Item>& items)
    {
        // Leaving the tab and returning before the first answer asks twice. Both answers then pass
        // this check, and the later one replaces the cards of the earlier.
        if (!WorkshopDisplayHolderRoot->IsActiveSelf())
            return; // the player has switched back to the other tab
        WorkshopLoadingSpinner->SetActive(false);
        NoWorkshopChallengesUI->SetActive(items.empty());
        WorkshopDisplayHolder->DestroyChildren(); // from an earlier answer
        for (const WorkshopService::Item& item : items)
        {
            WorkshopChallengeDisplay& card =
                App::Current().World.Instantiate(*WorkshopDisplayTemplate, Placement(*WorkshopDisplayHolder));
            card.Populate(item);
            if (selectOnLoad && item == items.front())
                FocusOn(card.PlayButton.Get());
        }
    };
    service.ListChallenges(Callback<const std::vector<WorkshopService::Item>&>(*this, show));
}

void ChallengeSelectionUI::OnGetMoreButtonClicked()
{
    // showTab offers the button only if this address isn't empty.
    OpenInBrowser(WorkshopLevelManager::Instance()->WorkshopSiteAddress);
}

void ChallengeSelectionUI::OnJoinAnyCoopGameClicked()
{
    // Both join buttons use this one call. Only the flag differs: true limits the choice to
    // undefeated challenges.
    ChallengeManager::Instance()->JoinRandomPublicCoopChallenge(false);
}

void ChallengeSelectionUI::OnJoinUndefeatedCoopGameClicked()
{
    ChallengeManager::Instance()->JoinRandomPublicCoopChallenge(true);
}

} // namespace tarnwick
