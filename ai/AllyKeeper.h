#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Ref.h"
#include <deque>

namespace tarnwick
{

class FirstPersonMover;
class LevelEditorElevator;

/// Sees to it that the player's ally never stays behind for good. Where it has found no way for some seconds, it goes
/// on where the player has just been, out of his sight. It also enters the elevator that waits for both.
class AllyKeeper
{
public:
    /// In every frame.
    void Keep(FirstPersonMover& player, FirstPersonMover& ally);
    /// Places that are gone.
    void Forget();

private:
    void noteWhere(const FirstPersonMover& player);
    void callIntoElevator(const FirstPersonMover& player);
    /// By somebody else than this class.
    bool isAllySentElsewhere() const;
    bool isLost(const FirstPersonMover& player, const FirstPersonMover& ally);
    void bringAfter(const FirstPersonMover& player, FirstPersonMover& ally);

    /// Ground on which the player has stood, the latest last.
    std::deque<Vector3> _trail;
    float _nearest = 0;
    double _timeOfProgress = 0;
    Ref<LevelEditorElevator> _elevator;
};

} // namespace tarnwick
