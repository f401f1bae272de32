#include "level/hazards/spikes/FloorSpikePlane.h"
#include "engine/base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "level/hazards/FloorSpikeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void FloorSpikePlane::Describe(TypeOf<FloorSpikePlane>& type)
{
    type.Field("SpikeAreas", &FloorSpikePlane::SpikeAreas);
    type.Field("SpikePosOffsetX", &FloorSpikePlane::SpikePosOffsetX).AtLeast(0.1);
    type.Field("SpikePosOffsetZ", &FloorSpikePlane::SpikePosOffsetZ).AtLeast(0.1);
    type.Field("TimeBetweenWaves", &FloorSpikePlane::TimeBetweenWaves);
    type.Field("ChanceForSpike", &FloorSpikePlane::ChanceForSpike);
    type.Field("TimeToTraverseArena", &FloorSpikePlane::TimeToTraverseArena).AtLeast(0.1);
}

void FloorSpikePlane::OnStarted()
{
    std::vector<Bounds> areas;
    for (const Ref<FloorSpikeArea>& area : SpikeAreas)
        areas.push_back(area->Find<Collider>()->Box());
    const Bounds all = Find<Collider>()->Box();
    // Limited, because a level can stretch the plane to any size.
    constexpr int most = 100;
    const auto placesWithin = [most](float length, float spacing)
    { return std::min(RoundToInt((length - 2 * spacing) / spacing), most); };
    const int rows = placesWithin(all.Size().X, SpikePosOffsetX), columns = placesWithin(all.Size().Z, SpikePosOffsetZ);
    for (int row = 0; row < rows; ++row)
    {
        std::vector<Vector3>& places = _spikePositions.emplace_back();
        for (int column = 0; column < columns; ++column)
        {
            const Vector3 place(all.Min.X + SpikePosOffsetX * static_cast<float>(1 + row), 0,
                                all.Min.Z + SpikePosOffsetZ * static_cast<float>(1 + column));
            if (std::ranges::any_of(areas, [&](const Bounds& area) { return area.Contains(place); }))
                places.push_back(place);
        }
    }
}

int64_t FloorSpikePlane::rowsDueBy(double serverTime) const
{
    const double wave = std::floor(serverTime / (TimeBetweenWaves + TimeToTraverseArena));
    const double underWay = serverTime - wave * (TimeBetweenWaves + TimeToTraverseArena) - TimeBetweenWaves;
    const auto rows = static_cast<double>(_spikePositions.size());
    return static_cast<int64_t>(wave * rows + std::floor(std::max(0.0, underWay) / TimeToTraverseArena * rows));
}

void FloorSpikePlane::OnPhysicsStep()
{
    // Rows that were due while its section was hidden, or while the game stood still, would all rise at once. But the
    // server's field may have appeared a little earlier, and nobody must be hurt by spikes that are not there.
    const double now = Time().ServerTime(), grace = TheSession().IsClient() ? 0.35 : 0.1;
    const int64_t due = rowsDueBy(now);
    // The clock goes back after the server has stood still.
    for (_rowsRaised = std::clamp(_rowsRaised, rowsDueBy(now - grace), due); _rowsRaised < due; ++_rowsRaised)
        raise(_rowsRaised);
}

void FloorSpikePlane::raise(int64_t row) const
{
    const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    Random chance(static_cast<uint64_t>(row) * 100'000 + static_cast<uint64_t>(placed ? placed->UniqueIndex : 0));
    for (const Vector3& place : _spikePositions[static_cast<size_t>(row) % _spikePositions.size()])
        if (chance.Float(0, 1) < ChanceForSpike)
            FloorSpikeManager::Instance()->CreateFloorSpikeAt(place, Vector3::Forward(), nullptr);
}

} // namespace tarnwick
