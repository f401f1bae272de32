#pragma once
#include "engine/session/State.h"

namespace tarnwick
{

// The states of matches. Only the server writes them.

/// The current level.
class LevelState : public State
{
public:
    static constexpr int TypeId = 75;

    Text CurrentLevelID{this, "CurrentLevelID"};
    Bool IsStreamingWorkShopLevel{this, "IsStreamingWorkShopLevel"};
};

/// A duel.
class GameFlow1v1ManagerState : public State
{
public:
    static constexpr int TypeId = 65;

    Int MatchProgress{this, "MatchProgress", Sent(4, 0, 10)}; ///< a MatchProgress1v1
    Text WinnerName{this, "WinnerName"};
    Float TimeUntilAutoShutDown{this, "TimeUntilAutoShutDown"};
};

/// The countdown of a challenge.
class TimeAttackManagerState : public State
{
public:
    static constexpr int TypeId = 82;

    Int TimeLeft{this, "TimeLeft"};
    Bool HasCountdownStarted{this, "HasCountdownStarted"};
};

/// A co-op run through the arena.
class ArenaCoopManagerState : public State
{
public:
    static constexpr int TypeId = 71;

    Int NumLevelsWon{this, "NumLevelsWon"};
    Bool HasRoundStarted{this, "HasRoundStarted"};
    Bool HasWonRound{this, "HasWonRound"};
    Bool HasLostGame{this, "HasLostGame"};
    Int SharedNumClones{this, "SharedNumClones"};
    Bool IsGarbageDoorOpen{this, "IsGarbageDoorOpen"};
    Bool IsWaitingForInviteConfiguration{this, "IsWaitingForInviteConfiguration"};
    Bool IsFriendlyFireOn{this, "IsFriendlyFireOn"};
    Bool IsCloneUpgradeAllowed{this, "IsCloneUpgradeAllowed"};
    Bool IsWaitingForPlayersToJoin{this, "IsWaitingForPlayersToJoin"};
    Bool ArenaPreviewCameraActive{this, "ArenaPreviewCameraActive"};
    Float UpgradeTimerStartTime{this, "UpgradeTimerStartTime"}; ///< server time; 0 or negative if no timer is running
    Text ActiveChallengeID{this, "ActiveChallengeID"};
};

/// A match of Last Bot Standing.
class BattleRoyaleManagerState : public State
{
public:
    static constexpr int TypeId = 77;

    Int MatchProgress{this, "MatchProgress"}; ///< a BattleRoyaleMatchProgress
    Int MinPlayersToStartGame{this, "MinPlayersToStartGame"};
    Text WinnerName{this, "WinnerName"};
    Float TimeUntilAutoShutDown{this, "TimeUntilAutoShutDown"};
    Float TimeToGameStart{this, "TimeToGameStart"}; ///< negative if there is no countdown
};

/// The shrinking zone at the end of a match of Last Bot Standing.
class BattleRoyaleFinalZoneState : public State
{
public:
    static constexpr int TypeId = 68;

    Place Transform{this, "Transform", Sent().WithRotation()};
    Float TotalTimeToClose{this, "TotalTimeToClose"};
    Float BorderStartScaleX{this, "BorderStartScaleX"};
    Float BorderStartScaleZ{this, "BorderStartScaleZ"};
    Float ClosingStartTime{this, "ClosingStartTime"};
    Vector LocalScale{this, "LocalScale"};
};

/// A robot that carries a player into the arena.
class BattleRoyaleTransportBotState : public State
{
public:
    static constexpr int TypeId = 78;

    Place Transform{this, "Transform", Sent().WithRotation().Smooth(10)};
    Id PickedUpCharacterId{this, "PickedUpCharacterId"};
    Bool HasPickedUpTarget{this, "HasPickedUpTarget"};
    Int LastBotStandingWinCount{this, "LastBotStandingWinCount"}; ///< determines how the robot looks
};

} // namespace tarnwick
