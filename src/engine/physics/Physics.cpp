#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"
#include "engine/world/App.h"

namespace tarnwick
{

Object& Hit::What() const { return Who->Self(); }

Physics::Physics() : _space(std::make_unique<Space>(*this)) {}
Physics::~Physics() = default;

Hit Physics::First(const Cast& cast)
{
    _space->Find(cast, true, _hits);
    return _hits.empty() ? Hit() : _hits[0];
}

std::vector<Vector3> Physics::FixedTriangles(const Bounds& box, uint32_t layers)
{
    std::vector<Vector3> corners;
    for (const Proxy* proxy : _space->Fixed(layers, box))
        proxy->Form->AddTriangles(proxy->Pose, box, corners);
    return corners;
}

std::span<const Hit> Physics::All(const Cast& cast, std::span<Hit> into)
{
    _space->Find(cast, false, _hits);
    std::sort(_hits.begin(), _hits.end(),
              [](const Hit& a, const Hit& b)
              { return std::pair(a.Distance, a.Who->Serial()) < std::pair(b.Distance, b.Who->Serial()); });
    if (_hits.size() > into.size())
        _hits.resize(into.size());
    if (cast.Farthest)
        std::stable_sort(_hits.begin(), _hits.end(),
                         [](const Hit& a, const Hit& b) { return a.Distance > b.Distance; });
    std::copy(_hits.begin(), _hits.end(), into.begin());
    return into.first(_hits.size());
}

void Physics::OnSolve() { _space->Step(Time().Step); }

void Physics::OnReport() { _space->Report(); }

} // namespace tarnwick
