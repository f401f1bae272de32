/*
 * Breaks a block into its pieces and keeps the peers in step about it. On the server, a damaged
 * piece leads to onBodyPartDamaged, which tells the clients and then breaks the block; on a
 * client, OnEvent starts the same break. _isBodyPartDestroyed changes once, from false to true,
 * and decides whether a latecomer hears of the block and whether Burst still has anything to do.
 */
#include "level/props/LevelEditorDestructibleBlock.h"
#include "ai/CharacterTracker.h"
#include "combat/PeerRole.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/world/RefValue.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "net/schema/LevelObjectEvents.h"
#include "robot/body/MindSpaceBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void LevelEditorDestructibleBlock::Describe(TypeOf<LevelEditorDestructibleBlock>& type)
{
    type.Field("ExplosionForce", &LevelEditorDestructibleBlock::ExplosionForce).IncludeInLevelEditor();
    type.Field("BodyParts", &LevelEditorDestructibleBlock::BodyParts);
    type.Field("ColliderCube", &LevelEditorDestructibleBlock::ColliderCube);
    type.Method("Burst", &LevelEditorDestructibleBlock::Burst).CallFromAnimation();
}

bool LevelEditorDestructibleBlock::ShouldHideField(const std::string& fieldName)
{
    return fieldName == "ExplosionForce" && BodyParts.size() == 1;
}

void LevelEditorDestructibleBlock::OnCreated()
{
    for (const Ref<MindSpaceBodyPart>& part : BodyParts)
    {
        part->BodyPartDamaged.Add(this, &LevelEditorDestructibleBlock::onBodyPartDamaged);
        if (CurrentPeerRole() == PeerRole::Client)
            part->CanBeDamaged = false; // a hit that the server does not see would break the block only here
    }
}

void LevelEditorDestructibleBlock::OnEvent(DestructibleBlockDestroyedEvent& event)
{
    if (!isMeant(event.UniqueLevelID))
        return;
    const NetworkId striker = event.MeleeAttackNetworkID;
    Character* attacker = striker.IsNone() ? nullptr : CharacterTracker::Instance()->GetCharacterWithNetworkID(striker);
    // The block may have burst here already through an animation. Then no sound is played, and
    // pieces that are already loose are not thrown again. An unknown attacker only means that no
    // weapon bounces.
    DestroyBlockAndBounceWeapon(attacker ? attacker->As<FirstPersonMover>() : nullptr, event.AttackDirection);
}

// A whole block sends nothing, because the level begins with it whole. Who struck it no longer
// matters to a latecomer, so there is no attacker, and the pieces fly upwards.
void LevelEditorDestructibleBlock::tell(const Route& route) const
{
    if (IsDestroyed())
        sendTo(route, nullptr, Vector3::Up());
}

void LevelEditorDestructibleBlock::sendTo(const Route& route, const Character* attacker,
                                          const Vector3& attackDirection) const
{
    // Burst gets here on every peer, but only the server may send.
    if (const int index = networkIndex(); index != 0 && CurrentPeerRole() == PeerRole::Server)
        DestructibleBlockDestroyedEvent::Post(route, attacker ? attacker->GetNetworkID() : NetworkId(), attackDirection,
                                              index);
}

void LevelEditorDestructibleBlock::onBodyPartDamaged(int, const Vector3& attackDirection, Character* damageOrigin,
                                                     DamageSourceType)
{
    FirstPersonMover* attacker = damageOrigin ? damageOrigin->As<FirstPersonMover>() : nullptr;
    sendTo(GlobalTargets::AllClients, attacker, attackDirection);
    // Set before the break, which would otherwise play the impact sound in addition to that of the
    // hit.
    _isBodyPartDestroyed = true;
    DestroyBlockAndBounceWeapon(attacker, attackDirection);
}

void LevelEditorDestructibleBlock::DestroyBlockAndBounceWeapon(FirstPersonMover* meleeAttacker,
                                                               const Vector3& attackDirection)
{
    if (!std::exchange(_isBodyPartDestroyed, true)) // otherwise, the hit itself has already been heard here
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->MindSpaceSwordImpact, Position());
    for (const Ref<MindSpaceBodyPart>& part : BodyParts)
    {
        // Makes a repeated call harmless to pieces that are gone or already loose.
        if (!part || part->HasLostAllConnectionPointsToParent())
            continue;
        Vector3 impulse = attackDirection * ExplosionForce;
        // Drawn anew for each piece, so that they scatter. With a force of 2 and a direction
        // straight up, Y ends up between 0 and 4, X and Z between -2 and 2. A single piece simply
        // follows the attack.
        if (BodyParts.size() > 1)
            impulse += Chance().Vector(Vector3::One() * -ExplosionForce, Vector3::One() * ExplosionForce);
        part->DetachSelfAndChildrenFromParent(impulse, nullptr);
    }
    // Otherwise, the collider of the whole block would remain where the pieces have left.
    if (ColliderCube)
        ColliderCube->SetActive(false);
    if (meleeAttacker)
        meleeAttacker->OnWeaponCollidedWithEnvironment();
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::DestructibleBlockDestroyed);
}

bool LevelEditorDestructibleBlock::IsPartOfWhole(const Collider& collider)
{
    const LevelEditorDestructibleBlock* block = collider.FindAbove<LevelEditorDestructibleBlock>();
    return block && !block->IsDestroyed();
}

void LevelEditorDestructibleBlock::Burst()
{
    if (IsDestroyed())
        return;
    // Has to come before tell, which sends nothing as long as the block is whole.
    DestroyBlockAndBounceWeapon(nullptr, Vector3::Up());
    tell(GlobalTargets::AllClients);
}

} // namespace tarnwick
