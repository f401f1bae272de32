/*
 * Follows the current and the previous workshop item through the phases of a level, together with
 * the heading for each. A spawned level becomes the current item and pushes the old one back; the
 * lift's arrival and the victory change only the headings and the rating panel. In a challenge,
 * the first spawn sets the item and the later events change nothing. Listeners learn of new items
 * and new headings through two separate events.
 */
#include "editor/NowPlayingWorkshopManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/RateLastLevelUI.h"

namespace tarnwick
{

void NowPlayingWorkshopManager::OnCreated()
{
    Singleton::OnCreated();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &NowPlayingWorkshopManager::onLevelSpawned);
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &NowPlayingWorkshopManager::onGameplayStarted);
    events.AddEventListener(GlobalEvents::LevelDefeated, this, &NowPlayingWorkshopManager::onGameplayEnded);
}

// Can be called before the manager exists, and then returns false.
bool NowPlayingWorkshopManager::IsCurrentlyPlayingWorkshopItem()
{
    const NowPlayingWorkshopManager* manager = Instance();
    return manager && manager->_currentWorkshopItem;
}

// Sets both headings before the event, so that listeners never see a new one beside an old one.
void NowPlayingWorkshopManager::describe(const std::string& current, const std::string& previous)
{
    _currentWorkshopItemDescription = current;
    _previousWorkshopItemDescription = previous;
    DispatchEvent(GlobalEvents::WorkshopNowPlayingDescriptionsChanged);
}

void NowPlayingWorkshopManager::onLevelSpawned()
{
    if (GameModeManager::IsWorkshopChallenge())
    {
        // All levels of a challenge belong to the same item.
        if (_currentWorkshopItem)
            return;
        _currentWorkshopItem = WorkshopChallengeManager::Instance()->GetCurrentChallengeWorkshopItem();
        DispatchEvent(GlobalEvents::WorkshopNowPlayingChanged);
        // Passes the previous heading back in, which leaves it as it was.
        return describe("now playing:", _previousWorkshopItemDescription);
    }
    const LevelManager& levels = *LevelManager::Instance();
    // A level that is swapped out was not played. If A was played and B, waiting next, is replaced
    // by C, the previous item stays A.
    if (!levels.IsCurrentlySwappingInLevel())
        _previousWorkshopItem = _currentWorkshopItem;
    const auto level = levels.GetCurrentLevelDescription();
    _currentWorkshopItem =
        level && GameModeManager::IsPlayingWorkshopLevelInEndlessOrTwitch() ? level->WorkshopItem : nullptr;
    // Sent before the headings change, so its listeners must not rely on them yet.
    DispatchEvent(GlobalEvents::WorkshopNowPlayingChanged);
    describe("up next:", "just played:");
}

void NowPlayingWorkshopManager::onGameplayStarted()
{
    if (GameModeManager::IsWorkshopChallenge())
        return;
    if (const GameUIRoot* root = GameUIRoot::Instance())
        root->RateLastLevelUI->Hide();
    describe("now playing:", "last played:");
}

void NowPlayingWorkshopManager::onGameplayEnded()
{
    if (GameModeManager::IsWorkshopChallenge())
        return;
    if (const GameUIRoot* root = GameUIRoot::Instance())
        root->RateLastLevelUI->Show();
    // The won level is still the current item here. It moves to the previous one when the next
    // level spawns.
    describe("just played:", "before that:");
}

} // namespace tarnwick
