#include "combat/weapons/MeleeImpactArea.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/WorldSounds.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/Collider.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/DamageReplication.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
bool contains(const std::vector<Ref<Robot>>& robots, const Robot* robot)
{
    return robot && std::find(robots.begin(), robots.end(), robot) != robots.end();
}
} // namespace

void MeleeImpactArea::Describe(TypeOf<MeleeImpactArea>& type)
{
    type.Field("DamageSourceType", &MeleeImpactArea::DamageSourceType);
    type.Field("StartEnabled", &MeleeImpactArea::StartEnabled);
    type.Field("IsEnvironmentBlade", &MeleeImpactArea::IsEnvironmentBlade);
    type.Field("DontCutPiecesAbove", &MeleeImpactArea::DontCutPiecesAbove);
    type.Field("OnlyDamageOncePerAttackID", &MeleeImpactArea::OnlyDamageOncePerAttackID);
    type.Field("DontCutAfterDeflection", &MeleeImpactArea::DontCutAfterDeflection);
    type.Field("IgnoreArmor", &MeleeImpactArea::IgnoreArmor);
}

void MeleeImpactArea::OnCreated() { _collider = Find<Collider>(); }

void MeleeImpactArea::OnStarted()
{
    if (StartEnabled)
        SetDamageActive(true);
}

void MeleeImpactArea::SetOwner(Robot& owner)
{
    _owner = owner;
    AddImmuneCharacter(owner);
    SetDamageOrigin(&owner);
}

void MeleeImpactArea::AddImmuneCharacter(Robot& character)
{
    if (!contains(_immuneCharacters, &character))
        _immuneCharacters.emplace_back(character);
}

DamageSourceType MeleeImpactArea::GetDamageSourceType() const
{
    return _overrideDamageSourceType != tarnwick::DamageSourceType::None ? _overrideDamageSourceType : DamageSourceType;
}

void MeleeImpactArea::SetDamageActive(bool value)
{
    _isDamageActive = value;
    _touched.clear();
    if (_collider)
        _collider->SetEnabled(value);
    if (value)
        _attackID = AttackManager::Instance()->GetNextAttackID();
}

void MeleeImpactArea::TemporarilyDisableCutting(float timeToWait)
{
    _cuttingDisabledUntilTime = Time().Now + timeToWait;
}

// What it touches.

void MeleeImpactArea::touch(const Collider& other)
{
    if (!_isDamageActive || other.Self().Tag == "Environment" || GameModeManager::IsInLevelEditor())
        return;
    BaseBodyPart* part = MechBodyPart::TryGetFromCollider(other);
    if (!part)
        part = other.Find<BaseBodyPart>();
    if (!part || contains(_immuneCharacters, part->GetOwner()))
        return;
    const auto known =
        std::ranges::find_if(_touched, [&](const Touched& touched) { return touched.Part.Get() == part; });
    if (known == _touched.end())
        _touched.push_back({*part, 0});
    else
        known->TicksSince = 0;
}

// What it does to it.

void MeleeImpactArea::OnPhysicsStep()
{
    constexpr int ticksToForget = 3;
    if (_isDamageActive && Time().Now > _cuttingDisabledUntilTime)
    {
        if (!IgnoreArmor && tryHitArmor())
            return;
        hitBodyParts();
    }
    for (Touched& touched : _touched)
        ++touched.TicksSince;
    std::erase_if(_touched, [](const Touched& touched) { return touched.TicksSince >= ticksToForget; });
}

bool MeleeImpactArea::tryHitArmor()
{
    const Robot* attacker = _damageOrigin && _damageOrigin->IsFirstPersonMover() ? _damageOrigin.Get() : nullptr;
    const auto covered = std::ranges::find_if(_touched,
                                              [&](const Touched& touched)
                                              {
                                                  const BaseBodyPart* part = touched.Part;
                                                  return part && part->IsProtectedByArmor() &&
                                                         part->IsAllowedToCalculateDamage(attacker, true) &&
                                                         wouldAttackDamageBodyPart(*part);
                                              });
    if (covered == _touched.end())
        return false;
    BaseBodyPart& part = *covered->Part;
    const Vector3 direction = GetImpactDirection(part);
    part.DestroyArmor(direction, true, true);
    if (const Session* session = App::Current().Find<Session>();
        session && session->IsRunning() && !session->IsSinglePlayer())
        Neighbour<DamageReplication>().DispatchMultiplayerDestroyArmorEvent(part, part.GetOwner(), direction, _owner,
                                                                            false);
    if (_owner)
        _owner->OnWeaponCollidedWithArmor(direction);
    _armorCollisionCallback();
    if (IsEnvironmentBlade)
    {
        constexpr float rest = 2;
        _touched.clear();
        TemporarilyDisableCutting(rest);
    }
    return true;
}

bool MeleeImpactArea::mayHit(const BaseBodyPart& bodyPart, const Robot* robot) const
{
    return bodyPart.CanBeDamaged && !(OnlyDamageOncePerAttackID && bodyPart.GetLastDamageByAttackID() == _attackID) &&
           !(DontCutPiecesAbove >= 0 && !robot && bodyPart.GetNumTimesCut() >= DontCutPiecesAbove) &&
           !(DontCutAfterDeflection && robot && robot->WasAttackIDJustDeflected(_attackID));
}

void MeleeImpactArea::hitBodyParts()
{
    std::vector<Ref<Robot>> struck;
    // A stab ends the attack, and with it the list.
    for (size_t i = 0; i < _touched.size(); ++i)
    {
        BaseBodyPart* part = _touched[i].Part;
        // Asked before the hit, which may cut it off.
        Robot* robot = part ? part->FindAbove<Robot>() : Found<Robot>();
        if (!part || !mayHit(*part, robot) || !tryDamageBodyPart(*part))
            continue;
        if (robot && !contains(struck, robot))
            struck.emplace_back(*robot);
        if (!robot && _owner && _owner->IsMainPlayer())
            if (GlobalEventManager* events = GlobalEventManager::Instance())
                events->Dispatch<int>(GlobalEvents::PlayerAttackedGarbage, _attackID);
        TryPlayImpactSoundForAttackID(_attackID, *part, robot);
        DamagedBodyPart(*part);
    }
    for (const Ref<Robot>& robot : struck)
        if (robot)
        {
            robot->TrackAttackIDLanded(_attackID);
            onStruckOpponent(*robot);
        }
}

bool MeleeImpactArea::TryPlayImpactSoundForAttackID(int attackID, BaseBodyPart& bodyPartHit, Robot* limbOwner)
{
    std::vector<Ref<Robot>>& heard = _playedSoundForTheseLimbOwners;
    if (std::exchange(_lastAttackIDPlayedSoundFor, attackID) != attackID)
        heard.clear();
    else if (!limbOwner || contains(heard, limbOwner))
        return false;
    if (limbOwner)
        heard.emplace_back(*limbOwner);
    WorldSounds& sounds = Neighbour<WorldSounds>();
    if (SoundSource* impact =
            sounds.PlayOn(_fireSpreadDefinition ? "FireSwordImpacts" : "SwordImpacts", bodyPartHit.Self()))
        impact->Doppler = 0;
    if (_fireSpreadDefinition)
    {
        sounds.PlayOn("FireSwordImpactsCrunch", bodyPartHit.Self());
        sounds.PlayOn("FireSwordImpactsSecondary", bodyPartHit.Self());
    }
    onPlaySoundForBodyPart(bodyPartHit);
    return true;
}

} // namespace tarnwick
