/*
 * On the server, subscribes to the global event for level cleanup and destroys the object when it
 * fires; elsewhere, no listener is added.
 */
#include "presentation/effects/DestroyOnLevelCleanup.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "engine/world/App.h"

namespace tarnwick
{

void DestroyOnLevelCleanup::OnStarted()
{
    if (TheSession().IsServer())
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelCleanupStarted, this,
                                                         &DestroyOnLevelCleanup::onLevelCleanupStarted);
}

} // namespace tarnwick
