/*
 * Presents one workshop item with title, author, rating, picture and subscription state. Show
 * stores the item through the base class before anything that reads it. ShowCurrentItemOrHide
 * follows the item now playing, and the subscribe buttons are redrawn from the service's answer
 * after each change.
 */
#include "ui/editor/WorkshopItemDetailsDisplay.h"

#include "editor/NowPlayingWorkshopManager.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopService.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

void WorkshopItemDetailsDisplay::Describe(TypeOf<WorkshopItemDetailsDisplay>& type)
{
    using T = WorkshopItemDetailsDisplay;
    type.Base<WorkshopItemView>();
    type.Field("WorkshopItemTitleLabel", &T::WorkshopItemTitleLabel);
    type.Field("WorkshopItemAuthorLabel", &T::WorkshopItemAuthorLabel);
    type.Field("CurrentRatingText", &T::CurrentRatingText);
    type.Field("PreviewImage", &T::PreviewImage);
    type.Field("PreviewImageLoadingSpinner", &T::PreviewImageLoadingSpinner);
    type.Field("UnsubscribeButton", &T::UnsubscribeButton);
    type.Field("SubscribeButton", &T::SubscribeButton);
    type.Method("SubscribeToItem", &T::SubscribeToItem);
    type.Method("UnsubscribeFromItem", &T::UnsubscribeFromItem);
    type.Method("VoteItemUp", &T::VoteItemUp);
    type.Method("VoteItemDown", &T::VoteItemDown);
}

void WorkshopItemDetailsDisplay::Show(const std::shared_ptr<SteamWorkshopItem>& workshopItem)
{
    Self().SetActive(true);
    setItem(workshopItem);
    WorkshopItemTitleLabel->Text = workshopItem->Title;
    // The rating is a fraction, shown as a rounded percentage: 0.876 becomes 87.6 and then "88%".
    // With no votes the text stays empty rather than claiming a rating of 0%.
    CurrentRatingText->Text =
        workshopItem->Votes > 0 ? std::to_string(std::lround(workshopItem->Rating * 100)) + "%" : "";
    RefreshSubscribeButtons();
    LoadPreviewImage(workshopItem->PreviewURL);
}

void WorkshopItemDetailsDisplay::ShowCurrentItemOrHide()
{
    // There is no current item outside workshop content, so the display closes instead of keeping
    // the last one.
    if (const auto item = NowPlayingWorkshopManager::Instance()->GetCurrentItem())
        Show(item);
    else
        Hide();
}

void WorkshopItemDetailsDisplay::SetAuthorName() { WorkshopItemAuthorLabel->Text = authorText(); }

void WorkshopItemDetailsDisplay::LoadPreviewImage(const std::string& previewImageURL)
{
    loadPicture(previewImageURL, PreviewImage, PreviewImageLoadingSpinner);
}

void WorkshopItemDetailsDisplay::RefreshSubscribeButtons()
{
    // Needs an item from setItem. With a service exactly one button is active, depending on the
    // subscription; without one both are hidden. Either button may be absent.
    const WorkshopService& service = WorkshopService::Current();
    const bool isSubscribed = service.IsSubscribedTo(*_workshopItem);
    if (UnsubscribeButton)
        UnsubscribeButton->SetActive(service.IsThere() && isSubscribed);
    if (SubscribeButton)
        SubscribeButton->SetActive(service.IsThere() && !isSubscribed);
}

void WorkshopItemDetailsDisplay::setSubscribed(bool isSubscribed)
{
    WorkshopService::Current().SetSubscribedTo(*_workshopItem, isSubscribed);
    // Asks the service again instead of assuming that the change took effect.
    RefreshSubscribeButtons();
}

} // namespace tarnwick
