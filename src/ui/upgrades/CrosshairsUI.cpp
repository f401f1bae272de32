#include "ui/upgrades/CrosshairsUI.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

void CrosshairsUI::Describe(TypeOf<CrosshairsUI>& type)
{
    type.Field("Child", &CrosshairsUI::Child);
    type.Field("LeftExtender", &CrosshairsUI::LeftExtender);
    type.Field("RightExtender", &CrosshairsUI::RightExtender);
}

void CrosshairsUI::OnCreated()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::UpgradesRefreshed, this, &CrosshairsUI::onUpgradesRefreshed);
    for (Event<> name :
         {GlobalEvents::PlayerWeaponChanged, GlobalEvents::CloneActivated, GlobalEvents::ConsciousnessTransferComplete,
          GlobalEvents::EnteredPhotoMode, GlobalEvents::ExitedPhotoMode})
        events.AddEventListener(name, this, &CrosshairsUI::refreshVisibility);
}

void CrosshairsUI::SetCanBeVisible(bool visible)
{
    _canBeVisible = visible;
    refreshVisibility();
}

void CrosshairsUI::refreshVisibility()
{
    const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
    _isVisible = _canBeVisible && robot && robot->IsAlive() && !PhotoManager::Instance()->IsInPhotoMode();
    Child->SetActive(_isVisible && (robot->HaveBowEquiped() || robot->HasUpgrade(UpgradeType::EnergyLaser)));
}

void CrosshairsUI::onUpgradesRefreshed(FirstPersonMover* robot)
{
    refreshVisibility();
    if (!robot->IsMainPlayer())
        return;
    const auto* width = robot->GetUpgrade<SingleValueFloatUpgrade>(UpgradeType::ArrowWidth);
    for (Object* extender : {LeftExtender.Get(), RightExtender.Get()})
        extender->SetLocalScale({width ? width->Value : 1, 1, 1});
}

void CrosshairsUI::OnFrame()
{
    if (!_isVisible)
        return;
    if (const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot(); robot && robot->IsAlive())
        Child->SetLocalEuler({0, 0, robot->IsAimingBow() ? robot->GetNockedArrowRotation() : 0});
    else
        refreshVisibility();
}

void CrosshairSizeOverride::Describe(TypeOf<CrosshairSizeOverride>& type)
{
    type.Field("sizeOverride", &CrosshairSizeOverride::sizeOverride);
    type.Field("sizeOverrideOtherConsoles", &CrosshairSizeOverride::sizeOverrideOtherConsoles);
}

void CrosshairSizeOverride::OnCreated()
{
    if (GameVersionManager::IsConsoleBuild())
        Self().SetLocalScale(Vector3::One() *
                             (GameVersionManager::IsSwitchBuild() ? sizeOverride : sizeOverrideOtherConsoles));
}

} // namespace tarnwick
