/*
 * Keeps the navigation mesh in step with the visible part of the level. Events only set a flag,
 * which OnLateFrame turns into one scan when no other is running; RefreshMesh then fits the bounds
 * to the visible objects before it scans. UpdateRegion bypasses the flag and passes its box
 * straight to the mesh. The debugging balls are a pool that is reused from frame to frame.
 */
#include "ai/paths/PathfindingManager.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/navigation/NavigationMesh.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSectionManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void PathfindingManager::Describe(TypeOf<PathfindingManager>& type)
{
    type.Field("DebugDrawPaths", &PathfindingManager::DebugDrawPaths);
    type.Field("DebugBallTemplate", &PathfindingManager::DebugBallTemplate);
}

bool PathfindingManager::LevelUsesPathfinding() { return GameModeManager::UsesPathfinding(); }

NavigationMesh& PathfindingManager::GetMesh() const { return *Find<NavigationMesh>(); }

void PathfindingManager::OnStarted()
{
    // Listens in every mode, since the handler itself checks the mode each time an event arrives.
    for (Event<> change : {GlobalEvents::SectionMadeVisible, GlobalEvents::LevelEditorElevatorDoorsFullyOpened})
        GlobalEventManager::Instance()->AddEventListener(change, this,
                                                         &PathfindingManager::RefreshPathfindingAfterLevelChange);
}

void PathfindingManager::RefreshPathfindingAfterLevelChange()
{
    if (LevelUsesPathfinding() && !GameFlowManager::Instance()->IsInEditorMode())
        RefreshMeshOnNextFrame();
}

void PathfindingManager::OnLateFrame()
{
    // While a scan is running the flag stays set, so the request is kept for a later frame.
    if (_shouldRefreshNextFrame && !GetMesh().IsScanning())
    {
        // Cleared before the routine starts, because RefreshMesh may set the flag again, and
        // clearing it afterwards could lose that request.
        _shouldRefreshNextFrame = false;
        Start(RefreshMesh());
    }
    // Also runs after DebugDrawPaths has been turned off, until the remaining balls are gone.
    if (DebugDrawPaths || !_debugBalls.empty())
        drawPaths();
}

Routine PathfindingManager::RefreshMesh()
{
    NavigationMesh& mesh = GetMesh();
    if (mesh.IsScanning())
    {
        // The running scan may already have passed the place that has changed.
        RefreshMeshOnNextFrame();
        co_return;
    }
    // The bounds must be set before Scan, which is given no area of its own.
    mesh.ForcedBounds = BoundsForMeshes(LevelSectionManager::Instance()->GetVisibleObjects());
    mesh.ForcedBounds.Grow(mesh.WalkableHeight / 2);
    co_await mesh.Scan();
}

void PathfindingManager::UpdateRegion(const Bounds& bounds)
{
    const Vector3 centre = bounds.Centre(), size = bounds.Size();
    TheLog().Message(Format("Updating graphs for: centre ({0}, {1}, {2}), size ({3}, {4}, {5})", centre.X, centre.Y,
                            centre.Z, size.X, size.Y, size.Z));
    GetMesh().UpdateRegion(bounds);
}

Bounds PathfindingManager::BoundsForMeshes(std::span<ObjectPlacedInLevel* const> visibleObjects)
{
    // Null objects and objects without renderer bounds are skipped. If nothing is added, the box
    // stays empty and is replaced below.
    Bounds all;
    for (ObjectPlacedInLevel* object : visibleObjects)
        if (const std::optional<Bounds> box = object ? object->GetGlobalRendererBounds() : std::nullopt)
            all.Add(*box);
    return all.IsEmpty() ? Bounds::Around(Vector3::One(), Vector3::One()) : all;
}

void PathfindingManager::drawPaths()
{
    size_t shown = 0;
    const auto show = [&](const Vector3& position, float radius)
    {
        if (shown == _debugBalls.size())
            _debugBalls.emplace_back(App::Current().World.Instantiate(*DebugBallTemplate, Placement(Self())));
        Object& ball = *_debugBalls[shown++];
        ball.SetPosition(position);
        ball.SetLocalScale(Vector3::One() * radius);
    };
    for (const Character* character : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (const AISwordsmanController* ai = character->Find<AISwordsmanController>();
            DebugDrawPaths && ai && ai->GetRoute().GetPath())
        {
            // A path with three points takes five balls: the next location, the end, and one for
            // each point.
            const AIRoute& route = ai->GetRoute();
            show(route.GetNextPathLocation(), 2);
            show(route.GetPath()->To, 2);
            for (const NavigationPath::Point& point : route.GetPath()->Points)
                show(point.Position, 1);
        }
    // Removes what this frame did not use: with 7 balls and 5 shown, the last two go. With
    // debugging off, none is shown, so all go.
    for (; _debugBalls.size() > shown; _debugBalls.pop_back())
        _debugBalls.back()->Destroy();
}

} // namespace tarnwick
