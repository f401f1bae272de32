/*
 * Connects a platform's networked state to the platform itself. On the server, the platform
 * creates its holder and calls SetOwner. On a client, either may appear first, so the holder
 * searches by index when it attaches, when its index changes and when a platform reports its
 * creation.
 */
#include "level/hazards/MovingPlatformStateHolder.h"
#include "core/foundation/GlobalEventManager.h"
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

void MovingPlatformStateHolder::Attached()
{
    if (IsOwner())
        return;
    State()->UniqueIndex.AddCallback(this, &MovingPlatformStateHolder::tryFindOwnerAndSetState);
    tryFindOwnerAndSetState();
    // Listens even if a platform was found. It may belong to the last level, if a slow client has not removed that yet.
    if (!std::exchange(_hasAddedMovingPlatformListener, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MovingPlatformCreated, this,
                                                         &MovingPlatformStateHolder::onMovingPlatformCreated);
}

void MovingPlatformStateHolder::Detached() { letGo(); }

bool MovingPlatformStateHolder::belongsTo(const MovingPlatform& platform) const
{
    return State() && platform.GetUniqueIndex() == State()->UniqueIndex;
}

void MovingPlatformStateHolder::tryFindOwnerAndSetState()
{
    for (MovingPlatform* platform : App::Current().World.All<MovingPlatform>())
        if (belongsTo(*platform))
            return SetOwner(*platform);
}

void MovingPlatformStateHolder::onMovingPlatformCreated(MovingPlatform* platform)
{
    // A living owner is kept. Only a missing or doomed one gives way to the new platform.
    if ((!_owner || _owner->IsDoomed()) && belongsTo(*platform))
        SetOwner(*platform);
}

void MovingPlatformStateHolder::SetOwner(MovingPlatform& movingPlatform)
{
    letGo();
    _owner = movingPlatform;
    if (!State())
        return;
    movingPlatform.SetNetworkState(State());
    movingPlatform.SetPlatformStateHolder(this);
}

void MovingPlatformStateHolder::letGo()
{
    // Another holder may have taken over the platform by now. Clearing the state without this
    // check would cut the platform off from that one.
    if (_owner && _owner->IsFedBy(*this))
        _owner->SetNetworkState(nullptr);
    _owner = nullptr;
}

} // namespace tarnwick
