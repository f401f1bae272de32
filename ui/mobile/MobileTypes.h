#pragma once

namespace tarnwick
{

class Types;

/// Adds the controls for fingers and the phone's other sides.
void AddMobileTypes(Types& types);

} // namespace tarnwick
