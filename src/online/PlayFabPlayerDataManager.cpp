#include "online/PlayFabPlayerDataManager.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "online/Backend.h"
#include "online/BanOrWarningMessage.h"
#include "online/MultiplayerLoginManager.h"

namespace tarnwick
{

namespace
{
constexpr const char* banOrWarningKey = "banOrWarningMessage";
constexpr const char* exclusiveEmotesKey = "exclusiveEmotes";
} // namespace

void PlayFabPlayerDataManager::Initialize()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayfabLoginSuccess, this,
                                                         &PlayFabPlayerDataManager::onLoggedIn);
}

void PlayFabPlayerDataManager::onLoggedIn()
{
    LoadPlayerData(MultiplayerLoginManager::Instance()->GetLocalPlayFabID());
}

void PlayFabPlayerDataManager::LoadPlayerData(const std::string& playFabID)
{
    if (!playFabID.empty())
        Backend::Call("GetUserReadOnlyData",
                      Backend::Fields({{"PlayFabId", Node::Of(playFabID)},
                                       {"Keys", Backend::Texts({banOrWarningKey, exclusiveEmotesKey})}}),
                      Callback<const BackendAnswer&>(this, &PlayFabPlayerDataManager::onPlayerData));
}

void PlayFabPlayerDataManager::onPlayerData(const BackendAnswer& answer)
{
    if (answer.HasFailed())
        return TheLog().Warning(answer.ErrorText());
    if (const auto text = answer.Text({"Data", banOrWarningKey, "Value"}))
        try
        {
            auto message = std::make_shared<BanOrWarningMessage>();
            ReadRecord(App::Current().Types, *text, *message);
            SetBanOrWarningMessage(std::move(message));
            DispatchEvent(GlobalEvents::PlayfabPlayerBanOrWarningFound);
        }
        catch (const std::exception& error) // the emotes can still be read
        {
            TheLog().Warning(std::string("The ban or warning cannot be read: ") + error.what());
            if (ErrorManager* errors = ErrorManager::Instance())
                errors->LogExceptionWithoutPausingGame(error, *text);
        }
    if (const std::string emotes = answer.Text({"Data", exclusiveEmotesKey, "Value"}).value_or("");
        !Trim(emotes).empty())
        SetExclusiveEmotes(MultiplayerLoginManager::Instance()->GetLocalPlayFabID(), emotes);
    DispatchEvent(GlobalEvents::PlayfabPlayerDataLoaded);
}

void PlayFabPlayerDataManager::SetExclusiveEmotes(const std::string& playFabID, const std::string& emoteIDs)
{
    std::vector<std::string> ids = Split(emoteIDs, ',');
    std::erase(ids, "");
    _playerExlusiveEmotesUnlocked[playFabID] = std::move(ids);
}

bool PlayFabPlayerDataManager::IsPlayerExclusiveEmoteUnlocked(const std::string& playFabID,
                                                              const std::string& emoteID) const
{
    const auto granted = _playerExlusiveEmotesUnlocked.find(playFabID);
    return !Trim(playFabID).empty() && !Trim(emoteID).empty() && granted != _playerExlusiveEmotesUnlocked.end() &&
           std::ranges::count(granted->second, emoteID) > 0;
}

bool PlayFabPlayerDataManager::IsPlayerExclusiveEmoteUnlocked(const std::string& emoteID) const
{
    return IsPlayerExclusiveEmoteUnlocked(MultiplayerLoginManager::Instance()->GetLocalPlayFabID(), emoteID);
}

} // namespace tarnwick
