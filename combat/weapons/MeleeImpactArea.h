#pragma once
#include "combat/WeaponType.h"
#include "combat/effects/FireSpreadDefinition.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

class FirstPersonMover;

/// The volume by which a weapon or a hazard damages what it touches. Its own trigger collects body parts while its
/// damage is active; once a tick it looks at them. Shields come first, then blades held in its way, then armour: each
/// of these stops the hit for that tick. What damaging a part means is up to the class that derives from it.
///
/// The trigger only finds what is near: make it as thick as the weapon is fast.
class MeleeImpactArea : public Component
{
public:
    using Sounds = std::vector<AudioClipDefinition>;

    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// For hazards that always cut.
    bool StartEnabled = false;
    /// It belongs to the level, and rests for a while when it has met armour.
    bool IsEnvironmentBlade = false;
    /// Pieces that have come off are damaged no more when they were cut that often; -1 for any number.
    int DontCutPiecesAbove = -1;
    bool OnlyDamageOncePerAttackID = false;
    /// Spares robots that have just deflected this attack.
    bool DontCutAfterDeflection = false;
    bool IgnoreArmor = false;
    /// A robot with this weapon in its hand cannot parry it.
    WeaponType BypassBlockAreaForType = WeaponType::None;
    Signal<BaseBodyPart&> DamagedBodyPart;

    static void Describe(TypeOf<MeleeImpactArea>& type);

    /// Whoever wields it: immune to it, and the one who did the damage.
    void SetOwner(FirstPersonMover& owner);
    /// None for what belongs to a level.
    FirstPersonMover* GetOwner() const;
    void AddImmuneCharacter(Character& character);
    void RemoveImmuneCharacter(Character& character);
    void ClearImmuneCharacters() { _immuneCharacters.clear(); }
    void SetDamageOrigin(Character* character);
    /// None takes it back.
    void SetDamageTypeOverride(tarnwick::DamageSourceType type) { _overrideDamageSourceType = type; }
    tarnwick::DamageSourceType GetDamageSourceType() const;
    /// What it sets on fire, and how; none for nothing.
    void SetFireSpreadDefinition(const FireSpreadDefinition* definition) { _fireSpreadDefinition = definition; }
    FireType GetFireType() const { return _fireSpreadDefinition ? _fireSpreadDefinition->FireType : FireType::None; }
    /// It stuns whom it hits, and takes all his armour with the first piece.
    void SetIsEMPDamage(bool value, float empStunDuration);
    /// Seconds; 0 for most weapons.
    float GetStunDuration() const { return _isEMPDamage ? _empStunDuration : 0; }

    /// Each time it is switched on is an attack of its own.
    virtual void SetDamageActive(bool value);
    bool IsDamageActive() const { return _isDamageActive; }
    int GetAttackID() const { return _attackID; }
    void TemporarilyDisableCutting(float timeToWait);
    /// Called after each hit on armour.
    void SetArmorCollisionCallback(Callback<> callback) { _armorCollisionCallback = std::move(callback); }
    void ClearBodyPartsTouched() { _touched.clear(); }
    /// Once for each robot and attack. False when it was heard already.
    virtual bool TryPlayImpactSoundForAttackID(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner);
    /// The part's own sounds if it has any, else the weapon's.
    virtual const Sounds& GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const;
    /// Heard together with those; may be empty.
    virtual const Sounds& GetSecondaryImpactSounds() const;
    /// Where it moves, in the world. Without a body part: where it meets a block.
    virtual Vector3 GetImpactDirection(const BaseBodyPart* bodyPart) const = 0;
    /// Whether it has really met a block that it has come near.
    virtual bool DidHitAreaIntersectWithBlockAreaLastFrame(const SwordBlockArea&) const { return true; }

    void OnCreated() override;
    void OnStarted() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;

protected:
    virtual bool canClientCalculateDamage() const { return true; }
    /// Whether whoever loses armour to it falls over.
    virtual bool knocksDownThroughArmor() const { return false; }
    virtual void OnBodyPartDamageEvaluationStarted() {}
    virtual void OnBodyPartDamageEvaluationEnded() {}
    virtual bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const = 0;
    virtual bool tryDamageBodyPart(BaseBodyPart& bodyPart) = 0;
    /// Once in a tick in which it damaged something.
    virtual void onHitAnything() {}
    virtual void onPlaySoundForBodyPart(BaseBodyPart& /*bodyPart*/) {}
    /// Once in a tick for each robot that it damaged.
    virtual void onStruckOpponent(Character& /*limbOwner*/) {}
    virtual void onArmorDestroyedForCharacter(Character& /*owner*/, const Vector3& /*direction*/,
                                              BaseBodyPart& /*bodyPart*/)
    {
    }

    static const Sounds& silence();
    Blow blow() const;
    const FireSpreadDefinition* fireSpreadDefinition() const { return _fireSpreadDefinition; }
    /// Whether this peer computes what it does to that part.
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
    /// In the order in which they were first touched.
    std::vector<Touched> _touched;
    Ref<SwordBlockArea> _potentialBlockAreaCollision;
    int _framesSinceBlockAreaTouched = 0;
    int _lastAttackIDPlayedSoundFor = -1;
    std::vector<Ref<Character>> _playedSoundForTheseLimbOwners;
    Callback<> _armorCollisionCallback;
};

} // namespace tarnwick
