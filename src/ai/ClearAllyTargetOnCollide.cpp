/*
 * Collects the distinct living robots of the player's team that enter a trigger volume, and ends
 * the team's shared move order once enough of them have come.
 */
#include "ai/ClearAllyTargetOnCollide.h"
#include "ai/AIManager.h"
#include "ai/AISwordsmanController.h"
#include "level/triggers/WhoEntered.h"
#include "robot/character/Character.h"
#include "story/ExplodingElevator.h"

namespace tarnwick
{

void ClearAllyTargetOnCollide::Describe(TypeOf<ClearAllyTargetOnCollide>& type)
{
    type.Field("ExplodingElevator", &ClearAllyTargetOnCollide::ExplodingElevator);
}

void ClearAllyTargetOnCollide::OnTriggerEnter(Collider& other)
{
    const Ref<Character> character = RobotOf(other);
    if (!character || !character->IsAlive() || !character->IsPlayerTeam)
        return;
    std::vector<Ref<Character>>& arrived = _playerCharactersWhoHaveTouchedUs;
    if (std::ranges::find(arrived, character) == arrived.end())
        arrived.push_back(character);
    const AISwordsmanController* ai = character->Find<AISwordsmanController>();
    // A lone robot passes only with an active swordsman controller; otherwise the list must hold
    // two. Nothing is taken off the list, so a robot that died after arriving still counts as one
    // of them.
    if (arrived.size() < 2 && !(ai && ai->IsActiveAndEnabled()))
        return;
    ExplodingElevator->SetAllyPassedAfterExplosion();
    // Leaves another target in place that was set in the meantime, for example by a tutorial.
    AIManager& manager = *AIManager::Instance();
    if (manager.GetPlayerTeamOverrideMoveTarget() == ExplodingElevator->AfterExplosionAllyTarget)
        manager.ClearPlayerTeamOverrideMoveTarget();
}

} // namespace tarnwick
