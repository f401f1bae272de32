#include "robot/body/BaseBodyPart.h"
#include "ai/PlayerAllyManager.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/run/Winners.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/character/Character.h"
#include "upgrades/ArmorPiece.h"

namespace tarnwick
{

void BaseBodyPart::Describe(TypeOf<BaseBodyPart>& type)
{
    type.Field("CanBeDamaged", &BaseBodyPart::CanBeDamaged);
    type.Field("PartType", &BaseBodyPart::PartType);
    type.Field("DestroyArrowsOnDamage", &BaseBodyPart::DestroyArrowsOnDamage);
    type.Field("CalculateDamageOnServerIfDetached", &BaseBodyPart::CalculateDamageOnServerIfDetached);
    type.Field("RequireSameParentForArmorShatterCascade", &BaseBodyPart::RequireSameParentForArmorShatterCascade);
}

void BaseBodyPart::OnCreated()
{
    const Object* slot = Self().Parent();
    _bodyPartID = {slot ? slot->Name : "", PartType};
}

Character* BaseBodyPart::GetOwner() const
{
    if (!_cachedCharacter && IsAlive() && Self().Parent())
        _cachedCharacter = FindAbove<Character>();
    return _cachedCharacter;
}

bool BaseBodyPart::HasLivingOwner() const
{
    const Character* owner = GetOwner();
    return owner && owner->IsAlive();
}

bool BaseBodyPart::IsOwnedByMainPlayer() const
{
    const Character* owner = GetOwner();
    return owner && owner->IsMainPlayer();
}

bool BaseBodyPart::IsAllowedToCalculateDamage(const Character* attacker, bool allowClientForAliveCharacter) const
{
    if (GameModeManager::Is(GameMode::None))
        return true;
    const SceneTransitionManager* scene = SceneTransitionManager::Instance();
    const Session* session = App::Current().Find<Session>();
    if ((scene && scene->IsDisconnecting()) || !session || !session->IsRunning())
        return false;
    const Character* owner = GetOwner();
    const bool isOfLivingRobot = owner && owner->IsAttachedAndAlive();
    if (isOfLivingRobot ? owner->IsImmuneToDamage() || IsWinner(*owner) : !CalculateDamageOnServerIfDetached)
        return !isOfLivingRobot;
    // The player's friend turns to the next enemy in the middle of a stroke, and would cut down a player in between.
    if (isOfLivingRobot && attacker && owner->IsMainPlayer() &&
        PlayerAllyManager::Instance()->IsStoryModeAlly(*attacker))
        return false;
    // The arrows and spikes of a player who has just died are still on their way. They spare the other players as
    // before. The server calculates their other hits, because the dead player's client no longer does.
    const bool isAttackerDead = attacker && !attacker->IsAlive();
    const bool isAttackerPlayer = attacker && !isAttackerDead && attacker->IsPlayer();
    const bool isVictimPlayer = isOfLivingRobot && owner->IsPlayer();
    const MultiplayerDamageManager& match = *MultiplayerDamageManager::Instance();
    if (isVictimPlayer && isAttackerDead && attacker->IsPlayerTeam && !match.IsFriendlyFireEnalbed())
        return false;
    if (isOfLivingRobot && !allowClientForAliveCharacter)
        return session->IsServer() && (!(isAttackerPlayer && isVictimPlayer) || match.IsFriendlyFireEnalbed());
    return match.CanCalculateDamage({.IsAttackerPlayer = isAttackerPlayer,
                                     .IsVictimPlayer = isVictimPlayer,
                                     .IsAttackerLocalController = attacker && attacker->HasLocalControl(),
                                     .IsVictimLocalController = owner && owner->HasLocalControl(),
                                     .IsServer = session->IsServer()});
}

void BaseBodyPart::SetArmor(ArmorPiece* armorPiece) { _protectedByArmor = armorPiece; }

bool BaseBodyPart::IsArmorProtectingParent() const { return _protectedByArmor && _protectedByArmor->ProtectParent; }

bool BaseBodyPart::CanApplyArmorPiece(const ArmorPiece&) const
{
    return !IsProtectedByArmor() && !HasLostAllConnectionPointsToParent();
}

void BaseBodyPart::DestroyArmor(const Vector3& impactDirection, const ArmorBreakEffects& effects)
{
    if (_protectedByArmor)
    {
        if (effects.CreateVFX)
            if (AttackManager* attacks = AttackManager::Instance())
                attacks->CreateArmorBreakVFX(Position() - impactDirection * 0.1f);
        const Ref<ArmorPiece> armor = std::exchange(_protectedByArmor, nullptr);
        armor->DestroyArmorPieceAndAllOfSameType(impactDirection, effects.PlaySound);
        return;
    }
    constexpr float farBehind = 10;
    const Vector3 whereItCameFrom = Position() - impactDirection * farBehind;
    const std::vector<BaseBodyPart*> children = getChildBodyPartsThatCouldTakeHitToArmor();
    auto nearest = std::min_element(
        children.begin(), children.end(),
        [&](const BaseBodyPart* a, const BaseBodyPart* b)
        { return SquaredDistance(a->Position(), whereItCameFrom) < SquaredDistance(b->Position(), whereItCameFrom); });
    if (nearest != children.end())
        (*nearest)->DestroyArmor(impactDirection);
}

} // namespace tarnwick
