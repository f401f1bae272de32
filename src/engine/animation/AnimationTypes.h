#pragma once

namespace tarnwick
{

class Types;
void AddAnimationTypes(Types& types);

} // namespace tarnwick
