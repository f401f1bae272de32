/*
 * Turns the tab-separated level lists into LevelDescription objects and answers lookups in the
 * list that the current game mode uses. Read fetches the text of each list and passes it to Parse,
 * which hands it line by line to readLevelLine; then Read removes the levels that a mode must not
 * offer. OfMode and Find rely on Read having filled the lists, and ask GameModeManager on each
 * call which one applies. The lists hold shared pointers, so a level that is in two lists is one
 * object, and a change made through one list shows in the other.
 */
#include "flow/levels/LevelLists.h"
#include "core/foundation/GameVersionManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"

namespace tarnwick
{

namespace
{
// Throws if the cell is not a name of the enum. The message holds only the cell and the type,
// because Parse adds the list's name and the line number.
template <class E>
E namedInCell(const std::string& cell)
{
    E value{};
    if (!EnumValue(cell, value))
        throw std::runtime_error(Format("'{0}' is not a value of {1}", cell, detail::ClassName<E>()));
    return value;
}

int numberInCell(const std::string& cell)
{
    if (const std::optional<int> number = ToInt(cell))
        return *number;
    throw std::runtime_error(Format("'{0}' is not a whole number", cell));
}

// Applies one line to the list. A line with an id appends a level, and the other cells then fill
// in the last level. Enemies and tags are appended, while the other cells overwrite a value only
// if they are not empty. For example, a full line followed by one with only an enemy type and a
// count gives one level with two entries in EnemyCounts.
void readLevelLine(const std::string& line, LevelList& levels)
{
    enum Cell
    {
        Id,
        Tier,
        Template,
        Enemy,
        Count,
        Trigger,
        Tags,
        ChapterStart,
        Difficulty,
        Cells
    };
    std::vector<std::string> cells = Split(line, '\t');
    if (cells.size() <= Tags)
        throw std::runtime_error("a line needs at least 7 cells");
    // Adds empty cells for the two optional columns, so that each index of the enum exists below.
    // Cells after the ninth are dropped.
    cells.resize(Cells);
    for (std::string& cell : cells)
        cell = Trim(cell);

    // The difficulty index -1 means that the list prescribes none. LevelSpawner then chooses one
    // itself.
    if (!cells[Id].empty())
        levels.push_back(std::make_shared<LevelDescription>(
            LevelDescription{.LevelID = cells[Id], .LevelEditorDifficultyIndex = -1}));
    // A line without an id that comes before the first level has no level to belong to, so it is
    // skipped.
    if (levels.empty())
        return;
    LevelDescription& level = *levels.back();
    if (!cells[Tier].empty())
        level.DifficultyTier = namedInCell<DifficultyTier>(cells[Tier]);
    if (!cells[Template].empty())
        level.TemplateName = cells[Template];
    if (!cells[Enemy].empty())
        level.EnemyCounts.push_back({namedInCell<EnemyType>(cells[Enemy]), numberInCell(cells[Count])});
    if (!cells[Trigger].empty())
        level.ProgressTrigger = namedInCell<MetagameProgress>(cells[Trigger]);
    if (!cells[Tags].empty())
        for (const std::string& tag : Split(cells[Tags], ','))
            level.LevelTags.push_back(namedInCell<LevelTags>(Trim(tag)));
    if (!cells[ChapterStart].empty())
        level.FirstLevelIfProgressReached = namedInCell<MetagameProgress>(cells[ChapterStart]);
    if (!cells[Difficulty].empty())
        level.LevelEditorDifficultyIndex = numberInCell(cells[Difficulty]);
}

LevelList parseLevelSpreadSheet(const std::string& levelResourceName)
{
    // A mode may go without a list: an empty name gives no levels, while a name without a resource
    // is an error.
    if (levelResourceName.empty())
        return {};
    const std::optional<std::string> text = App::Current().Resources.Text(levelResourceName);
    if (!text)
        throw std::runtime_error("There is no level list " + levelResourceName);
    return LevelLists::Parse(*text, levelResourceName);
}

std::shared_ptr<LevelDescription> firstWithID(const LevelList& levels, const std::string& levelID)
{
    // If an id occurs twice, the level nearer to the top of the list wins.
    const auto found = std::ranges::find(levels, levelID, &LevelDescription::LevelID);
    return found == levels.end() ? nullptr : *found;
}
} // namespace

LevelList LevelLists::Parse(std::string_view text, const std::string& name)
{
    LevelList levels;
    // The pair must be replaced before the single "\r". Otherwise each Windows line end would
    // become two line breaks, and the line numbers in error messages would be too high.
    const std::vector<std::string> lines = Split(Replace(Replace(text, "\r\n", "\n"), "\r", "\n"), '\n');
    for (size_t i = 1; i < lines.size(); ++i)
        try
        {
            if (!Trim(lines[i]).empty())
                readLevelLine(lines[i], levels);
        }
        catch (const std::runtime_error& error)
        {
            throw std::runtime_error(Format("{0}:{1}: {2}", name, static_cast<int>(i) + 1, error.what()));
        }
    return levels;
}

LevelList LevelLists::FilterChallengeLevels(const LevelList& challengeLevels, const std::string& challengeID)
{
    LevelList levels = challengeLevels;
    std::erase_if(levels, [wanted = LowerCase(challengeID)](const auto& level)
                  { return LowerCase(level->LevelID).find(wanted) == std::string::npos; });
    return levels;
}

void LevelLists::Read(const LevelManager& paths)
{
    _storyModeLevels = parseLevelSpreadSheet(paths.PathUnderAssets);
    if (!GameVersionManager::IsDemoVersion())
        std::erase_if(_storyModeLevels, [](const auto& level) { return level->LevelID.ends_with(DemoEnding); });
    // The text is parsed once for both lists. Erasing from the Twitch list removes only its
    // pointers, so the endless list stays whole.
    _twitchLevels = _endlessLevels = parseLevelSpreadSheet(paths.EndlessPathUnderAssets);
    std::erase_if(_twitchLevels, [](const auto& level) { return level->HasTag(LevelTags::NoTwitch); });
    _multiplayer1v1Levels = parseLevelSpreadSheet(paths.Multiplayer1v1PathUnderAssets);
    _battleRoyaleLevels = parseLevelSpreadSheet(paths.BattleRoyalePathUnderAssets);
    const LevelList ofAllChallenges = parseLevelSpreadSheet(paths.ChallengePathUnderAssets);
    // A challenge that plays the endless levels gets no entry, so OfMode throws if it is asked for
    // that challenge's custom levels.
    for (const ChallengeDefinition& challenge : ChallengeManager::Instance()->Challenges)
        if (!challenge.UseEndlessLevels)
            _challengeLevels[challenge.ChallengeID] = FilterChallengeLevels(ofAllChallenges, challenge.ChallengeID);
}

// The first test that holds decides, so the order matters if several hold. The result refers to a
// stored list, whose contents change with the next Read.
const LevelList& LevelLists::OfMode() const
{
    using Mode = GameModeManager;
    if (Mode::UsesChallengeModeCustomLevels())
    {
        // A co-op challenge shares the levels of the single-player one.
        const std::string challengeID = Replace(ChallengeManager::Instance()->GetCurrentChallengeID(), "Coop", "");
        const auto levels = _challengeLevels.find(challengeID);
        if (levels == _challengeLevels.end())
            throw std::logic_error("No levels defined for challenge: " + challengeID);
        return levels->second;
    }
    if (Mode::UsesStoryModeLevels())
        return _storyModeLevels;
    if (Mode::UsesEndlessLevelEditorPlaytestLevel())
        return WorkshopLevelManager::Instance()->GetLevelsForPlaytest();
    if (Mode::UsesEndlessModeLevels())
        return _endlessLevels;
    if (Mode::UsesTwitchModeLevels())
        return _twitchLevels;
    if (Mode::UsesWorkshopChallengeLevels())
        return WorkshopChallengeManager::Instance()->GetWorkshopChallengeLevels();
    if (Mode::UsesMultiplayer1v1Levels())
        return _multiplayer1v1Levels;
    if (Mode::UsesBattleRoyaleLevels())
        return _battleRoyaleLevels;
    // Static, because the function returns a reference that must stay valid after the call.
    static const LevelList none;
    if (Mode::IsInLevelEditor())
        return none;
    throw std::logic_error("getLevelDescriptions does not support game mode " +
                           EnumName(GameFlowManager::Instance()->GetCurrentGameMode()));
}

std::shared_ptr<LevelDescription> LevelLists::Find(const std::string& levelID,
                                                   const std::string& lastSpawnedLevelID) const
{
    if (levelID.empty())
        return nullptr;
    if (auto level = firstWithID(levelID == CoopWaitingRoomID ? _endlessLevels : OfMode(), levelID))
        return level;
    // Checking the last spawned level as well keeps players' levels findable in a mode that does
    // not normally use them. The list includes unsubscribed levels, so a level can still be found
    // after the player has unsubscribed from it.
    if (!GameModeManager::UsesWorkshopLevelsInEndlessMode() && !lastSpawnedLevelID.starts_with("workshop-"))
        return nullptr;
    return firstWithID(WorkshopLevelManager::Instance()->GetAllWorkShopEndlessLevelsIncludingUnsubscribed(), levelID);
}

} // namespace tarnwick
