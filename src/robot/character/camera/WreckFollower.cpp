#include "robot/character/camera/WreckFollower.h"
#include "core/util/PhysicsManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/camera/BodyHeights.h"

namespace tarnwick
{

namespace
{
constexpr float secondsToFall = 1;
/// Fraction of the way that the rig covers per second.
constexpr float speed = 5;
/// A wreck may move this far away from the middle of the picture before the camera follows it.
constexpr float slack = 1.5f;
constexpr float deepestFall = 40, lookAfterFall = 50; // the last in degrees
} // namespace

void WreckFollower::Update(Object& rig, bool isRobotDead)
{
    _fallen = isRobotDead ? std::min(_fallen + Time().Delta / secondsToFall, 1.0f) : 0;
    if (const MechBodyPart* part = _wreck ? _wreck->Find<MechBodyPart>() : nullptr; part && part->GetMinVoxelY() < 0)
        _wreck = nullptr; // once it has burnt up, nothing stops it from falling through the floor
    if (!_wreck)
        return;
    const float part = Clamp01(speed * Time().Delta), size = rig.Drawn().X.Length();
    const Vector3 wreck = _wreck->Drawn().Origin,
                  middle = rig.Drawn().Origin - Vector3(0, size * Lerp(FromHeadToChest, FromHeadWhenLying, _fallen), 0),
                  way = wreck - middle;
    const float surplus = way.Length() - slack * size;
    // It does not follow a wreck that falls out of the level, but looks down after it.
    _fallsOut = surplus > 0 && !PhysicsManager::FindWallOrFloor(Cast::Along(wreck, -Vector3::Up(), deepestFall)).Who;
    if (surplus > 0 && !_fallsOut)
        rig.SetPosition(rig.Position() + way.Unit() * (surplus * part));
    const Vector3 angles = rig.LocalEuler(); // a player who looked up or down slowly looks ahead again
    rig.SetLocalEuler({LerpAngle(angles.X, _fallsOut ? lookAfterFall : 0, part), angles.Y, 0});
}

Vector3 WreckFollower::Middle(const Vector3& chest, float size) const
{
    return _wreck ? _wreck->Drawn().Origin
                  : chest - Vector3(0, (FromHeadWhenLying - FromHeadToChest) * size * _fallen, 0);
}

} // namespace tarnwick
