#include "ui/widgets/PlatformIcon.h"

#include "core/foundation/GameVersionManager.h"
#include "core/input/navigation/SelectableUI.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace tarnwick
{

namespace
{
/// The index of this build's platform, in the order of the fields.
size_t ownPlatform()
{
    return GameVersionManager::IsXboxOneBuild()  ? 0
           : GameVersionManager::IsPS4Build()    ? 1
           : GameVersionManager::IsSwitchBuild() ? 2
           : GameVersionManager::IsSteamBuild()  ? 3
                                                 : 4;
}
} // namespace

void PlatformIcon::Describe(TypeOf<PlatformIcon>& type)
{
    using T = PlatformIcon;
    type.Field("IsClickable", &T::IsClickable);
    type.Field("XboxIcon", &T::XboxIcon);
    type.Field("PS4Icon", &T::PS4Icon);
    type.Field("NintendoSwitchIcon", &T::NintendoSwitchIcon);
    type.Field("SteamIcon", &T::SteamIcon);
    type.Field("OtherPlaftformIcon", &T::OtherPlaftformIcon);
    type.Field("XboxIconButton", &T::XboxIconButton);
    type.Field("PS4IconButton", &T::PS4IconButton);
    type.Field("NintendoSwitchIconButton", &T::NintendoSwitchIconButton);
    type.Field("SteamIconButton", &T::SteamIconButton);
    type.Field("OtherPlaftormButton", &T::OtherPlaftormButton);
    type.Field("XboxSelectableUI", &T::XboxSelectableUI);
    type.Field("PS4SelectableUI", &T::PS4SelectableUI);
    type.Field("NintendoSwitchSelectableUI", &T::NintendoSwitchSelectableUI);
    type.Field("SteamSelectableUI", &T::SteamSelectableUI);
    type.Field("OtherPlaftormSelectableUI", &T::OtherPlaftormSelectableUI);
}

std::array<Image*, 5> PlatformIcon::icons() const
{
    return {XboxIcon, PS4Icon, NintendoSwitchIcon, SteamIcon, OtherPlaftformIcon};
}

std::array<Button*, 5> PlatformIcon::buttons() const
{
    return {XboxIconButton, PS4IconButton, NintendoSwitchIconButton, SteamIconButton, OtherPlaftormButton};
}

std::array<SelectableUI*, 5> PlatformIcon::selectables() const
{
    return {XboxSelectableUI, PS4SelectableUI, NintendoSwitchSelectableUI, SteamSelectableUI,
            OtherPlaftormSelectableUI};
}

Image* PlatformIcon::CurrentPlatformIcon() const { return icons()[ownPlatform()]; }

Button* PlatformIcon::CurrentPlatformButton() const { return buttons()[ownPlatform()]; }

SelectableUI* PlatformIcon::CurrentPlatformSelectableUI() const { return selectables()[ownPlatform()]; }

Image* PlatformIcon::iconToShow(LoginIdentityProvider platformId) const
{
    if (GameVersionManager::IsPS4Build())
        return platformId == LoginIdentityProvider::PSN ? nullptr : OtherPlaftformIcon.Get();
    if (!GameVersionManager::IsXboxOneBuild())
        return nullptr;
    auto told = [](const char* provider, Image* icon)
    {
        TheLog().Message(std::string("PlatformIcon - player authenticated using ") + provider);
        return icon;
    };
    switch (platformId)
    {
    case LoginIdentityProvider::NintendoSwitch:
        return told("Nintendo Switch", NintendoSwitchIcon);
    case LoginIdentityProvider::PSN:
        return told("Playstation Network", PS4Icon);
    case LoginIdentityProvider::XBoxLive:
        return told("Xbox Live", XboxIcon);
    }
    return told("Steam or a platform that currently does not support PlatformIcon", nullptr);
}

void PlatformIcon::Initialize(const std::string&, LoginIdentityProvider platformId)
{
    const Image* shown = iconToShow(platformId);
    for (Image* icon : icons())
        if (icon)
            icon->Self().SetActive(icon == shown);
    for (Button* button : buttons())
        if (button)
        {
            button->SetEnabled(false);
            button->Interactable = false;
        }
    for (SelectableUI* selectable : selectables())
        if (selectable)
        {
            selectable->SetEnabled(false);
            if (!IsClickable)
                selectable->Destroy();
        }
}

} // namespace tarnwick
