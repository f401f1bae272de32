#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// Knows which level or challenge by another player is being played now and which was played before, and asks for a
/// rating when a level is won. The items come from the level descriptions; the game has no service that provides any.
class NowPlayingWorkshopManager : public Singleton<NowPlayingWorkshopManager>
{
public:
    using Item = std::shared_ptr<SteamWorkshopItem>;

    void OnCreated() override;

    /// Null for the game's own levels.
    const Item& GetCurrentItem() const { return _currentWorkshopItem; }
    const Item& GetPreviousItem() const { return _previousWorkshopItem; }
    bool HasBothPreviousAndNext() const { return _currentWorkshopItem && _previousWorkshopItem; }
    static bool IsCurrentlyPlayingWorkshopItem();
    /// "now playing:", the heading above the item.
    const std::string& GetCurrentItemDescription() const { return _currentWorkshopItemDescription; }
    const std::string& GetPreviousItemDescription() const { return _previousWorkshopItemDescription; }

private:
    void onLevelSpawned();
    void onGameplayStarted();
    void onGameplayEnded();
    void describe(const std::string& current, const std::string& previous);

    Item _currentWorkshopItem, _previousWorkshopItem;
    std::string _currentWorkshopItemDescription, _previousWorkshopItemDescription;
};

} // namespace tarnwick
