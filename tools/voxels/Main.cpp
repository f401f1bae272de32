/*
 * Command line tool that turns voxel recipes into baked models or into a PNG for a quick look.
 * Both commands read a recipe, check the resulting model and pass it on. Failures arrive as
 * exceptions and end the run with code 1, while wrong arguments print the usage and give 2.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tools/voxels/Bake.h"
#include "tools/voxels/Picture.h"
#include <algorithm>
#include <cstdio>
#include <stdexcept>

using namespace tarnwick;

namespace
{
int usage()
{
    std::puts("bake_voxels bake DATA BAKED                       bakes all recipes in a data folder\n"
              "bake_voxels picture DATA PNG [PIXELS] MODEL …     shows models such as models/robots/Player from "
              "several sides");
    return 2;
}

// A parent may come before or after its child in the list, since names are compared over the whole
// model.
void check(const Model& model, const std::string& path)
{
    if (model.Parts.empty())
        throw std::runtime_error(path + ": the recipe has no part");
    for (const Part& part : model.Parts)
    {
        if (part.Voxels.Voxels.empty() && !part.IsJointAlone)
            throw std::runtime_error(path + ": the part '" + part.Name + "' has no voxels");
        auto isParent = [&](const Part& other) { return other.Name == part.Parent; };
        if (!part.Parent.empty() && std::none_of(model.Parts.begin(), model.Parts.end(), isParent))
            throw std::runtime_error(path + ": the part '" + part.Name + "' is attached to '" + part.Parent +
                                     "', which does not exist");
    }
}
} // namespace

int main(int count, char** values)
try
{
    const std::vector<std::string> words(values + 1, values + count);
    if (words.size() == 3 && words[0] == "bake")
    {
        for (const std::string& file : Files::ListTree(words[1], "*.voxels"))
        {
            // Strips the folder, one separator and the ending: with the folder `data`,
            // `data/models/robots/Player.voxels` becomes `models/robots/Player`, the form that
            // ReadRecipe expects.
            const std::string path =
                file.substr(words[1].size() + 1, file.size() - words[1].size() - 1 - std::string(".voxels").size());
            const Model model = ReadRecipe(words[1], path);
            // Palettes are read, so mistakes in them still stop the run, but they need no parts
            // and are not baked.
            if (path.find("palettes/") != std::string::npos)
                continue;
            check(model, path);
            Bake(model, words[2], path);
        }
        return 0;
    }
    if (words.size() >= 4 && words[0] == "picture")
    {
        // The pixel count is optional. If the fourth word is no number, it is already the first
        // model and the scale falls back to 8.
        const std::optional<int> pixels = ToInt(words[3]);
        std::vector<Model> models;
        for (size_t i = pixels ? 4 : 3; i < words.size(); ++i)
        {
            models.push_back(ReadRecipe(words[1], words[i]));
            check(models.back(), words[i]);
            size_t voxels = 0;
            for (const Part& part : models.back().Parts)
                voxels += part.Voxels.Voxels.size();
            std::printf("%s: %zu parts, %zu voxels\n", words[i].c_str(), models.back().Parts.size(), voxels);
        }
        DrawPicture(models, words[2], pixels.value_or(8));
        return 0;
    }
    return usage();
}
catch (const std::exception& error)
{
    // The first failure ends the run; recipes baked before it keep their results.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
