#pragma once

#include "engine/base/Colour.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Image;
class SteamWorkshopItem;

/// What all widgets share that show an item: its picture from the web, its author, thumbs to vote with and a way to its
/// page. What needs the workshop's service is hidden while there is none.
class WorkshopItemView : public GamePanel
{
public:
    /// Their faces take the colours. A widget may have none.
    Ref<Button> ThumbsUpButton, ThumbsDownButton;
    Colour ThumbsUpSelectedColor = Colour::White(), ThumbsDownSelectedColor = Colour::White(),
           UnselectedThumbColor = Colour::White();
    Ref<Object> InfoButton;

    static void Describe(TypeOf<WorkshopItemView>& type);

    /// The player's own vote.
    virtual void SetCurrentVote(bool votedUp, bool votedDown);
    void SetVote(bool isUp);
    void OnInfoButtonClicked();
    void AuthorNameChanged(uint64_t itemAuthorId);

    void OnCreated() override;

protected:
    void setItem(const std::shared_ptr<SteamWorkshopItem>& item);
    virtual void refreshAuthor() {}
    /// Empty while nobody knows it.
    std::string authorText() const;
    /// The picture appears once it is there; until then the spinner does.
    void loadPicture(const std::string& address, const Ref<Image>& picture, const Ref<Object>& spinner);

    std::shared_ptr<SteamWorkshopItem> _workshopItem;
};

} // namespace tarnwick
