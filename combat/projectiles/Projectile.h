#pragma once
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

struct AudioClipDefinition;
class Character;
class Collider;
class FireSpreadDefinition;
class FirstPersonMover;
class SwordBlockArea;
class TrailRenderer;

/// What is shot, and flies straight until it meets something. Where it is follows from where and in which tick the
/// flight began, so that all peers see it at the same place without further messages, at any rate of frames.
///
/// It stands on the root of a pooled object. A sword in the right hands sends it back, and so do some shields.
class Projectile : public Component
{
public:
    /// Units a second.
    float VelocityMagnitude = 0;
    /// Seconds of a flight; 0 for no end.
    float TimeToLive = 0;
    /// How fast and how far it pushes a robot that sends it back.
    float DeflectKnockBackVelocity = 0, DeflectKnockBackDistance = 0;
    /// Nearer than that to the player it is heard to fly by.
    float RangeToMakeFlyBySound = 0;
    bool CanBeDeflected = true;
    bool PassThroughEnvironment = false;
    /// Its own; may be none.
    Ref<Collider> MainCollider;

    static void Describe(TypeOf<Projectile>& type);

    /// From now on. The direction has length one.
    virtual void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                             Character* owner);
    /// A flight that began in that frame of the server. The arrow is rolled by so many degrees.
    virtual void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                             Character* owner, int startServerFrame, float rotationZ);
    /// It stands still, and waits for another start.
    virtual void SetInactive();

    bool IsFlying() const { return _isFlying; }
    /// Who shot it, or sent it back last; none when a shield did.
    Character* GetOwner() const { return _owner; }
    /// For one that waits on a bow.
    void SetOwner(Character& owner);
    bool IsOwnedByPlayer() const;
    /// Below zero until the server has given it one.
    int GetProjectileID() const { return _projectileID; }
    void SetProjectileID(int value) { _projectileID = value; }
    /// -1 while it does not fly.
    int GetStartServerFrame() const { return _startServerFrame; }
    /// Units a second.
    const Vector3& GetVelocity() const { return _velocity; }

    /// Back into its pool, without a sound.
    void DestroyProjectile();
    /// Its flight ends as on the ground.
    void OnEnvironmentCollided(bool playImpactVFX);
    /// Whoever that collider belongs to may send it back.
    void TryDeflectOnTriggerEnter(Collider& otherCollider);
    /// A shield sends it back to that robot, or lets it fly on without an owner.
    void FlyBackFromNonCharacterDeflection(FirstPersonMover* targetCharacterToTravelTo, bool dispatchNetworkEvent);

    /// Of what it does to the bodies that it hits; -1 for none.
    virtual int GetAttackID() const { return -1; }
    virtual FireType GetFireType() const { return FireType::None; }

    void OnDisabled() override { _isFlying = false; }
    void OnPhysicsStep() override { fly(); }
    void OnTriggerEnter(Collider& other) override { TryDeflectOnTriggerEnter(other); }

protected:
    using Sounds = std::vector<AudioClipDefinition>;

    /// One tick of its flight.
    virtual void fly();
    virtual Found<TrailRenderer> GetTrailRenderer() const;
    virtual const Sounds& GetFlyByAudioClips() const;
    virtual void PlayGroundImpactAudioClip();
    virtual void PlayExtraGroundImpactAudioClips() {}
    virtual void PlayGroundImpactVFX() {}
    virtual bool shouldBeDeflectedBySwordBlockArea(const SwordBlockArea&) const { return true; }
    /// A burning sword has sent it back.
    virtual void OnFlamingDeflection(const FireSpreadDefinition& /*fireSpreadDefinition*/) {}
    virtual void OnProjectileDeflected(bool /*deflectionIsFromCharacter*/) {}

    void setVelocity(const Vector3& velocity) { _velocity = velocity; }
    void setTrailEnabled(bool enabled);

private:
    /// The tick that flights are counted in.
    static int getCurrentFrame() { return Time().ServerFrame; }
    void flyFromHere(const Vector3& velocity);
    void resetTimeToLive();
    void tryMakeFlyBySound();
    bool tryFlyBackFromDeflection(FirstPersonMover& characterHit);
    Vector3 directionAfterDeflection(const FirstPersonMover& robot, bool atNearestTarget, float facingYaw,
                                     float delta) const;

    Vector3 _velocity;
    bool _isFlying = false;
    Ref<FirstPersonMover> _lastDeflectedBy;
    double _timeToEnableAdditionalDeflection = 0;
    Ref<Object> _playerTransform;
    bool _hasMadeFlyBySound = false;
    Ref<Character> _owner;
    int _projectileID = -1;
    int _startServerFrame = -1;
    Vector3 _startPosition;
    /// Which of its flights this is: a delayed call may come after the end of the one that asked for it.
    int _flight = 0;
};

} // namespace tarnwick
