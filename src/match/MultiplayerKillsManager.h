#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/describe/TypeOf.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Keeps the score of a match. The server counts the kills and sends them to everyone.
class MultiplayerKillsManager : public TavrinGlobalEventListenerSingleton<MultiplayerKillsManager>
{
public:
    /// Two kills by a player belong to the same streak if at most this many seconds are between them.
    float MaxDoubleKillDelay = 0;

    static void Describe(TypeOf<MultiplayerKillsManager>& type);

    /// Call it on the server when the match starts. Co-op runs have no score.
    void InitializeServer();
    /// Describes what the victim was killed with, in the player's language: "Sword", or "kick >> Lava".
    static std::string GetKillFeedWeaponDescription(DamageSourceType damageSourceType, bool wasKicked);

    void OnSessionStarted() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(MultiplayerKillEvent& event) override;

private:
    struct DoubleKillData
    {
        float LastKillTime = 0; // server time
        int ComboCount = 0;
    };
    /// An event that waits for the player names in it. Null once it has been sent.
    using Report = std::shared_ptr<Hold<MultiplayerKillEvent>>;

    void onCharacterKilled(Character* deadCharacter);
    /// Returns the length of the killer's streak.
    int countKill(const FirstPersonMover& killer);
    static void transferUpgradesBetween(const FirstPersonMover* deadCharacter, const FirstPersonMover* killer);
    void sendWithNames(const Report& report);
    static void send(const Report& report);

    bool _hasAddedEventListeners = false;
    std::map<std::string, DoubleKillData> _playfabIDToDouleKillData;
};

} // namespace tarnwick
