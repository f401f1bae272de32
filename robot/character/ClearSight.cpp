#include "robot/character/ClearSight.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
constexpr int framesBetweenGlances = 4;
/// In seconds. Things that only rush past are not faded.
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

void ClearSight::Keep(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts, bool atOnce)
{
    _inTheWay.clear();
    _sinceLastLook += Time().UnscaledDelta;
    if (--_framesToNextLook < 0 || atOnce)
    {
        const bool isHidden = findWhatDisturbs(drawn, camera, parts);
        _disturbedFor = _inTheWay.empty() ? 0 : _disturbedFor + _sinceLastLook;
        _hiddenFor = isHidden ? _hiddenFor + _sinceLastLook : 0;
        _framesToNextLook = _inTheWay.empty() ? framesBetweenGlances : 1;
        _sinceLastLook = 0;
        if (_disturbedFor < longestDisturbance && !atOnce)
            _inTheWay.clear();
        if (_hiddenFor < longestHidden)
            std::erase_if(_inTheWay, [](const MeshRenderer* thing) { return !MayFade(*thing); });
    }
    _faded.Update(_inTheWay, Time().UnscaledDelta);
}

bool ClearSight::findWhatDisturbs(const DrawnThings& drawn, const Camera& camera, std::span<const Vector3> parts)
{
    const Vector3 eye = camera.Self().Drawn().Origin;
    size_t hidden = 0;
    for (const Vector3& part : parts)
        hidden += drawn.AddAll(eye, part, _inTheWay);
    const bool isHidden = hidden + 1 >= parts.size();
    if (!isHidden)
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
