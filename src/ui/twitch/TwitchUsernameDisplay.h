#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class TwitchEnemyVoteDisplay;

/// A viewer's name in the enemy vote. It moves to the robot that the viewer picks.
class TwitchUsernameDisplay : public Component
{
public:
    /// The colour is the one from the chat, "#rrggbb"; anything else gives white. The name is shown as plain text,
    /// including any markup.
    void Populate(const std::string& userName, const std::string& userNameColor);
    void AssignToDisplay(TwitchEnemyVoteDisplay& display);

private:
    Ref<TwitchEnemyVoteDisplay> _voteDisplay;
};

} // namespace tarnwick
