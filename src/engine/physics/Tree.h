#pragma once
#include "engine/base/Bounds.h"
#include <memory>
#include <vector>

struct btDbvt;
struct btDbvtNode;

namespace tarnwick
{

struct Proxy;

/// Finds colliders by their bounding boxes. The stored boxes are a little larger, so that small movements cost nothing.
class Tree
{
public:
    using Leaf = btDbvtNode*;

    Tree();
    ~Tree();
    Leaf Add(const Bounds& box, Proxy& proxy);
    void Remove(Leaf leaf);
    /// Returns true if the collider left its stored box and may therefore have new neighbours.
    bool Move(Leaf leaf, const Bounds& box, const Vector3& motion);
    static bool AreNear(Leaf a, Leaf b);

    void Overlapping(const Bounds& box, std::vector<Proxy*>& found) const;
    void Near(Leaf leaf, std::vector<Proxy*>& found) const;
    /// Finds colliders along a ray of this radius.
    void Along(const Ray& ray, float length, float radius, std::vector<Proxy*>& found) const;

private:
    std::unique_ptr<btDbvt> _tree;
};

} // namespace tarnwick
