#pragma once
#include "core/foundation/Singleton.h"
#include <deque>

namespace tarnwick
{

class SteamWorkshopItem;

/// A level that a viewer wants to see played.
struct WorkshopItemSuggestion
{
    WorkshopItemSuggestion(std::string viewerUsername, std::shared_ptr<const SteamWorkshopItem> workshopItem)
        : WorkshopItem(std::move(workshopItem)), SuggestingViewerUsername(std::move(viewerUsername))
    {
    }

    std::shared_ptr<const SteamWorkshopItem> WorkshopItem;
    std::string SuggestingViewerUsername;
};

/// What viewers have suggested and the streamer has not yet decided on. Nothing suggests a level so far: that needs a
/// platform on which players publish them.
class TwitchWorkshopSuggestionManager : public Singleton<TwitchWorkshopSuggestionManager>
{
public:
    /// Announced by "TwitchWorkshopSuggestionAdded".
    void AddSuggestion(WorkshopItemSuggestion suggestion);
    /// The oldest first.
    const std::deque<WorkshopItemSuggestion>& GetSuggestions() const { return _suggestions; }
    /// The streamer has decided on it.
    void RemoveFirst() { _suggestions.pop_front(); }

private:
    std::deque<WorkshopItemSuggestion> _suggestions;
};

} // namespace tarnwick
