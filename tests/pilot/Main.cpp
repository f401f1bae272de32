#include "core/localization/LocalizationManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/render/Renderer.h"
#include "game/Game.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/pilot/PilotEars.h"
#include "tests/support/game/pilot/PilotEditor.h"
#include "tests/support/game/pilot/PilotFlashes.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "tests/support/game/pilot/PilotStory.h"
#include <iostream>
#include <sys/resource.h>

using namespace tarnwick;

namespace
{
const std::map<std::string, void (*)(Pilot&)> modes = {
    {"endless", FlyEndless}, {"challenge", FlyChallenge}, {"story", FlyStory},
    {"editor", FlyEditor},   {"duel", FlyDuel},           {"last-bot-standing", FlyLastBotStanding},
    {"coop", FlyCoop},       {"twitch", FlyTwitch},       {"menus", FlyMenus}};
constexpr std::string_view match = ":HOST:PORT|:BACKEND";
const std::map<std::string, std::string_view> kinds = {
    {"challenge", ":ID"}, {"story", "[:CHAPTER]"}, {"duel", match}, {"last-bot-standing", match}, {"coop", match}};

const std::map<std::string, WeaponType> weapons = {
    {"bow", WeaponType::Bow}, {"hammer", WeaponType::Hammer}, {"spear", WeaponType::Spear}};

const std::map<std::string_view, bool PilotOrders::*> flags = {
    {"--unhurt", &PilotOrders::Unhurt},        {"--still", &PilotOrders::Still},
    {"--stray", &PilotOrders::Strays},         {"--returns", &PilotOrders::Returns},
    {"--faults", &PilotOrders::OnlyFaults},    {"--flashes", &PilotOrders::Flashes},
    {"--hiccups", &PilotOrders::Hiccups},      {"--touch", &PilotOrders::Touches},
    {"--next", &PilotOrders::EndsAtCheckpoint}};

std::optional<PilotOrders> readOrders(std::span<char*> words)
{
    PilotOrders orders;
    for (size_t i = 0; i < words.size(); ++i)
    {
        const std::string_view option = words[i];
        if (const auto flag = flags.find(option); flag != flags.end())
        {
            orders.*flag->second = true;
            continue;
        }
        if (++i == words.size())
            return {};
        const std::optional<int> number = ToInt(words[i]);
        if (option == "--weapon" && weapons.contains(words[i]))
            orders.Weapon = weapons.at(words[i]);
        else if (option == "--tier" && EnumValue(words[i], orders.Tier))
            continue;
        else if (option == "--difficulty" && EnumValue(words[i], orders.Difficulty))
            continue;
        else if (option == "--arena")
            orders.Arena = words[i];
        else if (option == "--section")
            orders.Section = words[i];
        else if (option == "--saves")
            orders.Saves = words[i];
        else if (option == "--friends")
            orders.Friends = words[i];
        else if (option == "--pictures")
            orders.Pictures = words[i];
        else if (option == "--sound")
            orders.Sound = words[i];
        else if (option == "--language")
            orders.Language = words[i];
        else if (option == "--every" && number > 0)
            orders.FramesBetweenPictures = *number;
        else if (option == "--frames" && number > 0)
            orders.FramesASecond = *number;
        else if (option == "--seed" && number >= 0)
            orders.Seed = static_cast<uint64_t>(*number);
        else if (option == "--levels" && number > 0)
            orders.Levels = *number;
        else if (option == "--minutes" && number > 0)
            orders.Minutes = *number;
        else
            return {};
    }
    return orders;
}

int explain()
{
    std::cerr << "Usage: pilot MODE [OPTION …]\n`scripts/pilot --help` lists the options. These are the modes:";
    for (const auto& [name, mode] : modes)
        std::cerr << " " << name << (kinds.contains(name) ? kinds.at(name) : std::string_view());
    std::cerr << "\n";
    return 2;
}
} // namespace

int main(int count, char** words)
{
    const std::string what = count > 1 ? words[1] : "";
    const auto mode = modes.find(what.substr(0, what.find(':')));
    if (mode == modes.end())
        return explain();
    std::optional<PilotOrders> orders = readOrders({words + 2, words + count});
    if (!orders)
        return explain();
    orders->Which = what.substr(std::min(mode->first.size() + 1, what.size()));
    orders->InRealTime = kinds.contains(mode->first) && kinds.at(mode->first) == match;
    orders->Tell = [](const std::string& line) { std::cout << line << std::endl; };

    const bool wantsPictures = !orders->Pictures.empty() || orders->Flashes;
    // Each frame is drawn to find flashes. A small window is enough for that.
    const int width = orders->Flashes ? 640 : 1280;
    TestApp game({.Window = wantsPictures && HasVirtualScreen(), .Width = width, .Height = width * 9 / 16});
    setenv("XDG_CACHE_HOME", game.Settings.Saves.c_str(), 1); // stores exported files with its saves
    if (wantsPictures && !game.Find<Renderer>())
    {
        std::cerr << "Cannot start a virtual screen.\n";
        return 1;
    }
    if (orders->HasBackend())
        game.Preferences.Set("online.backend", orders->Which);
    Pilot pilot(game, *orders);
    AddGame(game);
    const PilotEars* ears = orders->Sound.empty() ? nullptr : &game.Add<PilotEars>(orders->Sound);
    const PilotFlashes* flashes = orders->Flashes ? &game.Add<PilotFlashes>(orders->Pictures) : nullptr;
    try
    {
        if (orders->Tier != DifficultyTier::None)
            SaveRunToGoOnWith(game, *orders);
        if (std::filesystem::is_directory(orders->Section))
            Files::Copy(orders->Section, game.Settings.Saves);
        else if (mode->second == FlyStory)
            SaveStoryToGoOnWith(game, *orders);
        else
            SaveFinishedStory(game);
    }
    catch (const Pilot::GaveUp& reason)
    {
        std::cerr << reason.what() << "\n";
        return 2;
    }
    game.World.LoadScene("Gameplay");
    if (!orders->Language.empty())
    {
        game.RunUntil([]
                      { return LocalizationManager::Instance() && LocalizationManager::Instance()->IsInitialized(); });
        LocalizationManager::Instance()->SetCurrentLanguage(orders->Language);
    }
    pilot.Fly(mode->second);
    if (!orders->Saves.empty())
    {
        game.FlushSaves();
        const std::string end = orders->Saves + "/end";
        Files::CreateFolder(end);
        std::filesystem::copy(game.Settings.Saves, end,
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
    }
    for (const std::string& line : ears ? ears->Report() : std::vector<std::string>())
        std::cout << line << "\n";
    for (const std::string& line : pilot.Eyes.Report())
        std::cout << line << "\n";
    if (flashes)
    {
        std::cout << flashes->Report() << "\n";
        std::ranges::copy(flashes->Found(), std::back_inserter(pilot.Errors));
    }
    if (!orders->InRealTime && !orders->Strays) // whoever strays also stares at walls
        std::ranges::copy(pilot.Eyes.Complaints(), std::back_inserter(pilot.Errors));
    for (const std::string& error : pilot.Errors)
        std::cerr << error << "\n";
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    std::cout << Format("Played for {0} s, using at most {1} MB of memory. ", static_cast<int>(game.Time.UnscaledNow),
                        usage.ru_maxrss / 1024)
              << pilot.LongestFrame() << "\n"
              << pilot.Summary() << std::endl;
    return pilot.Errors.empty() ? 0 : 1;
}
