#pragma once
#include "combat/effects/FireSpreadDefinition.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "robot/body/BaseBodyPart.h"

namespace tarnwick
{

/// The volume by which a weapon or a hazard damages what it touches. Its own trigger collects body parts while its
/// damage is active; once a tick it looks at them: armour first, which stops the hit, then the parts themselves. What
/// damaging a part means is up to the class that derives from it.
///
/// The trigger only finds what is near: make it as thick as the weapon is fast.
class MeleeImpactArea : public Component
{
public:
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
    Signal<BaseBodyPart&> DamagedBodyPart;

    static void Describe(TypeOf<MeleeImpactArea>& type);

    /// Whoever wields it: immune to it, and the one who did the damage.
    void SetOwner(Character& owner);
    Character* GetOwner() const { return _owner; }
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

    /// Each time it is switched on is an attack of its own.
    virtual void SetDamageActive(bool value);
    bool IsDamageActive() const { return _isDamageActive; }
    int GetAttackID() const { return _attackID; }
    void TemporarilyDisableCutting(float timeToWait);
    /// Called after each hit on armour.
    void SetArmorCollisionCallback(Callback<> callback) { _armorCollisionCallback = std::move(callback); }
    void ClearBodyPartsTouched() { _touched.clear(); }
    /// Once for each robot and attack. False when it was heard already.
    bool TryPlayImpactSoundForAttackID(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner);
    /// The part's own sounds if it has any, else the weapon's.
    virtual const std::vector<AudioClipDefinition>& GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const;

    void OnCreated() override;
    void OnStarted() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override { touch(other); }
    void OnTriggerStay(Collider& other) override { touch(other); }

protected:
    /// Where it moves, in the world.
    virtual Vector3 GetImpactDirection(const BaseBodyPart& bodyPart) const = 0;
    virtual bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const = 0;
    virtual bool tryDamageBodyPart(BaseBodyPart& bodyPart) = 0;
    virtual void onPlaySoundForBodyPart(BaseBodyPart& /*bodyPart*/) {}
    /// Once in a tick for each robot that it damaged.
    virtual void onStruckOpponent(Character& /*opponent*/) {}

    Blow blow() const { return {_attackID, _damageOrigin, GetDamageSourceType()}; }
    const FireSpreadDefinition* fireSpreadDefinition() const { return _fireSpreadDefinition; }

private:
    struct Touched
    {
        Ref<BaseBodyPart> Part;
        int TicksSince;
    };
    void touch(const Collider& other);
    bool tryHitArmor();
    void hitBodyParts();
    bool mayHit(const BaseBodyPart& bodyPart, const Character* robot) const;

    Ref<Collider> _collider;
    Ref<Character> _owner, _damageOrigin;
    std::vector<Ref<Character>> _immuneCharacters;
    const FireSpreadDefinition* _fireSpreadDefinition = nullptr;
    tarnwick::DamageSourceType _overrideDamageSourceType = tarnwick::DamageSourceType::None;
    bool _isDamageActive = false;
    int _attackID = 0;
    double _cuttingDisabledUntilTime = -1;
    /// In the order in which they were first touched.
    std::vector<Touched> _touched;
    int _lastAttackIDPlayedSoundFor = -1;
    std::vector<Ref<Character>> _playedSoundForTheseLimbOwners;
    Callback<> _armorCollisionCallback;
};

} // namespace tarnwick
