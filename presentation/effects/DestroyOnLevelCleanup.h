#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// On the server: destroys its object when the level is cleared away.
class DestroyOnLevelCleanup : public Component
{
public:
    void OnStarted() override;

private:
    void onLevelCleanupStarted() { Self().Destroy(); }
};

} // namespace tarnwick
