#include "ui/community/DevStreamTimeline.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchWhoIsLiveManager.h"
#include "ui/community/DevStreamTimelineItem.h"

namespace tarnwick
{

void DevStreamTimeline::Describe(TypeOf<DevStreamTimeline>& type)
{
    using T = DevStreamTimeline;
    type.Base<GamePanel>();
    type.Field("ItemTemplate", &T::ItemTemplate);
    type.Field("ItemContainer", &T::ItemContainer);
    type.Field("ItemsPerPage", &T::ItemsPerPage).AtLeast(1);
    type.Field("NextPageButton", &T::NextPageButton);
    type.Field("PrevPageButton", &T::PrevPageButton);
    type.Field("PageTextField", &T::PageTextField);
    type.Method("OnNextPageButtonClicked", &T::OnNextPageButtonClicked);
    type.Method("OnPrevPageButtonClicked", &T::OnPrevPageButtonClicked);
}

int DevStreamTimeline::getNumberOfVideos()
{
    const auto* videos = TwitchWhoIsLiveManager::Instance()->GetDevVideos();
    return videos ? static_cast<int>(videos->size()) : 0;
}

int DevStreamTimeline::getNumberOfPages() const { return (getNumberOfVideos() + ItemsPerPage - 1) / ItemsPerPage; }

void DevStreamTimeline::Show()
{
    Self().SetActive(true);
    _currentPage = 0;
    refreshPaginationUI();
    populateTimeLine();
}

void DevStreamTimeline::turn(int by)
{
    const int count = getNumberOfPages();
    if (count == 0)
        return;
    _currentPage = (_currentPage + by + count) % count;
    refreshPaginationUI();
    populateTimeLine();
}

void DevStreamTimeline::refreshPaginationUI()
{
    const int count = getNumberOfPages();
    PageTextField->Text = std::to_string(_currentPage + 1) + " / " + std::to_string(count);
    for (const Ref<Object>& object : {NextPageButton, PrevPageButton, Ref<Object>(PageTextField->Self())})
        object->SetActive(count > 1);
}

void DevStreamTimeline::populateTimeLine()
{
    ItemContainer->DestroyChildren();
    const int first = _currentPage * ItemsPerPage, end = std::min(first + ItemsPerPage, getNumberOfVideos());
    for (int i = first; i < end; ++i)
        App::Current()
            .World.Instantiate(*ItemTemplate, Placement(*ItemContainer))
            .Populate(TwitchWhoIsLiveManager::Instance()->GetDevVideos()->at(static_cast<size_t>(i)));
}

} // namespace tarnwick
