/*
 * Shows the victory screen with the details of the beaten workshop challenge, and takes it off the
 * picture during photo mode. _isOpen records whether the screen is wanted, separately from whether
 * it is visible at the moment.
 */
#include "ui/editor/WorkshopChallengeCompleteScreen.h"

#include "core/foundation/GlobalEventManager.h"
#include "presentation/photo/PhotoManager.h"
#include "ui/editor/WorkshopItemDetailsDisplay.h"

namespace tarnwick
{

void WorkshopChallengeCompleteScreen::OnCreated()
{
    for (Event<> event : {GlobalEvents::EnteredPhotoMode, GlobalEvents::ExitedPhotoMode})
        GlobalEventManager::Instance()->AddEventListener(event, this,
                                                         &WorkshopChallengeCompleteScreen::refreshPhotoModeVisibility);
}

void WorkshopChallengeCompleteScreen::Show(std::shared_ptr<SteamWorkshopItem> workshopItem,
                                           bool /*hasBeatenChallengeBefore*/)
{
    _isOpen = true;
    appear();
    WorkshopItemDetailsDisplay& details = *FindBelow<WorkshopItemDetailsDisplay>(Look::Everywhere);
    // Without an item the details are hidden, so those of an earlier challenge don't remain.
    if (workshopItem)
        details.Show(workshopItem);
    else
        details.Hide();
}

void WorkshopChallengeCompleteScreen::Hide()
{
    // Cleared so that leaving photo mode later doesn't bring back a closed screen.
    _isOpen = false;
    VictoryScreen::Hide();
}

void WorkshopChallengeCompleteScreen::refreshPhotoModeVisibility()
{
    if (!_isOpen)
        return;
    Self().SetActive(!PhotoManager::Instance()->IsInPhotoMode());
}

} // namespace tarnwick
