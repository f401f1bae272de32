#include "upgrades/abilities/GiveArmorAbility.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "engine/session/Session.h"
#include "net/schema/ArmourEvents.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorPiece.h"

namespace tarnwick
{

void GiveArmorAbility::Describe(TypeOf<GiveArmorAbility>& type)
{
    type.Base<Ability>();
    type.Field("ArmorMoveTime", &GiveArmorAbility::ArmorMoveTime).AtLeast(0.01);
}

void GiveArmorAbility::Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner)
{
    Ability::Initialize(abilityUpgrade, owner);
    _upgrade = dynamic_cast<const GiveArmorUpgrade*>(&abilityUpgrade);
}

Character* GiveArmorAbility::findRecipient() const
{
    const AIController* ai = _owner->GetAIController();
    Character* followed = ai ? ai->GetTargetAllyCharacter() : nullptr;
    return followed ? followed : CharacterTracker::Instance()->GetClosestLivingAllyTo(*_owner);
}

void GiveArmorAbility::TryActivateAbility(int serverFrame)
{
    Character* ally = isOwnerFree() ? findRecipient() : nullptr;
    ArmorManager& armour = *ArmorManager::Instance();
    if (!ally || armour.HasFullArmor(ally) || !canPay(_upgrade->EnergyCost))
        return;
    pay(_upgrade->EnergyCost);
    if (!TheSession().IsClient())
    {
        const MechBodyPartType bare = armour.GetNextBodyPartTypeLackingArmor(*ally);
        WeldOn(*ally, bare);
        if (!TheSession().IsSinglePlayer())
            ArmorWeldedEvent::Post(GlobalTargets::AllClients, ally->GetNetworkID(), static_cast<int>(bare),
                                   _owner->GetNetworkID());
    }
    SetIsUsingAbility(true, serverFrame);
}

void GiveArmorAbility::WeldOn(Character& ally, MechBodyPartType bodyPartType) const
{
    for (ArmorPiece* piece : ArmorManager::Instance()->AddArmorPiecesTo(ally, bodyPartType))
        sendFromMouth(*piece);
}

void GiveArmorAbility::sendFromMouth(ArmorPiece& piece) const
{
    // The final position of a stretched piece is not the origin of its joint. A temporary object marks that position.
    Object& joint = *piece.Self().Parent();
    const Ref<Object> place = App::Current().World.Create("Place of " + piece.Name(), &joint);
    place->SetLocalPose(piece.Self().LocalPosition(), piece.Self().LocalRotation());
    piece.Self().SetParent(place);
    piece.Self().SetPosition(_owner->GetCharacterModel()->MouthSpawnPoint->Position());
    const auto onArrived = [place, part = Ref<Object>(piece.Self())]
    {
        part->SetParent(place->Parent());
        place->Destroy();
    };
    piece.Self().Add<MoveLocalToZero>().StartMoving(ArmorMoveTime, Callback<>(piece, onArrived));
}

void GiveArmorAbility::OnStartedUsingAbility(int)
{
    if (_owner && _owner->IsAttachedAndAlive())
        _startAbilityTime = Time().ServerTime();
}

void GiveArmorAbility::OnFrame()
{
    if (IsUsingAbility() && (!_owner->IsAlive() || Time().ServerTime() > _startAbilityTime + ArmorMoveTime))
        stop();
}

} // namespace tarnwick
