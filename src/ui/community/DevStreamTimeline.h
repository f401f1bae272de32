#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class DevStreamTimelineItem;
class Label;

/// All past streams of the developers, page by page.
class DevStreamTimeline : public GamePanel
{
public:
    Ref<DevStreamTimelineItem> ItemTemplate;
    Ref<Object> ItemContainer;
    int ItemsPerPage = 6;
    /// Shown only if there is more than one page.
    Ref<Object> NextPageButton, PrevPageButton;
    Ref<Label> PageTextField;

    static void Describe(TypeOf<DevStreamTimeline>& type);

    void Show();
    void OnNextPageButtonClicked() { turn(1); }
    void OnPrevPageButtonClicked() { turn(-1); }

private:
    static int getNumberOfVideos();
    int getNumberOfPages() const;
    void turn(int by);
    void refreshPaginationUI();
    void populateTimeLine();

    int _currentPage = 0;
};

} // namespace tarnwick
