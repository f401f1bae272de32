/*
 * Wraps Bullet's dynamic bounding volume tree. Add stores an enlarged box with a pointer to its
 * proxy and returns the leaf, which is the handle for the other calls until Remove. Move changes
 * the tree only when the exact box has left the stored one. The queries append to the caller's
 * list without clearing it, and compare enlarged boxes, so their results are only candidates.
 */
#include "engine/physics/Tree.h"
#include "engine/physics/Bullet.h"
#include <BulletCollision/BroadphaseCollision/btDbvt.h>

namespace tarnwick
{

namespace
{
// Added on every side, so a box 1 wide is stored 1.5 wide.
constexpr float margin = 0.25f;

btDbvtVolume volumeOf(const Bounds& box) { return btDbvtVolume::FromMM(ToBullet(box.Min), ToBullet(box.Max)); }
btDbvtVolume larger(const Bounds& box)
{
    btDbvtVolume volume = volumeOf(box);
    volume.Expand(btVector3(margin, margin, margin));
    return volume;
}

struct Collector : btDbvt::ICollide
{
    explicit Collector(std::vector<Proxy*>& found) : Found(found) {}
    void Process(const btDbvtNode* leaf) { Found.push_back(static_cast<Proxy*>(leaf->data)); }
    std::vector<Proxy*>& Found;
};
} // namespace

Tree::Tree() : _tree(std::make_unique<btDbvt>()) {}
Tree::~Tree() = default;

Tree::Leaf Tree::Add(const Bounds& box, Proxy& proxy) { return _tree->insert(larger(box), &proxy); }

void Tree::Remove(Leaf leaf) { _tree->remove(leaf); }

bool Tree::Move(Leaf leaf, const Bounds& box, const Vector3& motion)
{
    btDbvtVolume volume = volumeOf(box);
    if (leaf->volume.Contain(volume))
        return false;
    volume = larger(box);
    // Extends only the sides that the motion points to: 0.2 along x raises the maximum x by 0.6
    // and leaves the minimum.
    volume.SignedExpand(ToBullet(motion.Limited(1) * 3)); // it will probably keep moving
    _tree->update(leaf, volume);
    return true;
}

bool Tree::AreNear(Leaf a, Leaf b) { return Intersect(a->volume, b->volume); }

void Tree::Overlapping(const Bounds& box, std::vector<Proxy*>& found) const
{
    Collector collector(found);
    _tree->collideTV(_tree->m_root, volumeOf(box), collector);
}

void Tree::Near(Leaf leaf, std::vector<Proxy*>& found) const
{
    Collector collector(found);
    // The leaf's volume overlaps itself, so its own proxy is among the results.
    _tree->collideTV(_tree->m_root, leaf->volume, collector);
}

void Tree::Along(const Ray& ray, float length, float radius, std::vector<Proxy*>& found) const
{
    if (!_tree->m_root)
        return;
    Collector collector(found);
    btVector3 inverse, around(radius, radius, radius);
    unsigned signs[3];
    for (int i = 0; i < 3; ++i)
    {
        // A huge value replaces the division by zero for an axis along which the ray doesn't
        // advance.
        inverse[i] = ray.Direction[i] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / ray.Direction[i];
        signs[i] = inverse[i] < 0;
    }
    const btDbvtNode* room[btDbvt::DOUBLE_STACKSIZE];
    btAlignedObjectArray<const btDbvtNode*> stack;
    stack.initializeFromBuffer(room, 0, btDbvt::DOUBLE_STACKSIZE);
    // Growing each box by the radius lets a thin ray stand for a thick one.
    _tree->rayTestInternal(_tree->m_root, ToBullet(ray.Origin), ToBullet(ray.At(length)), inverse, signs, length,
                           -around, around, stack, collector);
}

} // namespace tarnwick
