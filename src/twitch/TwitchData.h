#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// The settings for streamer mode. This is a save file: the names and the order of the fields are its format.
struct TwitchData
{
    bool AudienceVotesOnUpgrades = false;
    /// 0..1.
    float SubscribersGuaranteedSelection = 0;
    bool HasMigratedTwitchSettings = false;
    int CoinsEarnedPerMinute = 0, NewViewerStartingCoins = 0;
    bool HasMigratedTwitchSettings02 = false;
    bool ModsCanAdmin = false;
    bool HasMigratedTwitchSettings03 = false;
    bool EliteBotsCostBits = false;

    static void Describe(TypeOf<TwitchData>& type);
};

} // namespace tarnwick
