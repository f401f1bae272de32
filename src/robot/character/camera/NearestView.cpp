#include "robot/character/camera/NearestView.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "engine/render/MeshRenderer.h"
#include "flow/ArenaLiftManager.h"
#include "robot/character/ClearSight.h"
#include "robot/character/camera/BodyHeights.h"

namespace tarnwick
{

namespace
{
/// The room that a camera needs on all sides. With less, it would see into the wall next to it.
constexpr float eyeRadius = 0.5f;
/// Distance to a wall at its side, if there is room. A closer wall would fill half of the picture.
constexpr float roomBeside = 1.5f;
/// The camera's height above its robot's hips when the player looks straight ahead, and when it is just above the
/// floor.
constexpr float usualHeight = 6.5f, lowestHeight = -1;
/// What it costs to be one metre too near, and to look through a wall, in metres of way from the usual place.
constexpr float costOfNearness = 4, costOfWall = 8;
/// What it costs if one of the target's four ends is hidden, in metres.
constexpr float costOfHiddenEnd = 4;
/// The advantage of places near the present one, for each metre, and of staying behind a wall. Without it, the camera
/// would waver between two places that are equally good.
constexpr float loyalty = 0.25f, loyaltyToWall = 2;
/// How fast the spring is, in 1/s. It lags behind by `foresight` seconds.
constexpr float stiffness = 9, foresight = 0.2f;
/// The furthest turn that it expects, in degrees.
constexpr float mostTurn = 60;
/// A robot that has moved further since the last frame must have been placed there.
constexpr float longestStep = 1.5f;
/// Whatever hides its robot for less than this may stay as it is. In seconds.
constexpr float patience = 0.03f;

bool hasRoom(const Vector3& place)
{
    return !PhysicsManager::FindWallOrFloor(Cast::Along(place, Vector3::Up(), 0.001f).Ball(eyeRadius)).Who;
}

/// Thin enough to pass between a robot and the wall that it leans on.
constexpr float ray = 0.05f;

/// Returns how far a ball gets. It stops at a distance of `gap` from a wall. If it touches one already, only a ray
/// tells whether that is in the way.
float roomAlong(const Vector3& from, const Vector3& direction, float longest, float gap, float radius = eyeRadius)
{
    std::array<Hit, 16> hits;
    bool touchesWall = false;
    float room = longest;
    for (const Hit& hit :
         PhysicsManager::FindWallsAndFloors(Cast::Along(from, direction, longest + gap).Ball(radius), hits))
        if (!Tags::IsEnvironment(hit.What().Tag))
            continue;
        else if (hit.Distance > 0)
        {
            room = std::max(0.0f, hit.Distance - gap);
            break;
        }
        else
            touchesWall = true;
    return touchesWall && radius > ray ? std::min(room, roomAlong(from, direction, longest, gap, ray)) : room;
}

/// Returns how far the camera gets from its robot.
float roomAlong(const NearestView::Subject& subject, const Vector3& direction, float longest)
{
    if (!subject.IsInShaft)
        return roomAlong(subject.Target, direction, longest, subject.Gap);
    constexpr float step = 0.1f, insideEdge = -0.6f; // a camera that touched the wall when the lift stops would fade it
    float room = longest;
    while (room > 0 &&
           !ArenaLiftManager::Instance()->IsPositionInsideElevatorXZ(subject.Target + direction * room, insideEdge))
        room -= step;
    return room;
}

/// True if everything that hides the robot from there can fade out. The floor never does, and large walls do not even
/// where they have windows, because their frames would pass before the robot. Looks from both sides, because surfaces
/// are only drawn from their front.
bool canSeeThrough(const NearestView::Subject& subject, const Vector3& eye)
{
    constexpr float fromHipsToFloor = 1.4f;
    if (eye.Y < subject.Target.Y - fromHipsToFloor * subject.Boom.X.Length())
        return false;
    std::array<Hit, 16> hits;
    const auto staysSolid = [](const Hit& hit)
    {
        const MeshRenderer* wall = hit.What().Find<MeshRenderer>();
        return wall && !ClearSight::MayFade(*wall);
    };
    if (std::ranges::any_of(PhysicsManager::FindWallsAndFloors(Cast::Between(subject.Target, eye), hits), staysSolid))
        return false;
    std::vector<MeshRenderer*> between;
    subject.Scenery->AddAll(eye, subject.Target, between);
    subject.Scenery->AddAll(subject.Target, eye, between);
    return std::ranges::all_of(between, [](const MeshRenderer* thing) { return ClearSight::MayFade(*thing); });
}

/// Returns the place nearest to the wanted one in front of the first wall on the way there, if the camera can get
/// there.
std::optional<Vector3> pushOut(const NearestView::Subject& subject, const Vector3& wanted)
{
    if (subject.IsInShaft)
        return {};
    const Vector3 way = wanted - subject.Target;
    const Hit wall = PhysicsManager::FindWallOrFloor(Cast::Between(subject.Target, wanted).Ball(eyeRadius));
    if (!wall.Who || wall.Distance <= 0)
        return {};
    const float depth = Dot(subject.Target + way.Unit() * wall.Distance - wanted, wall.Normal);
    const Vector3 out = wanted + wall.Normal * (std::max(0.0f, depth) + subject.Gap), sight = out - subject.Target;
    return roomAlong(subject.Target, sight.Unit(), sight.Length(), 0) < sight.Length() ? std::nullopt
                                                                                       : std::optional(out);
}

/// Moves a place over its robot's shoulder towards the middle if there is a wall beside it.
Vector3 makeRoomBeside(const NearestView::Subject& subject, const Vector3& place)
{
    const Vector3 right = subject.Boom.X.Unit();
    const float side = Dot(place - subject.Target, right), away = std::abs(side);
    if (subject.IsInShaft || away < 0.05f)
        return place;
    const Vector3 way = right * std::copysign(1.0f, side), middle = place - right * side;
    constexpr float beyond = roomBeside - eyeRadius;
    const float room = roomAlong(middle, way, away + beyond, 0) - beyond;
    if (room >= away)
        return place;
    const Vector3 moved = middle + way * std::max(0.0f, room), sight = moved - subject.Target;
    return roomAlong(subject, sight.Unit(), sight.Length()) < sight.Length() ? place : moved;
}

/// The ends of a target that lies on the ground, as far as there is room for them.
std::vector<Vector3> endsOf(const NearestView::Subject& subject)
{
    std::vector<Vector3> ends;
    if (subject.Reach > 0)
        for (const Vector3& way : {Vector3::Forward(), Vector3::Right(), -Vector3::Forward(), -Vector3::Right()})
            ends.push_back(subject.Target + way * roomAlong(subject.Target, way, subject.Reach, ray, ray));
    return ends;
}
} // namespace

/// Looks in a fan of directions from the robot's hips, straight behind it and over its shoulder. In each direction,
/// the place nearest to the wanted one is known at once.
NearestView::Place NearestView::choose(const Subject& subject, const Vector3& wanted) const
{
    const Vector3 way = wanted - subject.Target, now = subject.Boom.Point(_offset);
    const std::vector<Vector3> ends = endsOf(subject);
    const auto countHidden = [&](const Vector3& eye)
    {
        return static_cast<float>(
            std::ranges::count_if(ends, [&](const Vector3& end)
                                  { return PhysicsManager::FindWallOrFloor(Cast::Between(end, eye)).Who != nullptr; }));
    };
    if (roomAlong(subject, way.Unit(), way.Length()) >= way.Length() && countHidden(wanted) == 0)
        return {wanted};
    if (subject.IsAiming)
        if (const std::optional<Place> place = chooseInLine(subject, wanted))
            return *place;
    const Vector3 right = subject.Boom.X.Flat().Unit(), back = Cross(Vector3::Up(), right),
                  behind = back * std::copysign(1.0f, Dot(back, way));
    Place best{wanted};
    float least = std::numeric_limits<float>::max(), bestSide = 0, bestHeight = 0;
    const auto isBetter = [&](float side, float height)
    {
        const Vector3 direction = (behind + right * side).Unit() * std::cos(height) + Vector3(0, std::sin(height), 0);
        const float wish = std::max(Dot(way, direction), subject.Nearest), room = roomAlong(subject, direction, wish);
        const Vector3 at = subject.Target + direction * room;
        const float cost = Distance(at, wanted) + costOfNearness * std::max(0.0f, subject.Nearest - room) +
                           loyalty * Distance(at, now) + costOfHiddenEnd * countHidden(at);
        if (cost >= least)
            return false;
        best = {at}, least = cost, bestSide = side, bestHeight = height;
        return true;
    };
    constexpr float step = 15 * DegreesToRadians;
    constexpr int lowest = -1, highest = 6, halvings = 4;
    const float shoulder = Dot(way, right) / std::max(0.1f, Dot(way, behind));
    for (const float side : {std::clamp(shoulder, -0.5f, 0.5f), 0.0f})
        for (int i = lowest; i <= highest; ++i)
            isBetter(side, static_cast<float>(i) * step);
    float turn = step;
    for (int i = 0; i < halvings; ++i)
    {
        turn /= 2;
        if (!isBetter(bestSide, bestHeight + turn))
            isBetter(bestSide, bestHeight - turn);
    }
    // In a narrow doorway, there may only be room behind the wall. If the player looks up in front of a house, there
    // may only be room above its roof.
    const float size = subject.Boom.X.Length(), costBehind = (costOfWall - (_looksThrough ? loyaltyToWall : 0)) * size;
    if (subject.MayLookThroughWalls)
        for (const float height : {lowestHeight, usualHeight})
        {
            const Vector3 there(wanted.X, std::max(wanted.Y, subject.Target.Y + height * size), wanted.Z);
            if (Distance(there, wanted) + costBehind < least && hasRoom(there) && canSeeThrough(subject, there))
                return {there, true};
        }
    return best;
}

/// Looks through the wall behind the robot. If the wall cannot fade out, the camera goes in front of it, beside the
/// robot.
std::optional<NearestView::Place> NearestView::chooseInLine(const Subject& subject, const Vector3& wanted)
{
    // The wall can be just where the camera wants to be. A robot that leans on it has no room at its side.
    constexpr float thickness = 2, reach = 1;
    const float size = subject.Boom.X.Length();
    const Vector3 ahead = subject.Boom.Z.Unit(),
                  beside = wanted + ahead * (Dot(subject.Target - wanted, ahead) + reach * size);
    if (subject.MayLookThroughWalls)
        for (const Vector3& there :
             {wanted, wanted - ahead * (thickness * size), wanted - ahead * (2 * thickness * size)})
            if (hasRoom(there) && canSeeThrough(subject, there))
                return Place{there, true};
    if (!hasRoom(beside))
        return {};
    return Place{beside - ahead * roomAlong(beside, -ahead, Distance(beside, wanted), subject.Gap)};
}

/// Returns where its robot will be in a moment if it goes on running and turning. By then, the spring has followed.
NearestView::Subject NearestView::lookAhead(const Subject& subject, float seconds)
{
    const std::optional<Subject> last = std::exchange(_last, subject);
    if (!last || seconds <= 0 || Distance(subject.Target, last->Target) > longestStep)
        return subject;
    const Vector3 way = (subject.Target - last->Target) * (foresight / seconds);
    const float turn = DeltaAngle(YawOf(last->Boom.X), YawOf(subject.Boom.X)) * foresight / seconds;
    const Quaternion turned = Quaternion::FromEuler({0, std::clamp(turn, -mostTurn, mostTurn), 0});
    Subject ahead = subject;
    if (way.Length() > 0.1f)
        ahead.Target = subject.Target + way.Unit() * roomAlong(subject, way.Unit(), way.Length());
    ahead.Boom = {turned * subject.Boom.X, turned * subject.Boom.Y, turned * subject.Boom.Z,
                  ahead.Target + turned * (subject.Boom.Origin - subject.Target)};
    return ahead;
}

/// A critically damped spring.
void NearestView::glideTo(const Vector3& goal, float seconds)
{
    const float fading = std::exp(-stiffness * seconds);
    const Vector3 away = _offset - goal, push = _velocity + away * stiffness;
    _offset = goal + (away + push * seconds) * fading;
    _velocity = (_velocity - push * (stiffness * seconds)) * fading;
    constexpr float almostThere = 0.005f;
    if (away.Length() < almostThere && _velocity.Length() < stiffness * almostThere)
        _offset = goal, _velocity = {};
}

/// Glides on from where the camera was. If the view has turned too far, the robot would be out of the picture
/// meanwhile.
void NearestView::changeCarrier(const Subject& subject)
{
    const Subject last = *std::exchange(_last, std::nullopt);
    if (std::abs(DeltaAngle(YawOf(last.Boom.X), YawOf(subject.Boom.X))) < mostTurn)
        _offset = subject.Boom.Inverse().Point(last.Boom.Point(_offset));
}

Vector3 NearestView::AwayFromWall(const Vector3& point, const Vector3& head, const Vector3& right)
{
    constexpr float room = eyeRadius + 0.1f, rise = 0.5f;
    const float side = Dot(point - head, right);
    const Hit wall = PhysicsManager::FindWallOrFloor(Cast::Along(head, right, side + room));
    const float missing = wall ? std::min(side, side + room - wall.Distance) : 0;
    return point + Vector3(0, missing * rise, 0) - right * missing;
}

Vector3 NearestView::Follow(const Subject& subject, float seconds)
{
    const bool isNew = !_last;
    if (_last && _last->Carrier != subject.Carrier)
        changeCarrier(subject);
    const Subject ahead = lookAhead(subject, seconds);
    Vector3 wanted = ahead.Boom.Origin;
    if (subject.IsAiming)
        wanted = AwayFromWall(wanted, ahead.Target + Vector3(0, FromHeadToHips * ahead.Boom.X.Length(), 0),
                              ahead.Boom.X.Unit());
    const Place place = choose(ahead, wanted);
    _next = place.IsBehindWall || subject.IsAiming ? place.At : makeRoomBeside(ahead, place.At);
    const Vector3 goal = ahead.Boom.Inverse().Point(_next);
    isNew ? void(_offset = goal) : glideTo(goal, seconds);
    _looksThrough = place.IsBehindWall;
    if (_looksThrough)
        return _offset;
    const Vector3 eye = subject.Boom.Point(_offset), sight = eye - subject.Target;
    const bool isInWall = !subject.IsInShaft && !hasRoom(eye),
               isHidden = roomAlong(subject.Target, sight.Unit(), sight.Length(), 0, ray) < sight.Length();
    _hiddenFor = isHidden ? _hiddenFor + seconds : 0;
    if (!isInWall && !isHidden)
        return _offset;
    Subject close = subject;
    close.Nearest = std::min(subject.Nearest, sight.Length());
    std::optional<Place> free;
    if (subject.IsInShaft)
        free = choose(close, eye);
    // A quick turn on a ride does not swing it out of the shaft.
    const bool staysInShaft = free && Distance(free->At, eye) < longestStep;
    if (!staysInShaft && canSeeThrough(subject, eye))
    {
        _looksThrough = isInWall || _hiddenFor > patience;
        return _offset;
    }
    // It never goes behind anything that cannot fade out.
    if (const std::optional<Vector3> out = pushOut(subject, eye))
        return _offset = subject.Boom.Inverse().Point(*out);
    if (!free)
        free = choose(close, eye);
    _looksThrough = free->IsBehindWall;
    return _offset = subject.Boom.Inverse().Point(free->At);
}

} // namespace tarnwick
