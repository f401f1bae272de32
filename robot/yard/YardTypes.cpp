#include "robot/yard/YardTypes.h"
#include "robot/yard/DamageYard.h"
#include "robot/yard/YardPeer.h"

namespace tarnwick
{

void AddYard(App& app, YardGame game)
{
    app.Types.Add<DamageYard, YardDummy, YardPeer, YardWeapon>();
    app.Kept<YardGame>() = game;
}

} // namespace tarnwick
