#include "core/foundation/GameVersionManager.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/keyring/Keyring.h"
#include "engine/render/Renderer.h"
#include "game/Game.h"
#include "game/Options.h"
#include <cstdio>

using namespace tarnwick;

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
    App app(std::move(settings));
    GameVersionManager::SetFlavour(app, BuildFlavour::TARNWICK_FLAVOUR);
    AddEngine(app, {.Window = true, .Sound = true, .Mobile = app.Settings.Arguments.contains("gles2")});
    if (!app.Find<Renderer>())
        return 1; // the log contains the reason
    app.Get<Keyring>().Open("Tarnwick");
    AddGame(app);
    app.Get<Input>().MouseIsFinger = app.Settings.Arguments.contains("touch");
    auto scene = app.Settings.Arguments.find("scene");
    if (scene == app.Settings.Arguments.end())
        app.World.LoadScene(0);
    else
        app.World.LoadScene(scene->second);
    app.Frame(0);
    if (app.World.SceneName().empty())
        return 1; // the log contains the reason
    RunLoop(app);
}
