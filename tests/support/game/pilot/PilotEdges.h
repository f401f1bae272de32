#pragma once
#include "engine/base/Vector.h"
#include <deque>
#include <set>
#include <vector>

namespace tarnwick
{

/// Finds edges over nothing: places that a robot can reach by walking and jumping, and where it would fall out of the
/// level. It floods the level from the robot's feet, and tests the same colliders as the robot. Doors open and sections
/// change, so repeat it now and then.
class PilotEdges
{
public:
    struct Edge
    {
        /// The last ground, and the way into the void.
        Vector3 Ground, Way;
        bool IsByJump = false;
    };

    /// Returns one edge for each place where it has not found any before.
    std::vector<Edge> FindMore(const Vector3& feet);

private:
    void flood(const Vector3& feet);
    /// Steps or jumps to the neighbouring cell.
    void goOn(const Vector3& ground, const Vector3& way);
    /// Jumps ahead over a gap or down from a ledge.
    void leap(const Vector3& ground, const Vector3& way);
    void arriveAt(const Vector3& ground);

    std::deque<Vector3> _open;
    std::set<std::tuple<int, int, int>> _reached, _told;
    std::vector<Edge> _edges;
};

} // namespace tarnwick
