#pragma once

namespace tarnwick
{

class Types;

/// Adds the types of the touch controls and everything else that is specific to phones.
void AddMobileTypes(Types& types);

} // namespace tarnwick
