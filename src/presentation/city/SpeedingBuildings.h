#pragma once
#include "core/util/PooledTemplate.h"
#include "engine/world/App.h"

namespace tarnwick
{

class SpeedingBuilding : public Component
{
public:
    /// The building's ends along z.
    Ref<Object> MinZTransform, MaxZTransform;

    static void Describe(TypeOf<SpeedingBuilding>& type);
};

/// An endless row of buildings that moves past along z. Buildings that leave at one end are replaced at the other.
class SpeedingBuildingContainer : public Component
{
public:
    /// Negative values move the buildings towards -z.
    float BuildingTravelSpeed = 0;
    float PaddingBetweenBuildings = 0;
    /// The ends of the visible stretch.
    Ref<Object> BuildingMinZ, BuildingMaxZ;
    /// Seconds until the buildings stand still.
    float StopScrollingDuration = 1;

    static void Describe(TypeOf<SpeedingBuildingContainer>& type);

    /// Creates the first buildings, which do not move yet. The pools are not owned, and must live at least as long as
    /// this row.
    void Initialize(std::span<PooledTemplate> speedingBuildingPools);
    void StartScrolling() { _timeToStopScrolling = -1; }
    void StopScrolling();
    /// Uses this template once, for the next building.
    void OverrideNextSpawnWithHideoutBuilding(Object& hideoutBuildingTemplate);
    const std::vector<Ref<SpeedingBuilding>>& Buildings() const { return _speedingBuildings; }

    void OnFrame() override;

private:
    SpeedingBuilding& spawn();
    void travel(float way);

    std::vector<PooledTemplate*> _buildingTemplatePools;
    std::vector<Ref<SpeedingBuilding>> _speedingBuildings;
    Ref<Object> _hideoutOverrideTemplate;
    double _timeToStopScrolling = -1;
};

/// The city around the stadium: starts a row of buildings that never stops.
class CityTraffic : public Component
{
public:
    std::vector<PooledTemplate> Buildings;
    Ref<SpeedingBuildingContainer> Row;

    static void Describe(TypeOf<CityTraffic>& type);
    void OnStarted() override;
};

} // namespace tarnwick
