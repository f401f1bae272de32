#pragma once
#include "engine/physics/Cast.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Shape.h"
#include "engine/physics/Tree.h"

class btCollisionAlgorithm;
class btCollisionObject;
class btRigidBody;

namespace tarnwick
{

struct Body;
struct Pair;
class Physics;
class Solver;

/// An enabled collider, as seen by the search tree and the solver.
struct Proxy
{
    ~Proxy();
    /// True if it is part of a body that the solver is moving.
    bool IsAwake() const;
    Collider* Who = nullptr;
    /// The serial number of the collider. It determines the order of all results.
    uint64_t Serial = 0;
    /// Unique and never reused: a collider that was disabled and enabled again gets a new one.
    uint64_t Stay = 0;
    std::shared_ptr<Shape> Form; // null while there is nothing to collide with
    Matrix Pose;
    Bounds Box;
    uint32_t Version = 0; // incremented with each change of pose or shape
    int64_t LookedAt = 0; // the step in which its last change was processed
    int Layer = 0;
    uint32_t Meets = 0;
    bool IsTrigger = false;
    Body* Owner = nullptr;
    Tree* In = nullptr;
    Tree::Leaf Leaf = nullptr;
    std::vector<Pair*> Pairs;

    int Changed = -1; // its index in the list of changed colliders, or -1
    bool ParentChanged = true;
    bool SeeksPairs = false;
    uint32_t Hears = 0;                        // the callbacks that components on its object implement
    uint64_t Newest = 0;                       // the serial of that object's last component when Hears was computed
    std::unique_ptr<btCollisionObject> Ground; // represents it in the solver while it has no body
};

/// An enabled RigidBody.
struct Body
{
    ~Body();
    Object& At() const { return Who->Self(); }
    RigidBody* Who = nullptr;
    std::vector<Proxy*> Parts;
    std::unique_ptr<btRigidBody> Rigid;
    /// The principal axes at the centre of mass, relative to the object. The solver's pose is the object's pose times
    /// this.
    Matrix Frame;
    bool IsNew = true;
    bool Moved = true; // by anything other than the solver
    bool MassChanged = true;
    bool IsDynamic = false;
    bool Asleep = false;
    float AtRest = 0; // seconds at rest
    float Reach = 1;  // average distance of its mass from the centre
    Vector3 Inertia;  // for a mass of one, around the axes of the frame
    int Depth = 0;
    uint32_t Hears = 0; // the contact callbacks that components on its object implement, as of step HearsAt
    int64_t HearsAt = -1;
};

inline bool Proxy::IsAwake() const { return Owner && Owner->IsDynamic && !Owner->Asleep; }

/// Two colliders whose boxes are close to each other.
struct Pair
{
    enum class Kind : uint8_t
    {
        None,
        Trigger, ///< one of them is a trigger
        Solve,   ///< both are solid, and at least one can be pushed
        Touch,   ///< both are solid, and neither can be pushed: only reported
    };
    Proxy* A; // the older one
    Proxy* B;
    Kind Is;
    bool Inside = false;
    bool IsNew = true; // until the end of its first step
    bool IsHot = false;
    int Place = 0;
    Vector3 Axis;
    uint32_t VersionA = 0, VersionB = 0; // the versions for which Inside was computed
    btCollisionAlgorithm* Contact = nullptr;
};

/// The implementation of Physics. It keeps colliders at their transforms, finds which ones meet, and collects the
/// events to report.
class Space
{
public:
    explicit Space(Physics& physics);
    ~Space();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Changed(Proxy& proxy);

    /// Updates the body's parts, mass and pose now instead of in the next step.
    void Settle(Body& body);
    /// Call this after the body became kinematic or dynamic.
    void KindChanged(Body& body);

    /// Splits a transform into a pose and the remaining scale. If the transform is mirrored, the scale has a negative
    /// x.
    static Vector3 TakeScale(const Object& object, Matrix& pose);
    /// Reduces the range enter..leave of a ray to the part inside a box. Returns false if nothing is left.
    static bool Clip(const Ray& ray, const Bounds& box, float& enter, float& leave);

    /// Updates all changed colliders in these layers.
    void Follow(uint32_t layers = 0xFFFFFFFFu);
    void Step(float seconds);
    void Report();
    /// Returns hits in no particular order, at most one per collider.
    void Find(const Cast& cast, bool nearestOnly, std::vector<Hit>& hits);
    /// Finds solid colliders in these layers that overlap a box and can stop a capsule.
    void Obstacles(const CharacterCapsule& capsule, uint32_t layers, const Bounds& box, std::vector<Proxy*>& found);
    /// Finds solid colliders in these layers that overlap a box and cannot be pushed, in order of their creation.
    std::vector<const Proxy*> Fixed(uint32_t layers, const Bounds& box);

    /// The body whose object the solver is currently moving.
    const Body* Writing = nullptr;

private:
    struct Event
    {
        enum Kind : uint8_t
        {
            Exit,
            Enter,
            Stay,
            ContactBegin,
            ContactStay,
            ContactEnd
        };
        Kind Is;
        Collider* Own; // valid until the end of the frame, which is after the reports
        Collider* Other;
        uint64_t OwnSerial, OtherSerial, OwnStay, OtherStay;
        size_t FirstPoint, PointCount;
    };

    void look(Proxy& proxy);
    void attach(Proxy& proxy, Body* body);
    Body* bodyAbove(const Object& object) const;
    void recheckPairs(Proxy& proxy);
    void seekPairs(Proxy& proxy);
    void findPairs();
    static Pair::Kind kindOf(const Proxy& a, const Proxy& b);
    void drop(Pair& pair);
    void wakeNeighbours(Proxy& proxy);
    /// Called when a solid collider appears, disappears or changes. Wakes its own body and the bodies that touch it.
    void disturb(Proxy& proxy);
    uint32_t hears(const Proxy& proxy);
    Tree& treeFor(const Proxy& proxy);
    /// Writes to _found. The result may include triggers.
    void findSolids(const Bounds& box);
    void collide();
    /// Returns how far a body must be moved back from its next pose, so that it does not pass through anything fixed.
    Vector3 setBack(const Body& body, const Vector3& position, const Quaternion& rotation);
    void meet();
    void tell(Pair& pair, bool inside, uint32_t heardByA, uint32_t heardByB);
    static void deliver(const Event& event, std::span<const ContactPoint> points);

    Physics& _physics;
    // Most triggers are parts of bodies that listen to no trigger events and are close together. They have their own
    // tree, so that they slow down no searches except those of the few colliders that listen for triggers.
    Tree _listeners, _deafSolids, _deafVolumes;
    std::unique_ptr<Solver> _solver;
    std::vector<Proxy*> _changed;
    std::vector<Proxy*> _seekers;
    std::vector<std::unique_ptr<Body>> _bodies;
    std::vector<std::unique_ptr<Pair>> _pairs;
    std::vector<Pair*> _hot; // during a step: the pairs for the solver in which at least one body is awake
    std::vector<Event> _events;
    std::vector<ContactPoint> _points;
    std::vector<Proxy*> _found;
    Vector3 _gravity; // of the last step
    uint64_t _lastStay = 0;
    int64_t _step = 0;
};

} // namespace tarnwick
