/*
 * Tells a late player the state of the level's objects, and lets a client's object accept only
 * events that carry its own network index. An index of 0 means that there is no placed object to
 * refer to, so SwitchedByServer neither sends nor accepts it.
 */
#include "level/objects/ToldToLatecomers.h"
#include "engine/session/Session.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "net/schema/LevelObjectEvents.h"

namespace tarnwick
{

void ToldToLatecomers::TellAll(Connection& latecomer)
{
    std::vector<ToldToLatecomers*> objects = App::Current().World.All<ToldToLatecomers>(Look::Everywhere);
    // Ascending, so the latest change is sent last and prevails. Objects with equal numbers keep
    // their order.
    std::ranges::stable_sort(objects, {}, &ToldToLatecomers::numberOfLastChange);
    for (const ToldToLatecomers* object : objects)
        if (object->HasStarted())
            object->tell(latecomer);
}

int ToldToLatecomers::networkIndex() const
{
    const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    return placed ? placed->GetNetworkIndex() : 0;
}

bool ToldToLatecomers::isMeant(int index) const
{
    return index != 0 && index == networkIndex() && TheSession().IsClient();
}

void SwitchedByServer::tell(const Route& route) const
{
    if (const int index = networkIndex(); index != 0)
        LevelObjectStateEvent::Post(route, index, isOn());
}

void SwitchedByServer::OnEvent(LevelObjectStateEvent& event)
{
    if (isMeant(event.UniqueLevelID))
        takeState(event.IsOn);
}

} // namespace tarnwick
