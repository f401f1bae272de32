#include "combat/weapons/SpearWeaponModel.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "engine/ui/FollowWorldPosition.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/CrosshairsUI.h"

namespace tarnwick
{

void SpearWeaponModel::Describe(TypeOf<SpearWeaponModel>& type)
{
    type.Base<WeaponModel>();
    type.Field("SpearCrossHairTemplate", &SpearWeaponModel::SpearCrossHairTemplate);
    type.Field("CrossHairTarget", &SpearWeaponModel::CrossHairTarget);
    type.Field("Sight", &SpearWeaponModel::Sight);
}

bool SpearWeaponModel::isAimedByPlayer() const
{
    const FirstPersonMover* owner = GetOwner();
    if (!owner || owner->IsDetached() || !owner->IsMainPlayer() || owner->IsSwingingMeleeWeapon())
        return false;
    const CutSceneManager& scenes = *CutSceneManager::Instance();
    return !scenes.IsInCutscene() && !scenes.IsCapturingGameFootage;
}

void SpearWeaponModel::OnFrame()
{
    const bool isAimed = isAimedByPlayer();
    // Where players fight each other, all spears are theirs, and other peers also decide whom a thrust hits.
    if ((isAimed || GameModeManager::IsNonCoopMultiplayer()) && !std::exchange(_hasWidenedHitBoxForPlayer, true))
    {
        constexpr float playersWidth = 5;
        Vector3 scale = MeleeImpactArea->Self().LocalScale();
        scale.X *= playersWidth;
        MeleeImpactArea->Self().SetLocalScale(scale);
    }
    if (!isAimed)
        return destroyCrossHair();
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (panels && panels->CrosshairsUI && !panels->CrosshairsUI->CanBeVisible())
        destroyCrossHair();
    else if (!_crossHair)
        createCrossHair();
    if (const Object* chest = GetOwner()->GetCharacterModel()->TorsoTransform; chest && Sight)
        Sight->SetLocalRotation(chest->LocalRotation());
}

void SpearWeaponModel::createCrossHair()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (!panels || !panels->InstantiatedUIObject || !SpearCrossHairTemplate)
        return;
    _crossHair = App::Current().World.Instantiate(*SpearCrossHairTemplate, *panels->InstantiatedUIObject);
    _crossHair->MakeFirst();
    _crossHair->SetLocalScale(Vector3::One());
    FollowWorldTransform& marker = *_crossHair->Find<FollowWorldTransform>();
    marker.TargetTransform = CrossHairTarget;
}

void SpearWeaponModel::destroyCrossHair()
{
    if (Object* crossHair = std::exchange(_crossHair, nullptr))
        crossHair->Destroy();
}

} // namespace tarnwick
