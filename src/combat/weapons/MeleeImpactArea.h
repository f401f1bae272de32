#pragma once
#include "combat/WeaponType.h"
#include "combat/effects/FireSpreadDefinition.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

class FirstPersonMover;

/// The volume by which a weapon or hazard damages things. While its damage is active, its trigger collects body parts,
/// which are processed once per tick. Shields are checked first, then blades that parry it, then armour. Each of these
/// stops the hit for that tick. Derived classes define what damaging a part means.
///
/// The trigger only finds parts that are near, so make it as thick as the distance that the weapon moves in a tick.
class MeleeImpactArea : public Component
{
public:
    using Sounds = std::vector<AudioClipDefinition>;

    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// Damage is active from the start, for hazards that always cut.
    bool StartEnabled = false;
    /// A blade that belongs to the level. It stops for a while after it has hit armour.
    bool IsEnvironmentBlade = false;
    /// Severed pieces that have been cut this many times are no longer damaged. -1 for no limit.
    int DontCutPiecesAbove = -1;
    bool OnlyDamageOncePerAttackID = false;
    /// Does not damage robots that have just deflected this attack.
    bool DontCutAfterDeflection = false;
    bool IgnoreArmor = false;
    /// Robots holding this weapon cannot parry the attack.
    WeaponType BypassBlockAreaForType = WeaponType::None;
    Signal<BaseBodyPart&> DamagedBodyPart;

    static void Describe(TypeOf<MeleeImpactArea>& type);
    /// True if walls hide the place from the striker's chest and eyes.
    static bool IsBehindWall(const Vector3& place, const FirstPersonMover& striker);
    /// The same for a robot's whole chest. A corner, a post or a low wall does not hide it.
    static bool IsBehindWall(const FirstPersonMover& robot, const FirstPersonMover& striker);

    /// Sets the wielder, who is immune to the damage and is credited with it.
    void SetOwner(FirstPersonMover& owner);
    /// null for hazards of a level.
    FirstPersonMover* GetOwner() const;
    void AddImmuneCharacter(Character& character);
    void RemoveImmuneCharacter(Character& character);
    void ClearImmuneCharacters() { _immuneCharacters.clear(); }
    void SetDamageOrigin(Character* character);
    /// `None` removes the override.
    void SetDamageTypeOverride(tarnwick::DamageSourceType type) { _overrideDamageSourceType = type; }
    tarnwick::DamageSourceType GetDamageSourceType() const;
    /// How the things it hits catch fire; null for no fire.
    void SetFireSpreadDefinition(const FireSpreadDefinition* definition) { _fireSpreadDefinition = definition; }
    FireType GetFireType() const { return _fireSpreadDefinition ? _fireSpreadDefinition->FireType : FireType::None; }
    /// EMP damage stuns the robots it hits, and destroys all their armour at once.
    void SetIsEMPDamage(bool value, float empStunDuration);
    /// Seconds; 0 for most weapons.
    float GetStunDuration() const { return _isEMPDamage ? _empStunDuration : 0; }

    /// Each activation counts as a new attack.
    virtual void SetDamageActive(bool value);
    bool IsDamageActive() const { return _isDamageActive; }
    int GetAttackID() const { return _attackID; }
    void TemporarilyDisableCutting(float timeToWait);
    /// Called after each hit on armour.
    void SetArmorCollisionCallback(Callback<> callback) { _armorCollisionCallback = std::move(callback); }
    void ClearBodyPartsTouched() { _touched.clear(); }
    /// Plays the sound once per robot and attack. Returns false if it has already been played.
    virtual bool TryPlayImpactSoundForAttackID(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner);
    /// The body part's own sounds if it has any, otherwise the weapon's.
    virtual const Sounds& GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const;
    /// Played together with the primary sounds. Can be empty.
    virtual const Sounds& GetSecondaryImpactSounds() const;
    /// Direction of movement in world space. `bodyPart` is null when it hits a block area.
    virtual Vector3 GetImpactDirection(const BaseBodyPart* bodyPart) const = 0;
    /// True if it has really hit a block area that it came close to.
    virtual bool DidHitAreaIntersectWithBlockAreaLastFrame(const SwordBlockArea&) const { return true; }

    void OnCreated() override;
    void OnStarted() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;

protected:
    virtual bool canClientCalculateDamage() const { return true; }
    /// True if robots that lose armour to this weapon fall over.
    virtual bool knocksDownThroughArmor() const { return false; }
    virtual void OnBodyPartDamageEvaluationStarted() {}
    virtual void OnBodyPartDamageEvaluationEnded() {}
    virtual bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const = 0;
    virtual bool tryDamageBodyPart(BaseBodyPart& bodyPart) = 0;
    /// Called once in each tick in which it has damaged something.
    virtual void onHitAnything() {}
    virtual void onPlaySoundForBodyPart(BaseBodyPart& /*bodyPart*/) {}
    /// Called once per tick for each robot that it has damaged.
    virtual void onStruckOpponent(Character& /*limbOwner*/) {}
    virtual void onArmorDestroyedForCharacter(Character& /*owner*/, const Vector3& /*direction*/,
                                              BaseBodyPart& /*bodyPart*/)
    {
    }

    static const Sounds& silence();
    Blow blow() const;
    const FireSpreadDefinition* fireSpreadDefinition() const { return _fireSpreadDefinition; }
    /// True if this peer calculates the damage to that part.
    bool isAllowedToDamage(const BaseBodyPart& bodyPart, bool allowClientForAliveCharacter) const;
    void destroyArmorForBodyPartAndDispatchMultiplayerEvent(BaseBodyPart& bodyPart, const Vector3& direction,
                                                            bool sendFallingFromHammer);

private:
    struct Touched
    {
        Ref<BaseBodyPart> Part;
        int TicksSince;
    };
    bool isNoticed(const Collider& other) const;
    void touch(const Collider& other);
    void spareWhoIsBehindWall();
    bool tryHitShield();
    bool tryHitBlockArea();
    bool tryHitArmor();
    void destroyAllArmor(BaseBodyPart& bodyPart, Character& victim, const Vector3& direction);
    void hitBodyParts();
    bool mayHit(const BaseBodyPart& bodyPart, const Character* robot) const;
    void forgetOldContacts();

    Ref<Collider> _collider;
    Ref<FirstPersonMover> _owner;
    Ref<Character> _damageOrigin;
    std::vector<Ref<Character>> _immuneCharacters;
    const FireSpreadDefinition* _fireSpreadDefinition = nullptr;
    bool _isEMPDamage = false;
    float _empStunDuration = 0;
    tarnwick::DamageSourceType _overrideDamageSourceType = tarnwick::DamageSourceType::None;
    bool _isDamageActive = false;
    int _attackID = 0;
    double _cuttingDisabledUntilTime = -1;
    /// Ordered by when they were first touched.
    std::vector<Touched> _touched;
    Ref<SwordBlockArea> _potentialBlockAreaCollision;
    int _framesSinceBlockAreaTouched = 0;
    int _lastAttackIDPlayedSoundFor = -1;
    std::vector<Ref<Character>> _playedSoundForTheseLimbOwners;
    Callback<> _armorCollisionCallback;
};

} // namespace tarnwick
