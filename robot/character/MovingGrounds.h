#pragma once
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include "level/hazards/GroundForRobots.h"
#include <vector>

namespace tarnwick
{

/// All ground that travels. A command that is executed late, on the server or after a correction, must find it where
/// its player saw it.
class MovingGrounds : public System
{
public:
    void Add(MovingGround& ground) { _grounds.emplace_back(ground); }
    void Remove(MovingGround& ground) { std::erase(_grounds, Ref<MovingGround>(ground)); }

    void StandAsInFrame(int serverFrame)
    {
        for (const Ref<MovingGround>& ground : _grounds)
            if (ground && ground->IsCurrentlyMoving())
                ground->StandAsInFrame(serverFrame);
    }

private:
    std::vector<Ref<MovingGround>> _grounds;
};

} // namespace tarnwick
