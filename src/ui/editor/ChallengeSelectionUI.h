#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class ChallengeDisplay;
class WorkshopChallengeDisplay;

/// The menu of challenges, with a card for each: for one player, for co-op with strangers, or for co-op with friends.
class ChallengeSelectionUI : public GamePanel
{
public:
    /// Only the one for the current kind of game is shown.
    Ref<Object> SingleplayerMenu, PublicCoopMenu, PrivateCoopMenu;
    /// Hidden once all challenges have been won.
    Ref<Object> JoinUndefeatedChallengeMenu;
    /// The game's own challenges.
    Ref<Object> DisplayHolder, DisplayHolderRoot;
    Ref<ChallengeDisplay> DisplayTemplate;
    /// Those of other players.
    Ref<Object> WorkshopDisplayHolder, WorkshopDisplayHolderRoot;
    Ref<WorkshopChallengeDisplay> WorkshopDisplayTemplate;
    Ref<Object> NoWorkshopChallengesUI, WorkshopLoadingSpinner;
    /// Shown only if there is a workshop.
    Ref<Object> Tabs;
    Ref<Button> ChallengesTab, WorkshopChallengesTab, GetMoreButton;

    static void Describe(TypeOf<ChallengeSelectionUI>& type);

    void Show(bool isCoop = false, bool isPrivateCoop = false);
    void OnExitButtonClicked();
    bool StepBack(const BackPress&) override { return OnExitButtonClicked(), true; }
    void ViewChallengeItems();
    void ViewWorkshopItems();
    /// The list stays empty if no service provides it.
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
