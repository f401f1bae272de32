#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// Knows which level or challenge of another player is being played, and which was before it, and has levels rated
/// once they are won. Items come with the descriptions of levels; the game has no service that would bring any.
class NowPlayingWorkshopManager : public Singleton<NowPlayingWorkshopManager>
{
public:
    using Item = std::shared_ptr<SteamWorkshopItem>;

    void OnCreated() override;

    /// None for the game's own levels.
    const Item& GetCurrentItem() const { return _currentWorkshopItem; }
    const Item& GetPreviousItem() const { return _previousWorkshopItem; }
    bool HasBothPreviousAndNext() const { return _currentWorkshopItem && _previousWorkshopItem; }
    static bool IsCurrentlyPlayingWorkshopItem();
    /// "now playing:", to stand above the item.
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
