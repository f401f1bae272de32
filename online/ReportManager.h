#pragma once
#include <string>

namespace tarnwick
{

/// Takes what players say of one another to the backend. What does not arrive is lost, and nobody is told.
class ReportManager
{
public:
    /// `reportId` is the reason; the ids of players are the backend's.
    static void SendUserReport(const std::string& reportId, const std::string& reportDescription,
                               const std::string& senderPlayfabId, const std::string& senderNickname,
                               const std::string& reportTargetPlayfabId, const std::string& reportTargetNickname);
};

} // namespace tarnwick
