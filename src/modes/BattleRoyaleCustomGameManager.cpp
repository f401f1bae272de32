#include "modes/BattleRoyaleCustomGameManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "match/MultiplayerLevelStreamingManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/hub/MatchServer.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/CustomGameEvents.h"

namespace tarnwick
{

void BattleRoyaleCustomGameManager::Describe(TypeOf<BattleRoyaleCustomGameManager>& type)
{
    type.Field("TimeToWaitForLevels", &BattleRoyaleCustomGameManager::TimeToWaitForLevels);
}

void BattleRoyaleCustomGameManager::Initialize()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::NumMultiplayerPlayersChanged, this,
                                                         &BattleRoyaleCustomGameManager::onNumPlayersChanged);
}

// --- The host's client ---

/// If the author of a level has started a test with other players, this sends the level to the server.
void BattleRoyaleCustomGameManager::onNumPlayersChanged()
{
    WorkshopLevelManager& workshop = *WorkshopLevelManager::Instance();
    if (!TheSession().IsClient() || !GameModeManager::IsBattleRoyale() || !workshop.HasAfterSceneLoadPlaytest())
        return;
    Start(sendLevelDataFromClientToServer({workshop.LoadLevelJSONForLevelPlaytest()}, false));
    workshop.ClearPlaytestData();
}

void BattleRoyaleCustomGameManager::StartPrivateGame(const LevelList& workshopLevelsToPlay, bool useStandardLevels)
{
    std::vector<std::string> texts;
    for (const auto& level : workshopLevelsToPlay)
        try
        {
            texts.push_back(LevelManager::LoadLevelJSONFromPath(level->LevelJSONPath));
        }
        catch (const std::runtime_error& error)
        {
            TheLog().Warning(Format("A level is left out of this match: {0}", error.what()));
        }
    Start(sendLevelDataFromClientToServer(std::move(texts), useStandardLevels));
}

Routine BattleRoyaleCustomGameManager::sendLevelDataFromClientToServer(std::vector<std::string> levelJSONList,
                                                                       bool useStandardLevels)
{
    std::vector<uint64_t> ids;
    std::erase_if(levelJSONList,
                  [&](const std::string& text)
                  {
                      const auto level = LevelEditorLevelData::FromJson(text, "a level for this match");
                      if (!level)
                      {
                          TheLog().Warning("A level cannot be read and is left out of this match");
                          return true;
                      }
                      ids.push_back(level->WorkshopUploadID);
                      return false;
                  });
    auto choice = ClientCustomizeBattleRoyaleEvent::Create(GlobalTargets::OnlyServer);
    choice->IncludeStandardLevels = useStandardLevels;
    choice->WorkshopLevelIDs = std::make_shared<ULongListToken>(std::move(ids));
    choice->Send();

    _uploadingLevelCount = static_cast<int>(levelJSONList.size());
    _uploadingLevelNum = 0;
    co_await Seconds(0.5);
    MultiplayerLevelStreamingManager& streaming = *MultiplayerLevelStreamingManager::Instance();
    for (const std::string& text : levelJSONList)
    {
        while (streaming.IsSendingLevelToServer())
            co_await Seconds(0.1);
        ++_uploadingLevelNum;
        streaming.SendLevelToServer(text);
    }
}

// --- The server ---

void BattleRoyaleCustomGameManager::OnEvent(ClientCustomizeBattleRoyaleEvent& event)
{
    constexpr size_t mostLevels = 100;
    // Only the first choice counts, because a level is loaded soon after it.
    const ULongListToken* levels = event.WorkshopLevelIDs;
    if (!MultiplayerPlayerInfoManager::Instance()->IsHost(event.Source()) || !levels || _customSettingsServer)
        return;
    BattleRoyaleCustomGameSettings settings{.IncludeStandardLevels = event.IncludeStandardLevels};
    settings.WorkshopLevelIDs.assign(levels->LongList.begin(),
                                     levels->LongList.begin() +
                                         static_cast<ptrdiff_t>(std::min(levels->LongList.size(), mostLevels)));
    _customSettingsServer = std::move(settings);
    _timeOfLastLevel = Time().Now;
    DispatchEvent(GlobalEvents::BattleRoyaleCustomGameDataReceivedServer);
}

std::vector<uint64_t> BattleRoyaleCustomGameManager::levelsThatCame() const
{
    std::vector<uint64_t> came =
        _customSettingsServer ? _customSettingsServer->WorkshopLevelIDs : std::vector<uint64_t>();
    std::erase_if(came, [](uint64_t id) { return !MultiplayerLevelStreamingManager::Instance()->HasLevelData(id); });
    return came;
}

std::string BattleRoyaleCustomGameManager::GetRandomWorkshopLevelID() const
{
    const std::vector<uint64_t> came = levelsThatCame();
    return std::to_string(Chance().Pick(came));
}

bool BattleRoyaleCustomGameManager::HasServerReceivedAllWorkshopLevelData() const
{
    if (!_customSettingsServer)
    {
        // The choice is up to the player who created this game. If they have left, there will be none.
        return !MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates().empty() &&
               !MultiplayerMatchManager::Instance()->Server().MayCreatorChooseRules();
    }
    const size_t came = levelsThatCame().size();
    if (std::exchange(_levelsSeen, came) != came)
        _timeOfLastLevel = Time().Now;
    return came == _customSettingsServer->WorkshopLevelIDs.size() ||
           Time().Now - _timeOfLastLevel > TimeToWaitForLevels;
}

} // namespace tarnwick
