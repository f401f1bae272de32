#include "online/ReportManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "online/Backend.h"

namespace tarnwick
{

namespace
{
/// Becomes true when the backend has answered. For the reason why this is not part of the routine, see
/// PlayfabLevelDownloadManager::beginDownload.
std::shared_ptr<bool> beginReport(const Node& report)
{
    const auto isAnswered = std::make_shared<bool>(false);
    Backend::Call("SendUserReport", report,
                  Callback<const BackendAnswer&>([isAnswered](const BackendAnswer&) { *isAnswered = true; }), true);
    return isAnswered;
}

Routine waitForReport(std::shared_ptr<bool> isAnswered)
{
    do
        co_await NextFrame();
    while (!*isAnswered);
    TheLog().Message("Finished sending user report");
    StaticRoutineRunner::CleanUpRunnerIfDone();
}
} // namespace

void ReportManager::SendUserReport(const std::string& reportId, const std::string& reportDescription,
                                   const std::string& senderPlayfabId, const std::string& senderNickname,
                                   const std::string& reportTargetPlayfabId, const std::string& reportTargetNickname)
{
    StaticRoutineRunner::StartStaticRoutine(
        waitForReport(beginReport(Backend::Fields({{"reportId", Node::Of(reportId)},
                                                   {"reportDescription", Node::Of(reportDescription)},
                                                   {"senderPlayfabId", Node::Of(senderPlayfabId)},
                                                   {"senderNickname", Node::Of(senderNickname)},
                                                   {"reportTargetPlayfabId", Node::Of(reportTargetPlayfabId)},
                                                   {"reportTargetNickname", Node::Of(reportTargetNickname)}}))));
}

} // namespace tarnwick
