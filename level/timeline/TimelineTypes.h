#pragma once

namespace tarnwick
{

class Types;

/// Animations, and what they stage scenes with.
void AddTimelineTypes(Types& types);

} // namespace tarnwick
