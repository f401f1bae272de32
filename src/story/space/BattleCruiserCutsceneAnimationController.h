#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserController;
class LevelEnemySpawner;

/// On the same object as the spawner of a ship. Lets a level's animation fire the ship's weapons and blow it up.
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
