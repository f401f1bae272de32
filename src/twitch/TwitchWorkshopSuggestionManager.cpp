#include "twitch/TwitchWorkshopSuggestionManager.h"
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

void TwitchWorkshopSuggestionManager::AddSuggestion(WorkshopItemSuggestion suggestion)
{
    _suggestions.push_back(std::move(suggestion));
    DispatchEvent(GlobalEvents::TwitchWorkshopSuggestionAdded);
}

} // namespace tarnwick
