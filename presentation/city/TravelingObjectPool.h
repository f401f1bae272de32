#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/world/App.h"
#include <deque>

namespace tarnwick
{

/// A steady stream of alike objects, such as traffic: from here to an end, at one speed, with gaps that vary. Whoever
/// arrives begins anew.
class TravelingObjectPool : public Component
{
public:
    Ref<Object> EndPosition;
    /// Seconds from start to end.
    float TravelTime = 1;
    int NumPoolObjects = 0;
    Ref<Object> SpawnObjectTemplate;
    /// They are on their way already when it starts.
    bool StartDistributed = false;
    /// Added to each gap.
    MinMaxRange SeparationVariance;
    /// Follows changes of all that while it runs.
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
