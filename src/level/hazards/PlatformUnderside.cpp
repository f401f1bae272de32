/*
 * Answers whether a descending platform threatens something below it, and where that thing can go.
 * The platform's solid box colliders are first expressed along its own axes and relative to its
 * origin, so they can be compared with its position in any frame. GetWayOutFromBelow looks ahead
 * and uses one box around them all, while ComesDownOn looks at the tick just made and tests each
 * box separately. Both use the platform's current rotation for whatever frame is asked about.
 */
#include "level/hazards/PlatformUnderside.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/BoxCollider.h"
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

/// The colliders that robots bump into, as boxes along the platform's own axes, relative to its origin and in world
/// units.
std::vector<Bounds> PlatformUnderside::solidBoxes() const
{
    std::vector<Bounds> boxes;
    const Quaternion back = _platform.Rotation().Inverse();
    for (const BoxCollider* collider : _platform.Self().AllBelow<BoxCollider>())
    {
        if (collider->IsTrigger() || !collider->IsEnabled() || !PhysicsManager::IsEnvironment(collider->Self().Layer()))
            continue;
        Bounds& box = boxes.emplace_back();
        for (int corner = 0; corner < 8; ++corner)
        {
            // The three lowest bits of the number choose the side on each axis: corner 5 is binary
            // 101, which gives +X, -Y and +Z.
            const Vector3 side(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
            box.Add(back * (collider->Self().PointToWorld(collider->Centre() + Scale(collider->Size(), side)) -
                            _platform.Position()));
        }
    }
    return boxes;
}

Bounds PlatformUnderside::solidBox() const
{
    Bounds all;
    for (const Bounds& box : solidBoxes())
        all.Add(box);
    return all;
}

bool PlatformUnderside::IsAbove(const Vector3& point) const
{
    const Bounds box = solidBox();
    // A platform without solid boxes is above nothing. Without the check, the comparison would use
    // the limits of an empty box.
    return !box.IsEmpty() && (_platform.Rotation().Inverse() * (point - _platform.Position())).Y < box.Min.Y;
}

Vector3 PlatformUnderside::GetWayOutFromBelow(const Vector3& feet, float radius, float height, int serverFrame) const
{
    constexpr float speed = 20, clearance = 0.1f, spareTime = 0.15f;
    const float now = MovingPlatform::TimeOfFrame(serverFrame + 1);
    if (!_platform.MovesInFrame(serverFrame) || _platform.GetMoveVelocityPerFrameDelta(now).Y >= 0)
        return {};
    const Bounds box = solidBox();
    const Vector3 at = _platform.Rotation().Inverse() * (feet - _platform.GetPositionInFrame(serverFrame));
    if (box.IsEmpty() || at.Y >= box.Min.Y)
        return {};

    const float room = radius + clearance;
    // Each entry is the distance to get clear of one side. For a box from -2 to 2 in X, a position
    // of 1 and a radius of 0.4, the way to the left is 1 + 2 + 0.5 = 3.5 and to the right 2 - 1 +
    // 0.5 = 1.5.
    std::array<std::pair<float, Vector3>, 4> ways{{{at.X - box.Min.X + room, -_platform.Right()},
                                                   {box.Max.X - at.X + room, _platform.Right()},
                                                   {at.Z - box.Min.Z + room, -_platform.Forward()},
                                                   {box.Max.Z - at.Z + room, _platform.Forward()}}};
    // The shortest way is tried first. Equal lengths keep the order above, so the same input gives
    // the same side on every peer.
    std::ranges::stable_sort(ways, {}, &std::pair<float, Vector3>::first);
    // A length of zero or less means that one side has already been cleared, with the margin
    // included.
    if (ways[0].first <= 0)
        return {}; // it is beside the platform
    for (const auto& [length, direction] : ways)
    {
        // The cast runs at half height and a little further than the way itself. A hit on the
        // platform's own parts does not block the way, but any other wall leads to the next side.
        const Cast way = Cast::Along(feet + Vector3(0, height / 2, 0), direction.Flat(), length + radius / 2);
        const Hit wall = PhysicsManager::FindWallOrFloor(way);
        if (wall && !wall.What().IsBelow(_platform.Self()))
            continue;
        // It moves at the last moment, and therefore not at all if the platform stops or turns around above it.
        const float time = length / speed + spareTime;
        // Half the time is checked as well, because the platform may reach its lowest point and
        // turn around before the time is up. The deeper of the two drops counts.
        const float drop =
            -std::min(_platform.GetPositionDiff(now, now + time).Y, _platform.GetPositionDiff(now, now + time / 2).Y);
        const bool isThreatened = box.Min.Y - drop < at.Y + height;
        // The result covers one tick only: at speed 20 with a step of 1/60 s, at most a third of a
        // unit. The caller has to ask again in each tick.
        return isThreatened ? way.Direction * std::min(length, speed * Time().Step) : Vector3();
    }
    return {};
}

bool PlatformUnderside::ComesDownOn(const Vector3& feet, float radius, float height, int serverFrame) const
{
    // An overlap this small is only a graze: anyone who walks against the lower edge of a platform gets slightly below
    // it.
    constexpr float grazedHeight = 0.08f, grazedRadius = 0.5f;
    const Vector3 from = _platform.GetPositionInFrame(serverFrame - 1), to = _platform.GetPositionInFrame(serverFrame);
    if (to.Y >= from.Y)
        return false;
    const Vector3 before = _platform.Rotation().Inverse() * (feet - from),
                  at = _platform.Rotation().Inverse() * (feet - to);
    const float reach = radius * (1 - grazedRadius);
    return std::ranges::any_of(solidBoxes(),
                               [&](const Bounds& box)
                               {
                                   // The underside must have been above the middle of the body in
                                   // the last frame and must now be below 92 % of its height. For
                                   // a height of 2, that is above 1 before and below 1.84 now. The
                                   // first condition leaves out anyone who stands on the platform
                                   // or beside its lower part.
                                   return box.Min.Y > before.Y + height / 2 &&
                                          box.Min.Y < at.Y + height * (1 - grazedHeight) && at.X > box.Min.X - reach &&
                                          at.X < box.Max.X + reach && at.Z > box.Min.Z - reach &&
                                          at.Z < box.Max.Z + reach;
                               });
}

} // namespace tarnwick
