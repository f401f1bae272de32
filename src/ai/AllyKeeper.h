#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Ref.h"
#include <deque>

namespace tarnwick
{

class FirstPersonMover;
class LevelEditorElevator;

/// Ensures that the player's ally is never left behind for good. If the ally has found no way for several seconds, it
/// is moved to where the player has just been, out of the player's sight. Also sends it into an elevator that waits for
/// both of them.
class AllyKeeper
{
public:
    /// Call this in every frame.
    void Keep(FirstPersonMover& player, FirstPersonMover& ally);
    /// Forgets positions in a level that no longer exists.
    void Forget();

private:
    void noteWhere(const FirstPersonMover& player);
    void callIntoElevator(const FirstPersonMover& player);
    /// True if code other than this class has sent the ally somewhere.
    bool isAllySentElsewhere() const;
    bool isLost(const FirstPersonMover& player, const FirstPersonMover& ally);
    void bringAfter(const FirstPersonMover& player, FirstPersonMover& ally);

    /// Places on the ground where the player has been, the latest last.
    std::deque<Vector3> _trail;
    float _nearest = 0;
    double _timeOfProgress = 0;
    Ref<LevelEditorElevator> _elevator;
};

} // namespace tarnwick
