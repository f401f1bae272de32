#pragma once

namespace tarnwick
{

class Component;

/// After a victory, players have to return to the lift. An object that holds a player for a film uses this to end the
/// film if no animation does.
class FilmAfterVictory
{
public:
    /// Call it in every frame. Returns true if the film should end now.
    bool HasPassedWithoutEnd(const Component& holder, bool isHolding);

private:
    double _waitsSince = -1;
};

} // namespace tarnwick
