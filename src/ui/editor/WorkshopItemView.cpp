/*
 * Common base for views of one workshop item, covering author, votes, info link and preview
 * picture. setItem stores the item and must run before voting or opening the link, as both use it
 * unchecked. Derived views supply refreshAuthor, which is called at once and again when the
 * author's name arrives by event.
 */
#include "ui/editor/WorkshopItemView.h"

#include "core/foundation/GlobalEventManager.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopService.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/community/WebImageLoader.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void WorkshopItemView::Describe(TypeOf<WorkshopItemView>& type)
{
    using T = WorkshopItemView;
    type.Base<GamePanel>();
    type.Field("ThumbsUpButton", &T::ThumbsUpButton);
    type.Field("ThumbsDownButton", &T::ThumbsDownButton);
    type.Field("ThumbsUpSelectedColor", &T::ThumbsUpSelectedColor);
    type.Field("ThumbsDownSelectedColor", &T::ThumbsDownSelectedColor);
    type.Field("UnselectedThumbColor", &T::UnselectedThumbColor);
    type.Field("InfoButton", &T::InfoButton);
    type.Method("OnInfoButtonClicked", &T::OnInfoButtonClicked);
}

void WorkshopItemView::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::SteamPlayerNameChanged, this,
                                                     &WorkshopItemView::AuthorNameChanged);
}

void WorkshopItemView::setItem(const std::shared_ptr<SteamWorkshopItem>& item)
{
    _workshopItem = item;
    WorkshopService& service = WorkshopService::Current();
    // An unknown name is requested here. Until it arrives, authorText gives an empty string, so
    // the placeholder is never displayed.
    if (item->CreatorName == SteamWorkshopItem::UnknownCreator)
        service.AskForAuthor(item);
    refreshAuthor();
    // Voting needs a service, so the thumbs are hidden without one. A view may also lack either
    // thumb.
    for (const Ref<Button>& thumb : {ThumbsUpButton, ThumbsDownButton})
        if (thumb)
            thumb->Self().SetActive(service.IsThere());
    if (InfoButton)
        InfoButton->SetActive(!item->GetURL().empty());
    const WorkshopService::Vote vote = service.VoteOn(*item);
    SetCurrentVote(vote.IsUp, vote.IsDown);
}

void WorkshopItemView::SetCurrentVote(bool votedUp, bool votedDown)
{
    // With no vote, both thumbs take the unselected colour.
    if (ThumbsUpButton)
        ThumbsUpButton->Face->Tint = votedUp ? ThumbsUpSelectedColor : UnselectedThumbColor;
    if (ThumbsDownButton)
        ThumbsDownButton->Face->Tint = votedDown ? ThumbsDownSelectedColor : UnselectedThumbColor;
}

void WorkshopItemView::SetVote(bool isUp)
{
    WorkshopService& service = WorkshopService::Current();
    service.SetVoteOn(*_workshopItem, isUp);
    // The vote is read back, so the thumbs show what the service holds and not merely what was
    // clicked.
    const WorkshopService::Vote vote = service.VoteOn(*_workshopItem);
    SetCurrentVote(vote.IsUp, vote.IsDown);
}

void WorkshopItemView::OnInfoButtonClicked() { OpenInBrowser(_workshopItem->GetURL()); }

void WorkshopItemView::AuthorNameChanged(uint64_t itemAuthorId)
{
    // The event reports any player's name, so views of other authors ignore it. It can also come
    // before this view has an item.
    if (_workshopItem && _workshopItem->CreatorID == itemAuthorId)
        refreshAuthor();
}

std::string WorkshopItemView::authorText() const
{
    const std::string& name = _workshopItem->CreatorName;
    return name == SteamWorkshopItem::UnknownCreator ? "" : Replace(Translated("workshopAuthor"), "{0}", name);
}

void WorkshopItemView::loadPicture(const std::string& address, const Ref<Image>& picture, const Ref<Object>& spinner)
{
    // One loader per object is reused, so showing another item doesn't pile up components. Its
    // picture and spinner are set before loading begins.
    WebImageLoader* known = Find<WebImageLoader>();
    WebImageLoader& loader = known ? *known : Self().Add<WebImageLoader>();
    loader.Image = picture;
    loader.LoadingSpinner = spinner;
    loader.LoadImage(address);
}

} // namespace tarnwick
