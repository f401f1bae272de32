#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Button;
class Image;
class SelectableUI;

/// With whom a player has signed in, by the backend's numbers; there are others.
enum class LoginIdentityProvider
{
    XBoxLive = 6,
    PSN = 7,
    NintendoSwitch = 16
};

/// The badge beside a player's name that some consoles want for players of other platforms. Elsewhere it shows nothing.
class PlatformIcon : public Component
{
public:
    bool IsClickable = false;
    Ref<Image> XboxIcon, PS4Icon, NintendoSwitchIcon, SteamIcon, OtherPlaftformIcon;
    Ref<Button> XboxIconButton, PS4IconButton, NintendoSwitchIconButton, SteamIconButton, OtherPlaftormButton;
    Ref<SelectableUI> XboxSelectableUI, PS4SelectableUI, NintendoSwitchSelectableUI, SteamSelectableUI,
        OtherPlaftormSelectableUI;

    static void Describe(TypeOf<PlatformIcon>& type);

    void Initialize(const std::string& playfabId, LoginIdentityProvider platformId);

    // Those of this build's platform.
    Image* CurrentPlatformIcon() const;
    Button* CurrentPlatformButton() const;
    SelectableUI* CurrentPlatformSelectableUI() const;

private:
    Image* iconToShow(LoginIdentityProvider platformId) const;
    std::array<Image*, 5> icons() const;
    std::array<Button*, 5> buttons() const;
    std::array<SelectableUI*, 5> selectables() const;
};

} // namespace tarnwick
