#pragma once
#include "level/triggers/EnableAITrigger.h"
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

/// A zone that measures 6.4 in each direction and fires for any robot. Counts how often it has fired.
class ZoneCounter
{
public:
    ZoneCounter(World& world, const Vector3& position) : _counter(world.Create("Counter").Add<Counter>())
    {
        Object& area =
            world.Instantiate(*App::Current().Resources.Template("LevelObjects/Triggers/AITriggerArea"), position);
        Zone = area.Find<EnableAITrigger>();
        Zone->WorkOutsideOfCombat = Zone->EnemiesCanTrigger = true;
        Zone->AddTriggerReceiverToActivate(_counter);
    }
    EnableAITrigger* Zone;
    int Calls() const { return _counter.Calls; }

private:
    struct Counter : SimpleTriggerReceiver
    {
        int Calls = 0;
        void activateFromTrigger() override { ++Calls; }
    };
    Counter& _counter;
};

} // namespace tarnwick
