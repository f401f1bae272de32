#pragma once
#include "tools/voxels/Recipe.h"

namespace tarnwick
{

/// Draws models from several sides, next to each other, into a PNG file. Lets you judge them without starting the game.
void DrawPicture(const std::vector<Model>& models, const std::string& file, int pixelsPerVoxel);

} // namespace tarnwick
