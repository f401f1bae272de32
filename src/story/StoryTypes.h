#pragma once

namespace tarnwick
{

class Types;

void AddStoryTypes(Types& types);

} // namespace tarnwick
