#include "combat/weapons/MeleeImpactArea.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/Collider.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
bool contains(const std::vector<Ref<Character>>& robots, const Character* robot)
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

void MeleeImpactArea::SetOwner(Character& owner)
{
    _owner = owner;
    AddImmuneCharacter(owner);
    SetDamageOrigin(&owner);
}

void MeleeImpactArea::AddImmuneCharacter(Character& character)
{
    if (!contains(_immuneCharacters, &character))
        _immuneCharacters.emplace_back(character);
}

void MeleeImpactArea::RemoveImmuneCharacter(Character& character) { std::erase(_immuneCharacters, &character); }
void MeleeImpactArea::SetDamageOrigin(Character* character) { _damageOrigin = character; }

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
        NotYet(); // blades and shields in its way come first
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
    const auto* attacker = dynamic_cast<const FirstPersonMover*>(_damageOrigin.Get());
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
        MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(part, part.GetOwner(), direction,
                                                                                   _owner, false);
    if (auto* wielder = dynamic_cast<FirstPersonMover*>(_owner.Get()))
        wielder->OnWeaponCollidedWithArmor(direction);
    _armorCollisionCallback();
    if (IsEnvironmentBlade)
    {
        constexpr float rest = 2;
        _touched.clear();
        TemporarilyDisableCutting(rest);
    }
    return true;
}

bool MeleeImpactArea::mayHit(const BaseBodyPart& bodyPart, const Character* robot) const
{
    return bodyPart.CanBeDamaged && !(OnlyDamageOncePerAttackID && bodyPart.GetLastDamageByAttackID() == _attackID) &&
           !(DontCutPiecesAbove >= 0 && !robot && bodyPart.GetNumTimesCut() >= DontCutPiecesAbove) &&
           !(DontCutAfterDeflection && robot && robot->WasAttackIDJustDeflected(_attackID));
}

void MeleeImpactArea::hitBodyParts()
{
    std::vector<Ref<Character>> struck;
    // A stab ends the attack, and with it the list.
    for (size_t i = 0; i < _touched.size(); ++i)
    {
        BaseBodyPart* part = _touched[i].Part;
        // Asked before the hit, which may cut it off.
        Character* robot = part ? part->FindAbove<Character>() : Found<Character>();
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
    for (const Ref<Character>& robot : struck)
        if (robot)
        {
            if (FirstPersonMover* humanoid = robot->As<FirstPersonMover>())
                humanoid->TrackAttackIDLanded(_attackID);
            onStruckOpponent(*robot);
        }
}

bool MeleeImpactArea::TryPlayImpactSoundForAttackID(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner)
{
    std::vector<Ref<Character>>& heard = _playedSoundForTheseLimbOwners;
    if (std::exchange(_lastAttackIDPlayedSoundFor, attackID) != attackID)
        heard.clear();
    else if (!limbOwner || contains(heard, limbOwner))
        return false;
    if (limbOwner)
        heard.emplace_back(*limbOwner);
    AudioManager& sounds = *AudioManager::Instance();
    if (WorldAudioSource* impact = sounds.PlayClipAtTransform(GetPrimaryImpactSounds(bodyPartHit), bodyPartHit.Self()))
        impact->Find<SoundSource>()->Doppler = 0;
    if (_fireSpreadDefinition)
    {
        sounds.PlayOn("FireSwordImpactsCrunch", bodyPartHit.Self());
        sounds.PlayOn("FireSwordImpactsSecondary", bodyPartHit.Self());
    }
    onPlaySoundForBodyPart(bodyPartHit);
    return true;
}

const std::vector<AudioClipDefinition>& MeleeImpactArea::GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const
{
    if (const auto* own = bodyPart.GetSwordHitSoundOverrides(); own && !own->empty())
        return *own;
    const AudioLibrary& library = *AudioLibrary::Instance();
    return _fireSpreadDefinition ? library.FireSwordImpacts : library.SwordImpacts;
}

} // namespace tarnwick
