#include "ui/twitch/TwitchUsernameDisplay.h"
#include "engine/ui/Label.h"
#include "ui/twitch/TwitchEnemyVoteDisplay.h"

namespace tarnwick
{

void TwitchUsernameDisplay::Populate(const std::string& userName, const std::string& userNameColor)
{
    Colour colour = Colour::White();
    if (userNameColor.starts_with('#'))
        Colour::FromHex(userNameColor, colour);
    // Viewers also choose dark colours, and the panel is dark.
    float hue, saturation, brightness;
    colour.ToHsb(hue, saturation, brightness);
    Label& label = *Find<Label>();
    label.Text = userName;
    label.Tint = Colour::FromHsb(hue, std::min(saturation, 0.55f), std::max(brightness, 0.9f));
}

void TwitchUsernameDisplay::AssignToDisplay(TwitchEnemyVoteDisplay& display)
{
    if (_voteDisplay)
        _voteDisplay->UnassignUsername(*this);
    _voteDisplay = display;
    display.AddUsername(*this);
}

} // namespace tarnwick
