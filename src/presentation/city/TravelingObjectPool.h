#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/world/App.h"
#include <deque>

namespace tarnwick
{

/// A steady stream of identical objects, such as traffic. They travel from here to an end point at constant speed, with
/// varying gaps. Objects that arrive start again.
class TravelingObjectPool : public Component
{
public:
    Ref<Object> EndPosition;
    /// Seconds from start to end.
    float TravelTime = 1;
    int NumPoolObjects = 0;
    Ref<Object> SpawnObjectTemplate;
    /// If true, the objects are already spread along the way at the start.
    bool StartDistributed = false;
    /// Added to each gap.
    MinMaxRange SeparationVariance;
    /// If true, changes to the settings above take effect while it runs.
    bool DebugMode = false;

    static void Describe(TypeOf<TravelingObjectPool>& type);
    const std::vector<Ref<Object>>& ObjectsInTransit() const { return _objectsInTransit; }

    void OnStarted() override;
    void OnFrame() override;

private:
    void measure();
    void fill();
    void distribute();
    float nextGap() const;
    Object& enter(const Vector3& position);

    std::deque<Ref<Object>> _unusedPoolObjects;
    std::vector<Ref<Object>> _objectsInTransit;
    Vector3 _travelDirection;
    float _startToEndDistance = 0, _carSeparationDistance = 0, _nextSeparationDistance = 0;
};

} // namespace tarnwick
