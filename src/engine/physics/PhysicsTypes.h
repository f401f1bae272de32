#pragma once

namespace tarnwick
{

class Types;

void AddPhysicsTypes(Types& types);

} // namespace tarnwick
