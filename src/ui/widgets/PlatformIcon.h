#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Button;
class Image;
class SelectableUI;

/// The service through which a player has signed in. The numbers are the backend's, which has more of them.
enum class LoginIdentityProvider
{
    XBoxLive = 6,
    PSN = 7,
    NintendoSwitch = 16
};

/// The badge beside the names of players from other platforms, which some consoles require. On other platforms it shows
/// nothing.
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

    // The icon for this build's platform.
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
