/*
 * Declares the one function that registers the combat effect types.
 */
#pragma once

namespace tarnwick
{

class Types;

void AddCombatEffectTypes(Types& types);

} // namespace tarnwick
