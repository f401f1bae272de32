#pragma once

namespace tarnwick
{

class Types;

/// Registers animations and the components that they use to stage scenes.
void AddTimelineTypes(Types& types);

} // namespace tarnwick
