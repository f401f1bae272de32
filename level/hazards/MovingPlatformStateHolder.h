#pragma once
#include "engine/session/EntityBehaviour.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class MovingPlatform;

/// The entity that carries a platform's motion. Platforms come with the level, on each peer by themselves, so on a
/// client it looks for the one that it belongs to, or waits for it.
class MovingPlatformStateHolder : public EntityBehaviourOf<MovingPlatformState>
{
public:
    void SetOwner(MovingPlatform& movingPlatform);

    void Attached() override;
    void Detached() override;
    void OnDestroyed() override { letGo(); }

private:
    void tryFindOwnerAndSetState();
    void onMovingPlatformCreated(MovingPlatform* platform);
    bool belongsTo(const MovingPlatform& platform) const;
    void letGo();

    Ref<MovingPlatform> _owner;
    bool _hasAddedMovingPlatformListener = false;
};

} // namespace tarnwick
