#pragma once

namespace tarnwick
{

class Character;

/// True for players who have won the level. From then on they cannot lose it any more, although arrows may still be in
/// flight, fire may spread, and lasers may have been fired.
bool IsWinner(const Character& robot);

} // namespace tarnwick
