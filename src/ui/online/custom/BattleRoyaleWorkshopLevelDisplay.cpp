#include "ui/online/custom/BattleRoyaleWorkshopLevelDisplay.h"
#include "editor/SteamWorkshopItem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "flow/LevelDescription.h"
#include "ui/community/WebPicture.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void BattleRoyaleWorkshopLevelDisplay::Describe(TypeOf<BattleRoyaleWorkshopLevelDisplay>& type)
{
    using T = BattleRoyaleWorkshopLevelDisplay;
    type.Field("LevelNameLabel", &T::LevelNameLabel);
    type.Field("AuthorLabel", &T::AuthorLabel);
    type.Field("SelectedToggle", &T::SelectedToggle);
    type.Field("LevelImage", &T::LevelImage);
    type.Field("InfoButton", &T::InfoButton);
    type.Method("OnDisplayClicked", &T::OnDisplayClicked);
}

void BattleRoyaleWorkshopLevelDisplay::Populate(std::shared_ptr<LevelDescription> levelDescription,
                                                float waitBeforeLoadingImage)
{
    _levelDescription = std::move(levelDescription);
    const SteamWorkshopItem item =
        _levelDescription->WorkshopItem ? *_levelDescription->WorkshopItem : SteamWorkshopItem();
    LevelNameLabel->Text = item.Title;
    AuthorLabel->Text = item.CreatorName;
    InfoButton->URL = item.GetURL();
    InfoButton->Self().SetActive(!InfoButton->URL.empty());
    Start(loadImage(item.PreviewURL, waitBeforeLoadingImage));
}

Routine BattleRoyaleWorkshopLevelDisplay::loadImage(std::string url, float wait)
{
    LevelImage->Sprite = nullptr;
    co_await Seconds(wait);
    if (url.empty())
        co_return;
    const std::shared_ptr<const WebPicture> picture = WebPicture::Of(url);
    while (!picture->IsOver())
        co_await NextFrame();
    LevelImage->Sprite = picture->Sprite();
}

void BattleRoyaleWorkshopLevelDisplay::OnDisplayClicked() { SelectedToggle->SetOn(!SelectedToggle->IsOn()); }
bool BattleRoyaleWorkshopLevelDisplay::IsSelected() const { return SelectedToggle->IsOn(); }

} // namespace tarnwick
