/*
 * Copies the end point and direction set on a placed link to the child EndNode and to the
 * NavigationLink beside it. In the level editor and while screenshots are taken, the end point is
 * copied again in OnFrame, so edits become visible; OneWay is copied only at the start.
 */
#include "ai/paths/AIPathfindingLink.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

void AIPathfindingLink::Describe(TypeOf<AIPathfindingLink>& type)
{
    type.Field("EndX", &AIPathfindingLink::EndX).IncludeInLevelEditor();
    type.Field("EndY", &AIPathfindingLink::EndY).IncludeInLevelEditor();
    type.Field("EndZ", &AIPathfindingLink::EndZ).IncludeInLevelEditor();
    type.Field("OneWay", &AIPathfindingLink::OneWay).IncludeInLevelEditor();
    type.Field("EndNode", &AIPathfindingLink::EndNode);
}

// The level's values are set only after the object has been created.
void AIPathfindingLink::OnStarted()
{
    EndNode->SetLocalPosition({EndX, EndY, EndZ});
    Find<NavigationLink>()->OneWay = OneWay;
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    for (MeshRenderer* marker : Self().AllBelow<MeshRenderer>())
        marker->SetEnabled(false);
    // The editor and screenshot modes have returned above, because they still need OnFrame to
    // follow edits.
    EndFrameSteps();
}

void AIPathfindingLink::OnFrame() { EndNode->SetLocalPosition({EndX, EndY, EndZ}); }

} // namespace tarnwick
