#pragma once
#include "engine/world/App.h"
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include "level/hazards/MovingPlatform.h"
#include "level/hazards/PlatformUnderside.h"
#include <vector>

namespace tarnwick
{

/// All enabled platforms. A command that is executed late, on the server or after a correction, must find them where
/// its player saw them.
class MovingPlatforms : public System
{
public:
    /// A command never sees the platforms as they were more than a second ago, whatever frame it claims to be from.
    static constexpr int FramesBelieved = 60;
    static int BelievedFrame(int serverFrame) { return std::max(serverFrame, Time().ServerFrame - FramesBelieved); }

    void Add(MovingPlatform& platform) { _platforms.emplace_back(platform); }
    void Remove(MovingPlatform& platform) { std::erase(_platforms, Ref<MovingPlatform>(platform)); }

    void StandAsInFrame(int serverFrame)
    {
        for (const Ref<MovingPlatform>& platform : _platforms)
            if (platform)
                platform->StandAsInFrame(serverFrame);
    }

    /// See PlatformUnderside::GetWayOutFromBelow.
    Vector3 GetWayOutFromBelow(const Vector3& feet, float radius, float height, int serverFrame) const
    {
        for (const Ref<MovingPlatform>& platform : _platforms)
            if (const Vector3 way = PlatformUnderside(*platform).GetWayOutFromBelow(feet, radius, height, serverFrame);
                way != Vector3())
                return way;
        return {};
    }

    /// See PlatformUnderside::ComesDownOn.
    bool AnyComesDownOn(const Vector3& feet, float radius, float height, int serverFrame) const
    {
        return std::ranges::any_of(
            _platforms, [&](const Ref<MovingPlatform>& platform)
            { return PlatformUnderside(*platform).ComesDownOn(feet, radius, height, serverFrame); });
    }

private:
    std::vector<Ref<MovingPlatform>> _platforms;
};

} // namespace tarnwick
