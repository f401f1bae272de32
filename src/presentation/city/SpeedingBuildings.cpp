/*
 * Keeps a row of buildings moving along z between two markers. Initialize fills the stretch from
 * the pools, then OnFrame works out the distance for the frame and travel shifts every building by
 * it, adds new ones where they enter and removes those that have left. The list stays sorted by z,
 * which lets travel look only at its first and last entries when adding. CityTraffic sets up such
 * a row and starts it.
 */
#include "presentation/city/SpeedingBuildings.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

namespace
{
void shift(SpeedingBuilding& building, float way)
{
    building.Self().SetPosition(building.Position() + Vector3(0, 0, way));
}
} // namespace

void SpeedingBuilding::Describe(TypeOf<SpeedingBuilding>& type)
{
    type.Field("MinZTransform", &SpeedingBuilding::MinZTransform);
    type.Field("MaxZTransform", &SpeedingBuilding::MaxZTransform);
}

void SpeedingBuildingContainer::Describe(TypeOf<SpeedingBuildingContainer>& type)
{
    using T = SpeedingBuildingContainer;
    type.Field("BuildingTravelSpeed", &T::BuildingTravelSpeed);
    type.Field("PaddingBetweenBuildings", &T::PaddingBetweenBuildings);
    type.Field("BuildingMinZ", &T::BuildingMinZ);
    type.Field("BuildingMaxZ", &T::BuildingMaxZ);
    // OnFrame divides by this duration, so it must not be zero.
    type.Field("StopScrollingDuration", &T::StopScrollingDuration).AtLeast(0.01);
}

void SpeedingBuildingContainer::Initialize(std::span<PooledTemplate> speedingBuildingPools)
{
    // Only addresses are kept, so the container behind the span must not be resized afterwards.
    for (PooledTemplate& pool : speedingBuildingPools)
        _buildingTemplatePools.push_back(&pool);
    BuildingMinZ->SetActive(false);
    BuildingMaxZ->SetActive(false);
    // OnFrame treats a positive stop time that has been reached as standing still, until
    // StartScrolling sets it to -1.
    _timeToStopScrolling = Time().Now;
    for (float front = BuildingMinZ->Position().Z; front < BuildingMaxZ->Position().Z;)
    {
        SpeedingBuilding& building = spawn();
        // Puts the building's near end exactly at front. With front at -100, a length of 20 and a
        // padding of 5, the next one begins at -75.
        shift(building, front - building.MinZTransform->Position().Z);
        _speedingBuildings.emplace_back(building);
        const float next = building.MaxZTransform->Position().Z + PaddingBetweenBuildings;
        // Without progress along z, this loop would never end.
        if (next <= front)
            throw std::runtime_error("A building has no length along z: " + building.Self().Name);
        front = next;
    }
}

void SpeedingBuildingContainer::StopScrolling() { _timeToStopScrolling = Time().Now + StopScrollingDuration; }

void SpeedingBuildingContainer::OverrideNextSpawnWithHideoutBuilding(Object& hideoutBuildingTemplate)
{
    _hideoutOverrideTemplate = hideoutBuildingTemplate;
}

// The building's place along z is still arbitrary here, so each caller has to shift it into the
// row.
SpeedingBuilding& SpeedingBuildingContainer::spawn()
{
    Object* building = nullptr;
    if (_hideoutOverrideTemplate)
    {
        building = &App::Current().World.Instantiate(*_hideoutOverrideTemplate);
        _hideoutOverrideTemplate = nullptr;
    }
    else
        building = Shown::Here().Chance.Pick(_buildingTemplatePools)->InstantiateNewObject();
    building->SetParent(&Self(), Keep::LocalPose);
    return *building->Find<SpeedingBuilding>();
}

void SpeedingBuildingContainer::OnFrame()
{
    if (_speedingBuildings.empty() || (_timeToStopScrolling > 0 && Time().Now >= _timeToStopScrolling))
        return;
    // The speed falls evenly to zero: with a duration of 2 seconds and 0.5 left, the row moves at
    // a quarter of its speed.
    const float part =
        _timeToStopScrolling > 0 ? static_cast<float>(_timeToStopScrolling - Time().Now) / StopScrollingDuration : 1;
    travel(part * BuildingTravelSpeed * Time().Delta);
}

void SpeedingBuildingContainer::travel(float way)
{
    const float minZ = BuildingMinZ->Position().Z, maxZ = BuildingMaxZ->Position().Z;
    // Changes to the list wait until the loop is over, because inserting or erasing inside it
    // would move the indexes.
    SpeedingBuilding *newFirst = nullptr, *newLast = nullptr;
    std::vector<Ref<SpeedingBuilding>> leaving;
    for (size_t i = 0; i < _speedingBuildings.size(); ++i)
    {
        SpeedingBuilding& building = *_speedingBuildings[i];
        shift(building, way);
        const float front = building.MinZTransform->Position().Z, back = building.MaxZTransform->Position().Z;
        if ((BuildingTravelSpeed < 0 && back < minZ) || (BuildingTravelSpeed > 0 && front > maxZ))
            leaving.emplace_back(building);
        // Add buildings only where they enter. At the other end, a new one would leave again at once.
        if (i == 0 && BuildingTravelSpeed > 0 && front > minZ)
        {
            newFirst = &spawn();
            // The new building's far end goes one padding before the first one. If that one begins
            // at -98 and the padding is 5, the new one ends at -103.
            shift(*newFirst, front - PaddingBetweenBuildings - newFirst->MaxZTransform->Position().Z);
        }
        else if (i + 1 == _speedingBuildings.size() && BuildingTravelSpeed < 0 && back < maxZ)
        {
            newLast = &spawn();
            shift(*newLast, back + PaddingBetweenBuildings - newLast->MinZTransform->Position().Z);
        }
    }
    if (newFirst)
        _speedingBuildings.insert(_speedingBuildings.begin(), *newFirst);
    if (newLast)
        _speedingBuildings.emplace_back(*newLast);
    for (const Ref<SpeedingBuilding>& building : leaving)
    {
        std::erase(_speedingBuildings, building);
        if (PooledTemplateReference* home = building->Find<PooledTemplateReference>())
            home->DestroyOrReturnToPool();
    }
}

void CityTraffic::Describe(TypeOf<CityTraffic>& type)
{
    type.Field("Buildings", &CityTraffic::Buildings);
    type.Field("Row", &CityTraffic::Row);
}

void CityTraffic::OnStarted()
{
    // The order matters: Initialize sets a stop time, which would undo an earlier StartScrolling.
    Row->Initialize(Buildings);
    Row->StartScrolling();
}

} // namespace tarnwick
