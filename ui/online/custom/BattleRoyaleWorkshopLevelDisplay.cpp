#include "ui/online/custom/BattleRoyaleWorkshopLevelDisplay.h"
#include "editor/SteamWorkshopItem.h"
#include "engine/render/PictureSize.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "engine/web/Web.h"
#include "flow/LevelDescription.h"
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
    const auto show = [image = LevelImage](const WebAnswer& answer)
    {
        constexpr int longestSide = 2048;
        const std::span bytes(reinterpret_cast<const uint8_t*>(answer.Body.data()), answer.Body.size());
        if (answer.Error.empty() && IsPictureWithin(longestSide, bytes))
            if (const std::shared_ptr<Texture> picture = Texture::Decode(bytes))
                image->Sprite = Sprite::Of(picture);
    };
    App::Current().Get<Web>().Get(url, Callback<const WebAnswer&>(*LevelImage, show));
}

void BattleRoyaleWorkshopLevelDisplay::OnDisplayClicked() { SelectedToggle->SetOn(!SelectedToggle->IsOn()); }
bool BattleRoyaleWorkshopLevelDisplay::IsSelected() const { return SelectedToggle->IsOn(); }

} // namespace tarnwick
