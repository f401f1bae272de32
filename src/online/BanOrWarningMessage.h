#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/GameMode.h"

namespace tarnwick
{

/// Tells a player that they are banned from online games, or soon could be.
struct BanOrWarningMessage
{
    bool IsWarning = false;
    /// What the player did: the id of a text, or the host's own words. Can be empty.
    std::string PlayerAction;
    tarnwick::GameMode GameMode = tarnwick::GameMode::None;
    /// Identifies a warning, so that the game knows when it first showed it.
    std::string MessageID;
    /// The length of the ban in days; 0 for a permanent one. A warning is repeated for this many days.
    int NumDays = 0;
    /// The end of the ban: "2027-01-31T00:00:00Z".
    std::string BanDateTime;

    static void Describe(TypeOf<BanOrWarningMessage>& type);

    // In the player's language.
    std::string GetTranslatedTitle() const;
    std::string GetTranslatedBanMessage() const;
    bool ShouldShowRules() const;
};

} // namespace tarnwick
