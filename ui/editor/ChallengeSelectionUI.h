#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class ChallengeDisplay;
class WorkshopChallengeDisplay;

/// The menu of challenges, a card for each: for one player, or for several, with strangers or with friends.
class ChallengeSelectionUI : public GamePanel
{
public:
    /// What only one of the three shows.
    Ref<Object> SingleplayerMenu, PublicCoopMenu, PrivateCoopMenu;
    /// Gone once all are won.
    Ref<Object> JoinUndefeatedChallengeMenu;
    /// The game's own challenges.
    Ref<Object> DisplayHolder, DisplayHolderRoot;
    Ref<ChallengeDisplay> DisplayTemplate;
    /// Those of other players.
    Ref<Object> WorkshopDisplayHolder, WorkshopDisplayHolderRoot;
    Ref<WorkshopChallengeDisplay> WorkshopDisplayTemplate;
    Ref<Object> NoWorkshopChallengesUI, WorkshopLoadingSpinner;
    /// Only where there is a workshop.
    Ref<Object> Tabs;
    Ref<Button> ChallengesTab, WorkshopChallengesTab, GetMoreButton;

    static void Describe(TypeOf<ChallengeSelectionUI>& type);

    void Show(bool isCoop = false, bool isPrivateCoop = false);
    void OnExitButtonClicked();
    bool StepBack(const BackPress&) override { return OnExitButtonClicked(), true; }
    void ViewChallengeItems();
    void ViewWorkshopItems();
    /// None without a service that lists them.
    void LoadWorkshopItems(bool selectOnLoad);
    void OnGetMoreButtonClicked();
    void OnJoinAnyCoopGameClicked();
    void OnJoinUndefeatedCoopGameClicked();

private:
    void showTab(bool isWorkshop);
    void showTabs(bool isShown);

    bool _isCoop = false, _isPrivateCoop = false;
};

} // namespace tarnwick
