#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Destroys its object when the level is cleaned up. Runs on the server.
class DestroyOnLevelCleanup : public Component
{
public:
    void OnStarted() override;

private:
    void onLevelCleanupStarted() { Self().Destroy(); }
};

} // namespace tarnwick
