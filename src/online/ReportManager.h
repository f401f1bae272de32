#pragma once
#include <string>

namespace tarnwick
{

/// Sends players' reports about each other to the backend. If a report does not arrive, it is lost and the player is
/// not told.
class ReportManager
{
public:
    /// `reportId` is the reason. The players' ids are those of the backend.
    static void SendUserReport(const std::string& reportId, const std::string& reportDescription,
                               const std::string& senderPlayfabId, const std::string& senderNickname,
                               const std::string& reportTargetPlayfabId, const std::string& reportTargetNickname);
};

} // namespace tarnwick
