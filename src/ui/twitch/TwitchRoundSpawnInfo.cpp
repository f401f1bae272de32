#include "ui/twitch/TwitchRoundSpawnInfo.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void TwitchRoundSpawnInfo::Describe(TypeOf<TwitchRoundSpawnInfo>& type)
{
    type.Base<GamePanel>();
    type.Field("RoundInfoLabel", &TwitchRoundSpawnInfo::RoundInfoLabel);
    type.Field("ChatTroubleLabel", &TwitchRoundSpawnInfo::ChatTroubleLabel);
}

void TwitchRoundSpawnInfo::Show()
{
    Self().SetActive(true);
    refresh();
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    for (Event<> event : {GlobalEvents::EnemySpawnedFromLevelSpawnPoint, GlobalEvents::LevelSpawned,
                          GlobalEvents::TwitchEnemySpawnedFromAudience})
        GlobalEventManager::Instance()->AddEventListener(event, this, &TwitchRoundSpawnInfo::refreshNextFrame);
}

void TwitchRoundSpawnInfo::OnFrame()
{
    if (std::exchange(_needsRefresh, false))
        refresh();
    const std::string trouble = TwitchManager::Instance()->ChatTrouble();
    ChatTroubleLabel->Self().SetActive(!trouble.empty());
    if (!trouble.empty())
        ChatTroubleLabel->Text = Translated(trouble);
}

void TwitchRoundSpawnInfo::refresh()
{
    const TwitchEnemySpawnManager& spawner = *TwitchEnemySpawnManager::Instance();
    RoundInfoLabel->Text = Format("{0}/{1}", spawner.GetNumEnemiesVisuallySpawned(), spawner.GetNumEnemiesToSpawn());
}

} // namespace tarnwick
