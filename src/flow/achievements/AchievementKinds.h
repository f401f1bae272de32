/*
 * Turns events from GlobalEventManager into progress on achievements. Every concrete kind
 * implements one `listen(bool)`, and the base routes both adding and removing through it, so the
 * same list of events serves both directions. The inherited `InitializeMonitoring` and
 * `StopMonitoring` decide when that happens. In between, the handlers run on events, and a kind
 * that has to connect several events keeps what it has seen in private members, which `Initialize`
 * can reset.
 */
#pragma once
#include "ai/EnemyType.h"
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/DifficultyLevel.h"
#include "core/settings/DifficultyTier.h"
#include "flow/SimpleAchievementEvent.h"
#include "flow/achievements/GameplayAchievement.h"
#include "flow/records/MetagameProgress.h"
#include "net/schema/UpgradeType.h"
#include <set>

namespace tarnwick
{

// Forward declarations are enough here, since these classes are used only through pointers,
// references and parameter types.
class Character;
class FirstPersonMover;
class UpgradeDescription;

/// Base of all kinds of achievements. Each kind lists its events once, in `listen`.
class ListeningAchievement : public GameplayAchievement
{
public:
    // Adds no fields of its own. Concrete kinds can therefore name GameplayAchievement directly as
    // their base in `Describe` and lose nothing.
    static void Describe(TypeOf<ListeningAchievement>& type) { type.Base<GameplayAchievement>(); }

protected:
    /// Returns the local player if they are the killer and the kill counts under the rules that all these achievements
    /// share; otherwise null.
    Character* killerOf(const Character& killed) const;
    /// Returns the local player's robot while it is alive, otherwise null.
    static FirstPersonMover* livingPlayer();

    /// Adds its listeners if `on` is true, and removes them otherwise.
    virtual void listen(bool on) = 0;
    // T and C are separate so that the handler may be declared in a base of the target's class.
    // The pack A ties the event's arguments to the handler's parameters. The method pointer passed
    // when removing has to be the one passed when adding, which holds as long as `listen` names
    // each pair once.
    template <class T, class C, class... A>
    static void hear(bool on, GlobalEventManager::EventFor<A...> event, T* target, void (C::*method)(A...))
    {
        // Adding requires a live manager. Removing accepts a null instance, because then there is
        // no listener list left to take anything out of.
        GlobalEventManager* events = GlobalEventManager::Instance();
        if (on)
            events->AddEventListener(event, target, method);
        else if (events)
            events->RemoveEventListener(event, target, method);
    }

private:
    // Final, so a derived class cannot change one direction and forget the other. `StopMonitoring`
    // calls the removal only after a matching `InitializeMonitoring`, so `listen(false)` normally
    // undoes an earlier `listen(true)`.
    void addEventListeners() final { listen(true); }
    void removeEventListeners() final { listen(false); }
};

class WinLastBotStandingGame : public ListeningAchievement
{
public:
    static void Describe(TypeOf<WinLastBotStandingGame>& type) { type.Base<GameplayAchievement>(); }
    void TryMigrateOldAchievementToComplete() override;

private:
    void listen(bool on) override;
    void onWon();
};

class WinLevelWithOneLegAchievement : public ListeningAchievement
{
public:
    /// In a row, without dying.
    int NumLevels = 1;
    static void Describe(TypeOf<WinLevelWithOneLegAchievement>& type);
    // The base version clears the flag that `StopMonitoring` reads, so an override that does not
    // call it leaves that flag as it was.
    void Initialize() override;

private:
    void listen(bool on) override;
    void onLevelSpawned();
    void onLevelDefeated();
    void onCharacterKilled(Character* killed);
    // The three handlers are separate calls and can pass information to each other only through
    // these members. They are progress within a run, unlike the stored progress that the manager
    // keeps by achievement id.
    bool _playerStartedLevelWithOneLeg = false;
    int _levelsDefeated = 0;
};

class ReachEndlessModeTierAchievement : public ListeningAchievement
{
public:
    // Tier and co-op flag are data, so one class can serve several achievements that differ only
    // in these values.
    DifficultyTier TargetTier = DifficultyTier::None;
    bool IsCoopAchievement = false;
    static void Describe(TypeOf<ReachEndlessModeTierAchievement>& type);
    void TryMigrateOldAchievementToComplete() override;

private:
    void listen(bool on) override;
    void onShiftPresented();
};

class FoundWarCubesAchievement : public ListeningAchievement
{
public:
    static void Describe(TypeOf<FoundWarCubesAchievement>& type) { type.Base<GameplayAchievement>(); }

private:
    void listen(bool on) override;
    void onFound();
};

class KillAllGarbageBotsAchievement : public ListeningAchievement
{
public:
    static void Describe(TypeOf<KillAllGarbageBotsAchievement>& type) { type.Base<GameplayAchievement>(); }

private:
    void listen(bool on) override;
    void onCharacterKilled(Character* killed);
};

class KillCloneAchievement : public ListeningAchievement
{
public:
    static void Describe(TypeOf<KillCloneAchievement>& type) { type.Base<GameplayAchievement>(); }

private:
    void listen(bool on) override;
    // Needs no test, as the event itself is the condition. It sets the progress to
    // `TargetProgress` instead of adding one: with a target of 5, the first event already gives 5.
    void onCloneDestroyed() { CompleteThisAchievement(); }
};

class KillEnemiesWithWeaponAchievement : public ListeningAchievement
{
public:
    std::vector<DamageSourceType> DamageTypes;
    /// None means any category.
    EnemyCategory OnlyEnemyCategory = EnemyCategory::None;
    bool RequireJetpacking = false;
    static void Describe(TypeOf<KillEnemiesWithWeaponAchievement>& type);

private:
    void listen(bool on) override;
    void onCharacterKilled(Character* killed);
};

class KillEnemyInMidAirAchievement : public ListeningAchievement
{
public:
    /// The minimum height of both robots.
    float DistanceAboveGround = 0;
    std::vector<DamageSourceType> DamageTypes;
    static void Describe(TypeOf<KillEnemyInMidAirAchievement>& type);

private:
    void listen(bool on) override;
    void onCharacterKilled(Character* killed);
};

/// For buying a certain number of permanent upgrades in one run. It does not require all of them, because they cost far
/// more points than a good player earns. Its progress is that of the best run.
class GetEveryUpgradeAchievement : public ListeningAchievement
{
public:
    static void Describe(TypeOf<GetEveryUpgradeAchievement>& type) { type.Base<GameplayAchievement>(); }

private:
    void listen(bool on) override;
    void check();
    // Exists to match the event's argument list. The upgrade is dropped because `check` takes no
    // argument, so its answer cannot depend on which upgrade came last.
    void onUpgrade(UpgradeDescription*) { check(); }
};

class GetRepeatableUpgradeAchievement : public ListeningAchievement
{
public:
    UpgradeType TargetUpgrade = UpgradeType::None;
    int TargetLevel = 1;
    static void Describe(TypeOf<GetRepeatableUpgradeAchievement>& type);

private:
    void listen(bool on) override;
    // Takes no argument, so it has to read the upgrade's level from the state of the game and not
    // from the event that triggered it.
    void check();
};

class DieInEndlessModeAchievement : public ListeningAchievement
{
public:
    int MatchesNumLevelsWon = 0;
    static void Describe(TypeOf<DieInEndlessModeAchievement>& type);

private:
    void listen(bool on) override;
    void onLost();
};

class SimpleEventAchievement : public ListeningAchievement
{
public:
    // The event's value reaches `onEvent` as an argument, so a single listener can receive
    // different values and this field says which one is meant.
    SimpleAchievementEvent TargetEvent = SimpleAchievementEvent::None;
    static void Describe(TypeOf<SimpleEventAchievement>& type);

private:
    void listen(bool on) override;
    void onEvent(SimpleAchievementEvent event);
};

class CompleteChallengeAchievement : public ListeningAchievement
{
public:
    std::string ChallengeID;
    static void Describe(TypeOf<CompleteChallengeAchievement>& type);
    // Uses the same test as live play, so old saves and new completions follow one rule. It also
    // means that `check` must work when no event has just been raised.
    void TryMigrateOldAchievementToComplete() override { check(); }
    std::string GetRewardText() const override;

private:
    void listen(bool on) override;
    void check();
};

class BeatLevelWithoutKillingAnyone : public ListeningAchievement
{
public:
    static void Describe(TypeOf<BeatLevelWithoutKillingAnyone>& type) { type.Base<GameplayAchievement>(); }
    void Initialize() override;

private:
    void listen(bool on) override;
    // Clears the record at every spawn, so a kill in one level cannot count against the next. If
    // the flag is true at the end of one level, the following one still starts with false.
    void onLevelSpawned() { _hasPlayerKilledAnyoneThisLevel = false; }
    void onCharacterKilled(Character* killed);
    void onLevelDefeated();
    bool _hasPlayerKilledAnyoneThisLevel = false;
};

class BeatStoryChaperOnDifficultyAchievement : public ListeningAchievement
{
public:
    DifficultyLevel TargetDifficulty = DifficultyLevel::Normal;
    MetagameProgress TriggerForMetagameProgress = MetagameProgress::P0_None;
    // Text and not a list position, so it stays valid when levels are reordered.
    std::string LevelIDForLastMeasurement;
    static void Describe(TypeOf<BeatStoryChaperOnDifficultyAchievement>& type);
    /// True if the story progress that was just reached earns this achievement.
    bool IsDeserved() const;

private:
    void listen(bool on) override;
    void onProgress();
};

class MindTransferIntoEnemyAchievement : public ListeningAchievement
{
public:
    EnemyType TargetType = EnemyType::None;
    static void Describe(TypeOf<MindTransferIntoEnemyAchievement>& type);

private:
    void listen(bool on) override;
    void onTransferred();
};

class SecondPlaceInLastBotStandingAchievement : public ListeningAchievement
{
public:
    static void Describe(TypeOf<SecondPlaceInLastBotStandingAchievement>& type) { type.Base<GameplayAchievement>(); }

private:
    void listen(bool on) override;
    void onEliminated();
};

class OneAttackManyDeathsAchievement : public ListeningAchievement
{
public:
    int NumDeaths = 2;
    static void Describe(TypeOf<OneAttackManyDeathsAchievement>& type);
    void Initialize() override;

private:
    void listen(bool on) override;
    void onCharacterKilled(Character* killed);
    // The two values belong together: the count is about one attack ID and means nothing for
    // another. The start values are an ID of -1 and no kills.
    int _lastPlayerAttackID = -1, _robotsKilledByLastAttackID = 0;
};

/// For repeatedly hitting parts on the ground without killing anyone.
class HitGarbageOnGroundAchievement : public ListeningAchievement
{
public:
    // Counts attacks and not hits, so a swing that touches several parts is not worth more than
    // one that touches a single part.
    int NumAttackIDsToTrigger = 1;
    float WaitBeforeResettingAttackIDs = 0;
    static void Describe(TypeOf<HitGarbageOnGroundAchievement>& type);
    void Initialize() override;

private:
    void listen(bool on) override;
    void onGarbageHit(int attackID);
    void onCharacterKilled(Character* killed);
    // Sets ignore duplicates. If one attack reports the IDs 4, 4 and then another reports 9, a set
    // that receives them holds two entries, not three.
    std::set<int> _attackIDsSeenRecenty, _attackIDsThatKilledEnemies;
    double _timeToForgetAttackIDs = -1;
};

/// For the player and another player answering each other's emotes.
class EmoteResponseAchievement : public ListeningAchievement
{
public:
    std::vector<std::string> ValidEmoteIDs;
    float MaxDistance = 0, MaxTime = 0;
    static void Describe(TypeOf<EmoteResponseAchievement>& type);
    void Initialize() override;

private:
    void listen(bool on) override;
    void onEmote(FirstPersonMover* robot);
    // Two flags for the last emote allow a third state, in which neither is set. The third flag is
    // needed because the start values of position and time below could otherwise pass for a real
    // emote at time 0.
    bool _lastEmoteWasOtherPlayer = false, _lastEmoteWasLocalPlayer = false, _hasAnyoneEverEmoted = false;
    Vector3 _lastEmotePosition;
    double _lastEmoteTime = 0;
};

} // namespace tarnwick
