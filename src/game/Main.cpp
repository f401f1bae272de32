#include "core/foundation/GameVersionManager.h"
#include "engine/base/Files.h"
#include "engine/base/FolderLock.h"
#include "engine/input/Input.h"
#include "engine/input/Window.h"
#include "engine/keyring/Keyring.h"
#include "game/Game.h"
#include "game/Options.h"
#include <cstdio>
#include <cstdlib>

using namespace tarnwick;

namespace
{
/// A game that was just closed may still be ending.
constexpr std::chrono::seconds longestEnd(5);

std::string alreadyRuns(const std::string& process)
{
    // A game that hangs ignores the signals that kill sends without "-9".
    return "it is already running with the same saves.\n\nIf its window is missing or does not respond, end it with "
           "this command: " +
           (process.empty() ? "pkill -9 -x tarnwick" : "kill -9 " + process) +
           "\n\nA second player can start the game with other saves: ./play --saves FOLDER";
}

/// Runs the game until the player quits. Returns why it could not start, or an empty text.
std::string play(AppSettings settings)
{
    // Each of two games would overwrite what the other one saves.
    const FolderLock saves(settings.Saves, longestEnd);
    if (saves.IsTaken())
    {
        const std::string reason = alreadyRuns(saves.Holder());
        std::fprintf(stderr, "The game cannot start: %s\n", reason.c_str());
        return reason;
    }
    App app(std::move(settings));
    GameVersionManager::SetFlavour(app, BuildFlavour::TARNWICK_FLAVOUR);
    const std::string whyNoPicture =
        AddEngine(app, {.Window = true, .Sound = true, .Mobile = app.Settings.Arguments.contains("gles2")});
    if (!whyNoPicture.empty())
        return whyNoPicture;
    app.Get<Keyring>().Open(KeyringName(app.Settings.Saves));
    AddGame(app);
    app.Get<Input>().MouseIsFinger = app.Settings.Arguments.contains("touch");
    auto scene = app.Settings.Arguments.find("scene");
    if (scene == app.Settings.Arguments.end())
        app.World.LoadScene(0);
    else
        app.World.LoadScene(scene->second);
    app.Frame(0);
    if (app.World.SceneName().empty())
        return "its first scene is missing or broken"; // the log contains the details
    RunLoop(app);
    return {};
}
} // namespace

int main(int count, char** values)
{
    AppSettings settings;
    settings.CommandLine.assign(values + 1, values + count);
    try
    {
        settings.Arguments = ReadOptions(settings.CommandLine);
    }
    catch (const std::invalid_argument& error)
    {
        std::fprintf(stderr, "%s\n\n%s", error.what(), Usage().c_str());
        return 2;
    }
    if (settings.Arguments.contains("help"))
    {
        std::fputs(Usage().c_str(), stdout);
        return 0;
    }
    settings.Data = DataFolders();
    auto saves = settings.Arguments.find("saves");
    settings.Saves = saves == settings.Arguments.end() ? Folders::Of("tarnwick", {}).PlayerData : saves->second;
    const std::string failure = play(std::move(settings));
    if (!failure.empty()) // players who did not start the game in a terminal cannot see the log
        ShowMessage("Tarnwick cannot start", "The game cannot start: " + failure);
    // Ends without the libraries' own clean-up. It would crash while a thread still waits for a sound server that
    // hangs.
    std::fflush(nullptr);
    std::_Exit(failure.empty() ? 0 : 1);
}
