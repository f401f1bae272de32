#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/world/RefValue.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class Character;
class RigidBody;

/// Is thrown, lands, waits and explodes. The server moves it and decides when it explodes; its state tells all peers
/// what to show and play. Derived classes define what the explosion does.
class Grenade : public EntityBehaviourOf<GrenadeState>
{
public:
    /// Seconds between landing and exploding.
    float TimeToLiveAfterLand = 0;
    /// Of its collider, which only the server has.
    static constexpr float Radius = 0.3f;
    /// The visible model, hidden when it explodes.
    Ref<Object> Model;

    static void Describe(TypeOf<Grenade>& type);

    /// Puts the grenade into its owner's hand. `owner` can be null.
    void Initialize(Character* owner);
    /// `fireVector` is in units per second. The thrower must let go of the grenade first.
    void Throw(const Vector3& fireVector);
    Character* GetOwner() const { return _owner; }

    /// Called on every peer.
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
