#pragma once
#include "tools/voxels/Recipe.h"

namespace tarnwick
{

/// Writes the files that the game loads for a model: a frame and a template for each part, and one template of the
/// whole. That one has an object for each joint, whose child "Voxels" is the part:
///   models/robots/Player/Head.frame, …/Head.template, models/robots/Player.template
/// A model with a single part has only that part's files: models/weapons/Sword.frame and .template.
void Bake(const Model& model, const std::string& folder, const std::string& path);

} // namespace tarnwick
