#pragma once
#include "core/foundation/Singleton.h"
#include "engine/base/Bounds.h"
#include <span>

namespace tarnwick
{

class NavigationMesh;
class ObjectPlacedInLevel;

/// Decides when and where the NavigationMesh on the same object is scanned. It covers the sections of the level that
/// are shown, and is used only in modes where robots follow paths.
class PathfindingManager : public Singleton<PathfindingManager>
{
public:
    /// A debugging aid for level authors: shows the path of every robot as a series of balls.
    bool DebugDrawPaths = false;
    /// A ball of radius 1.
    Ref<Object> DebugBallTemplate;

    static void Describe(TypeOf<PathfindingManager>& type);

    static bool LevelUsesPathfinding();
    NavigationMesh& GetMesh() const;

    /// Does nothing in the editor, and in modes without pathfinding.
    void RefreshPathfindingAfterLevelChange();
    /// Scans once at the end of the frame, however often this is called. If a scan is already running, waits until it
    /// has finished.
    void RefreshMeshOnNextFrame() { _shouldRefreshNextFrame = true; }
    Routine RefreshMesh();
    void UpdateRegion(const Bounds& bounds);
    /// Returns a small box if none of the objects has a size.
    static Bounds BoundsForMeshes(std::span<ObjectPlacedInLevel* const> visibleObjects);

    void OnStarted() override;
    void OnLateFrame() override;

private:
    void drawPaths();

    bool _shouldRefreshNextFrame = false;
    std::vector<Ref<Object>> _debugBalls;
};

} // namespace tarnwick
