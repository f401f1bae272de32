/*
 * Command-line tool that bakes levels and library lists, takes pictures and prints what can be
 * placed. The first word and the number of words choose the command in main. Commands that need
 * the templates run their work through inGame, which sets up an App and passes in a freshly loaded
 * library. The exit code is 0 for success, 1 for a failure or reported mistakes, and 2 if the
 * words fit no command.
 */
#include "ai/LevelEnemySpawner.h"
#include "engine/app/Engine.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "game/Game.h"
#include "level/objects/RaptorRider.h"
#include "robot/character/FirstPersonMover.h"
#include "tools/levels/Bake.h"
#include "tools/levels/LibraryPictures.h"
#include "tools/levels/Pictures.h"
#include <cstdio>

using namespace tarnwick;

namespace
{
// Leaves a file with the same text untouched, so its modification time changes only when its
// content does.
void writeIfChanged(const std::string& file, const std::string& text)
{
    if (!Files::FileExists(file) || Files::ReadText(file) != text)
        Files::WriteText(file, text);
}

// Goes through the things that spawn enemies and keeps those whose robot can ride others. The
// display name comes from the spawner's entry, the character type from the robot itself. Spawners
// without an enemy template are passed over.
std::vector<RaptorRider> ridersIn(const RecipeLibrary& library)
{
    std::vector<RaptorRider> riders;
    for (const std::string& name : library.Names())
    {
        const Placeable& thing = *library.Find(name);
        const LevelEnemySpawner* spawner = thing.Template->Find<LevelEnemySpawner>();
        if (!spawner || !spawner->EnemyTemplate)
            continue;
        const FirstPersonMover* robot = spawner->EnemyTemplate->Find<FirstPersonMover>();
        if (robot && robot->CanRideOthers())
            riders.push_back({thing.Entry->DisplayName, robot->CharacterType});
    }
    return riders;
}

/// Bakes everything, so that one run reports the first mistake of every mesh and recipe.
int bakeAll(const RecipeLibrary& library, const std::string& data, const std::string& baked)
{
    writeIfChanged(baked + "/" + LevelObjectsLibraryManager::ManifestPath + ".txt",
                   WriteRecord(App::Current().Types, library.Entries()));
    writeIfChanged(baked + "/" + RaptorRider::ListPath + ".txt",
                   WriteRecord(App::Current().Types, ridersIn(library), RecordStyle::Plain));
    const std::string recipes = data + "/levels",
                      levels = baked + "/" + std::string(LevelEditorLevelData::BuiltInFolder);
    // For `data/levels/arena/One.level` and the folder `data/levels` this gives `arena/One`.
    // Recipe and baked level share that name, which lets the clean-up at the end find the recipe
    // of a baked file.
    const auto nameOf = [](const std::string& file, const std::string& folder)
    { return std::filesystem::path(file).lexically_relative(folder).replace_extension().string(); };
    int mistakes = 0;
    for (const std::string& file : Files::ListTree(data, "*.mesh"))
    {
        const std::string name = nameOf(file, data);
        const std::shared_ptr<Mesh> mesh = App::Current().Resources.Load<Mesh>(name);
        // Reports at most one place per mesh, so a mesh with several such planes may need several
        // runs.
        if (const std::optional<Vector3> place = mesh ? SharedPlaneIn(*mesh) : std::nullopt)
        {
            std::fprintf(
                stderr,
                "error: data/%s.mesh flickers at %.2f %.2f %.2f: two shapes are in the same plane; move one by 0.02\n",
                name.c_str(), place->X, place->Y, place->Z);
            ++mistakes;
        }
    }
    // The try is inside the loop, so a mistake in one recipe does not keep the others from being
    // baked. Only DataError is handled here; other exceptions end the whole run in main.
    for (const std::string& file : Files::ListTree(recipes, "*.level"))
        try
        {
            const std::string name = nameOf(file, recipes);
            // Nothing is put between `levels` and the name, so BuiltInFolder has to end with a
            // slash.
            writeIfChanged(levels + name + ".json", BakeLevel(Files::ReadText(file), name, library).ToJson());
        }
        catch (const DataError& error)
        {
            std::fprintf(stderr, "error: data/%s (in %s)\n", error.what(), nameOf(file, recipes).c_str());
            ++mistakes;
        }
    // Deletes baked levels whose recipe no longer exists. A recipe with a mistake still exists, so
    // its last good level stays.
    for (const std::string& file : Files::ListTree(levels, "*.json"))
        if (!Files::FileExists(recipes + "/" + nameOf(file, levels) + ".level"))
            Files::Delete(file);
    // The comparison turns the count into an exit code: three mistakes give 1, none gives 0.
    return mistakes > 0;
}

int list(const RecipeLibrary& library, const std::string& name)
{
    if (name.empty())
    {
        std::string folder;
        for (const auto& entry : library.Entries())
        {
            // The exchange stores the new folder and returns the previous one, so a heading is
            // printed only when the folder changes from one entry to the next.
            if (std::exchange(folder, entry->GetParentFolderPath()) != folder)
                std::printf("\n%s:", folder.c_str());
            // Cuts off the folder and its slash: for `Props/Crate`, 5 + 1 characters go and
            // `Crate` is left.
            std::printf(" %s", entry->PathUnderResources.substr(folder.size() + 1).c_str());
        }
        std::puts("");
        return 0;
    }
    const Placeable* thing = library.Find(name);
    if (!thing)
        throw std::runtime_error("there is no '" + name + "'" + Suggestion(name, library.Names()));
    // The box is measured before the template's own scale, which is applied here. A box 2 wide on
    // a template scaled by 3 is listed as 6.
    const Vector3 size = Scale(thing->Box().Size(), thing->Template->LocalScale());
    std::printf("%s size %g %g %g\n", name.c_str(), size.X, size.Y, size.Z);
    for (const auto& value : thing->Values())
    {
        std::vector<std::string> captions;
        for (const DropdownOptionData& option : OptionsOf(*value))
            captions.push_back(option.Text);
        if (!value->IsHiddenField)
            std::printf("    %-44s %s\n", (value->FieldName + "=" + TextOf(*value)).c_str(),
                        Join(captions, ", ").c_str());
    }
    if (const std::vector<std::string> calls = thing->Calls(); !calls.empty())
        std::printf("animations can call %s\n", Join(calls, ", ").c_str());
    return 0;
}

/// Runs `work` in an App that has the game's types and data, but no level.
template <class Work>
auto inGame(std::vector<std::filesystem::path> data, Work work)
{
    AppSettings settings;
    settings.Data = std::move(data);
    settings.IsEditing = settings.IsQuiet = true;
    App app(std::move(settings));
    // Has to come before the library is made, because RecipeLibrary finds its data through
    // App::Current().
    App::Entered here(app);
    AddEngine(app);
    AddGame(app);
    // Drop-down lists get skies, skins and looks from these. No frame runs, so nothing in them starts.
    for (const char* managers : {"level/Levels", "robots/PlayerCameraManager"})
        app.World.Instantiate(*Found(app.Resources.Template(managers)));
    // The library and the App are destroyed on return, so the result of `work` must not point into
    // either.
    return work(RecipeLibrary());
}
} // namespace

// The try covers the whole body, so an exception from any command ends as one message and exit
// code 1.
int main(int count, char** values)
try
{
    const std::vector<std::string> words(values + 1, values + count);
    const std::string command = words.empty() ? "" : words[0];
    // A difficulty that cannot be read as a number counts as 0.
    if (command == "pictures" && words.size() == 4)
        return LeavePictureOfLevel(words[1], ToInt(words[2]).value_or(0), words[3]) ? 0 : 1;
    // The recipe is baked first, as an argument. The App used for that is gone by the time the
    // picture is taken.
    if (command == "photograph" && words.size() == 3)
        return LeavePictureOfScene(inGame(DataFolders(), [&](const RecipeLibrary& library)
                                          { return BakeLevel(Files::ReadText(words[1]), "Scene", library).ToJson(); }),
                                   words[2])
                   ? 0
                   : 1;
    // DATA has to come before BAKED, since the library takes its templates from the first folder
    // only.
    if (command == "bake" && words.size() == 3)
        return inGame({words[1], words[2]},
                      [&](const RecipeLibrary& library) { return bakeAll(library, words[1], words[2]); });
    if (command == "library" && words.size() == 3)
        return BakeLibraryPictures(words[1], words[2]) ? 0 : 1;
    if (command == "list" && words.size() <= 2)
        return inGame(DataFolders(),
                      [&](const RecipeLibrary& library) { return list(library, words.size() == 2 ? words[1] : ""); });
    std::puts(
        "bake_levels bake DATA BAKED                  bakes the library's lists, and all levels from their recipes\n"
        "bake_levels library DATA BAKED               takes a picture of each thing that can be placed\n"
        "bake_levels list [THING]                     lists the things that can be placed, or the fields of one thing\n"
        "bake_levels pictures LEVEL DIFFICULTY FILE   shows a baked level from six sides; needs a screen\n"
        "bake_levels photograph RECIPE FILE           shows the view of its LevelPreviewCamera; needs a screen");
    return 2;
}
catch (const std::exception& error)
{
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
}
