#include "level/objects/ToldToLatecomers.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/LevelStreamingEvents.h"

namespace tarnwick
{

void ToldToLatecomers::OnEvent(ClientLoadedLevelEvent& event)
{
    // A client can be faster than the server. It has the right state already, and the server does not.
    if (LevelManager::Instance()->IsSpawningCurrentLevel())
        return;
    const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (Connection* client = event.Source(); client && placed && TheSession().IsServer())
        LevelObjectStateEvent::Post(*client, placed->UniqueIndex, isOnForLatecomers());
}

void ToldToLatecomers::OnEvent(LevelObjectStateEvent& event)
{
    const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (placed && placed->UniqueIndex == event.UniqueLevelID && TheSession().IsClient())
        takeState(event.IsOn);
}

} // namespace tarnwick
