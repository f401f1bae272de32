#pragma once

#include "ui/editor/WorkshopItemView.h"

namespace tarnwick
{

class Label;

/// Says who made what is being played and how others like it, and takes votes and subscriptions.
class WorkshopItemDetailsDisplay : public WorkshopItemView
{
public:
    Ref<Label> WorkshopItemTitleLabel, WorkshopItemAuthorLabel, CurrentRatingText;
    Ref<Image> PreviewImage;
    Ref<Object> PreviewImageLoadingSpinner;
    /// One of the two is shown. A widget may have none.
    Ref<Object> UnsubscribeButton, SubscribeButton;

    static void Describe(TypeOf<WorkshopItemDetailsDisplay>& type);

    void Show(const std::shared_ptr<SteamWorkshopItem>& workshopItem);
    void ShowCurrentItemOrHide();

    void SubscribeToItem() { setSubscribed(true); }
    void UnsubscribeFromItem() { setSubscribed(false); }
    void VoteItemUp() { SetVote(true); }
    void VoteItemDown() { SetVote(false); }
    void LoadPreviewImage(const std::string& previewImageURL);

    void SetAuthorName();
    void RefreshSubscribeButtons();

private:
    void refreshAuthor() override { SetAuthorName(); }
    void setSubscribed(bool isSubscribed);
};

} // namespace tarnwick
