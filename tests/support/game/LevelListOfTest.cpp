/*
 * Writes a level list into a data folder among the saves, puts that folder ahead of the other
 * resource folders, and makes the level manager read the list for every mode.
 */
#include "tests/support/game/LevelListOfTest.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "flow/LevelManager.h"

namespace tarnwick
{

void UseLevelList(const std::vector<std::string>& lines)
{
    App& app = App::Current();
    const std::filesystem::path folder = app.Settings.Saves + "/data";
    std::string text = "Heading\n";
    // Bars become tabs, so "A||Empty" gives the cells A, blank and Empty. The six extra tabs
    // supply the cells that a line omits at its end.
    for (const std::string& line : lines)
        text += Replace(line, "|", "\t") + "\t\t\t\t\t\t\n";
    Files::CreateFolder(folder / "flow/lists");
    Files::WriteText(folder / "flow/lists/Endless.txt", text); // the next scene reads it, too
    // Later calls find the folder already in front and do not insert it twice.
    if (std::vector<std::filesystem::path>& folders = app.Resources.Folders; folders.front() != folder)
        folders.insert(folders.begin(), folder);
    LevelManager& levels = *LevelManager::Instance();
    levels.PathUnderAssets = levels.EndlessPathUnderAssets = levels.ChallengePathUnderAssets =
        levels.Multiplayer1v1PathUnderAssets = levels.BattleRoyalePathUnderAssets = "flow/lists/Endless";
    levels.Initialize();
}

void SpawnEmptyLevel(const std::string& levelID, LevelTags tag)
{
    // For the ID "L1", the tag's name ends up in the seventh cell.
    UseLevelList({levelID + "||Empty||||" + EnumName(tag)});
    LevelManager::Instance()->SpawnCurrentLevel(false, levelID).Advance();
}

} // namespace tarnwick
