#include "engine/physics/Solver.h"
#include "engine/physics/Bullet.h"
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <btBulletDynamicsCommon.h>

namespace tarnwick
{

namespace
{
constexpr float slowest = 0.2f;      // units per second; a slower body counts as resting
constexpr float slowestTurn = 0.12f; // radians per second
constexpr float slowestRim = 0.075f; // units per second at the edge: nobody sees crumbs tremble
constexpr float untilSleep = 0.5f;   // seconds
constexpr float fastestTurn = 30;    // radians per second; above it, thin pieces make the solver unstable
constexpr float teleport = 10;       // moving further than this in one step counts as teleporting
// The library merges contact points that are as close as the corners of a crumb. Without extra drag, a crumb would keep
// rolling like a wheel.
constexpr float crumb = 0.1f, crumbDrag = 6;
// Without extra drag, pieces that lie on each other would creep forever.
constexpr float creeping = 0.4f, creepingDrag = 4;

/// Accepts every pair, since Space has already decided which colliders collide.
class Dispatcher : public btCollisionDispatcher
{
public:
    using btCollisionDispatcher::btCollisionDispatcher;
    bool needsCollision(const btCollisionObject*, const btCollisionObject*) override { return true; }
    bool needsResponse(const btCollisionObject*, const btCollisionObject*) override { return true; }
};

btTransform poseOf(const Object& object)
{
    return btTransform(ToBullet(object.Rotation()).normalized(), ToBullet(object.Position()));
}

btCollisionObject& objectOf(Proxy& proxy)
{
    if (proxy.Owner)
        return *proxy.Owner->Rigid;
    if (!proxy.Ground)
        proxy.Ground = std::make_unique<btCollisionObject>();
    return *proxy.Ground;
}

btCollisionShape& solidOf(const Proxy& proxy)
{
    return proxy.Owner && proxy.Owner->IsDynamic ? proxy.Form->Loose() : proxy.Form->Solid();
}

btTransform placeOf(const Proxy& proxy)
{
    btTransform place = ToBullet(proxy.Pose);
    place.setOrigin(ToBullet(proxy.Pose.Point(proxy.Form->Middle())));
    return place;
}

/// The library reserves 5 MB for contacts by default. It allocates more by itself when many pieces touch.
btDefaultCollisionConstructionInfo pools()
{
    btDefaultCollisionConstructionInfo info;
    info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 256;
    return info;
}
} // namespace

Proxy::~Proxy() = default;
Body::~Body() = default;

struct Solver::Parts
{
    btDefaultCollisionConfiguration Configuration{pools()};
    Dispatcher Collisions{&Configuration};
    btSequentialImpulseConstraintSolver Impulses;
    btDispatcherInfo Info;
    btSphereShape Nothing{0.1f}; // bodies must have a shape, but the real ones belong to their colliders
    btAlignedObjectArray<btCollisionObject*> Moving;
    btAlignedObjectArray<btPersistentManifold*> Touching;
    mutable btManifoldArray Found;
};

Solver::Solver() : _parts(std::make_unique<Parts>())
{
    _parts->Configuration.setConvexConvexMultipointIterations(2, 3);
    _parts->Collisions.setDispatcherFlags(0);
}
Solver::~Solver() = default;

// --- Bodies ---

void Solver::Make(Body& body)
{
    body.Rigid = std::make_unique<btRigidBody>(1.0f, nullptr, &_parts->Nothing, btVector3(1, 1, 1));
    body.Rigid->setFlags(0);
    body.Rigid->setWorldTransform(poseOf(body.At()));
}

void Solver::TakeMass(Body& body)
{
    body.MassChanged = false;
    btRigidBody& rigid = *body.Rigid;
    const RigidBody& who = *body.Who;
    btTransform at = poseOf(body.At()), back = at.inverse();
    float volume = 0;
    btVector3 centre(0, 0, 0);
    for (const Proxy* part : body.Parts)
        if (part->Form && !part->IsTrigger)
        {
            float own = part->Form->Volume();
            volume += own;
            centre += (back * ToBullet(part->Pose.Point(part->Form->OwnBox().Centre()))) * own;
        }
    btMatrix3x3 axes = btMatrix3x3::getIdentity();
    btVector3 inertia(0.1f, 0.1f, 0.1f);
    if (volume > 0)
    {
        centre /= volume;
        btMatrix3x3 sum(0, 0, 0, 0, 0, 0, 0, 0, 0);
        for (const Proxy* part : body.Parts)
            if (part->Form && !part->IsTrigger)
            {
                float share = part->Form->Volume() / volume;
                btMatrix3x3 turn = back.getBasis() * ToBullet(part->Pose).getBasis();
                Vector3 own = part->Form->Inertia();
                btMatrix3x3 alone = turn * btMatrix3x3(own.X, 0, 0, 0, own.Y, 0, 0, 0, own.Z) * turn.transpose();
                btVector3 o = back * ToBullet(part->Pose.Point(part->Form->OwnBox().Centre())) - centre;
                btScalar square = o.length2();
                for (int i = 0; i < 3; ++i)
                    for (int k = 0; k < 3; ++k)
                        sum[i][k] += share * (alone[i][k] + (i == k ? square : 0) - o[i] * o[k]);
            }
        if (btFabs(sum[0][1]) + btFabs(sum[0][2]) + btFabs(sum[1][2]) > 1e-4f * (sum[0][0] + sum[1][1] + sum[2][2]))
            sum.diagonalize(axes, 1e-5f, 20);
        inertia.setValue(sum[0][0], sum[1][1], sum[2][2]);
        // The inertia of a needle around its long axis would be almost zero, and it would spin wildly.
        btScalar least = inertia[inertia.maxAxis()] * 0.1f;
        inertia.setMax(btVector3(least, least, least));
        inertia.setMax(btVector3(1e-6f, 1e-6f, 1e-6f));
    }
    body.Reach = std::sqrt(inertia[inertia.maxAxis()]);
    body.Inertia = FromBullet(inertia);
    body.Frame = {FromBullet(axes.getColumn(0)), FromBullet(axes.getColumn(1)), FromBullet(axes.getColumn(2)),
                  FromBullet(centre)};

    body.IsDynamic = !who.IsKinematic();
    float mass = body.IsDynamic ? who.Mass() : 0;
    rigid.setMassProps(mass, inertia * mass);
    rigid.setCollisionFlags(body.IsDynamic ? 0 : btCollisionObject::CF_KINEMATIC_OBJECT);
    uint32_t frozen = who.Frozen();
    auto free = [&](uint32_t bit) { return btScalar(frozen & bit ? 0 : 1); };
    btVector3 linear(free(RigidBody::FreezesX), free(RigidBody::FreezesY), free(RigidBody::FreezesZ));
    btVector3 angular(free(RigidBody::FreezesTurnX), free(RigidBody::FreezesTurnY), free(RigidBody::FreezesTurnZ));
    rigid.setLinearFactor(linear);
    rigid.setAngularFactor(angular);
    rigid.setLinearVelocity(rigid.getLinearVelocity() * linear);
    rigid.setAngularVelocity(rigid.getAngularVelocity() * angular);
    rigid.setWorldTransform(at * ToBullet(body.Frame));
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.updateInertiaTensor();
}

void Solver::TakePose(Body& body, float seconds)
{
    btRigidBody& rigid = *body.Rigid;
    btTransform now = poseOf(body.At()) * ToBullet(body.Frame);
    if (!body.IsDynamic)
    {
        btVector3 velocity(0, 0, 0), turn(0, 0, 0);
        if (body.Moved && !body.IsNew && seconds > 0)
        {
            const btTransform& before = rigid.getWorldTransform();
            if (before.getOrigin().distance2(now.getOrigin()) < teleport * teleport)
                btTransformUtil::calculateVelocity(before, now, seconds, velocity, turn);
        }
        rigid.setLinearVelocity(velocity);
        rigid.setAngularVelocity(turn);
    }
    rigid.setWorldTransform(now);
    rigid.setInterpolationWorldTransform(now);
    rigid.updateInertiaTensor();
    if (body.Moved && body.IsDynamic)
        Wake(body);
    body.Moved = false;
    body.IsNew = false;
}

void Solver::Wake(Body& body)
{
    body.Asleep = false;
    body.AtRest = 0;
}

void Solver::Shift(Body& body, const Vector3& by) { body.Rigid->translate(ToBullet(by)); }

void Solver::PoseOf(const Body& body, Vector3& position, Quaternion& rotation)
{
    btTransform pose = body.Rigid->getWorldTransform() * ToBullet(body.Frame).inverse();
    btQuaternion turn = pose.getRotation();
    position = FromBullet(pose.getOrigin());
    rotation = {float(turn.x()), float(turn.y()), float(turn.z()), float(turn.w())};
}

// --- Contacts ---

void Solver::Collide(Pair& pair)
{
    btCollisionObject &a = objectOf(*pair.A), &b = objectOf(*pair.B);
    btTransform placeA = placeOf(*pair.A), placeB = placeOf(*pair.B);
    if (!pair.A->Owner)
        a.setWorldTransform(placeA);
    if (!pair.B->Owner)
        b.setWorldTransform(placeB);
    // The library multiplies the values of the two objects.
    a.setFriction((pair.A->Who->Friction + pair.B->Who->Friction) / 2);
    b.setFriction(1);
    a.setRestitution((pair.A->Who->Bounce + pair.B->Who->Bounce) / 2);
    b.setRestitution(1);
    btCollisionObjectWrapper wrapA(nullptr, &solidOf(*pair.A), &a, placeA, -1, -1);
    btCollisionObjectWrapper wrapB(nullptr, &solidOf(*pair.B), &b, placeB, -1, -1);
    if (!pair.Contact)
        pair.Contact = _parts->Collisions.findAlgorithm(&wrapA, &wrapB, nullptr, BT_CONTACT_POINT_ALGORITHMS);
    btManifoldResult result(&wrapA, &wrapB);
    pair.Contact->processCollision(&wrapA, &wrapB, _parts->Info, &result);
}

void Solver::Forget(Pair& pair)
{
    if (!pair.Contact)
        return;
    pair.Contact->~btCollisionAlgorithm();
    _parts->Collisions.freeCollisionAlgorithm(pair.Contact);
    pair.Contact = nullptr;
}

bool Solver::Touch(const Pair& pair) const
{
    if (!pair.Contact)
        return false;
    _parts->Found.resizeNoInitialize(0);
    pair.Contact->getAllContactManifolds(_parts->Found);
    for (int i = 0; i < _parts->Found.size(); ++i)
        for (int k = 0; k < _parts->Found[i]->getNumContacts(); ++k)
            if (pair.Inside || _parts->Found[i]->getContactPoint(k).getDistance() < 0.01f)
                return true;
    return false;
}

void Solver::Points(const Pair& pair, std::vector<ContactPoint>& awayFromB) const
{
    if (!pair.Contact)
        return;
    _parts->Found.resizeNoInitialize(0);
    pair.Contact->getAllContactManifolds(_parts->Found);
    for (int i = 0; i < _parts->Found.size(); ++i)
    {
        const btPersistentManifold& manifold = *_parts->Found[i];
        float side = manifold.getBody0() == &objectOf(*pair.A) ? 1.0f : -1.0f;
        for (int k = 0; k < manifold.getNumContacts(); ++k)
            awayFromB.push_back({FromBullet(manifold.getContactPoint(k).getPositionWorldOnB()),
                                 FromBullet(manifold.getContactPoint(k).m_normalWorldOnB) * side});
    }
}

// --- The step ---

void Solver::Heat(Body& body, std::vector<Pair*>& hot)
{
    for (Proxy* part : body.Parts)
        for (Pair* pair : part->Pairs)
            if (pair->Is == Pair::Kind::Solve && !std::exchange(pair->IsHot, true))
                hot.push_back(pair);
}

void Solver::Solve(std::span<const std::unique_ptr<Body>> bodies, std::vector<Pair*>& hot, const Vector3& gravity,
                   float seconds)
{
    Parts& parts = *_parts;
    // A moving body keeps the bodies that it touches awake, but not those that they touch in turn. In a heap, one piece
    // may therefore move while the others sleep.
    for (const Pair* pair : hot)
    {
        if (!pair->Contact || !pair->A->Owner || !pair->B->Owner)
            continue;
        Body &a = *pair->A->Owner, &b = *pair->B->Owner;
        if (a.IsDynamic && b.IsDynamic && (a.AtRest == 0) != (b.AtRest == 0) && Touch(*pair))
        {
            Body& resting = a.AtRest == 0 ? b : a;
            resting.AtRest = std::min(resting.AtRest, untilSleep / 2);
        }
    }
    parts.Moving.resizeNoInitialize(0);
    int kinematic = 0;
    for (const auto& one : bodies)
    {
        Body& body = *one;
        if (!body.IsDynamic)
        {
            // Some builds of the library find these bodies by the number that its own world would give them.
            body.Rigid->setWorldArrayIndex(kinematic++);
            continue;
        }
        btRigidBody& rigid = *body.Rigid;
        const bool sleeps = body.AtRest >= untilSleep;
        if (body.Asleep && !sleeps)
            Heat(body, hot);
        body.Asleep = sleeps;
        if (sleeps != (rigid.getInvMass() == 0)) // a sleeping body is as firm as the ground to bodies that lie on it
        {
            rigid.setMassProps(sleeps ? 0 : body.Who->Mass(), ToBullet(body.Inertia) * body.Who->Mass());
            rigid.updateInertiaTensor();
            if (sleeps)
            {
                rigid.setLinearVelocity({0, 0, 0});
                rigid.setAngularVelocity({0, 0, 0});
            }
        }
        if (sleeps)
            continue;
        const RigidBody& who = *body.Who;
        const float slow = rigid.getLinearVelocity().length2() < creeping * creeping ? creepingDrag : 0;
        rigid.setLinearVelocity(rigid.getLinearVelocity() * std::max(0.0f, 1 - (who.Drag() + slow) * seconds));
        float angularDrag = who.AngularDrag() + slow + (body.Reach < crumb ? crumbDrag : 0);
        rigid.setAngularVelocity(rigid.getAngularVelocity() * std::max(0.0f, 1 - angularDrag * seconds));
        if (who.UsesGravity())
            rigid.applyCentralForce(ToBullet(gravity * who.Mass()));
        parts.Moving.push_back(&rigid);
    }
    parts.Touching.resizeNoInitialize(0);
    for (Pair* pair : hot)
    {
        pair->IsHot = false;
        if (pair->Contact && (pair->A->IsAwake() || pair->B->IsAwake()))
            pair->Contact->getAllContactManifolds(parts.Touching);
    }
    if (parts.Moving.size() == 0)
        return;
    btContactSolverInfo info;
    info.m_timeStep = seconds;
    info.m_numIterations = 10;
    info.m_restitutionVelocityThreshold = 0.5f;
    parts.Impulses.prepareSolve(parts.Moving.size(), parts.Touching.size());
    parts.Impulses.solveGroup(&parts.Moving[0], parts.Moving.size(),
                              parts.Touching.size() ? &parts.Touching[0] : nullptr, parts.Touching.size(), nullptr, 0,
                              info, nullptr, &parts.Collisions);
    for (const auto& one : bodies)
    {
        Body& body = *one;
        if (!body.IsDynamic || body.Asleep)
            continue;
        btRigidBody& rigid = *body.Rigid;
        rigid.clearForces();
        btVector3 turn = rigid.getAngularVelocity();
        if (turn.length2() > fastestTurn * fastestTurn)
            rigid.setAngularVelocity(turn.normalized() * fastestTurn);
        btTransform next;
        btTransformUtil::integrateTransform(rigid.getWorldTransform(), rigid.getLinearVelocity(),
                                            rigid.getAngularVelocity(), seconds, next);
        rigid.setWorldTransform(next);
        rigid.setInterpolationWorldTransform(next);
        rigid.updateInertiaTensor();
        bool rests = rigid.getLinearVelocity().length2() < slowest * slowest &&
                     rigid.getAngularVelocity().length() < std::max(slowestTurn, slowestRim / body.Reach);
        body.AtRest = rests ? body.AtRest + seconds : 0;
    }
}

} // namespace tarnwick
