#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "online/GameRequest.h"

namespace tarnwick
{

/// Finds a server for an online game, and joins it.
class MultiplayerMatchmakingManager : public Singleton<MultiplayerMatchmakingManager>
{
public:
    // What is to be looked for as soon as the gameplay scene has been loaded anew.
    static bool& ShouldStartDuelGameOnLoad() { return App::Current().Kept<StartOnLoad>().Duel; }
    static bool& ShouldStartBattleRoyaleGameOnLoad() { return App::Current().Kept<StartOnLoad>().BattleRoyale; }
    static bool& ShouldStartEndlessCoopGameOnLoad() { return App::Current().Kept<StartOnLoad>().EndlessCoop; }

    void FindAndJoinMatch(const GameRequest&) { NotYet(); }
    /// What was last looked for, or none.
    static const GameRequest* LastDuelRequest()
    {
        NotYet();
        return nullptr;
    }
    bool IsLocalPlayerInCustomBattleRoyaleMatch() const
    {
        NotYet();
        return false;
    }
    bool IsLocalPlayerInCustomCoopMatch() const
    {
        NotYet();
        return false;
    }
    bool IsLocalPlayerInCustomCoopChallengeMatch() const
    {
        NotYet();
        return false;
    }
    void CancelQuickJoinMatch() { NotYet(); }
    bool IsLocalPlayerHostOfCustomMatch() const
    {
        NotYet();
        return false;
    }
    std::string GetLastInviteCode() const
    {
        NotYet();
        return {};
    }

private:
    struct StartOnLoad
    {
        bool Duel = false, BattleRoyale = false, EndlessCoop = false;
    };
};

} // namespace tarnwick
