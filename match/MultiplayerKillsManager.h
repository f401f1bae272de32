#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/describe/TypeOf.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Keeps the score of a match: its server counts who has beaten whom, and tells everybody.
class MultiplayerKillsManager : public TavrinGlobalEventListenerSingleton<MultiplayerKillsManager>
{
public:
    /// Seconds from one kill of a player to his next, within which both belong to one streak.
    float MaxDoubleKillDelay = 0;

    static void Describe(TypeOf<MultiplayerKillsManager>& type);

    /// On the server of a match, from its start. Co-op runs keep no score.
    void InitializeServer();
    /// What it was done with, in the player's language: "Sword", or "kick >> Lava".
    static std::string GetKillFeedWeaponDescription(DamageSourceType damageSourceType, bool wasKicked);

    void OnSessionStarted() override;
    void OnDestroyed() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(MultiplayerKillEvent& event) override;

private:
    struct DoubleKillData
    {
        float LastKillTime = 0; // of the server's clock
        int ComboCount = 0;
    };
    /// Waits for the names in it; none once it is sent.
    using Report = std::shared_ptr<Hold<MultiplayerKillEvent>>;

    void onCharacterKilled(Character* deadCharacter);
    /// The length of his streak.
    int countKill(const FirstPersonMover& killer);
    static void transferUpgradesBetween(const FirstPersonMover* deadCharacter, const FirstPersonMover* killer);
    void sendWithNames(const Report& report);
    static void send(const Report& report);

    bool _hasAddedEventListeners = false;
    std::map<std::string, DoubleKillData> _playfabIDToDouleKillData;
};

} // namespace tarnwick
