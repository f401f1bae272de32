#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/GameMode.h"

namespace tarnwick
{

/// Why a player may not play with others, or soon may not.
struct BanOrWarningMessage
{
    bool IsWarning = false;
    /// What he did: the id of a text.
    std::string PlayerAction;
    tarnwick::GameMode GameMode = tarnwick::GameMode::None;
    /// Of a warning, so that it is shown once.
    std::string MessageID;
    /// How long the ban holds, 0 for good. A warning is shown again for as long.
    int NumDays = 0;
    /// When the ban ends: "2027-01-31T00:00:00Z".
    std::string BanDateTime;

    static void Describe(TypeOf<BanOrWarningMessage>& type);

    // In the player's language.
    std::string GetTranslatedTitle() const;
    std::string GetTranslatedBanMessage() const;
    bool ShouldShowRules() const;
};

} // namespace tarnwick
