#pragma once

#include "engine/base/Colour.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Image;
class SteamWorkshopItem;

/// Base of the widgets that show a workshop item: its picture from the web, its author, thumbs for voting, and a link
/// to its page. Whatever needs the workshop service is hidden if there is none.
class WorkshopItemView : public GamePanel
{
public:
    /// The vote colours their icons. Both are optional.
    Ref<Button> ThumbsUpButton, ThumbsDownButton;
    Colour ThumbsUpSelectedColor = Colour::White(), ThumbsDownSelectedColor = Colour::White(),
           UnselectedThumbColor = Colour::White();
    Ref<Object> InfoButton;

    static void Describe(TypeOf<WorkshopItemView>& type);

    /// Shows the player's own vote.
    virtual void SetCurrentVote(bool votedUp, bool votedDown);
    void SetVote(bool isUp);
    void OnInfoButtonClicked();
    void AuthorNameChanged(uint64_t itemAuthorId);

    void OnCreated() override;

protected:
    void setItem(const std::shared_ptr<SteamWorkshopItem>& item);
    virtual void refreshAuthor() {}
    /// Empty while the author is unknown.
    std::string authorText() const;
    /// Shows the spinner until the picture has loaded.
    void loadPicture(const std::string& address, const Ref<Image>& picture, const Ref<Object>& spinner);

    std::shared_ptr<SteamWorkshopItem> _workshopItem;
};

} // namespace tarnwick
