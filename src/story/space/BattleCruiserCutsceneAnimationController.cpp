#include "story/space/BattleCruiserCutsceneAnimationController.h"
#include "ai/LevelEnemySpawner.h"
#include "story/space/BattleCruiserController.h"

namespace tarnwick
{

void BattleCruiserCutsceneAnimationController::Describe(TypeOf<BattleCruiserCutsceneAnimationController>& type)
{
    using Self = BattleCruiserCutsceneAnimationController;
    type.Method("StartFiringPrimaryWeapon", &Self::StartFiringPrimaryWeapon).CallFromAnimation();
    type.Method("StopFiringPrimaryWeapon", &Self::StopFiringPrimaryWeapon).CallFromAnimation();
    type.Method("StartFiringSecondaryWeapon", &Self::StartFiringSecondaryWeapon).CallFromAnimation();
    type.Method("StopFiringSecondaryWeapon", &Self::StopFiringSecondaryWeapon).CallFromAnimation();
    type.Method("Expolode", &Self::Expolode).CallFromAnimation();
}

void BattleCruiserCutsceneAnimationController::OnCreated() { _enemySpawner = Find<LevelEnemySpawner>(); }

BattleCruiserController* BattleCruiserCutsceneAnimationController::livingShip()
{
    if (!_battleCruiser && _enemySpawner)
        if (Character* enemy = _enemySpawner->GetCharacter())
            _battleCruiser = enemy->As<BattleCruiserController>();
    return _battleCruiser && _battleCruiser->IsAttachedAndAlive() ? _battleCruiser.Get() : nullptr;
}

void BattleCruiserCutsceneAnimationController::StartFiringPrimaryWeapon()
{
    _isFiringPrimaryWeapon = true;
    if (BattleCruiserController* ship = livingShip())
        ship->SetAttackShipLaserKeyDown(true);
}

void BattleCruiserCutsceneAnimationController::StopFiringPrimaryWeapon()
{
    _isFiringPrimaryWeapon = false;
    if (BattleCruiserController* ship = livingShip())
        ship->SetAttackShipLaserKeyHeld(false);
}

void BattleCruiserCutsceneAnimationController::StartFiringSecondaryWeapon()
{
    _isFiringSecondaryWeapon = true;
    if (BattleCruiserController* ship = livingShip())
        ship->SetAttackShipRocketKeyDown(true);
}

void BattleCruiserCutsceneAnimationController::StopFiringSecondaryWeapon()
{
    _isFiringSecondaryWeapon = false;
    if (BattleCruiserController* ship = livingShip())
        ship->SetAttackShipRocketKeyHeld(false);
}

void BattleCruiserCutsceneAnimationController::Expolode()
{
    if (BattleCruiserController* ship = livingShip())
        ship->Kill(nullptr, DamageSourceType::None, -1);
}

void BattleCruiserCutsceneAnimationController::OnFrame()
{
    if (!_isFiringPrimaryWeapon && !_isFiringSecondaryWeapon)
        return;
    BattleCruiserController* ship = livingShip();
    if (ship && _isFiringPrimaryWeapon)
        ship->SetAttackShipLaserKeyHeld(true);
    if (ship && _isFiringSecondaryWeapon)
        ship->SetAttackShipRocketKeyHeld(true);
}

} // namespace tarnwick
