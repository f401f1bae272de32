/*
 * Brings a settings record of any age up to the current version and holds the tables of enemies
 * that viewers may spawn. MigrateUpToMax runs the numbered steps that the record has not had yet,
 * then fills gaps from two tables and saves once at the end. The steps write straight into two
 * maps in _data, a tier and a limit per spawn id, and overwrite what is there. The defaults for a
 * new record reuse some of the same steps, so a changed step affects both. Both maps must already
 * hold a value before a step or a lookup runs, because the code dereferences them directly.
 */
#include "core/localization/SpokenLines.h"
#include "core/settings/SettingsManager.h"

namespace tarnwick
{

namespace
{
/// The tier from which viewers can spawn each kind of enemy, which is the one where the game starts to use it itself.
/// Kinds that are not listed are available from the start. Adds the missing entries to any record, whatever its
/// version, and keeps the values that the player has set.
void addTiersOfKinds(std::map<std::string, DifficultyTier>& tiers)
{
    using enum DifficultyTier;
    // The third column has to stay equal to what the steps below write. InitMinTiersMigration3,
    // for example, sets spear4 to Silver, and this table then turns it into Diamond.
    static constexpr struct
    {
        const char* SpawnID;
        // Given to a missing entry and, on the first pass, to one that still equals Before.
        DifficultyTier Tier;
        /// The value that one of the steps below has set; None if no step has.
        DifficultyTier Before = None;
    } kinds[] = {
        {"kickbot", Bronze, Silver},
        {"armorbot", Silver},
        {"bow2", Silver},
        {"bowpost2", Silver},
        {"bsword", Silver},
        {"repairbot", Silver},
        {"spear2", Silver},
        {"sword3", Silver},
        {"bow3", Gold},
        {"jetpackspear1", Gold, Silver},
        {"spear3", Gold, Silver},
        {"vozadizara5000", Gold},
        {"bow4", Diamond, Gold},
        {"bowpost4", Diamond},
        {"fleetcaptain2", Diamond},
        {"fleetcaptain3", Diamond},
        {"fleetcaptain4", Diamond},
        {"hammer3", Diamond, Gold},
        {"jetpack2", Diamond, Gold},
        {"jetpackhammer", Diamond, Gold},
        {"spear4", Diamond, Silver},
        {"vozadizara6000", Diamond, Gold},
        {"fleetcaptain5", Titanium},
        {"jetpackarcher", Titanium, Silver},
        {"jetpackspear2", Titanium, Diamond},
        {"sword5", Titanium, Diamond},
        {"vozadizara7000", Titanium, Gold},
        {"bow5", Uranium, Diamond},
        {"fleetcaptain6", Uranium},
        {"fleetoverseer", Uranium, Gold},
        {"hammer5", Uranium, Diamond},
        {"spear5", Uranium},
        {"emperor1", Insanium, Diamond},
        {"emperor2", Insanium, Diamond},
    };
    // Read before the loop, because the loop adds fleetcaptain6 itself. That entry marks a record
    // that has been through this table, so a later run leaves existing tiers alone, even one that
    // the player has put back to its Before value.
    const bool isFirstTime = !tiers.contains("fleetcaptain6");
    // On the first pass, a bow5 at Diamond becomes Uranium, a bow5 at Gold stays Gold, and a
    // missing bow5 is added as Uranium.
    for (const auto& kind : kinds)
        if (const auto [own, isNew] = tiers.try_emplace(kind.SpawnID, kind.Tier);
            !isNew && isFirstTime && own->second == kind.Before)
            own->second = kind.Tier;
}

/// Limits for the strongest enemies, which some records do not have from the steps below.
void addLimitsOfKinds(std::map<std::string, int>& mostPerRound)
{
    // A limit that is already there stays, whether it comes from a step or from the player.
    for (const char* spawnID : {"emperor1", "emperor2", "fleetcaptain2", "fleetcaptain3", "fleetcaptain4",
                                "fleetcaptain5", "fleetcaptain6", "fleetoverseer", "vozadizara6000", "vozadizara7000"})
        mostPerRound.try_emplace(spawnID, 1);
    mostPerRound.try_emplace("flameraptor", 3);
}
} // namespace

void SettingsManager::MigrateUpToMax()
{
    // Read once, so that each step compares its number with the version the record started from. A
    // record at 10 gets the play counts, the gyro sensitivity, InitMinTiersMigration13 and the two
    // gyro values. A record at 14 skips all steps, but still goes through the tables and is saved.
    const int from = _data.HasMigratedUpTo;
    if (from < 1)
    {
        InitMinTiersMigration1();
        InitMaxPerRoundMigration1();
    }
    if (from < 2)
        setControllerSensitivityAndInvertToDefault();
    if (from < 3)
        InitMinTiersMigration3();
    if (from < 4)
        _data.GarbageSettings = GarbageSettings::KeepAllGarbage;
    if (from < 5)
        InitMinTiersMigration5();
    if (from < 6)
    {
        _data.TwitchSpawnsAddedPerDifficultyTier = DefaultTwitchSpawnsAddedPerDifficultyTier;
        _data.TwitchSpawnsStartNumber = DefaultTwitchSpawnsStartNumber;
    }
    if (from < 7)
        _data.CustomCoopChallengesUseFriendlyFire = true;
    // There is no step for 8, so a record at 7 goes straight to this one.
    if (from < 9)
        _data.PlayerPushesGarbage = true;
    if (from < 10)
        _data.VsyncOn = true;
    if (from < 11)
        Above<SpokenLines>()->ClearPlayCounts();
    if (from < 12)
        _data.GyroSensitivity = DefaultGyroSensitivity;
    if (from < 13)
        InitMinTiersMigration13();
    if (from < 14)
    {
        _data.GyroscopeWorkMode = GyroscopeWorkMode::WhenAimingBow;
        _data.IsGyroInverted = false;
    }
    // This comes after the steps because they overwrite. If the table came first, a record at 12
    // would get emperor1 as Insanium, and step 13 would put it back to Diamond.
    addTiersOfKinds(*_data.MinTierForTwitchEnemySpawns);
    addLimitsOfKinds(*_data.MaxTwitchEnemiesPerRound);
    set(_data.HasMigratedUpTo, MaxMigratedUpTo);
}

// Which enemies viewers may spawn.

void SettingsManager::InitializeDefaultMinTiersForEnemies()
{
    // Replaces the whole map, so it must come before the calls below, which add to it.
    // InitMinTiersMigration3 and InitMinTiersMigration5 also write limits.
    // InitializeDefaultMaxTwitchEnemiesPerRound replaces the map of limits, so running it after
    // this method would drop their entries, such as the 3 for laserraptor.
    _data.MinTierForTwitchEnemySpawns = {{"jetpack2", DifficultyTier::Gold},
                                         {"hammer3", DifficultyTier::Gold},
                                         {"vozadizara6000", DifficultyTier::Gold}};
    InitFlameRaptorMinTier();
    InitMinTiersMigration1();
    InitMinTiersMigration3();
    InitMinTiersMigration5();
}

void SettingsManager::InitializeDefaultMaxTwitchEnemiesPerRound()
{
    _data.MaxTwitchEnemiesPerRound = {{"vozadizara6000", 1}};
    InitMaxPerRoundMigration1();
}

void SettingsManager::InitFlameRaptorMinTier() { setMinTiers({{"flameraptor", DifficultyTier::Silver}}); }

void SettingsManager::InitMinTiersMigration1()
{
    setMinTiers({{"jetpackhammer", DifficultyTier::Gold},
                 {"fleetoverseer", DifficultyTier::Gold},
                 {"sword4", DifficultyTier::Gold},
                 {"bhammer", DifficultyTier::Silver},
                 {"bjetpack", DifficultyTier::Gold},
                 {"bow4", DifficultyTier::Gold},
                 {"hammer2", DifficultyTier::Silver},
                 {"jetpack1", DifficultyTier::Silver},
                 {"jetpackarcher", DifficultyTier::Silver},
                 {"kickbot", DifficultyTier::Silver}});
}

void SettingsManager::InitMaxPerRoundMigration1() { setMaxPerRound({{"flameraptor", 3}, {"fleetoverseer", 1}}); }

// Despite the name, this sets limits as well as tiers.
void SettingsManager::InitMinTiersMigration3()
{
    setMaxPerRound({{"fleetcaptain", 1},
                    {"fleetanalysisbot1", 3},
                    {"fleetanalysisbot2", 3},
                    {"fleetanalysisbot3", 3},
                    {"fleetanalysisbot4", 3}});
    setMinTiers({{"fleetcaptain", DifficultyTier::Gold},
                 {"fleetanalysisbot1", DifficultyTier::Gold},
                 {"fleetanalysisbot2", DifficultyTier::Gold},
                 {"fleetanalysisbot3", DifficultyTier::Gold},
                 {"fleetanalysisbot4", DifficultyTier::Gold},
                 {"spear3", DifficultyTier::Silver},
                 {"spear4", DifficultyTier::Silver},
                 {"jetpackspear1", DifficultyTier::Silver},
                 {"jetpackspear2", DifficultyTier::Diamond}});
}

void SettingsManager::InitMinTiersMigration5()
{
    setMaxPerRound({{"laserraptor", 3}});
    setMinTiers({{"laserraptor", DifficultyTier::Diamond},
                 {"sword5", DifficultyTier::Diamond},
                 {"bow5", DifficultyTier::Diamond},
                 {"hammer5", DifficultyTier::Diamond},
                 {"kickbot2", DifficultyTier::Gold}});
}

// The two default methods above do not include these enemies. MigrateUpToMax supplies them,
// through this step or through its tables.
void SettingsManager::InitMinTiersMigration13()
{
    setMaxPerRound({{"emperor1", 1}, {"emperor2", 1}, {"vozadizara7000", 1}});
    setMinTiers({{"emperor1", DifficultyTier::Diamond},
                 {"emperor2", DifficultyTier::Diamond},
                 {"vozadizara7000", DifficultyTier::Gold}});
}

// Overwrites values that the player has set too, so a step may only run for records older than
// itself. Nothing is saved here.
void SettingsManager::setMinTiers(const std::map<std::string, DifficultyTier>& tiers)
{
    for (const auto& [enemySpawnID, tier] : tiers)
        (*_data.MinTierForTwitchEnemySpawns)[enemySpawnID] = tier;
}

void SettingsManager::setMaxPerRound(const std::map<std::string, int>& numbers)
{
    for (const auto& [enemySpawnID, number] : numbers)
        (*_data.MaxTwitchEnemiesPerRound)[enemySpawnID] = number;
}

int SettingsManager::GetMaxNumTwitchEnemiesPerRound(const std::string& enemySpawnID) const
{
    // A stored 0 counts as an entry and is returned as 0, not replaced by the default.
    auto found = _data.MaxTwitchEnemiesPerRound->find(enemySpawnID);
    return found == _data.MaxTwitchEnemiesPerRound->end() ? DefaultMaxTwitchSpawnsPerEnemyType : found->second;
}

void SettingsManager::SetMaxNumTwitchEnemiesPerRound(const std::string& enemySpawnID, int value)
{
    set((*_data.MaxTwitchEnemiesPerRound)[enemySpawnID], value);
}

DifficultyTier SettingsManager::GetMinTierForTwitchEnemy(const std::string& enemySpawnID) const
{
    // A lookup must not add an entry, because addTiersOfKinds would then take it for an existing
    // tier.
    auto found = _data.MinTierForTwitchEnemySpawns->find(enemySpawnID);
    return found == _data.MinTierForTwitchEnemySpawns->end() ? DefaultMinTierForTwitchSpawnPerEnemyType : found->second;
}

void SettingsManager::SetMinTierForTwitchEnemy(const std::string& enemySpawnID, DifficultyTier value)
{
    set((*_data.MinTierForTwitchEnemySpawns)[enemySpawnID], value);
}

} // namespace tarnwick
