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

/// A shot that flies straight until it hits something. Its position is calculated from where and in which tick the
/// flight began. All peers therefore see it at the same place without further messages, at any frame rate.
///
/// It sits on the root of a pooled object. Robots with the right upgrade can deflect it with a sword, and some shields
/// deflect it too.
class Projectile : public Component
{
public:
    /// Units per second.
    float VelocityMagnitude = 0;
    /// Maximum flight time in seconds. 0 for no limit.
    float TimeToLive = 0;
    /// How fast and how far a robot is pushed back when it deflects this projectile.
    float DeflectKnockBackVelocity = 0, DeflectKnockBackDistance = 0;
    /// When it comes closer than this to the player, its fly-by sound plays.
    float RangeToMakeFlyBySound = 0;
    bool CanBeDeflected = true;
    bool PassThroughEnvironment = false;
    /// Its own collider. Can be null.
    Ref<Collider> MainCollider;

    static void Describe(TypeOf<Projectile>& type);

    /// The flight starts in the current tick. The direction must have length one.
    virtual void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                             Character* owner);
    /// For a flight that started in an earlier frame of the server. `rotationZ` is the projectile's roll in degrees.
    virtual void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                             Character* owner, int startServerFrame, float rotationZ);
    /// Stops the projectile until it is started again.
    virtual void SetInactive();

    bool IsFlying() const { return _isFlying; }
    /// The robot that shot it or last deflected it; null if a shield deflected it.
    Character* GetOwner() const { return _owner; }
    /// For an arrow that is still on a bow.
    void SetOwner(Character& owner);
    bool IsOwnedByPlayer() const;
    /// Negative until the server has assigned an id.
    int GetProjectileID() const { return _projectileID; }
    void SetProjectileID(int value) { _projectileID = value; }
    /// -1 while it is not flying.
    int GetStartServerFrame() const { return _startServerFrame; }
    /// Units per second.
    const Vector3& GetVelocity() const { return _velocity; }

    /// Returns it to its pool, without a sound.
    void DestroyProjectile();
    /// Ends its flight as if it had hit the ground.
    void OnEnvironmentCollided(bool playImpactVFX);
    /// Lets the owner of that collider deflect it, if they can.
    void TryDeflectOnTriggerEnter(Collider& otherCollider);
    /// For shields. Deflects it towards that robot, or lets it fly on without an owner if null.
    void FlyBackFromNonCharacterDeflection(FirstPersonMover* targetCharacterToTravelTo, bool dispatchNetworkEvent);

    /// The attack id of its damage to bodies; -1 if it has none.
    virtual int GetAttackID() const { return -1; }
    virtual FireType GetFireType() const { return FireType::None; }

    void OnDisabled() override { _isFlying = false; }
    void OnPhysicsStep() override { fly(); }
    void OnTriggerEnter(Collider& other) override { TryDeflectOnTriggerEnter(other); }

protected:
    using Sounds = std::vector<AudioClipDefinition>;

    /// Moves it by one tick.
    virtual void fly();
    virtual Found<TrailRenderer> GetTrailRenderer() const;
    virtual const Sounds& GetFlyByAudioClips() const;
    virtual void PlayGroundImpactAudioClip();
    virtual void PlayExtraGroundImpactAudioClips() {}
    virtual void PlayGroundImpactVFX() {}
    virtual bool shouldBeDeflectedBySwordBlockArea(const SwordBlockArea&) const { return true; }
    /// Called when a burning sword has deflected it.
    virtual void OnFlamingDeflection(const FireSpreadDefinition& /*fireSpreadDefinition*/) {}
    virtual void OnProjectileDeflected(bool /*deflectionIsFromCharacter*/) {}

    void setVelocity(const Vector3& velocity) { _velocity = velocity; }
    void setTrailEnabled(bool enabled);

private:
    /// The current tick of the server, which flights are measured in.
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
    /// Counts its flights, so that a delayed call can tell if the flight that requested it has ended.
    int _flight = 0;
};

} // namespace tarnwick
