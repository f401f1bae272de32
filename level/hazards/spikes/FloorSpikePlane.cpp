#include "level/hazards/spikes/FloorSpikePlane.h"
#include "engine/physics/Collider.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"
#include "level/hazards/FloorSpikeManager.h"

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
    _timeToTriggerNextWave = Time().Now + TimeBetweenWaves;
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
    _rowIndexIncreasePerSecond = static_cast<float>(_spikePositions.size()) / TimeToTraverseArena;
}

void FloorSpikePlane::OnPhysicsStep()
{
    if (!_isWaveActive)
    {
        if (Time().Now <= _timeToTriggerNextWave)
            return;
        _isWaveActive = true;
        _rowIndex = 0;
        _rowsDue = 0;
    }
    _rowsDue += _rowIndexIncreasePerSecond * Time().Step;
    for (; _rowsDue >= 1 && _isWaveActive; --_rowsDue)
        raiseNextRow();
}

void FloorSpikePlane::raiseNextRow()
{
    if (_rowIndex >= static_cast<int>(_spikePositions.size()))
    {
        _isWaveActive = false;
        _timeToTriggerNextWave = Time().Now + TimeBetweenWaves;
        return;
    }
    for (const Vector3& place : _spikePositions[static_cast<size_t>(_rowIndex)])
        if (Chance().Float(0, 1) < ChanceForSpike)
            FloorSpikeManager::Instance()->CreateFloorSpikeAt(place, Vector3::Forward());
    ++_rowIndex;
}

} // namespace tarnwick
