#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class TwitchEnemyVoteDisplay;

/// A viewer's name in the vote on enemies. It goes to whatever he picks.
class TwitchUsernameDisplay : public Component
{
public:
    /// The colour as the chat tells it, "#rrggbb"; others are white. The name is shown as it is, markup too.
    void Populate(const std::string& userName, const std::string& userNameColor);
    void AssignToDisplay(TwitchEnemyVoteDisplay& display);

private:
    Ref<TwitchEnemyVoteDisplay> _voteDisplay;
};

} // namespace tarnwick
