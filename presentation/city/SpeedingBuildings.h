#pragma once
#include "core/util/PooledTemplate.h"
#include "engine/world/App.h"

namespace tarnwick
{

class SpeedingBuilding : public Component
{
public:
    /// Its ends along z.
    Ref<Object> MinZTransform, MaxZTransform;

    static void Describe(TypeOf<SpeedingBuilding>& type);
};

/// An endless row of buildings that goes past along z. What leaves it at one end comes in again at the other.
class SpeedingBuildingContainer : public Component
{
public:
    /// Below zero they go towards -z.
    float BuildingTravelSpeed = 0;
    float PaddingBetweenBuildings = 0;
    /// The ends of the stretch that is seen.
    Ref<Object> BuildingMinZ, BuildingMaxZ;
    /// Seconds until they stand.
    float StopScrollingDuration = 1;

    static void Describe(TypeOf<SpeedingBuildingContainer>& type);

    /// Puts up the first buildings; they stand. The pools are somebody else's, who lives at least as long.
    void Initialize(std::span<PooledTemplate> speedingBuildingPools);
    void StartScrolling() { _timeToStopScrolling = -1; }
    void StopScrolling();
    /// One of a kind, where the next would come.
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

/// The city round the stadium: starts a row of buildings, and lets it go by for ever.
class CityTraffic : public Component
{
public:
    std::vector<PooledTemplate> Buildings;
    Ref<SpeedingBuildingContainer> Row;

    static void Describe(TypeOf<CityTraffic>& type);
    void OnStarted() override;
};

} // namespace tarnwick
