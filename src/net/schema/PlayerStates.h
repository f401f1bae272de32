#pragma once
#include "engine/session/State.h"
#include "net/schema/UpgradeCollectionToken.h"

namespace tarnwick
{

// The players of online games, and the stations that they use.

/// A connected player. The game finds this record by PlayFabID.
class PlayerInfoState : public State
{
public:
    static constexpr int TypeId = 64;

    Text PlayFabID{this, "PlayFabID"};
    Text DisplayName{this, "DisplayName", true};
    Int NumClones{this, "NumClones", Sent(8, 0, 255)};
    Bool HasConfirmedUpgrades{this, "HasConfirmedUpgrades"};
    Int SkillPoints{this, "SkillPoints"};
    Int TeamIndex{this, "TeamIndex"};
    Int Ping{this, "Ping"};
    TokenProperty<UpgradeCollectionToken> Upgrades{this, "Upgrades"};
    Int FavouriteColor{this, "FavouriteColor"};
    Bool IsDisconnected{this, "IsDisconnected"};
    Bool DisconnectedBeforeMatchStarted{this, "DisconnectedBeforeMatchStarted"};
    Float TimeStartedSelectingUpgrades{this, "TimeStartedSelectingUpgrades"}; ///< server time; -1 if not choosing
    Int Kills{this, "Kills"};
    Int GamePlacement{this, "GamePlacement"};
    Int LastBotStandingWins{this, "LastBotStandingWins"};
    Int EmoteVoiceID{this, "EmoteVoiceID"};
    Float EmoteVoicePitchAdjustment{this, "EmoteVoicePitchAdjustment"};
    Int CharacterModelIndex{this, "CharacterModelIndex"};
    Bool HasReceivedCustomizationEvent{this, "HasReceivedCustomizationEvent"};
    Int PlatformID{this, "PlatformID"};
    Text MatchGUID{this, "MatchGUID"};
    Bool IsHost{this, "IsHost"};
};

/// The place where a team's robots are built.
class MultiplayerSpawnSpoint : public State
{
public:
    static constexpr int TypeId = 67;

    Bool IsShowingUpgradeScreen{this, "IsShowingUpgradeScreen"};
    Int TeamIndex{this, "TeamIndex"};
    Place Transform{this, "Transform", Sent().WithRotation()};
    Bool IsAntiCampingSphereActive{this, "IsAntiCampingSphereActive"};
    Bool IsAntiCampingSphereVisible{this, "IsAntiCampingSphereVisible"};
    Bool IsHidden{this, "IsHidden"};
    Text SectionID{this, "SectionID"};
};

/// A robot that holds a player at an upgrade station.
class MultiplayerUpgradeBotState : public State
{
public:
    static constexpr int TypeId = 66;

    Int GrabState{this, "GrabState", Sent(3, 0, 5)}; ///< a MultiplayerUpgradeBotGrabState
    Text GrabbedPlayfabID{this, "GrabbedPlayfabID"};
    Int UpgradeStationID{this, "UpgradeStationID"};
};

/// A station that offers upgrades during a match.
class UpgradeDropRobotState : public State
{
public:
    static constexpr int TypeId = 81;

    Int Status{this, "Status", Sent(4, 0, 10)};           ///< an UpgradeDropRobotStationStatus
    Float CountdownStartTime{this, "CountdownStartTime"}; ///< server time; -1 if there is no countdown
    Text UpgradeDescriptionText{this, "UpgradeDescriptionText"};
    Bool CurrentPlayerIncompatible{this, "CurrentPlayerIncompatible"};
    Bool IsPowerUpgrade{this, "IsPowerUpgrade"};
    Bool IsFinalUpgrade{this, "IsFinalUpgrade"};
    Text TargetPlayerPlayfabID{this, "TargetPlayerPlayfabID"};
};

} // namespace tarnwick
