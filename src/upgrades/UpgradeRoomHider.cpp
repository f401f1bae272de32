#include "upgrades/UpgradeRoomHider.h"
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

void UpgradeRoomHider::Describe(TypeOf<UpgradeRoomHider>& type)
{
    type.Field("ObjectsToHide", &UpgradeRoomHider::ObjectsToHide);
}

void UpgradeRoomHider::OnCreated()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &UpgradeRoomHider::hide);
    for (Event<> name : {GlobalEvents::PlayerKilled, GlobalEvents::ArenaLiftPositionSet, GlobalEvents::ArenaLiftStarted,
                         GlobalEvents::GameRestarted, GlobalEvents::GhostLoweredForcefieldForEscape,
                         GlobalEvents::LevelSkippedByPlayer})
        events.AddEventListener(name, this, &UpgradeRoomHider::show);
}

void UpgradeRoomHider::setShown(bool isShown)
{
    for (Object* object : ObjectsToHide)
        if (object)
            object->SetActive(isShown);
}

} // namespace tarnwick
