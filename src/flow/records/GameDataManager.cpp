/*
 * Keeps the runs of the game modes in memory and directs reads and changes to the one that belongs
 * to the current mode. Initialize loads the runs and high scores and has to come first, while a
 * challenge is loaded when it is chosen. Changes mark a run as dirty, and OnFrame writes marked
 * runs to their files. Changes marked for later wait for a quiet second. The runs of multiplayer,
 * playtests and the title screen are not among those written. High scores are kept apart from the
 * runs and are written as soon as one is added.
 */
#include "flow/records/GameDataManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/input/Window.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorPiece.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
constexpr const char* storyFile = "StoryModeData";
constexpr const char* endlessFile = "EndlessModeData";
constexpr const char* twitchFile = "TwitchModeData";
constexpr const char* endlessScoresFile = "EndlessHighScores";
constexpr const char* twitchScoresFile = "TwitchHighScores";
constexpr double pause = 1; // seconds without changes before data that can wait is written

std::string challengeFile(const std::string& id) { return DataRepository::NameWithId("ChallengeData", id); }
std::string challengeScoresFile(const std::string& id) { return DataRepository::NameWithId("ChallengeHighScores", id); }

GameData loadOrCreate(const std::string& file)
{
    // A new run is marked as dirty, so the next save creates its file. A loaded one is not.
    GameData data;
    if (!DataRepository::Instance()->TryLoad(file, data))
        return GameData::CreateNew();
    data.RepairAnyMissingFields(true);
    return data;
}

HighScoreList loadOrCreateScores(const std::string& file)
{
    HighScoreList scores;
    // Unlike a run, a missing list is written at once. EnsureChallengeDataHasFiles relies on this.
    if (!DataRepository::Instance()->TryLoad(file, scores))
        DataRepository::Instance()->Save(scores, file);
    // The sort after a new score dereferences each entry, so none may be null.
    std::erase(scores, nullptr);
    return scores;
}

int countOf(const std::vector<std::string>& list, const std::string& text)
{
    return static_cast<int>(std::count(list.begin(), list.end(), text));
}
} // namespace

void GameDataManager::Initialize()
{
    _tempTitleScreenData = GameData::CreateNew();
    _storyModeData = loadOrCreate(storyFile);
    _endlessModeData = loadOrCreate(endlessFile);
    // On consoles, the Twitch run starts anew and its scores are empty, without a look at the
    // files.
    const bool canStream = !GameVersionManager::IsConsoleBuild();
    _twitchModeData = canStream ? loadOrCreate(twitchFile) : GameData::CreateNew();
    _multiplayerGameData = GameData::CreateNew();
    _endlessHighScores = loadOrCreateScores(endlessScoresFile);
    _twitchHighScores = canStream ? loadOrCreateScores(twitchScoresFile) : HighScoreList();
}

const GameData* GameDataManager::currentIfAny() const
{
    switch (GameFlowManager::Instance()->GetCurrentGameMode())
    {
    case GameMode::SingleLevelPlaytest:
        return &_singleLevelPlaytestData;
    case GameMode::Story:
        return &_storyModeData;
    case GameMode::Endless:
        return &_endlessModeData;
    case GameMode::Twitch:
        return &_twitchModeData;
    case GameMode::Challenge:
        // The only case that can return null, when no challenge has been loaded yet.
        return _currentChallengeData ? &*_currentChallengeData : nullptr;
    default:
        // Outside of a run, the temporary data lets callers read and change values as usual.
        return GameModeManager::IsMultiplayer() ? &_multiplayerGameData : &_tempTitleScreenData;
    }
}

const GameData& GameDataManager::current() const
{
    if (const GameData* data = currentIfAny())
        return *data;
    throw MissingReference("no challenge was chosen");
}

void GameDataManager::SetDirtyLater()
{
    current().SetDirtyLater();
    // Each call starts the pause again: after changes at 10.0 and 10.6 seconds, the write is due
    // at 11.6. Unscaled time does not depend on the speed of the game.
    _writeLaterAt = Time().UnscaledNow + pause;
}

void GameDataManager::SetTimeAttackTimeLeft(std::optional<int> seconds)
{
    // exchange returns the former value, so setting the same number of seconds again causes no
    // write.
    if (std::exchange(current().TimeAttackTimeLeft, seconds) != seconds)
        SetDirtyLater();
}

void GameDataManager::OnStarted()
{
    if (Window* window = App::Current().Find<Window>()) // a phone can end a suspended program without further notice
        window->Suspended.Add(this, &GameDataManager::saveAll);
}

void GameDataManager::OnFrame() { save(Time().UnscaledNow >= _writeLaterAt); }

void GameDataManager::save(bool withLater)
{
    DataRepository* store = DataRepository::Instance();
    if (!store)
        return;
    auto saveIfDirty = [&](GameData& data, const std::string& file)
    {
        // Changes marked for later are written early if something else has made the run dirty,
        // because a run is saved as a whole.
        if (!data.IsDirty() && !(withLater && data.IsDirtyLater()))
            return;
        // Clears the mark for later as well.
        data.SetDirty(false);
        store->Save(data, file);
    };
    saveIfDirty(_storyModeData, storyFile);
    saveIfDirty(_endlessModeData, endlessFile);
    saveIfDirty(_twitchModeData, twitchFile);
    // The data and the ID have to match, or one challenge would be written to the file of another.
    if (_currentChallengeData)
        saveIfDirty(*_currentChallengeData, challengeFile(_currentChallengeID));
}

// Levels.

std::string GameDataManager::GetCurrentLevelID() const
{
    // Works even if no challenge was chosen, where current() would throw.
    const GameData* data = currentIfAny();
    return data ? data->CurentLevelID.value_or("") : "";
}

void GameDataManager::MarkCurrentLevelAsWon()
{
    GameData& data = current();
    // A multiplayer match chooses its levels itself, so the run has no current level.
    const LevelManager& levels = *LevelManager::Instance();
    const std::string ofRun = GetCurrentLevelID(), levelID = ofRun.empty() ? levels.GetLastSpawnedLevelID() : ofRun;
    data.LevelIDsBeatenThisPlaythrough.push_back(levelID);
    const LevelDescription* level = levels.GetLevelWithID(levelID);
    // An entry is added even if the level is unknown, so that both lists get one entry for each
    // win and their positions correspond.
    data.LevelTemplatesBeatenThisPlaythrough.push_back(level ? level->TemplateName : "");
    SetDirty();
}

void GameDataManager::MarkLevelAsExcluded(const std::string& levelID)
{
    current().LevelIDsExcludedThisGame.push_back(levelID);
    SetDirty();
}

bool GameDataManager::IsLevelExcluded(const std::string& levelID) const
{
    return countOf(current().LevelIDsExcludedThisGame, levelID) > 0;
}

void GameDataManager::ClearLevelsWon()
{
    current().LevelIDsBeatenThisPlaythrough.clear();
    current().LevelTemplatesBeatenThisPlaythrough.clear();
    SetDirty();
}

int GameDataManager::GetNumberOfLevelsWon() const
{
    // Counts wins, not different levels: winning one level twice and another once gives 3.
    return static_cast<int>(current().LevelIDsBeatenThisPlaythrough.size());
}

int GameDataManager::GetNumberOfStoryLevelsWon() const
{
    // Reads the story's run whatever the current mode is.
    return static_cast<int>(_storyModeData.LevelIDsBeatenThisPlaythrough.size());
}

int GameDataManager::GetCurrentNumEndlessModeLevelsDefeated() const
{
    return static_cast<int>(_endlessModeData.LevelIDsBeatenThisPlaythrough.size());
}

int GameDataManager::GetNumTimesPlayedLevel(const std::string& levelID) const
{
    return countOf(current().LevelIDsBeatenThisPlaythrough, levelID);
}

int GameDataManager::GetNumTimesPlayedLevelTemplate(const std::string& templateName) const
{
    return countOf(current().LevelTemplatesBeatenThisPlaythrough, templateName);
}

// Upgrades, armour, humans.

void GameDataManager::SetUpgradeLevel(UpgradeType upgradeType, int level)
{
    current().PlayerUpgrades[upgradeType] = level;
    SetDirty();
}

void GameDataManager::ResetPlayerUpgrades()
{
    // The order matters. The armour of the old upgrades has to be cleared before new armour is
    // added, and AddArmorToPlayerIfHasUpgrade looks at the new upgrades.
    SetUpgradeDictironary(UpgradeManager::Instance()->CreateDefaultPlayerUpgrades());
    ClearPlayerArmorData();
    AddArmorToPlayerIfHasUpgrade();
}

void GameDataManager::SetAvailableSkillPoints(int skillPoints)
{
    set(&GameData::AvailableSkillPoints, skillPoints);
    // Sent after the change, so that listeners read the new value.
    DispatchEvent(GlobalEvents::AvailableSkillPointsChanged);
}

void GameDataManager::RemovePlayerArmorIfPresent(MechBodyPartType bodyPartType)
{
    std::vector<MechBodyPartType>& parts = GetPlayerArmorList();
    auto found = std::find(parts.begin(), parts.end(), bodyPartType);
    if (found == parts.end())
        return;
    parts.erase(found);
    SetDirty();
}

void GameDataManager::UpdatePlayerArmorData(const std::vector<ArmorPiece*>& armorPieces)
{
    std::vector<MechBodyPartType> parts;
    // Two pieces on the same part give one entry, so RemovePlayerArmorIfPresent needs to erase
    // only one.
    for (const ArmorPiece* piece : armorPieces)
        if (std::find(parts.begin(), parts.end(), piece->ShieldingBodyPart) == parts.end())
            parts.push_back(piece->ShieldingBodyPart);
    set(&GameData::PlayerArmorParts, parts);
}

void GameDataManager::AddArmorToPlayerIfHasUpgrade()
{
    if (current().PlayerUpgrades.contains(UpgradeType::Armor))
        ArmorManager::Instance()->AddArmorToPlayerData();
}

void GameDataManager::SetHumanFacts(const HumanFactSet& humanFacts)
{
    set(&GameData::HumanFacts, humanFacts);
    DispatchEvent(GlobalEvents::HumanFactsGenerated);
}

// Mind transfers.

void GameDataManager::SetNumConsciousnessTransfersLeft(int value)
{
    set(&GameData::NumConsciousnessTransfersLeft, value);
    DispatchEvent(GlobalEvents::ConsciousnessTransfersLeftChanged);
}

void GameDataManager::SaveMindTransferTypeSnapshot()
{
    // The snapshot is part of the run's saved fields, so it can still be restored after the game
    // was restarted. Restoring does not clear it.
    GameData& data = current();
    data.OldTransferredToEnemyType = data.TransferredToEnemyType;
    data.OldAllyTransferredToEnemyType = data.AllyTransferredToEnemyType;
    SetDirty();
}

void GameDataManager::RestoreMindTransferTypeSnapshot()
{
    GameData& data = current();
    data.TransferredToEnemyType = data.OldTransferredToEnemyType;
    data.AllyTransferredToEnemyType = data.OldAllyTransferredToEnemyType;
    SetDirty();
}

// New runs.

void GameDataManager::CreateSingleLevelTemporaryGameData()
{
    _singleLevelPlaytestData = GameData::CreateNew();
    // Gives one point for each level that a player would have beaten before reaching the tier: 10
    // points if the tier starts after 10 wins. There must be at least one playtest level, because
    // at(0) throws otherwise.
    _singleLevelPlaytestData.AvailableSkillPoints =
        EndlessModeManager::Instance()->GetNumLevelsToBeatToStartDifficultyTier(
            WorkshopLevelManager::Instance()->GetLevelsForPlaytest().at(0)->DifficultyTier);
}

void GameDataManager::EnsureChallengeDataHasFiles(const std::string& challengeID)
{
    // Loaded only to find out whether there is a file. The run in an existing file stays as it is.
    GameData data;
    if (!DataRepository::Instance()->TryLoad(challengeFile(challengeID), data))
        DataRepository::Instance()->Save(GameData::CreateNew(), challengeFile(challengeID));
    if (ChallengeManager::Instance()->IsChallengeEndless(challengeID))
        loadOrCreateScores(challengeScoresFile(challengeID));
}

void GameDataManager::IntializeChallengeData(const std::string& challengeID)
{
    saveAll(); // saves pending changes of the previous challenge
    _currentChallengeData = loadOrCreate(challengeFile(challengeID));
    _currentChallengeID = challengeID;
    TryResetNumTransfersToTransferChallengeStart();
    if (ChallengeManager::Instance()->IsCurrentChallengeEndless())
        _currentChallengeModeHighScores = loadOrCreateScores(challengeScoresFile(challengeID));
}

void GameDataManager::TryResetNumTransfersToTransferChallengeStart()
{
    // Only a challenge without a win gets the starting number. With a win in the list, a run is
    // being continued and keeps the number from its file.
    if (GameModeManager::ConsciousnessTransferToKillerEnabled() && _currentChallengeData &&
        _currentChallengeData->LevelIDsBeatenThisPlaythrough.empty())
        SetNumConsciousnessTransfersLeft(ChallengeManager::Instance()->GetNumStartMindTransfersForCurrentChallenge());
}

void GameDataManager::RepairAnyMissingFields()
{
    SettingsManager& settings = *SettingsManager::Instance();
    if (settings.HasMigratedFrom05())
        return;
    // Makes this a one-time step. It has to come after Initialize, which would replace the changed
    // runs with loaded ones.
    settings.SetMigratedFrom05();
    for (GameData* data : {&_storyModeData, &_endlessModeData, &_twitchModeData})
    {
        data->PlayerUpgrades[UpgradeType::SwordUnlock] = 1;
        data->SetDirty(true);
    }
}

// High scores.

GameDataManager::HighScores GameDataManager::highScores()
{
    if (GameModeManager::Is(GameMode::Endless))
        return {&_endlessHighScores, endlessScoresFile};
    if (GameModeManager::Is(GameMode::Twitch))
        return {&_twitchHighScores, twitchScoresFile};
    if (GameModeManager::UsesChallengesHighScores())
        return {&_currentChallengeModeHighScores, challengeScoresFile(_currentChallengeID)};
    // Other modes have no high scores. Callers recognise this by the null List.
    return {};
}

HighScoreList* GameDataManager::GetHighScores()
{
    HighScoreList* list = highScores().List;
    if (!list)
        TheLog().Error("Unsupported game mode!");
    return list;
}

std::shared_ptr<HighScoreData> GameDataManager::SaveCurrentEndlessOrTwitchDataAsHighScore()
{
    // The score is one more than the number of wins, so 7 wins give 8.
    auto score = std::make_shared<HighScoreData>(HighScoreData{GetNumberOfLevelsWon() + 1, GetHumanFacts()});
    if (const HighScores scores = highScores(); scores.List)
    {
        scores.List->push_back(score);
        // The new score is last before the sort, and a stable sort leaves it behind older ones
        // that compare as equal.
        std::stable_sort(scores.List->begin(), scores.List->end(),
                         [](const auto& a, const auto& b)
                         { return HighScoreData::CompareByHighScoreDesc(*a, *b) < 0; });
        DataRepository::Instance()->Save(*scores.List, scores.File);
    }
    // The entry is shared with the list, so changes that the caller makes to it reach the file
    // through SaveHighScoreDataWithoutModifyingIt. In a mode without high scores, it is returned
    // but not stored.
    return score;
}

void GameDataManager::SaveHighScoreDataWithoutModifyingIt()
{
    if (const HighScores scores = highScores(); scores.List)
        DataRepository::Instance()->Save(*scores.List, scores.File);
}

} // namespace tarnwick
