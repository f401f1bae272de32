#pragma once

namespace tarnwick
{

class Types;

/// Adds the types of small behaviours for scenes and templates.
void AddEffectTypes(Types& types);

} // namespace tarnwick
