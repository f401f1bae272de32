#pragma once

namespace tarnwick
{

class Types;

void AddUpgradeTypes(Types& types);

} // namespace tarnwick
