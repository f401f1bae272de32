#include "ui/AnalyticsManager.h"

#include "flow/GameFlowManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "online/matchmaking/MatchmakingTypes.h"

namespace tarnwick
{

void AnalyticsManager::Describe(TypeOf<AnalyticsManager>& type)
{
    type.Field("SendDataToAnalyticsService", &AnalyticsManager::SendDataToAnalyticsService);
    type.Field("SendEventDataToLogService", &AnalyticsManager::SendEventDataToLogService);
}

void AnalyticsManager::LogTitleScreenSurveyEvent(const std::string& eventName, const std::string& answer,
                                                 const std::string& followUpAnswer)
{
    Matchmaking::WritePlayerEvent(
        eventName, Backend::Fields({{"Answer", Node::Of(answer)}, {"FollowUpAnswer", Node::Of(followUpAnswer)}}));
}

AnalyticsManager::EventData AnalyticsManager::GetMetagameProgress()
{
    const MetagameProgressManager* story = MetagameProgressManager::Instance();
    const GameFlowManager* flow = GameFlowManager::Instance();
    if (!story || !flow)
        return {};
    return {{"lastLevelDiedOn", story->GetLastLevelDiedOn()},
            {"lastGameModeDiedOn", story->GetLastGameModeDiedOn()},
            {"isFirstTimePlaying", flow->IsFirstTimeSeeingTitleScreen()},
            {"hasBeatChapter1", story->HasBeatChapter1()},
            {"hasBeatChapter2", story->HasBeatChapter2()},
            {"hasBeatChapter3", story->HasBeatChapter3()},
            {"hasBeatChapter4", story->HasBeatChapter4()},
            {"hasBeatChapter5", story->HasBeatChapter5()}};
}

} // namespace tarnwick
