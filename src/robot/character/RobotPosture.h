#pragma once
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include <vector>

namespace tarnwick
{

class FirstPersonMover;

/// Places the upper bodies of all robots on their legs. This happens once per tick, after the animators have moved
/// both.
class RobotPosture : public System
{
public:
    void Add(FirstPersonMover& robot);
    void Remove(FirstPersonMover& robot);
    void OnTickAnimators() override;

private:
    std::vector<Ref<FirstPersonMover>> _robots;
};

} // namespace tarnwick
