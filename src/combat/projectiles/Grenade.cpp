#include "combat/projectiles/Grenade.h"
#include "combat/projectiles/MortarProjectile.h"
#include "core/audio/AudioManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
/// A grenade that falls below this height explodes, since nothing can stop it any more.
constexpr float endOfTheWorldY = -1000;
/// Seconds during which it cannot land after a throw, since it still touches its thrower. And seconds for which its
/// state remains after the explosion, so that all peers notice it.
constexpr float timeToLeaveHand = 0.2f, timeToLiveAfterExplosion = 2;
} // namespace

void Grenade::Describe(TypeOf<Grenade>& type)
{
    type.Field("TimeToLiveAfterLand", &Grenade::TimeToLiveAfterLand);
    type.Field("Model", &Grenade::Model);
}

void Grenade::OnCreated() { _rigidBody = Find<RigidBody>(); }

void Grenade::Initialize(Character* owner)
{
    _owner = owner;
    _hasBeenThrown = false;
    _rigidBody->SetKinematic(true);
}

void Grenade::Throw(const Vector3& fireVector)
{
    _hasBeenThrown = true;
    _timeFired = Time().Now;
    _rigidBody->SetKinematic(false);
    _rigidBody->SetVelocity(fireVector);
}

void Grenade::Attached()
{
    _isDetached = false;
    State()->Transform.Bind(&Self());
    if (!TheSession().IsServer())
    {
        if (Collider* collider = Find<Collider>())
            collider->Destroy();
        if (_rigidBody)
            _rigidBody->Destroy();
    }
    if (Model)
        Model->SetActive(true);
    State()->HasLanded.AddCallback(this, &Grenade::onHasLandedChanged);
    State()->HasExploded.AddCallback(this, &Grenade::onHasExplodedChanged);
}

// --- On the server ---

void Grenade::touch(const Contact& contact)
{
    if (_isDetached || !State() || !_hasBeenThrown || State()->HasLanded || Time().Now <= _timeFired + timeToLeaveHand)
        return;
    const Object& other = contact.OtherBody ? contact.OtherBody->Self() : contact.Other.Self();
    if (other.Find<MortarProjectile>())
        return;
    _timeToDetonate = Time().Now + TimeToLiveAfterLand;
    State()->HasLanded = true;
}

void Grenade::SimulateOwner()
{
    if (_isDetached)
        return;
    const GrenadeState& state = *State();
    if (state.HasExploded)
    {
        if (Time().Now > _timeToDestroyObject)
            Self().Destroy();
    }
    else if (Position().Y < endOfTheWorldY || (state.HasLanded && Time().Now > _timeToDetonate))
        detonate();
}

void Grenade::detonate()
{
    State()->HasExploded = true;
    _timeToDestroyObject = Time().Now + timeToLiveAfterExplosion;
}

// --- On every peer ---

void Grenade::onHasLandedChanged()
{
    if (State()->HasLanded)
        AudioManager::Instance()->PlayOn("MortarProjectileLand", Self());
}

void Grenade::onHasExplodedChanged()
{
    if (!State()->HasExploded)
        return;
    if (Model)
        Model->SetActive(false);
    CreateDetonationEffect();
}

} // namespace tarnwick
