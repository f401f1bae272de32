#pragma once

namespace tarnwick
{

class Types;

void AddFlowTypes(Types& types);

} // namespace tarnwick
