#pragma once
#include "core/foundation/Singleton.h"
#include <deque>

namespace tarnwick
{

class SteamWorkshopItem;

/// A level that a viewer suggests playing.
struct WorkshopItemSuggestion
{
    WorkshopItemSuggestion(std::string viewerUsername, std::shared_ptr<const SteamWorkshopItem> workshopItem)
        : WorkshopItem(std::move(workshopItem)), SuggestingViewerUsername(std::move(viewerUsername))
    {
    }

    std::shared_ptr<const SteamWorkshopItem> WorkshopItem;
    std::string SuggestingViewerUsername;
};

/// Levels that viewers have suggested and that the streamer has not decided on. So far nothing adds suggestions,
/// because that needs a platform on which players publish levels.
class TwitchWorkshopSuggestionManager : public Singleton<TwitchWorkshopSuggestionManager>
{
public:
    /// Sends "TwitchWorkshopSuggestionAdded".
    void AddSuggestion(WorkshopItemSuggestion suggestion);
    /// Oldest first.
    const std::deque<WorkshopItemSuggestion>& GetSuggestions() const { return _suggestions; }
    /// Called when the streamer has decided on it.
    void RemoveFirst() { _suggestions.pop_front(); }

private:
    std::deque<WorkshopItemSuggestion> _suggestions;
};

} // namespace tarnwick
