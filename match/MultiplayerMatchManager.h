#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "flow/LevelTags.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/PlayerEvents.h"

namespace tarnwick
{

class MultiplayerSpawnPoint;

/// Leads the peers of a match through it, and hands what they tell one another to whoever acts on it.
class MultiplayerMatchManager : public Singleton<MultiplayerMatchManager, GlobalEventListener>
{
public:
    /// This client has lost its server.
    bool HasClientDisconnected() const
    {
        NotYet();
        return false;
    }
    /// This peer has.
    bool HasLoadedCurrentLevel() const
    {
        NotYet();
        return false;
    }
    /// May be none.
    MultiplayerSpawnPoint* GetSpawnPointClosestTo(const Vector3& /*position*/) const
    {
        NotYet();
        return nullptr;
    }
    bool IsMatchStarted() const
    {
        NotYet();
        return false;
    }
    void OnClientStartedConnecting() { NotYet(); }
    void OnMultiplayerGameServerStarted() { NotYet(); }
    void SwitchToRandomLevel(LevelTags /*include*/, LevelTags /*exclude*/) { NotYet(); }
    void SendClientCharacterCustomizationEvent() { NotYet(); }
    /// A client asks; the server decides whether he may. Elsewhere nothing is sent.
    void TryDispatchAdminCommand(BattleRoyaleAdminCommandType commandType)
    {
        BattleRoyaleAdminCommandEvent::Post(GlobalTargets::OnlyServer, commandType);
    }

    using GlobalEventListener::OnEvent;
    void OnEvent(ClientEmoteEvent& event) override;
    void OnEvent(ClientGarbageInfoEvent& event) override;
    void OnEvent(ForcefieldRepulsionEvent& event) override;
    void OnEvent(PlayCommentatorSpeechEvent& event) override;
    void OnEvent(ServerRequestsGarbageInfoEvent& event) override;
};

} // namespace tarnwick
