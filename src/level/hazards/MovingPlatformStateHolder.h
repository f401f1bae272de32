#pragma once
#include "engine/session/EntityBehaviour.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class MovingPlatform;

/// The entity that holds a platform's motion. Platforms are part of the level, which each peer creates by itself. On a
/// client, the entity therefore looks for its platform, or waits until it exists.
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
