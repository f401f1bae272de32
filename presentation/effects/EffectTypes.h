#pragma once

namespace tarnwick
{

class Types;

/// Adds the small behaviours that scenes and templates are dressed with.
void AddEffectTypes(Types& types);

} // namespace tarnwick
