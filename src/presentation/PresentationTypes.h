#pragma once

namespace tarnwick
{

class Types;

/// Adds the types of the show's managers, and of the small behaviours for scenes and templates.
void AddPresentationTypes(Types& types);

} // namespace tarnwick
