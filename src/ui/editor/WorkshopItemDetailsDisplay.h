#pragma once

#include "ui/editor/WorkshopItemView.h"

namespace tarnwick
{

class Label;

/// Shows who made the current level or challenge and how it is rated, and lets the player vote and subscribe.
class WorkshopItemDetailsDisplay : public WorkshopItemView
{
public:
    Ref<Label> WorkshopItemTitleLabel, WorkshopItemAuthorLabel, CurrentRatingText;
    Ref<Image> PreviewImage;
    Ref<Object> PreviewImageLoadingSpinner;
    /// Only one of the two is shown. Both are optional.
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
