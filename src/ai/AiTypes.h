#pragma once

namespace tarnwick
{

class Types;

void AddAiTypes(Types& types);

} // namespace tarnwick
