#pragma once
#include "tools/voxels/Recipe.h"

namespace tarnwick
{

/// Writes what the game loads of a model: a frame and a template for each part, and one template of the whole, with an
/// object for each joint whose child "Voxels" is the part:
///   models/robots/Player/Head.frame, …/Head.template, models/robots/Player.template
/// A model of one part has only its own: models/weapons/Sword.frame and .template.
void Bake(const Model& model, const std::string& folder, const std::string& path);

} // namespace tarnwick
