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

/// An enabled collider, as the search tree and the solver see it.
struct Proxy
{
    ~Proxy();
    /// Part of a body that the solver is moving.
    bool IsAwake() const;
    Collider* Who = nullptr;
    /// Of the collider's creation: the order of everything.
    uint64_t Serial = 0;
    /// Never given twice: a collider that was off and on again is another one.
    uint64_t Stay = 0;
    std::shared_ptr<Shape> Form; // none while there is nothing to meet
    Matrix Pose;
    Bounds Box;
    uint32_t Version = 0; // counts changes of place and form
    int64_t LookedAt = 0; // the last step in or before which something about it changed
    int Layer = 0;
    uint32_t Meets = 0;
    bool IsTrigger = false;
    Body* Owner = nullptr;
    Tree* In = nullptr;
    Tree::Leaf Leaf = nullptr;
    std::vector<Pair*> Pairs;

    int Changed = -1; // its place in the list of those to look at again
    bool ParentChanged = true;
    bool SeeksPairs = false;
    uint32_t Hears = 0;                        // which callbacks reach anybody on its object
    uint64_t Newest = 0;                       // the serial of that object's last component, when Hears was found out
    std::unique_ptr<btCollisionObject> Ground; // its place in the solver while it has no body
};

/// An enabled RigidBody.
struct Body
{
    ~Body();
    Object& At() const { return Who->Self(); }
    RigidBody* Who = nullptr;
    std::vector<Proxy*> Parts;
    std::unique_ptr<btRigidBody> Rigid;
    /// The principal axes at the centre of mass, seen from the object. The solver's pose is the object's times this.
    Matrix Frame;
    bool IsNew = true;
    bool Moved = true; // by somebody else than the solver
    bool MassChanged = true;
    bool IsDynamic = false;
    bool Asleep = false;
    float AtRest = 0; // seconds
    float Reach = 1;  // how far its mass lies from the centre, on the whole
    Vector3 Inertia;  // of a unit of mass, about the axes of the frame
    int Depth = 0;
    uint32_t Hears = 0; // which contact callbacks reach anybody on its object, as of step HearsAt
    int64_t HearsAt = -1;
};

inline bool Proxy::IsAwake() const { return Owner && Owner->IsDynamic && !Owner->Asleep; }

/// Two colliders whose boxes are near one another.
struct Pair
{
    enum class Kind : uint8_t
    {
        None,
        Trigger, ///< one of them is a volume
        Solve,   ///< solid, and one can be pushed
        Touch,   ///< solid, and none can be pushed: only told
    };
    Proxy* A; // the older one
    Proxy* B;
    Kind Is;
    bool Inside = false;
    bool IsNew = true; // until the end of its first step
    bool IsHot = false;
    int Place = 0;
    Vector3 Axis;
    uint32_t VersionA = 0, VersionB = 0; // when Inside was last found out
    btCollisionAlgorithm* Contact = nullptr;
};

/// The inside of Physics: keeps colliders where their transforms are, finds who meets whom, and remembers what to tell.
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

    /// Brings its parts, mass and place up to date now, as the next step would.
    void Settle(Body& body);
    /// It became kinematic, or ceased to be.
    void KindChanged(Body& body);

    /// Splits a transform into a pose and what is left of scale; a mirrored one has a negative x.
    static Vector3 TakeScale(const Object& object, Matrix& pose);
    /// The part of a ray that lies in a box; starts from the part given.
    static bool Clip(const Ray& ray, const Bounds& box, float& enter, float& leave);

    /// Looks again at what changed, in these layers.
    void Follow(uint32_t layers = 0xFFFFFFFFu);
    void Step(float seconds);
    void Report();
    /// Hits in no order, each at most once a collider.
    void Find(const Cast& cast, bool nearestOnly, std::vector<Hit>& hits);
    /// Solid colliders in those layers that overlap a box and can stop a capsule.
    void Obstacles(const CharacterCapsule& capsule, uint32_t layers, const Bounds& box, std::vector<Proxy*>& found);
    /// Solid colliders in those layers that overlap a box and that nothing can push, in the order of their creation.
    std::vector<const Proxy*> Fixed(uint32_t layers, const Bounds& box);

    /// The body whose object the solver is moving just now.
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
        Collider* Own; // good until the end of the frame, which is after the reports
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
    /// A solid comes, goes or changes: neither its body nor what lies on it can rest as it did.
    void disturb(Proxy& proxy);
    uint32_t hears(const Proxy& proxy);
    Tree& treeFor(const Proxy& proxy);
    /// Into _found; there may be volumes among them.
    void findSolids(const Bounds& box);
    void collide();
    /// How far a body must be set back from the pose that it flies to, so that it has gone through nothing fixed.
    Vector3 setBack(const Body& body, const Vector3& position, const Quaternion& rotation);
    void meet();
    void tell(Pair& pair, bool inside, uint32_t heardByA, uint32_t heardByB);
    static void deliver(const Event& event, std::span<const ContactPoint> points);

    Physics& _physics;
    // Most volumes are parts of bodies, which listen to nothing and lie close together. Kept apart, they are in the way
    // of no search but those of the few that listen for volumes.
    Tree _listeners, _deafSolids, _deafVolumes;
    std::unique_ptr<Solver> _solver;
    std::vector<Proxy*> _changed;
    std::vector<Proxy*> _seekers;
    std::vector<std::unique_ptr<Body>> _bodies;
    std::vector<std::unique_ptr<Pair>> _pairs;
    std::vector<Pair*> _hot; // those of the solver's in which somebody is awake, during a step
    std::vector<Event> _events;
    std::vector<ContactPoint> _points;
    std::vector<Proxy*> _found;
    Vector3 _gravity; // of the last step
    uint64_t _lastStay = 0;
    int64_t _step = 0;
};

} // namespace tarnwick
