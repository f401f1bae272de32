#include "robot/character/ClearSight.h"
#include "core/util/PhysicsManager.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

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
constexpr int raysAcross = 8, raysDown = 5;
constexpr float largestThing = 60;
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
    if (!isBehindWall)
        _wall.clear();
    if (_sinceLastLook > _timeToNextLook || isBehindWall)
    {
        const bool isHidden = findWhatDisturbs(drawn, camera, parts, isBehindWall, next);
        _disturbedFor = _inTheWay.empty() ? 0 : _disturbedFor + _sinceLastLook;
        _hiddenFor = isHidden ? _hiddenFor + _sinceLastLook : 0;
        _timeToNextLook = _inTheWay.empty() ? timeBetweenGlances : timeBetweenLooks;
        _sinceLastLook = 0;
        if (_disturbedFor < longestDisturbance && !isBehindWall)
            _inTheWay.clear();
    }
    if (isBehindWall)
    {
        // Whatever it already sees through would return for a moment, for example a door that is just closing.
        if (!_isBehindWall)
            _faded.AddTo(_inTheWay);
        rememberWall();
    }
    _isBehindWall = isBehindWall;
    // A wall that only began to fade when the camera passes it would flash across the whole picture.
    drawn.AddAll(camera.Self().Drawn().Origin, next, _inTheWay);
    if (_hiddenFor < longestHidden || isBehindWall) // an arena's floor is never what the camera looks through
        std::erase_if(_inTheWay, [](const MeshRenderer* thing) { return !MayFade(*thing); });
    _faded.Update(_inTheWay, Time().UnscaledDelta);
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

/// Between the beams of a wall, the robot may be visible for a moment. The beams would appear and disappear.
void ClearSight::rememberWall()
{
    const auto robots = static_cast<uint32_t>(PhysicsManager::GetBodyPartsLayerMask());
    std::erase_if(_wall, [](const Ref<MeshRenderer>& thing) { return !thing; });
    const auto isNew = [](const auto& things, const MeshRenderer* thing)
    { return std::ranges::none_of(things, [&](const auto& each) { return &*each == thing; }); };
    for (MeshRenderer* thing : _inTheWay)
        if ((robots >> thing->Self().Layer() & 1) == 0 && isNew(_wall, thing))
            _wall.emplace_back(thing);
    for (const Ref<MeshRenderer>& thing : _wall)
        if (isNew(_inTheWay, thing.Get()))
            _inTheWay.push_back(thing.Get());
}

bool ClearSight::findWhatDisturbs(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts,
                                  bool isBehindWall, const Vector3& next)
{
    const Vector3 eye = camera.Self().Drawn().Origin;
    const auto hiddenFrom = [&](const Vector3& from)
    { return std::ranges::count_if(parts, [&](const Vector3& part) { return drawn.AddAll(from, part, _inTheWay); }); };
    const auto all = std::ssize(parts), hidden = hiddenFrom(eye), hiddenSoon = hiddenFrom(next);
    const bool isHidden = hidden + 1 >= all;
    if (std::max(hidden, hiddenSoon) * 2 < all && !isBehindWall)
        _inTheWay.clear();

    const auto wayThrough = [&](float x, float y) {
        return (camera.ViewportToWorld({x, y, closeBy}) - eye).Unit() * closeBy;
    };
    Bounds ahead;
    ahead.Add(eye);
    for (const float x : {0.0f, 1.0f})
        for (const float y : {0.0f, 1.0f})
            ahead.Add(eye + wayThrough(x, y));
    const DrawnThings near = drawn.Those(ahead);
    std::vector<MeshRenderer*> filling;
    int filled = 0;
    for (int i = 0; i < raysAcross * raysDown; ++i)
        filled += near.AddAll(eye,
                              eye + wayThrough((static_cast<float>(i % raysAcross) + 0.5f) / raysAcross,
                                               (static_cast<float>(i / raysAcross) + 0.5f) / raysDown),
                              filling);
    if (static_cast<float>(filled) > mostOfPicture * raysAcross * raysDown)
        _inTheWay.insert(_inTheWay.end(), filling.begin(), filling.end());
    std::ranges::copy(drawn.Around(eye), std::back_inserter(_inTheWay));
    return isHidden;
}

} // namespace tarnwick
