/*
 * Moves a fixed set of objects from this object's position to EndPosition and reuses those that
 * arrive. Each object is either in transit and active, or waiting and inactive in a queue.
 * OnStarted measures the way, fills the queue and may spread the objects; OnFrame then moves them
 * and lets the next one enter once the last has gone far enough.
 */
#include "presentation/city/TravelingObjectPool.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void TravelingObjectPool::Describe(TypeOf<TravelingObjectPool>& type)
{
    using T = TravelingObjectPool;
    type.Field("EndPosition", &T::EndPosition);
    type.Field("TravelTime", &T::TravelTime).AtLeast(0.01);
    type.Field("NumPoolObjects", &T::NumPoolObjects).AtLeast(0);
    type.Field("SpawnObjectTemplate", &T::SpawnObjectTemplate);
    type.Field("StartDistributed", &T::StartDistributed);
    type.Field("SeparationVariance", &T::SeparationVariance);
    type.Field("DebugMode", &T::DebugMode);
}

void TravelingObjectPool::OnStarted()
{
    measure();
    fill();
    if (StartDistributed)
        distribute();
    _nextSeparationDistance = nextGap();
}

void TravelingObjectPool::measure()
{
    const Vector3 way = EndPosition->Position() - Position();
    _startToEndDistance = way.Length();
    _travelDirection = way.Unit();
    // With a way of 100 and 5 objects, the average gap is 20 before the variance is added.
    _carSeparationDistance = NumPoolObjects > 0 ? _startToEndDistance / static_cast<float>(NumPoolObjects)
                                                : std::numeric_limits<float>::infinity(); // no others follow
}

float TravelingObjectPool::nextGap() const
{
    return _carSeparationDistance + Shown::Here().Chance.Float(SeparationVariance.Min, SeparationVariance.Max);
}

void TravelingObjectPool::fill()
{
    const int count = static_cast<int>(_objectsInTransit.size() + _unusedPoolObjects.size());
    if (count > NumPoolObjects)
    {
        // Only waiting objects are destroyed, and those in transit finish their way first. The
        // count above is not updated, so any shortfall this leaves is made up by the next call.
        for (const Ref<Object>& waiting : _unusedPoolObjects)
            waiting->Destroy();
        _unusedPoolObjects.clear();
    }
    for (int i = count; i < NumPoolObjects; ++i)
    {
        Object& made = App::Current().World.Instantiate(*SpawnObjectTemplate, Self());
        made.SetActive(false);
        _unusedPoolObjects.emplace_back(made);
    }
}

void TravelingObjectPool::distribute()
{
    const Vector3 way = EndPosition->Position() - Position();
    // With 5 objects on a way of 100, they start at 0, 20, 40, 60 and 80, each moved by its own
    // variance. The loop ends because enter takes one object from the queue each time.
    for (int i = 0; !_unusedPoolObjects.empty(); ++i)
        enter(Position() + way * (static_cast<float>(i) / static_cast<float>(NumPoolObjects)) +
              _travelDirection * Shown::Here().Chance.Float(SeparationVariance.Min, SeparationVariance.Max));
}

Object& TravelingObjectPool::enter(const Vector3& position)
{
    Object& next = *_unusedPoolObjects.front();
    _unusedPoolObjects.pop_front();
    _objectsInTransit.emplace_back(next);
    next.SetPosition(position);
    next.SetActive(true);
    return next;
}

void TravelingObjectPool::OnFrame()
{
    if (DebugMode)
    {
        measure();
        fill();
    }
    // The first object has nobody to keep a gap to, so it enters right at the start.
    if (_objectsInTransit.empty())
    {
        if (!_unusedPoolObjects.empty())
            enter(Position());
        return;
    }
    const Vector3 start = Position(), step = (EndPosition->Position() - start) * (Time().Delta / TravelTime);
    const Object* last = nullptr;
    float shortest = std::numeric_limits<float>::max();
    // Going backwards lets the loop erase an entry without skipping one, since only entries
    // already visited move up.
    for (size_t i = _objectsInTransit.size(); i-- > 0;)
    {
        Object& object = *_objectsInTransit[i];
        object.SetPosition(object.Position() + step);
        const float distance = Distance(object.Position(), start);
        if (distance > _startToEndDistance)
        {
            object.SetActive(false);
            _objectsInTransit.erase(_objectsInTransit.begin() + static_cast<ptrdiff_t>(i));
            _unusedPoolObjects.emplace_back(object);
        }
        if (distance < shortest)
        {
            shortest = distance;
            last = &object;
        }
    }
    if (!last || _unusedPoolObjects.empty() || shortest <= _nextSeparationDistance)
        return;
    // The gap is measured from the last object and not from the start, so it does not depend on
    // the frame rate. If that object is 20.3 away and the gap is 20, the new one enters 0.3 along
    // the way.
    enter(last->Position() - _travelDirection * _nextSeparationDistance);
    _nextSeparationDistance = nextGap();
}

} // namespace tarnwick
