#pragma once

namespace tarnwick
{

class Types;

/// Adds the managers of the show, and the small behaviours that scenes and templates are dressed with.
void AddPresentationTypes(Types& types);

} // namespace tarnwick
