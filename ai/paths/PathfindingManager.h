#pragma once
#include "core/foundation/Singleton.h"
#include "engine/base/Bounds.h"
#include <span>

namespace tarnwick
{

class NavigationMesh;
class ObjectPlacedInLevel;

/// Decides when the NavigationMesh on its object is scanned, and where: over the sections of the level that are shown,
/// in the modes in which robots follow paths.
class PathfindingManager : public Singleton<PathfindingManager>
{
public:
    /// For those who build levels: balls show the path of every robot.
    bool DebugDrawPaths = false;
    /// A ball of radius 1.
    Ref<Object> DebugBallTemplate;

    static void Describe(TypeOf<PathfindingManager>& type);

    static bool LevelUsesPathfinding();
    NavigationMesh& GetMesh() const;

    /// Not in the editor, and not where nobody follows paths.
    void RefreshPathfindingAfterLevelChange();
    /// At the end of the frame, however often it is asked; while a scan is running, after that one.
    void RefreshMeshOnNextFrame() { _shouldRefreshNextFrame = true; }
    Routine RefreshMesh();
    void UpdateRegion(const Bounds& bounds);
    /// A small box where none of them has a size.
    static Bounds BoundsForMeshes(std::span<ObjectPlacedInLevel* const> visibleObjects);

    void OnStarted() override;
    void OnLateFrame() override;

private:
    void drawPaths();

    bool _shouldRefreshNextFrame = false;
    std::vector<Ref<Object>> _debugBalls;
};

} // namespace tarnwick
