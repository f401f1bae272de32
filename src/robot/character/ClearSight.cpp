#include "robot/character/ClearSight.h"
#include "core/util/PhysicsManager.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
// In seconds.
constexpr float timeBetweenGlances = 0.075f, timeBetweenLooks = 0.025f;
/// Things that only rush past are not faded.
constexpr float longestDisturbance = 0.08f;
/// After this time, even large things fade out, since nothing else has helped.
constexpr float longestHidden = 0.2f;
/// Things closer than this may fill at most this fraction of the picture.
constexpr float closeBy = 5, mostOfPicture = 0.35f;
/// The same distance for a wall that the robot stands in front of. Farther away, the wall is only the background, and
/// without it there would be a hole.
constexpr float rightBeside = 3;
/// Anything smaller is no wall. It stands in the room, which goes on behind it.
constexpr float smallestWall = 12.5f;
constexpr int raysAcross = 8, raysDown = 5;
constexpr float largestThing = 60;

/// True for parts of robots, and for their weapons and armour. Without them, they would seem to have lost them.
bool isRobot(const MeshRenderer& thing)
{
    return (static_cast<uint32_t>(PhysicsManager::GetBodyPartsLayerMask()) >> thing.Self().Layer() & 1) != 0 ||
           thing.Self().FindAbove<FirstPersonMover>();
}

bool isWall(const MeshRenderer& thing)
{
    const Vector3 size = thing.Box().Size();
    return std::max({size.X, size.Y, size.Z}) > smallestWall && !isRobot(thing);
}

void addOnce(MeshRenderer& thing, std::vector<MeshRenderer*>& things)
{
    if (std::ranges::find(things, &thing) == things.end())
        things.push_back(&thing);
}
} // namespace

bool ClearSight::MayFade(const MeshRenderer& thing)
{
    const Vector3 size = thing.Box().Size();
    return std::max(size.X, size.Z) < largestThing;
}

void ClearSight::Keep(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts, bool isBehindWall,
                      const Vector3& next)
{
    _inTheWay.clear();
    _sinceLastLook += Time().UnscaledDelta;
    if (_sinceLastLook > _timeToNextLook || isBehindWall)
    {
        const bool isHidden = findWhatDisturbs(drawn, camera, parts, isBehindWall, next);
        _disturbedFor = _inTheWay.empty() ? 0 : _disturbedFor + _sinceLastLook;
        _hiddenFor = isHidden ? _hiddenFor + _sinceLastLook : 0;
        _timeToNextLook = _inTheWay.empty() ? timeBetweenGlances : timeBetweenLooks;
        _sinceLastLook = 0;
        if (_disturbedFor < longestDisturbance && !isBehindWall)
            _inTheWay.clear();
        addWhatStaysFaded(camera.Self().Drawn().Origin, parts.front());
    }
    // A wall that only began to fade when the camera passes it would flash across the whole picture.
    drawn.AddAll(camera.Self().Drawn().Origin, next, _inTheWay);
    leaveTheFloor(drawn, camera.Self().Drawn().Origin, parts);
    if (_hiddenFor < longestHidden || isBehindWall) // an arena's floor is never what the camera looks through
        std::erase_if(_inTheWay, [](const MeshRenderer* thing) { return !MayFade(*thing); });
    _faded.Update(_inTheWay, _filling, Time().UnscaledDelta);
}

void ClearSight::Keep(const Camera& camera, const Vector3& target, float near, const Object& except,
                      std::span<const Vector3> parts)
{
    constexpr float timeBetweenOwnSurveys = 0.16f;
    _timeToNextSurvey -= Time().UnscaledDelta;
    if (_timeToNextSurvey <= 0)
    {
        _timeToNextSurvey = timeBetweenOwnSurveys;
        Bounds around;
        around.Add(target);
        around.Add(camera.Self().Drawn().Origin);
        around.Grow(near);
        _surveyed.CountsFaded = true;
        _surveyed.Gather(around, camera.Layers, &except);
    }
    Keep(_surveyed, camera, parts, false, camera.Self().Drawn().Origin);
}

/// What has faded only returns when it is no longer between the camera and the robot. In a fight, or between the beams
/// of a wall, it would come and go otherwise. A wall that the robot faces returns at once, and so does a room around
/// both.
void ClearSight::addWhatStaysFaded(const Vector3& eye, const Vector3& robot)
{
    constexpr int steps = 8;
    constexpr float margin = 0.5f, inFront = 0.65f;
    std::vector<MeshRenderer*> faded;
    _faded.AddTo(faded);
    for (MeshRenderer* thing : faded)
    {
        Bounds box = thing->Box();
        box.Grow(margin);
        bool isBetween = false;
        for (int i = 0; i <= steps; ++i)
            isBetween |= box.Contains(Lerp(eye, robot, inFront * static_cast<float>(i) / steps));
        const bool isAroundBoth = box.Contains(eye) && box.Contains(robot);
        if (isBetween && !isAroundBoth && !isRobot(*thing))
            _inTheWay.push_back(thing);
    }
}

/// Without a floor, a robot would seem to float. So what it stands on only fades while it hides half of the robot, even
/// if it fills the picture or the camera is about to pass it. Anything lower than robot and camera never fades, because
/// the robot may be about to land there.
void ClearSight::leaveTheFloor(const DrawnThings& drawn, const Vector3& eye, std::span<const Vector3> parts)
{
    if (_inTheWay.empty())
        return;
    constexpr float reach = 2.5f;
    const Vector3 lowest = std::ranges::min(parts, {}, &Vector3::Y);
    const MeshRenderer* floor = drawn.First(lowest, lowest - Vector3(0, reach, 0)).Who;
    const auto isBehindFloor = [&](const Vector3& part)
    {
        std::vector<MeshRenderer*> between;
        drawn.AddAll(eye, part, between);
        return std::ranges::find(between, floor) != between.end();
    };
    if (std::ranges::find(_inTheWay, floor) != _inTheWay.end() &&
        std::ranges::count_if(parts, isBehindFloor) * 2 >= std::ssize(parts))
        floor = nullptr;
    std::erase_if(_inTheWay, [&](const MeshRenderer* thing)
                  { return thing == floor || thing->Box().Max.Y < std::min(lowest.Y, eye.Y); });
}

bool ClearSight::findWhatDisturbs(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts,
                                  bool isBehindWall, const Vector3& next)
{
    const Vector3 eye = camera.Self().Drawn().Origin;
    const auto hiddenFrom = [&](const Vector3& from)
    {
        std::vector<bool> isPartHidden(parts.size());
        drawn.EachBetween(from, parts,
                          [&](size_t part, const DrawnThings::Hit& hit)
                          {
                              isPartHidden[part] = true;
                              addOnce(*hit.Who, _inTheWay);
                          });
        return std::ranges::count(isPartHidden, true);
    };
    const auto all = std::ssize(parts), hidden = hiddenFrom(eye), hiddenSoon = hiddenFrom(next);
    const bool isHidden = hidden + 1 >= all;
    if (std::max(hidden, hiddenSoon) * 2 < all && !isBehindWall)
        _inTheWay.clear();

    std::ranges::copy(drawn.Around(eye), std::back_inserter(_inTheWay));
    // Behind a wall, this is called in every frame. But what fills the picture stays faded for a while, so a glance at
    // it now and then is enough.
    const auto glances = [](double time) { return std::floor(time / timeBetweenGlances); };
    if (isBehindWall && glances(Time().UnscaledNow) == glances(Time().UnscaledNow - Time().UnscaledDelta))
        return isHidden;

    // What hides the robot is often only one piece of a wall, and the others would still hide the fight. So everything
    // between the camera and the robot fades then, and not only what is close or fills the picture.
    const Vector3& robot = parts.front();
    const bool looksThrough = isBehindWall || hidden * 2 >= all;
    const float depth = looksThrough ? Dot(robot - eye, camera.Forward()) : 0;
    const auto wayThrough = [&](float x, float y)
    {
        const Vector3 way = camera.ViewportToWorld({x, y, 1}) - camera.Position();
        return way * std::max(depth, closeBy / way.Length());
    };
    Bounds ahead;
    ahead.Add(eye);
    for (const float x : {0.0f, 1.0f})
        for (const float y : {0.0f, 1.0f})
            ahead.Add(eye + wayThrough(x, y));
    std::array<Vector3, raysAcross * raysDown> ends;
    for (int i = 0; i < raysAcross * raysDown; ++i)
        ends[static_cast<size_t>(i)] = eye + wayThrough((static_cast<float>(i % raysAcross) + 0.5f) / raysAcross,
                                                        (static_cast<float>(i / raysAcross) + 0.5f) / raysDown);
    std::array<bool, raysAcross * raysDown> isFilled{};
    _filling.clear();
    drawn.Those(ahead).EachBetween(eye, ends,
                                   [&](size_t ray, const DrawnThings::Hit& hit)
                                   {
                                       // The robot is in front of its floor and its ceiling, but behind a wall that
                                       // hides it.
                                       const Vector3 at = Lerp(eye, ends[ray], hit.Share);
                                       const bool isBackground = Dot(hit.Normal, robot - at) >= 0 || isRobot(*hit.Who);
                                       if (isBackground &&
                                           Distance(eye, at) > (isWall(*hit.Who) ? rightBeside : closeBy))
                                           return;
                                       isFilled[ray] = true;
                                       addOnce(*hit.Who, _filling);
                                   });
    const bool isPictureFilled =
        static_cast<float>(std::ranges::count(isFilled, true)) > mostOfPicture * raysAcross * raysDown;
    if (looksThrough || isPictureFilled)
        _inTheWay.insert(_inTheWay.end(), _filling.begin(), _filling.end());
    if (!isPictureFilled)
        _filling.clear();
    return isHidden;
}

} // namespace tarnwick
