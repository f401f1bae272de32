#include "robot/character/humanoid/Blocking.h"
#include "ai/AISwordsmanController.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "net/schema/MeleeEvents.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
/// Returns how far to the right of the blocker's direction the striker is, in degrees.
float bearingOfStriker(const FirstPersonMover& blocker, const FirstPersonMover& striker)
{
    return DeltaAngle(YawOf(blocker.Forward()), YawOf(striker.Position() - blocker.Position()));
}

bool canBlock(const FirstPersonMover& robot)
{
    return robot.HasUpgrade(UpgradeType::BlockSwords) && !robot.IsUnbalanced();
}
} // namespace

// --- Blade on blade ---

void Blocking::OnSwordHitSword(FirstPersonMover& opponent, BlockSwordEvent* event, bool isPlayer1)
{
    if (!model())
        return;
    if (_its.Melee.IsWeaponDamageActive())
    {
        if (beBlocked(opponent) && event)
            (isPlayer1 ? event->Player1BounceSword : event->Player2BounceSword) = true;
    }
    else if (canBlock(_robot))
    {
        const BlockingDirection direction = block(opponent);
        if (event)
            (isPlayer1 ? event->Player1BlockDirection : event->Player2BlockDirection) = static_cast<int>(direction);
    }
}

bool Blocking::beBlocked(FirstPersonMover& blocker)
{
    const UnbalanceOpponentUpgrade *own = GetUnbalanceUpgrade(),
                                   *theirs = blocker.GetUnbalanceUpgradeForCurrentWeapon();
    if (!canBlock(blocker) || (own && own->ContinueStrike))
        return false;
    const BlockReaction reaction = theirs ? theirs->BlockReaction : BlockReaction::None;
    const bool blockerSwings = blocker.IsSwingingMeleeWeapon();
    if (!blockerSwings && (reaction == BlockReaction::KnockAside || reaction == BlockReaction::KnockAsideHard))
    {
        model()->PlayUpper(bearingOfStriker(blocker, _robot) > 0 ? "KnockAwaySwordLeft" : "KnockAwaySwordRight");
        setUnbalanced(theirs->RecoveryMultiplier, theirs->WaitBeforeRestore);
    }
    else
        playBounceAnimation();
    if (blockerSwings && reaction == BlockReaction::SendFalling)
        FallFromOpponentSwordSwing(blocker);
    else if (const WeaponModel* weapon = _its.Arsenal.InHand())
        AudioManager::Instance()->PlayAt(
            WeaponKinds::All()[blocker.GetEquippedWeaponType()].RingsWhenParrying ? "SwordBlocks" : "SwordHitShield",
            weapon->Position());
    _its.Melee.TurnDamageOff();
    if (AISwordsmanController* ai = _robot.Find<AISwordsmanController>(); ai && ai->IsActiveAndEnabled())
        ai->OnStrokeParried();
    return true;
}

BlockingDirection Blocking::block(FirstPersonMover& striker)
{
    const UnbalanceOpponentUpgrade *own = GetUnbalanceUpgrade(),
                                   *theirs = striker.GetUnbalanceUpgradeForCurrentWeapon();
    const std::string stroke = striker.GetCurrentAnimatorStateInfo().FullPath;
    const BlockingDirection direction = stroke == "Base Layer.StrikeRight"      ? BlockingDirection::Right
                                        : stroke == "Base Layer.StrikeLeft"     ? BlockingDirection::Left
                                        : bearingOfStriker(_robot, striker) < 0 ? BlockingDirection::UpLeft
                                                                                : BlockingDirection::UpRight;
    const bool holdsFirm = own && own->BlockReaction != BlockReaction::None;
    if (holdsFirm || !theirs || theirs->StrikeReaction == BlockReaction::None)
    {
        playBlockAnimation(direction);
        return direction;
    }
    setUnbalanced(theirs->RecoveryMultiplier, theirs->WaitBeforeRestore);
    const bool isLeft = direction == BlockingDirection::Left || direction == BlockingDirection::UpLeft;
    model()->PlayUpper(isLeft ? "KnockAwaySwordLeft" : "KnockAwaySwordRight");
    if (theirs->StrikeReaction == BlockReaction::SendFalling)
        FallFromOpponentSwordSwing(striker);
    return BlockingDirection::None;
}

void Blocking::ProcessBlockEvent(const BlockSwordEvent& event, bool isPlayer1)
{
    if (!(isPlayer1 ? event.Player1BounceSword : event.Player2BounceSword))
        playBlockAnimation(
            (isPlayer1 ? event.Player1BlockDirection : event.Player2BlockDirection).As<BlockingDirection>());
    else
        Bounce();
}

const UnbalanceOpponentUpgrade* Blocking::GetUnbalanceUpgrade() const
{
    return _robot.GetUpgrade<UnbalanceOpponentUpgrade>(_its.Arsenal.Kind().UnbalanceUpgrade);
}

void Blocking::setUnbalanced(float recoveryMultiplier, float waitBeforeRestore)
{
    if (!_robot.IsAlive() || !model())
        return;
    _isUnbalanced = true;
    const float form = upgrades() ? upgrades()->GetUpgradedFloat(UpgradeType::GoodForm, 1) : 1;
    model()->SetUpperFloat("UnbalancedRecoverSpeed", form * recoveryMultiplier);
    _robot.After(waitBeforeRestore,
                 [this]
                 {
                     if (model())
                         model()->SetUpperFloat("UnbalancedRecoverSpeed", 1);
                 });
}

void Blocking::FallFromOpponentSwordSwing(const FirstPersonMover& opponent)
{
    const WeaponModel* weapon = _its.Arsenal.InHand();
    if (!weapon)
        return;
    AudioManager& sounds = *AudioManager::Instance();
    if (WorldAudioSource* sound =
            sounds.PlayClipAtTransform(*AudioLibrary::Instance()->GetAudioClip("SwordBlockFallOver"), weapon->Self()))
        sound->SetDopplerLevel(0);
    sounds.PlayAt("KickImpact", weapon->Position());
    _robot.SendFalling((_robot.Position() - opponent.Position()).Flat().Unit(), 1.5f, 0.5f, 0.25f, nullptr);
}

void Blocking::playBlockAnimation(BlockingDirection direction)
{
    static constexpr const char* blocks[] = {"BlockLeft", "BlockRight", "BlockUpLeft", "BlockUpRight"};
    const auto number = static_cast<size_t>(direction);
    if (!model() || direction == BlockingDirection::None)
        return;
    if (number > std::size(blocks))
        TheLog().Error("Unsupporeted block direction: " + std::to_string(static_cast<int>(direction)));
    else if (!_its.Knockdown.IsDown()) // the message about a block can arrive after one about a fall
        model()->PlayUpper(blocks[number - 1]);
}

// --- Bounces ---

void Blocking::playBounceAnimation()
{
    if (!model())
        return;
    model()->SetUpperBool("BounceSword", true);
    _robot.After(0.1,
                 [this]
                 {
                     if (model())
                         model()->SetUpperBool("BounceSword", false);
                 });
}

void Blocking::Bounce()
{
    if (!_its.Melee.IsSwinging())
        return;
    playBounceAnimation();
    _its.Melee.TurnDamageOff();
    _lastSwordBounceTime = Time().Now;
}

bool Blocking::BouncesOffEnvironment() const { return _its.Melee.IsSwinging() && !_its.Arsenal.IsDualWielding(); }

bool Blocking::HasJustBounced() const { return Time().Now - _lastSwordBounceTime <= 0.2; }

// --- Armour ---

void Blocking::bePushedByArmor(const Vector3& direction)
{
    const float speed = AttackManager::Instance()->ArmorBreakCharacterVelocity;
    _its.Knockdown.StartKnockBack(direction.Flat().Unit() * speed, speed * 0.5f);
}

void Blocking::OnWeaponCollidedWithArmor(const Vector3& impactDirection)
{
    bePushedByArmor(-impactDirection);
    Bounce();
}

void Blocking::OnOwnArmorShattered(const Vector3& impactDirection)
{
    if (!_robot.DisableArmorShatterReaction && !_its.Abilities.IsUsing(UpgradeType::EnergyLaser))
    {
        setUnbalanced(0.4f, 1.3f);
        _its.LimbLoss.PlayImpactReaction(impactDirection, "Armor");
        _its.Melee.TurnDamageOff();
    }
    bePushedByArmor(impactDirection);
}

// --- Projectiles ---

void Blocking::PlayBlockProjectileAnimation()
{
    if (const WeaponModel* weapon = _its.Arsenal.InHand())
    {
        AudioManager::Instance()->PlayAt("ArrowHitSword", weapon->Position());
        _its.Melee.TurnDamageOff();
    }
    if (model() && _its.Flight.IsEngaged() && _its.Kick.IsKicking())
        model()->PlayUpper("KickJetpackSideLeftBlockArrows");
    else
        playBlockAnimation(static_cast<BlockingDirection>(1 + Chance().Int(0, 4)));
}

} // namespace tarnwick
