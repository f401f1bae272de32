#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "game/Game.h"

using namespace tarnwick;

int main(int count, char** values)
{
    AppSettings settings;
    settings.CommandLine.assign(values + 1, values + count);
    for (int i = 1; i < count; ++i)
    {
        std::string name = values[i];
        if (name.starts_with("--"))
            settings.Arguments[name.substr(2)] =
                i + 1 < count && std::string_view(values[i + 1]).substr(0, 2) != "--" ? values[++i] : "";
    }
    settings.Data = DataFolders();
    auto saves = settings.Arguments.find("saves");
    settings.Saves = saves == settings.Arguments.end() ? Folders::Of("tarnwick", {}).PlayerData : saves->second;
    App app(std::move(settings));
    AddEngine(app, {.Window = true, .Sound = true, .Mobile = app.Settings.Arguments.contains("gles2")});
    AddGame(app);
    app.Get<Input>().MouseIsFinger = app.Settings.Arguments.contains("touch");
    auto scene = app.Settings.Arguments.find("scene");
    if (scene == app.Settings.Arguments.end())
        app.World.LoadScene(0);
    else
        app.World.LoadScene(scene->second);
    app.Frame(0);
    if (app.World.SceneName().empty())
        return 1; // the log has told why
    RunLoop(app);
}
