/*
 * Keeps a label with the robots spawned and the robots to spawn up to date. Show() fills it at
 * once and subscribes to spawn events, which only set a flag that OnFrame() turns into a redraw.
 */
#include "ui/twitch/TwitchRoundSpawnInfo.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchEnemySpawnManager.h"

namespace tarnwick
{

void TwitchRoundSpawnInfo::Describe(TypeOf<TwitchRoundSpawnInfo>& type)
{
    type.Base<GamePanel>();
    type.Field("RoundInfoLabel", &TwitchRoundSpawnInfo::RoundInfoLabel);
}

void TwitchRoundSpawnInfo::Show()
{
    Self().SetActive(true);
    refresh();
    // The exchange returns the old value, so a repeated Show() refreshes the label but adds no
    // second set of listeners.
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    for (Event<> event : {GlobalEvents::EnemySpawnedFromLevelSpawnPoint, GlobalEvents::LevelSpawned,
                          GlobalEvents::TwitchEnemySpawnedFromAudience})
        GlobalEventManager::Instance()->AddEventListener(event, this, &TwitchRoundSpawnInfo::refreshNextFrame);
}

void TwitchRoundSpawnInfo::OnFrame()
{
    // However many events came since the last frame, the label is rewritten once.
    if (std::exchange(_needsRefresh, false))
        refresh();
}

void TwitchRoundSpawnInfo::refresh()
{
    const TwitchEnemySpawnManager& spawner = *TwitchEnemySpawnManager::Instance();
    RoundInfoLabel->Text = Format("{0}/{1}", spawner.GetNumEnemiesVisuallySpawned(), spawner.GetNumEnemiesToSpawn());
}

} // namespace tarnwick
