/*
 * Switches its mesh off at the start unless the level editor is running; without a mesh it does
 * nothing.
 */
#include "story/FleetOverseerJumpPoint.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

void FleetOverseerJumpPoint::OnStarted()
{
    MeshRenderer* mark = Find<MeshRenderer>();
    if (mark && !GameModeManager::IsInLevelEditor())
        mark->SetEnabled(false);
}

} // namespace tarnwick
