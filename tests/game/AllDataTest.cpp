/*
 * Loads the game's data from disk and fails if anything is missing, unknown or changed by loading.
 * The helpers list the files and collect the recipes of the guide; the tests then load, bake and
 * run them on a LevelStage. Errors gather in the game and are taken out after each step, so that a
 * failure names the file that caused it.
 */
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/AnimatorController.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/session/Session.h"
#include "engine/ui/Sprite.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "net/schema/EntityTemplateTable.h"
#include "tools/levels/Bake.h"
#include "tools/levels/LevelStage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Returns the paths, without extension, of all such files that were written by hand.
std::vector<std::string> writtenFiles(const std::string& folder, const std::string& ending)
{
    const std::filesystem::path root = DataFolders().front() / folder;
    std::vector<std::string> paths;
    // The file props/Box.mesh below the root becomes props/Box, which is the form that the
    // resource loader takes.
    for (const std::string& file : Files::ListTree(root.string(), "*" + ending))
        paths.push_back(std::filesystem::path(file).lexically_relative(root).replace_extension().string());
    return paths;
}

void expectNoErrors(TestApp& game, const std::string& of)
{
    // Leaves the list empty, so that the next check reports nothing but its own errors.
    EXPECT_EQ(std::exchange(game.Errors, {}), std::vector<std::string>()) << of;
}

/// Returns the recipes in docs/levels.md that are complete: those that define something or animate it.
std::vector<std::string> recipesOfTheGuide()
{
    // Starts with one empty recipe, so that back() is valid from the first line on.
    std::vector<std::string> recipes(1);
    // Lines indented by four spaces belong to a recipe and lose that indent. A blank line is kept
    // if a recipe has begun, and any other line ends it. The limit on the cut matters for blank
    // lines, since substr throws when it starts beyond the end.
    for (const std::string& line : Split(Files::ReadText("docs/levels.md"), '\n'))
        if (line.starts_with("    ") || (line.empty() && !recipes.back().empty()))
            recipes.back() += line.substr(std::min<size_t>(line.size(), 4)) + "\n";
        else if (!recipes.back().empty())
            recipes.emplace_back();
    // The newline in the search makes the words count only at the start of a line. This also drops
    // the empty recipe that may be left at the end.
    std::erase_if(recipes, [](const std::string& recipe)
                  { return recipe.find("\ndefine") == recipe.npos && recipe.find("\nanimate") == recipe.npos; });
    return recipes;
}

template <class T>
void loadAll(TestApp& game, const std::string& ending)
{
    for (const std::string& path : writtenFiles("", ending))
    {
        EXPECT_TRUE(game.Resources.Load<T>(path)) << path;
        expectNoErrors(game, path);
    }
}
} // namespace

TEST(AllData, EveryEntityOfTheTableCanBeMade)
{
    LevelStage game;
    for (const EnumEntry& entry : EnumEntries<EntityTemplateTable::Ids>())
    {
        const Entity* entity = game.Resources.Template<Entity>("entities/" + std::string(entry.Name));
        // Stops the test here, because the lines below read from the entity.
        ASSERT_TRUE(entity) << entry.Name << " has no template with an Entity";
        // The table and the template each hold the number, and the two must agree.
        EXPECT_EQ(entity->TemplateId, entry.Value) << entry.Name;
        const SchemaType* state = TheSession().Schema.Find(entity->StateType);
        EXPECT_TRUE(state && state->Kind == SchemaKind::State) << entry.Name << ": " << entity->StateType;
    }
    expectNoErrors(game, "the table");
}

TEST(AllData, LoadsWithNothingMissingOrUnknown)
{
    LevelStage game;
    // Checked before the first file, which would otherwise be blamed for errors of the scene.
    expectNoErrors(game, "the gameplay scene");
    for (const std::string& path : writtenFiles("", ".template"))
    {
        EXPECT_TRUE(game.Resources.Template(path)) << path;
        expectNoErrors(game, path);
    }
    loadAll<Material>(game, ".material");
    loadAll<Mesh>(game, ".mesh");
    loadAll<Sprite>(game, ".sprite");
    loadAll<AnimatorController>(game, ".animator");

    // Places everything in the library once, in the game. Large things overlap with others, but must not share a plane.
    const RecipeLibrary library;
    // Compares the game's library with that of the recipes by size, so an entry added to just one
    // of them is noticed.
    EXPECT_EQ(LevelObjectsLibraryManager::Instance()->GetLevelObjectsInLibrary().size(), library.Names().size());
    std::string everything;
    int place = 0;
    for (const std::string& name : library.Names())
    {
        // The third thing has place 2 and stands at 260 0.020000 0.020000. This must be worked out
        // first, since the next statement counts place up.
        const std::string aside = std::to_string(place * 0.01);
        everything += name + " at " + std::to_string(place++ * 30 + 200) + " " + aside + " " + aside + "\n";
    }
    const std::vector<std::string> examples = recipesOfTheGuide();
    // Without this, a guide in which no recipe is recognized would pass, as the loop below would
    // have nothing to do.
    EXPECT_GE(examples.size(), 2);
    for (const std::string& recipe : examples)
        EXPECT_NO_THROW(BakeLevel(recipe, "Guide", library)) << recipe;
    const auto level = std::make_shared<LevelEditorLevelData>(BakeLevel(everything, "Everything", library));
    EXPECT_GE(game.Stand(level).ChildCount(), place);
    // A few frames let the objects run, so that errors in their updates show up as well as those
    // from loading.
    game.Frames(4);
    expectNoErrors(game, "the library");

    for (const std::string& name : writtenFiles("levels", ".level"))
    {
        const auto document = LevelEditorLevelData::LoadBuiltIn(name);
        ASSERT_TRUE(document) << name;
        LevelEditorLevelObject standing;
        Object& root = game.Clear();
        LevelEditorDataManager::DeserializeInto(root, document).Advance();
        standing.SerializeFrom(root); // before platforms adopt the things that travel with them
        DispatchEvent(GlobalEvents::LevelSpawned);
        // Both sides are written and parsed the same way, so the comparison is about content and
        // not about the layout of the file.
        EXPECT_TRUE(ParseJson(WriteRecord(game.Types, standing))
                        .Same(ParseJson(WriteRecord(game.Types, *document->RootLevelObject))))
            << name << " is not saved as it was loaded";
        game.Frames(4);
        expectNoErrors(game, name);
    }
}

} // namespace tarnwick
