#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationTiles.h"
#include "engine/world/App.h"

namespace tarnwick
{

NavigationMesh::NavigationMesh() = default;
NavigationMesh::~NavigationMesh() = default;

void NavigationMesh::Describe(TypeOf<NavigationMesh>& type)
{
    type.Field("WalkableHeight", &NavigationMesh::WalkableHeight).Range(1, 50);
    type.Field("Radius", &NavigationMesh::Radius).Range(0, 10);
    type.Field("StepHeight", &NavigationMesh::StepHeight).Range(0, 10);
    type.Field("SteepestSlope", &NavigationMesh::SteepestSlope).Range(0, 89);
    type.Field("CellSize", &NavigationMesh::CellSize).Range(0.2, 2);
    type.Field("CellHeight", &NavigationMesh::CellHeight).Range(0.1, 1);
    type.Field("Layers", &NavigationMesh::Layers);
}

Routine NavigationMesh::Scan()
{
    uint32_t layers = 0;
    for (const std::string& name : Layers)
        layers |= App::Current().Layers.Mask({name});
    const auto tiles = std::make_shared<NavigationTiles>(*this, layers, ForcedBounds);
    _scan = tiles;
    for (NavigationLink* link : App::Current().World.All<NavigationLink>())
        if (link->IsEnabled() && link->End)
            tiles->AddLink(link->Self(), *link->End, link->OneWay);
    co_await tiles->Build(ForcedBounds);
    _tiles = std::make_shared<NavigationTiles>(std::move(*tiles));
}

void NavigationMesh::UpdateRegion(const Bounds& box) { _updates.push_back(update(box)); }

Routine NavigationMesh::update(Bounds box)
{
    if (const std::shared_ptr<NavigationTiles> tiles = _tiles)
        co_await tiles->Build(box);
}

std::shared_ptr<const NavigationPath> NavigationMesh::StartPath(const Vector3& from, const Vector3& to)
{
    auto path = std::make_shared<NavigationPath>(NavigationPath{from, to});
    _requests.push_back(path);
    return path;
}

NavigationPath NavigationMesh::FindPath(const Vector3& from, const Vector3& to) const
{
    return {from, to, true, _tiles ? _tiles->FindWay(from, to) : std::vector<NavigationPath::Point>()};
}

void NavigationMesh::OnFrame()
{
    constexpr int pathsAFrame = 4;
    for (int found = 0; found < pathsAFrame && !_requests.empty(); _requests.pop_front())
        if (const std::shared_ptr<NavigationPath> path = _requests.front().lock())
        {
            *path = FindPath(path->From, path->To);
            ++found;
        }
    // A running scan may already have passed that place, so updates wait until it has finished.
    if (!_updates.empty() && !IsScanning() && !_updates.front().Advance())
        _updates.pop_front();
}

} // namespace tarnwick
