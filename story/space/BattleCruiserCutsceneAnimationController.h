#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserController;
class LevelEnemySpawner;

/// Beside the spawner of a ship: lets a level's animation fire its weapons, and blow it up.
class BattleCruiserCutsceneAnimationController : public Component
{
public:
    static void Describe(TypeOf<BattleCruiserCutsceneAnimationController>& type);

    void StartFiringPrimaryWeapon();
    void StopFiringPrimaryWeapon();
    void StartFiringSecondaryWeapon();
    void StopFiringSecondaryWeapon();
    void Expolode();

    void OnCreated() override;
    void OnFrame() override;

private:
    BattleCruiserController* livingShip();

    Ref<LevelEnemySpawner> _enemySpawner;
    Ref<BattleCruiserController> _battleCruiser;
    bool _isFiringPrimaryWeapon = false, _isFiringSecondaryWeapon = false;
};

} // namespace tarnwick
