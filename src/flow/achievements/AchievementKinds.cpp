/*
 * Decides when the various gameplay achievements have been earned. Each kind names its events in
 * listen, which serves for switching them on and off, and its handlers then check the game mode,
 * the robots involved and any counters of their own. If all of it fits, they complete the
 * achievement or raise its progress. livingPlayer and killerOf hold the rules that several kinds
 * share. Kinds that remember something between events reset it in Initialize, after the base class
 * has done its part.
 */
#include "flow/achievements/AchievementKinds.h"
#include "ai/CharacterTracker.h"
#include "core/util/PhysicsManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/physics/Physics.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/EmoteManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/PlayFabPlayerStatsManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/widgets/MenuHelpers.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

using namespace GlobalEvents;

namespace
{
// True for a robot that a person controls on the players' side. An AI-controlled ally on the same
// team doesn't count.
bool isPlayerRobot(const Character& robot) { return robot.IsPlayerTeam && !robot.IsNeutral && !robot.IsAIControlled(); }

template <class T>
bool contains(const std::vector<T>& list, const T& value)
{
    return std::ranges::find(list, value) != list.end();
}

// Casts a ray downwards and returns true if it meets no wall or floor. With a distance of 3, the
// ray starts 1 above the robot's position and is 4 long, so it ends 3 below it. A floor 2.5 below
// makes the result false.
bool isHighAbove(const Character& robot, float distance)
{
    constexpr float start = 1; // the feet of a robot that stands can be slightly below the floor
    return !PhysicsManager::FindWallOrFloor(
        Cast::Along(robot.Position() + Vector3::Up() * start, -Vector3::Up(), distance + start));
}
} // namespace

// Null when there is no player robot, or when it is dead or detached, so callers have to check the
// result.
FirstPersonMover* ListeningAchievement::livingPlayer()
{
    FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    return player && player->IsAttachedAndAlive() ? player : nullptr;
}

// Returns the killer only if it is the local player's robot, and null in a level playtest. The
// death of a player's robot counts only in multiplayer modes other than co-op, and there only if
// it isn't the local player's own.
Character* ListeningAchievement::killerOf(const Character& killed) const
{
    if (GameModeManager::IsLevelPlaytest() ||
        (isPlayerRobot(killed) && (!GameModeManager::IsNonCoopMultiplayer() || killed.IsMainPlayer())))
        return nullptr;
    Character* killer = killed.GetKiller();
    return killer && killer->IsMainPlayer() ? killer : nullptr;
}

// --- Online modes ---

void WinLastBotStandingGame::listen(bool on)
{
    hear(on, LocalPlayerWonBattleRotyaleMatch, this, &WinLastBotStandingGame::onWon);
}

void WinLastBotStandingGame::onWon()
{
    // Wins in custom matches don't count.
    if (!MultiplayerMatchmakingManager::Instance()->IsLocalPlayerInCustomBattleRoyaleMatch())
        CompleteThisAchievement();
}

void WinLastBotStandingGame::TryMigrateOldAchievementToComplete()
{
    // The stored statistics are enough here, so a player who has already won doesn't have to win
    // again.
    if (PlayFabPlayerStatsManager::Instance()->GetLocalLastBotStandingWins() > 0)
        CompleteThisAchievement();
}

void SecondPlaceInLastBotStandingAchievement::listen(bool on)
{
    hear(on, LocalPlayerEliminatedFromBattleRoyaleMatch, this, &SecondPlaceInLastBotStandingAchievement::onEliminated);
}

void SecondPlaceInLastBotStandingAchievement::onEliminated()
{
    // One survivor at the moment of elimination means second place. With two survivors the player
    // came third.
    if (CharacterTracker::Instance()->GetNumPlayerCharactersAlive() == 1)
        CompleteThisAchievement();
}

void GetRepeatableUpgradeAchievement::Describe(TypeOf<GetRepeatableUpgradeAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("TargetUpgrade", &GetRepeatableUpgradeAchievement::TargetUpgrade);
    type.Field("TargetLevel", &GetRepeatableUpgradeAchievement::TargetLevel);
}

void GetRepeatableUpgradeAchievement::listen(bool on)
{
    // The level is checked on both events, since either of them can be the one after which the
    // upgrade level has changed.
    for (Event<> event : {MultiplayerUpgradesAwaitingServerConfirmationChanged, MultiplayerUpgradesUpdated})
        hear(on, event, this, &GetRepeatableUpgradeAchievement::check);
}

void GetRepeatableUpgradeAchievement::check()
{
    if (GameModeManager::IsCoop() && !MultiplayerMatchmakingManager::Instance()->IsLocalPlayerInCustomCoopMatch() &&
        UpgradeManager::Instance()->GetPlayerUpgradeLevel(TargetUpgrade) >= TargetLevel)
        CompleteThisAchievement();
}

void EmoteResponseAchievement::Describe(TypeOf<EmoteResponseAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("ValidEmoteIDs", &EmoteResponseAchievement::ValidEmoteIDs);
    type.Field("MaxDistance", &EmoteResponseAchievement::MaxDistance);
    type.Field("MaxTime", &EmoteResponseAchievement::MaxTime);
}

void EmoteResponseAchievement::Initialize()
{
    GameplayAchievement::Initialize();
    // The last position and time need no reset, because they don't count until
    // _hasAnyoneEverEmoted is true again.
    _lastEmoteWasOtherPlayer = _lastEmoteWasLocalPlayer = _hasAnyoneEverEmoted = false;
}

void EmoteResponseAchievement::listen(bool on)
{
    hear(on, CharacterPlayedEmote, this, &EmoteResponseAchievement::onEmote);
}

void EmoteResponseAchievement::onEmote(FirstPersonMover* robot)
{
    const EmoteDefinition* emote = robot->GetEmotePlaying();
    // An emote outside the list leaves the memory untouched, so it doesn't come between a valid
    // emote and its answer.
    if (!emote || !contains(ValidEmoteIDs, emote->EmoteID))
        return;
    // For an AI robot both values are false. Its emote is still remembered below, so a player's
    // emote right after it answers nobody.
    const bool isLocal = robot->IsMainPlayer(), isOther = !isLocal && isPlayerRobot(*robot);
    // Either side can begin, but two emotes in a row from the same side are no answer.
    const bool answers = (isLocal && _lastEmoteWasOtherPlayer) || (isOther && _lastEmoteWasLocalPlayer);
    if (answers && _hasAnyoneEverEmoted && Time().Now - _lastEmoteTime < MaxTime &&
        Distance(robot->Position(), _lastEmotePosition) < MaxDistance)
        CompleteThisAchievement();
    // The memory changes only after the test. Otherwise the emote would be compared with itself,
    // at no distance and with no time in between.
    _lastEmoteWasOtherPlayer = isOther;
    _lastEmoteWasLocalPlayer = isLocal;
    _lastEmotePosition = robot->Position();
    _lastEmoteTime = Time().Now;
    _hasAnyoneEverEmoted = true;
}

// --- Runs ---

void WinLevelWithOneLegAchievement::Describe(TypeOf<WinLevelWithOneLegAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("NumLevels", &WinLevelWithOneLegAchievement::NumLevels);
}

void WinLevelWithOneLegAchievement::Initialize()
{
    // The streak belongs to this object alone and starts from zero here.
    GameplayAchievement::Initialize();
    _playerStartedLevelWithOneLeg = false;
    _levelsDefeated = 0;
}

void WinLevelWithOneLegAchievement::listen(bool on)
{
    hear(on, LevelSpawned, this, &WinLevelWithOneLegAchievement::onLevelSpawned);
    hear(on, LevelDefeated, this, &WinLevelWithOneLegAchievement::onLevelDefeated);
    hear(on, CharacterKilled, this, &WinLevelWithOneLegAchievement::onCharacterKilled);
}

void WinLevelWithOneLegAchievement::onLevelSpawned()
{
    if (GameModeManager::IsMultiplayer() || GameModeManager::IsLevelPlaytest())
        return;
    const FirstPersonMover* player = livingPlayer();
    // The damage must be there when the level starts, so losing a leg during the level isn't
    // enough for that level. A start with whole legs or without a living player ends the streak.
    _playerStartedLevelWithOneLeg = player && player->HasLegDamage();
    if (!_playerStartedLevelWithOneLeg)
        _levelsDefeated = 0;
}

void WinLevelWithOneLegAchievement::onLevelDefeated()
{
    // The leg is checked again at the end, because the player may no longer have the damage. Such
    // a level isn't counted, but the streak itself is only reset at the next spawn or by the
    // player's death.
    const FirstPersonMover* player = livingPlayer();
    if (GameModeManager::IsMultiplayer() || GameModeManager::IsLevelPlaytest() || !_playerStartedLevelWithOneLeg ||
        !player || !player->HasLegDamage())
        return;
    // With NumLevels at 3, the third level in a row completes the achievement.
    if (++_levelsDefeated >= NumLevels)
        CompleteThisAchievement();
}

void WinLevelWithOneLegAchievement::onCharacterKilled(Character* killed)
{
    // Deaths of other robots don't affect the streak. The player's own death ends it and also
    // rules out the level in progress.
    if (!killed->IsMainPlayer())
        return;
    _playerStartedLevelWithOneLeg = false;
    _levelsDefeated = 0;
}

void ReachEndlessModeTierAchievement::Describe(TypeOf<ReachEndlessModeTierAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("TargetTier", &ReachEndlessModeTierAchievement::TargetTier);
    type.Field("IsCoopAchievement", &ReachEndlessModeTierAchievement::IsCoopAchievement);
}

void ReachEndlessModeTierAchievement::listen(bool on)
{
    hear(on, EndlessDifficultyShiftPresented, this, &ReachEndlessModeTierAchievement::onShiftPresented);
}

void ReachEndlessModeTierAchievement::onShiftPresented()
{
    // The co-op version leaves out invite matches, and the other version counts only in the
    // endless mode itself.
    const bool counts = IsCoopAchievement
                            ? GameModeManager::IsEndlessCoop() && !GameModeManager::IsEndlessCoopInviteMatch()
                            : GameModeManager::Is(GameMode::Endless);
    // The tier must match exactly here, since the check is made when a shift in difficulty is
    // presented.
    if (counts && EndlessModeManager::Instance()->GetCurrentDifficultyTier() == TargetTier)
        CompleteThisAchievement();
}

void ReachEndlessModeTierAchievement::TryMigrateOldAchievementToComplete()
{
    // The tier follows from the number of levels defeated. It may already lie beyond the target,
    // so this test uses at least instead of equal. The co-op version can't be granted this way.
    const int won = GameDataManager::Instance()->GetCurrentNumEndlessModeLevelsDefeated();
    if (!IsCoopAchievement && EndlessModeManager::Instance()->GetNextLevelDifficultyTier(won) >= TargetTier)
        CompleteThisAchievement();
}

void GetEveryUpgradeAchievement::listen(bool on)
{
    hear(on, UpgradeCompleted, this, &GetEveryUpgradeAchievement::onUpgrade);
    hear(on, GameRestarted, this, &GetEveryUpgradeAchievement::check);
    hear(on, MultiplayerUpgradesAwaitingServerConfirmationChanged, this, &GetEveryUpgradeAchievement::check);
}

// The progress is the number of different lasting upgrades that are unlocked now, counted anew
// each time instead of added up event by event. So it doesn't matter how often or by which event
// this is called.
void GetEveryUpgradeAchievement::check()
{
    const bool counts = GameModeManager::Is(GameMode::Endless) || GameModeManager::IsNonWorkshopChallenge() ||
                        (GameModeManager::IsEndlessCoop() && !GameModeManager::IsEndlessCoopInviteMatch());
    const UpgradeManager& shop = *UpgradeManager::Instance();
    // Repeatable upgrades are left out.
    const auto lasting = std::ranges::count_if(shop.UpgradeDescriptions, [&](const UpgradeDescription* one)
                                               { return !one->IsRepeatable && shop.IsUnlocked(*one); });
    // The count is capped, so 23 upgrades with a target of 20 give a progress of 20.
    const int owned = std::min(static_cast<int>(lasting), TargetProgress);
    GameplayAchievementManager& achievements = *GameplayAchievementManager::Instance();
    // Progress only goes up. A new run that has 3 upgrades doesn't overwrite a stored 12.
    if (counts && owned > achievements.GetProgress(AchievementID))
        achievements.SetAchievementProgress(*this, owned, false);
}

void DieInEndlessModeAchievement::Describe(TypeOf<DieInEndlessModeAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("MatchesNumLevelsWon", &DieInEndlessModeAchievement::MatchesNumLevelsWon);
}

void DieInEndlessModeAchievement::listen(bool on)
{
    hear(on, PlayerKilledWithNoClones, this, &DieInEndlessModeAchievement::onLost);
}

void DieInEndlessModeAchievement::onLost()
{
    // Only the exact number of won levels counts: with a value of 5, losing after 6 doesn't
    // complete it.
    if (GameModeManager::Is(GameMode::Endless) &&
        LevelManager::Instance()->GetNumberOfLevelsWon() == MatchesNumLevelsWon)
        CompleteThisAchievement();
}

void CompleteChallengeAchievement::Describe(TypeOf<CompleteChallengeAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("ChallengeID", &CompleteChallengeAchievement::ChallengeID);
}

void CompleteChallengeAchievement::listen(bool on)
{
    hear(on, ChallengeCompleted, this, &CompleteChallengeAchievement::check);
}

void CompleteChallengeAchievement::check()
{
    // The event doesn't tell this handler which challenge was completed, so it asks for its own.
    // Completing another challenge therefore also grants this one if its challenge was completed
    // earlier.
    if (ChallengeManager::Instance()->HasCompletedChallenge(ChallengeID))
        CompleteThisAchievement();
}

std::string CompleteChallengeAchievement::GetRewardText() const
{
    // An upgrade unlocked by the challenge takes precedence. Without one, the ID decides: if it
    // contains "Coop", the base class supplies the text, and otherwise the reward is a trophy.
    if (const UpgradeDescription* upgrade = UpgradeManager::Instance()->GetUpgradeUnlockedByChallenge(ChallengeID))
        return Translated("Upgrade:") + " " + Translated(upgrade->UpgradeName);
    return ChallengeID.find("Coop") != std::string::npos ? GameplayAchievement::GetRewardText()
                                                         : Translated("A nice trophy!");
}

void BeatLevelWithoutKillingAnyone::Initialize()
{
    GameplayAchievement::Initialize();
    _hasPlayerKilledAnyoneThisLevel = false;
}

void BeatLevelWithoutKillingAnyone::listen(bool on)
{
    hear(on, LevelSpawned, this, &BeatLevelWithoutKillingAnyone::onLevelSpawned);
    hear(on, CharacterKilled, this, &BeatLevelWithoutKillingAnyone::onCharacterKilled);
    hear(on, LevelDefeated, this, &BeatLevelWithoutKillingAnyone::onLevelDefeated);
}

void BeatLevelWithoutKillingAnyone::onCharacterKilled(Character* killed)
{
    const Character* killer = killed->GetKiller();
    // A kill by any robot of the player's team spoils the level, including one by an AI ally.
    // Deaths without a killer and the deaths of players' robots don't.
    if (GameModeManager::IsSinglePlayer() && !isPlayerRobot(*killed) && killer && killer->IsPlayerTeam)
        _hasPlayerKilledAnyoneThisLevel = true;
}

void BeatLevelWithoutKillingAnyone::onLevelDefeated()
{
    // The event for the kill that ended the level may arrive after this one.
    const auto check = [](BeatLevelWithoutKillingAnyone& self) -> Routine
    {
        // The lambda captures nothing and takes the achievement as a parameter, because the
        // closure is gone when the routine resumes. The reference stays in the routine, so the
        // achievement has to live through the wait.
        co_await Seconds(0.1);
        // The flag and the game mode are read after the wait, so a kill reported in the meantime
        // still counts.
        if (!self._hasPlayerKilledAnyoneThisLevel && GameModeManager::IsSinglePlayer() &&
            !GameModeManager::IsLevelPlaytest())
            self.CompleteThisAchievement();
    };
    Start(check(*this));
}

// --- Story ---

void FoundWarCubesAchievement::listen(bool on) { hear(on, WarCubeActivated, this, &FoundWarCubesAchievement::onFound); }

void FoundWarCubesAchievement::onFound()
{
    // The cubes count only in the story mode.
    if (GameModeManager::Is(GameMode::Story))
        CompleteThisAchievement();
}

void BeatStoryChaperOnDifficultyAchievement::Describe(TypeOf<BeatStoryChaperOnDifficultyAchievement>& type)
{
    using T = BeatStoryChaperOnDifficultyAchievement;
    type.Base<GameplayAchievement>();
    type.Field("TargetDifficulty", &T::TargetDifficulty);
    type.Field("TriggerForMetagameProgress", &T::TriggerForMetagameProgress);
    type.Field("LevelIDForLastMeasurement", &T::LevelIDForLastMeasurement);
}

void BeatStoryChaperOnDifficultyAchievement::listen(bool on)
{
    hear(on, CurrentMetagameProgressChanged, this, &BeatStoryChaperOnDifficultyAchievement::onProgress);
}

// The decision is separate from the handler, so it can be asked for without completing anything.
bool BeatStoryChaperOnDifficultyAchievement::IsDeserved() const
{
    return MetagameProgressManager::Instance()->ShouldGiveAchievementForNewlyReachedProgress(
        TargetDifficulty, TriggerForMetagameProgress, LevelIDForLastMeasurement);
}

void BeatStoryChaperOnDifficultyAchievement::onProgress()
{
    if (IsDeserved())
        CompleteThisAchievement();
}

void MindTransferIntoEnemyAchievement::Describe(TypeOf<MindTransferIntoEnemyAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("TargetType", &MindTransferIntoEnemyAchievement::TargetType);
}

void MindTransferIntoEnemyAchievement::listen(bool on)
{
    hear(on, ConsciousnessTransferComplete, this, &MindTransferIntoEnemyAchievement::onTransferred);
}

void MindTransferIntoEnemyAchievement::onTransferred()
{
    // After the transfer the player's robot is the body that was taken over, so its type is that
    // of the enemy.
    const FirstPersonMover* player = livingPlayer();
    if (!GameModeManager::IsLevelPlaytest() && player && player->CharacterType == TargetType)
        CompleteThisAchievement();
}

// --- Fights ---

void KillAllGarbageBotsAchievement::listen(bool on)
{
    hear(on, CharacterKilled, this, &KillAllGarbageBotsAchievement::onCharacterKilled);
}

void KillAllGarbageBotsAchievement::onCharacterKilled(Character* killed)
{
    const Character* killer = killed->GetKiller();
    // The player must make the last kill, while the earlier robots may have died in any way. The
    // robot just killed must no longer be listed as living, or the list would never be empty here.
    if (!GameModeManager::IsLevelPlaytest() && killed->CharacterType == EnemyType::HappyGarbageRobot && killer &&
        killer->IsMainPlayer() &&
        CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::HappyGarbageRobot).empty())
        CompleteThisAchievement();
}

void KillCloneAchievement::listen(bool on)
{
    hear(on, CloneDestroyedByPlayer, this, &KillCloneAchievement::onCloneDestroyed);
}

void KillEnemiesWithWeaponAchievement::Describe(TypeOf<KillEnemiesWithWeaponAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("DamageTypes", &KillEnemiesWithWeaponAchievement::DamageTypes);
    type.Field("OnlyEnemyCategory", &KillEnemiesWithWeaponAchievement::OnlyEnemyCategory);
    type.Field("RequireJetpacking", &KillEnemiesWithWeaponAchievement::RequireJetpacking);
}

void KillEnemiesWithWeaponAchievement::listen(bool on)
{
    hear(on, CharacterKilled, this, &KillEnemiesWithWeaponAchievement::onCharacterKilled);
}

void KillEnemiesWithWeaponAchievement::onCharacterKilled(Character* killed)
{
    // EnemyCategory::None stands for no restriction.
    if (OnlyEnemyCategory != EnemyCategory::None && killed->CharacterCategory != OnlyEnemyCategory)
        return;
    const Character* killer = killerOf(*killed);
    // The cast gives null for a missing killer and for one that isn't a FirstPersonMover. The
    // second can still score, unless a jetpack is required.
    const auto* humanoid = dynamic_cast<const FirstPersonMover*>(killer);
    // Outside multiplayer, an enemy whose AI isn't enabled doesn't count. A kill raises the
    // progress by a step instead of completing the achievement at once.
    if (killer && contains(DamageTypes, killed->GetKilledByDamageSourceType()) &&
        (!RequireJetpacking || (humanoid && humanoid->IsJetpackEngaged())) &&
        (GameModeManager::IsMultiplayer() || killed->IsAIEnabled()))
        increaseProgress();
}

void KillEnemyInMidAirAchievement::Describe(TypeOf<KillEnemyInMidAirAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("DistanceAboveGround", &KillEnemyInMidAirAchievement::DistanceAboveGround);
    type.Field("DamageTypes", &KillEnemyInMidAirAchievement::DamageTypes);
}

void KillEnemyInMidAirAchievement::listen(bool on)
{
    hear(on, CharacterKilled, this, &KillEnemyInMidAirAchievement::onCharacterKilled);
}

void KillEnemyInMidAirAchievement::onCharacterKilled(Character* killed)
{
    const auto* killer = dynamic_cast<const FirstPersonMover*>(killerOf(*killed));
    // Killer and victim must both be high above the ground, and the killer must be jumping. The
    // ray casts come last, so they run only for kills that pass the simpler tests.
    if (killer && killer->IsJumping() && contains(DamageTypes, killed->GetKilledByDamageSourceType()) &&
        isHighAbove(*killer, DistanceAboveGround) && isHighAbove(*killed, DistanceAboveGround))
        CompleteThisAchievement();
}

void SimpleEventAchievement::Describe(TypeOf<SimpleEventAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("TargetEvent", &SimpleEventAchievement::TargetEvent);
}

void SimpleEventAchievement::listen(bool on)
{
    hear(on, SimpleAchivementEvent, this, &SimpleEventAchievement::onEvent);
}

void SimpleEventAchievement::onEvent(SimpleAchievementEvent event)
{
    // Several achievements can share this event, and the value tells them apart.
    if (event == TargetEvent)
        CompleteThisAchievement();
}

void OneAttackManyDeathsAchievement::Describe(TypeOf<OneAttackManyDeathsAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("NumDeaths", &OneAttackManyDeathsAchievement::NumDeaths);
}

void OneAttackManyDeathsAchievement::Initialize()
{
    GameplayAchievement::Initialize();
    // No counted kill has the ID -1, so the first one always starts a new count.
    _lastPlayerAttackID = -1;
    _robotsKilledByLastAttackID = 0;
}

void OneAttackManyDeathsAchievement::listen(bool on)
{
    hear(on, CharacterKilled, this, &OneAttackManyDeathsAchievement::onCharacterKilled);
}

void OneAttackManyDeathsAchievement::onCharacterKilled(Character* killed)
{
    const int attackID = killed->GetKilledByAttackID();
    // Laser kills and kills without an attack ID are ignored. They neither add to the count nor
    // reset it.
    if (!killerOf(*killed) || killed->GetKilledByDamageSourceType() == DamageSourceType::Laser || attackID == -1)
        return;
    // The exchange stores the new ID and returns the old one. Kills by attacks 7, 7 and 8 give the
    // counts 1, 2 and 1. A later kill by attack 7 starts at 1 again, because only the last ID is
    // remembered.
    if (std::exchange(_lastPlayerAttackID, attackID) != attackID)
        _robotsKilledByLastAttackID = 0;
    if (++_robotsKilledByLastAttackID >= NumDeaths)
        CompleteThisAchievement();
}

void HitGarbageOnGroundAchievement::Describe(TypeOf<HitGarbageOnGroundAchievement>& type)
{
    type.Base<GameplayAchievement>();
    type.Field("NumAttackIDsToTrigger", &HitGarbageOnGroundAchievement::NumAttackIDsToTrigger);
    type.Field("WaitBeforeResettingAttackIDs", &HitGarbageOnGroundAchievement::WaitBeforeResettingAttackIDs);
}

void HitGarbageOnGroundAchievement::Initialize()
{
    GameplayAchievement::Initialize();
    _attackIDsSeenRecenty.clear();
    _attackIDsThatKilledEnemies.clear();
    // A value that isn't positive means that no time limit is running yet.
    _timeToForgetAttackIDs = -1;
}

void HitGarbageOnGroundAchievement::listen(bool on)
{
    hear(on, PlayerAttackedGarbage, this, &HitGarbageOnGroundAchievement::onGarbageHit);
    hear(on, CharacterKilled, this, &HitGarbageOnGroundAchievement::onCharacterKilled);
}

// Counts different attacks that hit garbage but killed nobody. Each hit extends the time limit, so
// with a wait of 10 seconds, hits at 5, 12 and 20 belong together. The next one at 31 starts over,
// since the limit was 30.
void HitGarbageOnGroundAchievement::onGarbageHit(int attackID)
{
    if (_timeToForgetAttackIDs > 0 && Time().Now > _timeToForgetAttackIDs)
    {
        _attackIDsSeenRecenty.clear();
        _attackIDsThatKilledEnemies.clear();
    }
    // An attack may kill before or after it hits garbage. This check covers a kill that came
    // first, and onCharacterKilled takes the ID out again if the kill comes later.
    if (!_attackIDsThatKilledEnemies.contains(attackID))
        _attackIDsSeenRecenty.insert(attackID);
    // The set holds each ID once, so one swing that hits several pieces counts as one attack.
    if (static_cast<int>(_attackIDsSeenRecenty.size()) >= NumAttackIDsToTrigger)
        CompleteThisAchievement();
    _timeToForgetAttackIDs = Time().Now + WaitBeforeResettingAttackIDs;
}

void HitGarbageOnGroundAchievement::onCharacterKilled(Character* killed)
{
    // The ID is also remembered, so that further garbage hits by the same attack aren't counted
    // after the kill.
    _attackIDsThatKilledEnemies.insert(killed->GetKilledByAttackID());
    _attackIDsSeenRecenty.erase(killed->GetKilledByAttackID());
}

} // namespace tarnwick
