/*
 * Notes which living robots of the player's team enter the volume, and lifts the team's move
 * target once enough have come.
 */
#include "ai/ClearAllyTargetOnCollide.h"
#include "ai/AIManager.h"
#include "ai/AISwordsmanController.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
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
    const RigidBody* body = other.Body();
    if (!body || CacheManager::GetIgnoreAsPlayerTrigger(other.Self()))
        return;
    const Ref<Character> character = body->Find<Character>();
    if (!character || !character->IsAlive() || !character->IsPlayerTeam)
        return;
    std::vector<Ref<Character>>& arrived = _playerCharactersWhoHaveTouchedUs;
    // A robot may enter more than once; listing it once keeps it from counting as two.
    if (std::ranges::find(arrived, character) == arrived.end())
        arrived.push_back(character);
    const AISwordsmanController* mind = character->Find<AISwordsmanController>();
    // One robot is enough if its own AI is switched on. Otherwise the first arrival leaves the
    // size at 1 and stops here, and a second, different robot makes it 2 and goes on.
    if (arrived.size() < 2 && !(mind && mind->IsActiveAndEnabled()))
        return;
    ExplodingElevator->SetAllyPassedAfterExplosion();
    AIManager::Instance()->ClearPlayerTeamOverrideMoveTarget();
}

} // namespace tarnwick
