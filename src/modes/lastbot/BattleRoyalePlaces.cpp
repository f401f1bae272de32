#include "modes/lastbot/BattleRoyalePlaces.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "modes/BattleRoyaleManager.h"

namespace tarnwick
{

void BattleRoyaleTransportBotLocation::Describe(TypeOf<BattleRoyaleTransportBotLocation>& type)
{
    type.Field("SpawnOffsetFromTarget", &BattleRoyaleTransportBotLocation::SpawnOffsetFromTarget);
    type.Field("TargetLocations", &BattleRoyaleTransportBotLocation::TargetLocations);
}

void BattleRoyaleWaitingRoomTransportBotAnchor::OnCreated()
{
    if (!GameModeManager::IsInLevelEditorOrTakingScreenshots())
        GlobalEventManager::Instance()->AddEventListenerOnce(
            GlobalEvents::LevelSpawned, this, &BattleRoyaleWaitingRoomTransportBotAnchor::alignWaitingArea);
}

void BattleRoyaleWaitingRoomTransportBotAnchor::alignWaitingArea()
{
    if (const auto location = App::Current().World.First<BattleRoyaleTransportBotLocation>())
        LevelManager::Instance()->MoveAdditionalLevelWorldRoot(location->Position() - Position());
}

void BattleRoyaleTransportBotPathfindingHint::OnFrame()
{
    BattleRoyaleManager* match = BattleRoyaleManager::Instance(); // created after its level
    if (!match || GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    match->OnTransportBotHintCreated(*this);
    Self().SetActive(false);
}

} // namespace tarnwick
