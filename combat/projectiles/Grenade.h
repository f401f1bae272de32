#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/world/RefValue.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class Character;
class RigidBody;

/// Is thrown, lands, waits and goes off. The server moves it and decides when; all peers see and hear what its state
/// says. What going off means is up to the class that derives from it.
class Grenade : public EntityBehaviourOf<GrenadeState>
{
public:
    /// Seconds between landing and going off.
    float TimeToLiveAfterLand = 0;
    /// What is seen of it until then.
    Ref<Object> Model;

    static void Describe(TypeOf<Grenade>& type);

    /// It is in somebody's hand, or in nobody's.
    void Initialize(Character* owner);
    /// Units a second. Whoever holds it lets go of it first.
    void Throw(const Vector3& fireVector);
    bool HasBeenThrown() const { return _hasBeenThrown; }
    Character* GetOwner() const { return _owner; }

    /// On every peer.
    virtual void CreateDetonationEffect() {}

    void OnCreated() override;
    void Attached() override;
    void Detached() override { _isDetached = true; }
    void SimulateOwner() override;
    void OnContactBegin(const Contact& contact) override { touch(contact); }
    void OnContactStay(const Contact& contact) override { touch(contact); }

protected:
    RigidBody* body() const { return _rigidBody; }

private:
    void touch(const Contact& contact);
    void detonate();
    void onHasLandedChanged();
    void onHasExplodedChanged();

    double _timeToDetonate = 0, _timeToDestroyObject = 0, _timeFired = 0;
    bool _hasBeenThrown = false;
    Ref<Character> _owner;
    Ref<RigidBody> _rigidBody;
    bool _isDetached = false;
};

} // namespace tarnwick
