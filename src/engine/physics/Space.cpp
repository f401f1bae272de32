/*
 * Keeps one proxy per enabled collider, stores it in one of three search trees, and turns
 * closeness in those trees into pairs, solver contacts and events. Changes are only queued by
 * Changed; Follow works the queue off, so the step and the queries start with it. A step takes
 * over masses and poses, finds pairs, solves, writes the new poses back, follows again and only
 * then decides which pairs meet. The resulting events wait until Report delivers them. Searches
 * share the buffer _found, so one result must be used up before the next search starts.
 */
#include "engine/physics/Space.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Solver.h"
#include "engine/world/App.h"
#include <btBulletDynamicsCommon.h>
#include <tuple>

namespace tarnwick
{

namespace
{
// Hearing any of these three also decides the tree: treeFor puts such a collider among the
// listeners, even if it is solid.
constexpr uint32_t triggerCalls =
    Component::HearsTriggerEnter | Component::HearsTriggerStay | Component::HearsTriggerExit;
constexpr uint32_t contactCalls =
    Component::HearsContactBegin | Component::HearsContactStay | Component::HearsContactEnd;
constexpr float nearness = 0.02f; // solid colliders this close to each other count as touching
// A thousand objects in one place would make half a million pairs. Therefore, two colliders that cannot be pushed get
// no pair if each of them has this many already. A large trigger still meets each object inside it, because those have
// only a few pairs each.
constexpr size_t pairsInAHeap = 512;

bool liesInAHeap(const Proxy& proxy)
{
    // A part of a dynamic body does not count, however many pairs it has, so it keeps colliding in
    // a crowd.
    return proxy.Pairs.size() >= pairsInAHeap && !(proxy.Owner && proxy.Owner->IsDynamic);
}

Bounds grown(Bounds box, float by)
{
    box.Grow(by);
    return box;
}

} // namespace

Space::Space(Physics& physics) : _physics(physics), _solver(std::make_unique<Solver>()) {}
// Defined here because the header only declares Solver, and destroying the unique_ptr needs the
// complete type.
Space::~Space() = default;

// The lengths of the three axes become the scale. The pose is rebuilt from Z, then Y without its
// share along Z, then their cross product, so it is a pure rotation even if the transform is
// sheared; the shear itself is lost.
Vector3 Space::TakeScale(const Object& object, Matrix& pose)
{
    const Matrix& m = object.ToWorld();
    pose.Origin = m.Origin;
    Vector3 scale(m.X.Length(), m.Y.Length(), m.Z.Length());
    pose.Z = m.Z.Unit();
    pose.Y = (m.Y - pose.Z * Dot(m.Y, pose.Z)).Unit();
    pose.X = Cross(pose.Y, pose.Z);
    // Two perpendicular unit vectors have a cross product of squared length 1. Anything below one
    // half means that Y or Z gave no usable direction, so the object's rotation is used instead.
    if (pose.X.SquaredLength() < 0.5f) // flattened
    {
        Matrix turned = Matrix::Of(m.Origin, object.Rotation().Unit(), Vector3::One());
        pose = turned;
    }
    // The cross product cannot produce a mirrored pose, so the mirroring moves into the scale.
    // With axes X = (-2, 0, 0), Y = (0, 1, 0) and Z = (0, 0, 1), pose.X is (1, 0, 0), the dot
    // product is -2, and scale.X becomes -2.
    if (Dot(m.X, pose.X) < 0)
        scale.X = -scale.X;
    return scale;
}

// Intersects the range with the box's slab on each axis. The caller must set enter and leave
// beforehand, because they are only narrowed. For an origin of 0, a direction of 2 and a box from
// 4 to 6, a is 2 and b is 3, so enter rises to at least 2 and leave falls to at most 3.
bool Space::Clip(const Ray& ray, const Bounds& box, float& enter, float& leave)
{
    for (int i = 0; i < 3; ++i)
    {
        // A ray parallel to the slab is either inside it for its whole length or misses it.
        // Dividing would give NaN for an origin exactly on a face.
        if (ray.Direction[i] == 0)
        {
            if (ray.Origin[i] < box.Min[i] || ray.Origin[i] > box.Max[i])
                return false;
            continue;
        }
        float a = (box.Min[i] - ray.Origin[i]) / ray.Direction[i], b = (box.Max[i] - ray.Origin[i]) / ray.Direction[i];
        // With a negative direction the ray reaches Max first, so the smaller quotient is the
        // entry.
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave;
}

// --- Colliders ---

void Space::Add(Collider& collider)
{
    // The collider holds the only owning pointer, and Remove deletes it. The proxy has no shape,
    // tree leaf or pairs until Follow looks at it.
    auto* proxy = new Proxy;
    proxy->Who = &collider;
    proxy->Serial = collider.Serial();
    proxy->Stay = ++_lastStay;
    collider._proxy = proxy;
    Changed(*proxy);
}

// Clearing _proxy first also cancels events that are still waiting, because deliver checks it.
// Detaching comes before dropping the pairs, since the neighbours to wake are found through them.
// The proxy must then vanish from its tree and from both queues, which hold plain pointers to it.
void Space::Remove(Collider& collider)
{
    Proxy* proxy = std::exchange(collider._proxy, nullptr);
    attach(*proxy, nullptr);
    while (!proxy->Pairs.empty())
        drop(*proxy->Pairs.back());
    if (proxy->Leaf)
        proxy->In->Remove(proxy->Leaf);
    // The slot is emptied, not erased, because the other proxies remember their index in this
    // list. Follow skips empty slots.
    if (proxy->Changed >= 0)
        _changed[size_t(proxy->Changed)] = nullptr;
    if (proxy->SeeksPairs)
        std::erase(_seekers, proxy);
    delete proxy;
}

// Can be called repeatedly: a proxy that is already queued keeps its one entry.
void Space::Changed(Proxy& proxy)
{
    if (proxy.Changed >= 0)
        return;
    proxy.Changed = int(_changed.size());
    _changed.push_back(&proxy);
}

// Proxies outside the layers stay queued and move up to close the gaps. If only the second of
// three matches, the first stays at 0, the third moves to 1, and the list shrinks to two. A query
// thus pays only for the layers it asks about.
void Space::Follow(uint32_t layers)
{
    size_t kept = 0;
    for (size_t i = 0; i < _changed.size(); ++i)
    {
        Proxy* proxy = _changed[i];
        if (!proxy)
            continue;
        if (layers & (1u << proxy->Who->Self().Layer() | 1u << proxy->Layer)) // it may have left them
        {
            proxy->Changed = -1;
            look(*proxy);
        }
        else
        {
            proxy->Changed = int(kept);
            _changed[kept++] = proxy;
        }
    }
    _changed.resize(kept);
}

// Brings one proxy up to date with its object. Owner, layer and callbacks come first, because the
// tree and the kinds of its pairs depend on them. The old box and pairs must survive until the old
// neighbours have been woken.
void Space::look(Proxy& proxy)
{
    proxy.LookedAt = _step;
    const Object& object = proxy.Who->Self();
    Matrix pose;
    Vector3 scale = TakeScale(object, pose);
    bool otherPairs = false;
    // Starts out true, so a new collider finds its body the first time it is looked at.
    if (proxy.ParentChanged)
    {
        proxy.ParentChanged = false;
        if (Body* body = bodyAbove(object); body != proxy.Owner)
        {
            attach(proxy, body);
            otherPairs = true;
        }
    }
    uint32_t meets = App::Current().Layers.Meeting(object.Layer());
    if (proxy.Layer != object.Layer() || proxy.Meets != meets || proxy.IsTrigger != proxy.Who->IsTrigger())
    {
        // Disturbing does nothing for a trigger. The call before the change covers a solid
        // collider that becomes a trigger, and the one after it covers the opposite case.
        disturb(proxy);
        proxy.Layer = object.Layer();
        proxy.Meets = meets;
        proxy.IsTrigger = proxy.Who->IsTrigger();
        disturb(proxy);
        otherPairs = true;
    }
    // The callbacks are collected again only when the object's last component is a different one
    // from last time, which spares the loop for colliders that merely move.
    if (const uint64_t newest = object.Components().back()->Serial(); newest != proxy.Newest)
    {
        proxy.Newest = newest;
        proxy.Hears = 0;
        for (const Component* component : object.Components())
            proxy.Hears |= component->Type().Callbacks;
    }
    const std::shared_ptr<Shape> nowhere; // an invalid box would break the tree for all colliders
    const std::shared_ptr<Shape>& form =
        pose.Origin.IsFinite() && scale.IsFinite() ? proxy.Who->shapeAt(scale) : nowhere;
    // Compares pointers, not contents: the same shape in a new allocation counts as a change.
    bool otherForm = form != proxy.Form;
    if (otherForm)
    {
        for (Pair* pair : proxy.Pairs)
            _solver->Forget(*pair);
        disturb(proxy);
        proxy.Form = form;
    }
    // Without a shape the proxy keeps its owner but leaves the tree and loses its pairs. As Form
    // is now null, any later shape counts as a new one and leads to a new box and leaf.
    if (!form)
    {
        while (!proxy.Pairs.empty())
            drop(*proxy.Pairs.back());
        if (proxy.Leaf)
            proxy.In->Remove(std::exchange(proxy.Leaf, nullptr));
        return;
    }
    bool moved = otherForm || !(pose == proxy.Pose);
    Vector3 motion = pose.Origin - proxy.Pose.Origin;
    // Bodies moved by the solver wake others by touching them. A collider that was moved directly must wake its
    // neighbours, both at its old and at its new place.
    bool wasPut = moved && (!proxy.Owner || !proxy.Owner->IsDynamic || proxy.Owner->Moved);
    // The box is still the old one here; the second call further down uses the new one.
    if (wasPut)
        wakeNeighbours(proxy);
    proxy.Pose = pose;
    // Tells meet that a remembered overlap result is out of date.
    if (moved)
        ++proxy.Version;
    Tree& tree = treeFor(proxy);
    // The collider started or stopped listening, or switched between trigger and solid. Clearing
    // the leaf makes the code below add it to the right tree.
    if (proxy.Leaf && proxy.In != &tree)
        proxy.In->Remove(std::exchange(proxy.Leaf, nullptr));
    if (moved || !proxy.Leaf) // a hull's tightest box takes all its corners; triggers without listeners do without
        proxy.Box = &tree == &_deafVolumes ? form->OwnBox().Transformed(pose) : form->BoxAt(pose);
    bool seeks = otherPairs;
    if (!proxy.Leaf)
    {
        proxy.In = &tree;
        proxy.Leaf = tree.Add(proxy.Box, proxy);
        seeks = true;
    }
    else if (moved && tree.Move(proxy.Leaf, proxy.Box, motion))
        seeks = true;
    // Must follow the changes of owner, layer and trigger state, because kindOf reads all of them.
    if (otherPairs)
        recheckPairs(proxy);
    if (wasPut)
        wakeNeighbours(proxy);
    if (seeks)
        seekPairs(proxy);
}

Tree& Space::treeFor(const Proxy& proxy)
{
    // Listening takes precedence, so _listeners holds solid colliders as well as triggers, and
    // whoever searches it must check IsTrigger.
    return proxy.Hears & triggerCalls ? _listeners : proxy.IsTrigger ? _deafVolumes : _deafSolids;
}

void Space::findSolids(const Bounds& box)
{
    // The third tree holds nothing but triggers and can be left out.
    _found.clear();
    _listeners.Overlapping(box, _found);
    _deafSolids.Overlapping(box, _found);
}

void Space::disturb(Proxy& proxy)
{
    if (proxy.IsTrigger)
        return;
    wakeNeighbours(proxy);
    if (proxy.Owner)
    {
        // The mass is only marked here; Step or Settle computes it later, so several changes cost
        // one calculation.
        proxy.Owner->MassChanged = true;
        Solver::Wake(*proxy.Owner);
    }
}

void Space::wakeNeighbours(Proxy& proxy)
{
    if (proxy.IsTrigger)
        return;
    for (Pair* pair : proxy.Pairs)
        if (pair->Is == Pair::Kind::Solve)
        {
            // Only pairs of kind Solve matter, because in a Touch pair neither side can be pushed.
            // The margin also reaches bodies that rest with a tiny gap between the boxes.
            Proxy& other = pair->A == &proxy ? *pair->B : *pair->A;
            if (other.Owner && other.Owner->Asleep && grown(proxy.Box, nearness).Overlaps(other.Box))
                Solver::Wake(*other.Owner);
        }
}

// --- Bodies ---

Body* Space::bodyAbove(const Object& object) const
{
    // The walk begins at the object itself, and the nearest body wins. A RigidBody without _body
    // is passed over, so its colliders belong to the next one above, or to none and thus to the
    // level geometry.
    for (const Object* at = &object; at; at = at->Parent())
        if (RigidBody* body = at->Find<RigidBody>(); body && body->_body)
            return body->_body;
    return nullptr;
}

// Disturbing before and after the switch marks the mass of both the old and the new body and wakes
// both. The kinds of the pairs depend on the owner, so the caller must recheck or drop them
// afterwards.
void Space::attach(Proxy& proxy, Body* body)
{
    for (Pair* pair : proxy.Pairs)
        _solver->Forget(*pair); // the contact refers to the old body
    disturb(proxy);
    if (proxy.Owner)
        std::erase(proxy.Owner->Parts, &proxy);
    proxy.Owner = body;
    if (body)
        body->Parts.push_back(&proxy);
    disturb(proxy);
}

void Space::Add(RigidBody& who)
{
    auto body = std::make_unique<Body>();
    body->Who = &who;
    body->IsDynamic = !who.IsKinematic();
    who._body = body.get();
    _solver->Make(*body);
    _bodies.push_back(std::move(body));
    // Colliders below a nested body are marked too, but keep it, because bodyAbove finds the
    // nearer one first.
    for (Collider* collider : who.Self().AllBelow<Collider>(Look::Everywhere))
        if (collider->_proxy)
        {
            collider->_proxy->ParentChanged = true;
            Changed(*collider->_proxy);
        }
}

void Space::Remove(RigidBody& who)
{
    // Cleared first, so that bodyAbove no longer finds this body when the parts look for a new
    // one.
    Body* body = std::exchange(who._body, nullptr);
    while (!body->Parts.empty())
    {
        Proxy& part = *body->Parts.back();
        // Takes the part out of body->Parts, which is what ends this loop. The part counts as
        // level geometry until Follow finds it a body further up.
        attach(part, nullptr);
        part.ParentChanged = true;
        Changed(part);
        recheckPairs(part);
    }
    std::erase_if(_bodies, [&](const std::unique_ptr<Body>& one) { return one.get() == body; });
}

void Space::Settle(Body& body)
{
    Follow();
    if (body.MassChanged)
        _solver->TakeMass(body);
    // A kinematic body is left to Step, because its velocity follows from its movement and the
    // real length of the step.
    if (body.Moved && body.IsDynamic)
        _solver->TakePose(body, 0);
}

void Space::KindChanged(Body& body)
{
    body.IsDynamic = !body.Who->IsKinematic();
    for (Proxy* part : body.Parts)
    {
        for (Pair* pair : part->Pairs)
            _solver->Forget(*pair); // the contact refers to the old shape
        // Must come before the recheck, which can turn Solve pairs into Touch pairs that no longer
        // wake anyone. A kinematic part against level geometry is Touch, and becomes Solve once
        // its body is dynamic.
        wakeNeighbours(*part);
        recheckPairs(*part);
    }
}

// --- Pairs ---

Pair::Kind Space::kindOf(const Proxy& a, const Proxy& b)
{
    // Only the mask of a is asked, so this relies on layers meeting each other mutually. Colliders
    // on the same object get no pair.
    if (!(a.Meets & (1u << b.Layer)) || &a.Who->Self() == &b.Who->Self())
        return Pair::Kind::None;
    // A trigger pair is worth keeping only if one side listens; otherwise nobody would learn of
    // it.
    if (a.IsTrigger || b.IsTrigger)
        return (a.Hears | b.Hears) & triggerCalls ? Pair::Kind::Trigger : Pair::Kind::None;
    if (a.Owner == b.Owner) // parts of the same body, or both level geometry
        return Pair::Kind::None;
    return (a.Owner && a.Owner->IsDynamic) || (b.Owner && b.Owner->IsDynamic) ? Pair::Kind::Solve : Pair::Kind::Touch;
}

void Space::recheckPairs(Proxy& proxy)
{
    // Counts down because drop erases the pair from this same list, which then shifts only entries
    // already visited.
    for (size_t i = proxy.Pairs.size(); i-- > 0;)
    {
        Pair& pair = *proxy.Pairs[i];
        Pair::Kind kind = kindOf(*pair.A, *pair.B);
        if (kind == pair.Is)
            continue;
        // Changes between trigger and solid start over with a new pair from the search. A change
        // between Solve and Touch keeps the pair with its Inside, so an ongoing contact does not
        // begin again.
        if (kind == Pair::Kind::None || kind == Pair::Kind::Trigger || pair.Is == Pair::Kind::Trigger)
            drop(pair);
        else
        {
            _solver->Forget(pair);
            pair.Is = kind;
        }
    }
    seekPairs(proxy);
}

void Space::seekPairs(Proxy& proxy)
{
    if (!std::exchange(proxy.SeeksPairs, true))
        _seekers.push_back(&proxy);
}

// Destroys the pair, so the reference is dead afterwards. The last pair fills the gap: with five
// pairs, dropping the one at place 1 moves the pair from place 4 there and sets its Place to 1.
// The order of _pairs therefore means nothing.
void Space::drop(Pair& pair)
{
    _solver->Forget(pair);
    std::erase(pair.A->Pairs, &pair);
    std::erase(pair.B->Pairs, &pair);
    size_t place = size_t(pair.Place);
    if (place + 1 != _pairs.size())
    {
        std::swap(_pairs[place], _pairs.back());
        _pairs[place]->Place = int(place);
    }
    _pairs.pop_back();
}

void Space::findPairs()
{
    for (Proxy* seeker : _seekers)
    {
        seeker->SeeksPairs = false;
        // It may have lost its shape after it was queued.
        if (!seeker->Leaf)
            continue;
        _found.clear();
        _listeners.Near(seeker->Leaf, _found);
        // Mirrors kindOf: a trigger that does not listen can only pair with a listener, and only a
        // listener can pair with such a trigger. The trees left out could yield nothing but None.
        if (seeker->In != &_deafVolumes)
            _deafSolids.Near(seeker->Leaf, _found);
        if (seeker->In == &_listeners)
            _deafVolumes.Near(seeker->Leaf, _found);
        for (Proxy* other : _found)
        {
            if (other == seeker || (liesInAHeap(*seeker) && liesInAHeap(*other)))
                continue;
            Pair::Kind kind = kindOf(*seeker, *other);
            if (kind == Pair::Kind::None)
                continue;
            // Both sides list a shared pair, so searching the shorter list is enough. For a
            // trigger with 1000 pairs and an object with 3, this compares 3.
            const std::vector<Pair*>& known = seeker->Pairs.size() < other->Pairs.size() ? seeker->Pairs : other->Pairs;
            // The older collider becomes A whichever side is searching, so two seekers that find
            // each other recognise the same pair.
            Proxy* a = seeker->Serial < other->Serial ? seeker : other;
            Proxy* b = a == seeker ? other : seeker;
            if (std::any_of(known.begin(), known.end(), [&](const Pair* pair) { return pair->A == a && pair->B == b; }))
                continue;
            _pairs.push_back(std::make_unique<Pair>(Pair{a, b, kind}));
            _pairs.back()->Place = int(_pairs.size()) - 1;
            a->Pairs.push_back(_pairs.back().get());
            b->Pairs.push_back(_pairs.back().get());
        }
    }
    _seekers.clear();
}

// --- The step ---

void Space::Step(float seconds)
{
    _events.clear();
    _points.clear();
    Follow();
    // Sleeping bodies would otherwise not react to the new gravity.
    if (_gravity != _physics.Gravity)
    {
        _gravity = _physics.Gravity;
        for (const auto& body : _bodies)
            Solver::Wake(*body);
    }
    for (const auto& body : _bodies)
    {
        if (body->MassChanged)
            _solver->TakeMass(*body);
        // Kinematic bodies are included even if they did not move, so that their velocity drops
        // back when they stop.
        if (body->Moved || !body->IsDynamic)
            _solver->TakePose(*body, seconds);
    }
    findPairs();
    collide();
    _solver->Solve(_bodies, _hot, _physics.Gravity, seconds);

    std::vector<Body*> moved;
    for (const auto& body : _bodies)
        if (body->IsDynamic && !body->Asleep)
        {
            // The number of ancestors. Parents must be written before their children, because
            // moving a parent carries its children along; a child written later still ends up
            // where the solver put it.
            body->Depth = 0;
            for (const Object* above = body->At().Parent(); above; above = above->Parent())
                ++body->Depth;
            moved.push_back(body.get());
        }
    std::stable_sort(moved.begin(), moved.end(), [](const Body* a, const Body* b) { return a->Depth < b->Depth; });
    for (Body* body : moved)
    {
        Vector3 position;
        Quaternion rotation;
        Solver::PoseOf(*body, position, rotation);
        if (Vector3 back = setBack(*body, position, rotation); back != Vector3())
        {
            Solver::Shift(*body, back);
            position += back;
        }
        Writing = body;
        body->At().SetPose(position, rotation);
        Writing = nullptr;
        body->At().ToWorld(); // so that the next change of the pose is reported
        // Otherwise the next step would treat the solver's own result as a pose set from outside.
        body->Moved = false;
    }
    // The poses just written have moved colliders. Without a second update, meet would judge boxes
    // and pairs from before the movement.
    Follow();
    findPairs();
    meet();
    ++_step; // changes from here on belong to the next step
}

void Space::collide()
{
    _hot.clear();
    for (const auto& body : _bodies)
        if (body->IsDynamic && !body->Asleep)
            Solver::Heat(*body, _hot);
    // Boxes further apart than the margin cannot touch, so the exact test is skipped and any old
    // contact is discarded.
    for (Pair* pair : _hot)
        if (grown(pair->A->Box, nearness).Overlaps(pair->B->Box))
            _solver->Collide(*pair);
        else
            _solver->Forget(*pair);
}

// In one step, a severed hand can fall further than its own thickness, or that of a floor. Therefore, the sphere inside
// each part is swept along its path and stops where it touches something. The part then penetrates it slightly, from
// the correct side, and the next step finds the contact.
Vector3 Space::setBack(const Body& body, const Vector3& position, const Quaternion& rotation)
{
    // The object still has its old pose here, and so do the parts. Step must therefore call this
    // before SetPose.
    const Vector3 before = body.At().Position();
    const Quaternion turn = rotation * body.At().Rotation().Inverse();
    Vector3 back;
    for (const Proxy* part : body.Parts)
    {
        if (!part->Form || part->IsTrigger)
            continue;
        const float radius = part->Form->Kernel().Radius * 0.8f;
        const Vector3 from = part->Pose.Point(part->Form->Kernel().Centre), to = position + turn * (from - before);
        // With an inner radius of 0.1 the swept sphere has 0.08, and movements below about 0.027
        // are ignored. The correction from earlier parts is already included in the path.
        if (radius <= 0 || Distance(from, to + back) < radius / 3) // the solver will notice in time
            continue;
        findSolids(grown({from, from}, radius + Distance(from, to + back)));
        for (const Proxy* other : _found)
        {
            // Other dynamic bodies are left to the solver; only level geometry and kinematic
            // bodies stop the sweep.
            if ((other->Owner && other->Owner->IsDynamic) || kindOf(*part, *other) != Pair::Kind::Solve)
                continue;
            const Vector3 way = to + back - from;
            Shape::Touch touch;
            if (other->Form->MeetsSweep(other->Pose, {from, from}, radius, way.Unit(), way.Length(),
                                        Shape::Start::Approaching, touch))
                back -= touch.Normal * Dot(way - way.Unit() * touch.Distance, touch.Normal);
        }
    }
    return back;
}

// A body's components also hear the contacts of its parts, but not their triggers. The body's
// answer is computed once per step and shared by its parts; HearsAt starts at -1, so the first
// question computes it.
uint32_t Space::hears(const Proxy& proxy)
{
    Body* body = proxy.Owner;
    if (!body || proxy.IsTrigger)
        return proxy.Hears;
    if (body->HearsAt != _step)
    {
        body->HearsAt = _step;
        body->Hears = 0;
        for (const Component* component : body->At().Components())
            body->Hears |= component->Type().Callbacks & contactCalls;
    }
    return proxy.Hears | body->Hears;
}

void Space::meet()
{
    for (size_t i = 0; i < _pairs.size();)
    {
        Pair& pair = *_pairs[i];
        // Nothing can have changed for such a pair. Pairs that are inside go on even at rest,
        // because they report a stay in each step.
        if (!pair.Inside && !pair.IsNew && pair.A->LookedAt != _step && pair.B->LookedAt != _step)
        {
            ++i;
            continue;
        }
        pair.IsNew = false;
        bool isTrigger = pair.Is == Pair::Kind::Trigger;
        uint32_t calls = isTrigger ? triggerCalls : contactCalls;
        uint32_t heardByA = hears(*pair.A) & calls, heardByB = hears(*pair.B) & calls;
        bool near = Tree::AreNear(pair.A->Leaf, pair.B->Leaf);
        if (heardByA | heardByB)
        {
            // Remains false for a pair that has drifted apart, so tell still reports the end
            // before the pair is dropped.
            bool inside = false;
            if (!near)
                ;
            else if (pair.Is == Pair::Kind::Solve)
                inside = _solver->Touch(pair);
            else if (pair.VersionA == pair.A->Version && pair.VersionB == pair.B->Version)
                inside = pair.Inside;
            else
            {
                // Triggers need a real overlap, while solid colliders with a gap of 0.01 already
                // count as touching.
                float reach = isTrigger ? 0 : nearness;
                inside = grown(pair.A->Box, reach).Overlaps(pair.B->Box) &&
                         pair.A->Form->Meets(pair.A->Pose, *pair.B->Form, pair.B->Pose, reach, pair.Axis);
                pair.VersionA = pair.A->Version;
                pair.VersionB = pair.B->Version;
            }
            if (inside || pair.Inside)
                tell(pair, inside, heardByA, heardByB);
            // Only set after tell, which compares the old value with the new one.
            pair.Inside = inside;
        }
        else
        {
            pair.Inside = false;
            // A proxy with a shape has a version of at least 1, so 0 forces an exact test as soon
            // as somebody listens.
            pair.VersionA = 0;
        }
        if (near)
            ++i;
        else
            drop(pair); // the last pair takes its place
    }
    // Sorts by the order of the tick, then by creation. For example, it determines which armour breaks first.
    auto phase = [](const Event& event) { return std::min(int(event.Is), int(Event::ContactBegin)); };
    // Exit, Enter and Stay have the phases 0, 1 and 2, and the contact kinds share 3: ContactEnd
    // is 5 and is cut to 3. Sorting by serials makes the order independent of the order of _pairs.
    std::sort(_events.begin(), _events.end(),
              [&](const Event& a, const Event& b) {
                  return std::tuple(phase(a), a.OwnSerial, a.OtherSerial) <
                         std::tuple(phase(b), b.OwnSerial, b.OtherSerial);
              });
}

void Space::tell(Pair& pair, bool inside, uint32_t heardByA, uint32_t heardByB)
{
    int moment = !inside ? 0 : pair.Inside ? 2 : 1; // 0 for exit or end, 1 for enter or begin, 2 for stay
    bool isTrigger = pair.Is == Pair::Kind::Trigger;
    constexpr Event::Kind trigger[] = {Event::Exit, Event::Enter, Event::Stay};
    constexpr Event::Kind contact[] = {Event::ContactEnd, Event::ContactBegin, Event::ContactStay};
    constexpr uint32_t triggerBits[] = {Component::HearsTriggerExit, Component::HearsTriggerEnter,
                                        Component::HearsTriggerStay};
    constexpr uint32_t contactBits[] = {Component::HearsContactEnd, Component::HearsContactBegin,
                                        Component::HearsContactStay};
    uint32_t bit = isTrigger ? triggerBits[moment] : contactBits[moment];
    // The points of all events share one list, and each event remembers its range.
    size_t first = _points.size();
    if (!isTrigger && inside && ((heardByA | heardByB) & bit))
        _solver->Points(pair, _points);
    size_t count = _points.size() - first;
    auto add = [&](Proxy& own, Proxy& other)
    {
        _events.push_back({isTrigger ? trigger[moment] : contact[moment], own.Who, other.Who, own.Serial, other.Serial,
                           own.Stay, other.Stay, first, count});
    };
    if (heardByA & bit)
        add(*pair.A, *pair.B);
    if (heardByB & bit)
    {
        if (count > 0)
        {
            // The normals point away from B, so B's event gets its own flipped copy. If A's two
            // points lie at 4 and 5, the copies go to 6 and 7, and first becomes 6.
            for (size_t i = 0; i < count; ++i)
                _points.push_back({_points[first + i].Point, -_points[first + i].Normal});
            first += count;
        }
        add(*pair.B, *pair.A);
    }
}

void Space::Report()
{
    // Callbacks may do anything, even load a scene. Events that they cause are only recorded in the next step.
    std::vector<Event> events;
    // The swap also leaves the members empty, so a callback that changes them does not disturb the
    // lists being walked here.
    events.swap(_events);
    std::vector<ContactPoint> points;
    points.swap(_points);
    for (const Event& event : events)
        deliver(event, points);
}

void Space::deliver(const Event& event, std::span<const ContactPoint> points)
{
    // Being enabled again is not enough: the Stay number must match, so an event recorded before a
    // collider was disabled is not delivered after its return.
    Collider &own = *event.Own, &other = *event.Other;
    auto stays = [](const Collider& collider, uint64_t stay)
    { return collider._proxy && collider._proxy->Stay == stay; };
    World& world = App::Current().World;
    auto reach = [&](Object& object, uint32_t bit, const char* name, auto&& call)
    {
        std::vector<Component*> listeners; // a copy, because the components may change meanwhile
        for (Component* component : object.Components())
            if (component->Hears(bit))
                listeners.push_back(component);
        // Both colliders are checked again before each call, because an earlier listener may have
        // disabled one of them.
        for (Component* listener : listeners)
            if (listener->IsAlive() && listener->IsActiveAndEnabled() && stays(own, event.OwnStay) &&
                stays(other, event.OtherStay))
                world.Guard(*listener, name, [&] { call(*listener); });
    };
    // Also guards the code below, which reads _proxy of both colliders.
    if (!stays(own, event.OwnStay) || !stays(other, event.OtherStay))
        return;
    switch (event.Is)
    {
    case Event::Exit:
        return reach(own.Self(), Component::HearsTriggerExit, "OnTriggerExit",
                     [&](Component& c) { c.OnTriggerExit(other); });
    case Event::Enter:
        return reach(own.Self(), Component::HearsTriggerEnter, "OnTriggerEnter",
                     [&](Component& c) { c.OnTriggerEnter(other); });
    case Event::Stay:
        return reach(own.Self(), Component::HearsTriggerStay, "OnTriggerStay",
                     [&](Component& c) { c.OnTriggerStay(other); });
    default:
        break;
    }
    Body* otherBody = other._proxy->Owner;
    Body* body = own._proxy->Owner;
    // Null if the body sits on the collider's own object, whose components would otherwise hear
    // the contact twice.
    Object* holder = body && &body->At() != &own.Self() ? &body->At() : nullptr;
    Contact contact{own, other, otherBody ? otherBody->Who : nullptr,
                    points.subspan(event.FirstPoint, event.PointCount)};
    auto both = [&](uint32_t bit, const char* name, auto&& call)
    {
        reach(own.Self(), bit, name, call);
        // The calls just made may have destroyed it.
        if (holder && holder->IsAlive())
            reach(*holder, bit, name, call);
    };
    if (event.Is == Event::ContactBegin)
        both(Component::HearsContactBegin, "OnContactBegin", [&](Component& c) { c.OnContactBegin(contact); });
    else if (event.Is == Event::ContactStay)
        both(Component::HearsContactStay, "OnContactStay", [&](Component& c) { c.OnContactStay(contact); });
    else
        both(Component::HearsContactEnd, "OnContactEnd", [&](Component& c) { c.OnContactEnd(contact); });
}

// --- Casts ---

void Space::Find(const Cast& cast, bool nearestOnly, std::vector<Hit>& hits)
{
    hits.clear();
    if (cast.Direction == Vector3() || !cast.From.IsFinite() || !cast.Direction.IsFinite())
        return;
    Follow(cast.Layers);
    Ray ray{cast.From, cast.Direction};
    // Keeps the arithmetic finite for casts of unlimited length.
    float length = std::min(cast.Length, 1e6f);
    _found.clear();
    _listeners.Along(ray, length, cast.Radius, _found);
    _deafSolids.Along(ray, length, cast.Radius, _found);
    if (cast.Triggers)
        _deafVolumes.Along(ray, length, cast.Radius, _found);
    for (Proxy* proxy : _found)
    {
        if (!(cast.Layers & (1u << proxy->Layer)) || (proxy->IsTrigger && !cast.Triggers))
            continue;
        // Only the part of the ray near the collider is tested exactly. This keeps the numbers small on long rays.
        float from = 0, to = nearestOnly && !hits.empty() ? hits[0].Distance : length;
        if (!Clip(ray, grown(proxy->Box, cast.Radius + 0.01f), from, to))
            continue;
        Shape::Touch touch;
        Vector3 start = ray.At(from);
        // A start beyond 0 lies on the edge of the enlarged box, so the sphere is still on its
        // way. At 0 it may already overlap the collider.
        bool met = cast.Radius > 0
                       ? proxy->Form->MeetsSweep(proxy->Pose, {start, start}, cast.Radius, ray.Direction, to - from,
                                                 from > 0 ? Shape::Start::Approaching : Shape::Start::Deep, touch)
                       : proxy->Form->MeetsRay(proxy->Pose, {start, ray.Direction}, to - from, touch);
        if (!met)
            continue;
        // The shape measures from the shortened start. If the ray enters the box at 900 and
        // touches after 3, the hit is at 903.
        Hit hit{
            from + touch.Distance, touch.Point, touch.Normal, proxy->Who, proxy->Owner ? proxy->Owner->Who : nullptr,
            proxy->IsTrigger};
        // With equal distances the older collider wins, so the result does not depend on the order
        // in which the trees return colliders.
        if (!nearestOnly || hits.empty())
            hits.push_back(hit);
        else if (std::pair(hit.Distance, proxy->Serial) < std::pair(hits[0].Distance, hits[0].Who->Serial()))
            hits[0] = hit;
    }
}

std::vector<const Proxy*> Space::Fixed(uint32_t layers, const Bounds& box)
{
    Follow(layers);
    findSolids(box);
    std::vector<const Proxy*> fixed;
    // The search ignores layers and can return triggers, so both are filtered here. Colliders
    // without a body count as fixed, as do parts of kinematic bodies.
    for (const Proxy* proxy : _found)
        if (!proxy->IsTrigger && (layers & (1u << proxy->Layer)) && proxy->Box.Overlaps(box) &&
            !(proxy->Owner && !proxy->Owner->Who->IsKinematic()))
            fixed.push_back(proxy);
    std::ranges::sort(fixed, {}, &Proxy::Serial);
    return fixed;
}

void Space::Obstacles(const CharacterCapsule& capsule, uint32_t layers, const Bounds& box, std::vector<Proxy*>& found)
{
    Follow(layers);
    findSolids(box);
    // The capsule must be enabled, since it has no proxy otherwise.
    const Proxy& own = *capsule._proxy;
    // Leaves out the capsule itself, its body's other parts and whatever hangs below it. Checking
    // own.Owner first matters: without a body it is null, just like the owner of level geometry,
    // which would then no longer stop the capsule.
    for (Proxy* proxy : _found)
        if (!proxy->IsTrigger && (layers & (1u << proxy->Layer)) && proxy->Box.Overlaps(box) && proxy != &own &&
            !(own.Owner && proxy->Owner == own.Owner) && !proxy->Who->Self().IsBelow(capsule.Self()))
            found.push_back(proxy);
    // Results are appended to what the caller passed in, and the whole list is sorted.
    std::sort(found.begin(), found.end(), [](const Proxy* a, const Proxy* b) { return a->Serial < b->Serial; });
}

} // namespace tarnwick
