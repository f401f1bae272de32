#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/VoxelBeingDestroyed.h"
#include <deque>

namespace tarnwick
{

class BaseBodyPart;
class Character;
class MechBodyPart;
class SwordBlockArea;

/// The attacker and the victim of a hit, as seen by one peer.
struct HitSides
{
    bool IsAttackerPlayer = false, IsVictimPlayer = false;
    bool IsAttackerLocalController = false, IsVictimLocalController = false;
    bool IsServer = false;
};

/// Decides which peer calculates a hit, and sends the result to the others. A client sends the damage that it has
/// calculated to the server as a claim. The server checks the claim, applies it and sends it to everyone.
class MultiplayerDamageManager : public TavrinGlobalEventListenerSingleton<MultiplayerDamageManager>
{
public:
    static constexpr int MaxVoxelsPerEvent = 20;

    /// Seconds from the first burning voxels until the first event about them is sent.
    float TimeBetweenFireEvents = 0;

    static void Describe(TypeOf<MultiplayerDamageManager>& type);
    void Initialize();

    /// True if the peer described by `sides` calculates the hit.
    virtual bool CanCalculateDamage(const HitSides& sides) const;
    bool IsFriendlyFireEnalbed() const;

    /// Returns a number from 1 to 999999.
    static int GetRandomClientEventID();
    // If the server does not answer a claim, it is sent once more.
    void TrackClientDamageEventWaitingToBeProcessed(BodyPartDamageClientEvent& damageEvent);
    void TrackClientHammerEventWaitingToBeProcessed(HammerImpactClientEvent& damageEvent);
    /// How a hammer cracks a part depends on the voxels that were left. If someone else has hit the part in the
    /// meantime, the server calculates different cracks. Both sides then remove all voxels that either of them has
    /// lost.
    void RememberHammerBlow(HammerImpactClientEvent& claim, const std::vector<int32_t>& voxelsBefore);

    /// Call it when armour has been destroyed on this peer.
    void DispatchMultiplayerDestroyArmorEvent(const BaseBodyPart& bodyPart, const Character* victim,
                                              const Vector3& impactDirection, const Character* meleeAttacker,
                                              bool sendFallingFromHammer);
    /// For the server. The clients are notified in several small events.
    virtual void ScheduleVoxelsToSetOnFireEvent(NetworkId networkId, const MechBodyPartID& bodyPartID,
                                                const std::vector<VoxelBeingDestroyed>& voxelsToSetOnFire);
    /// Sends all pending fire events. Which voxels fall off depends on the order of all damage, so no other damage
    /// event may overtake those of fire.
    void SendFireNow();
    /// Call it when an enemy or the player's own robot has died on this client, but not yet on the server.
    void TellServerEnemyDied(NetworkId deadRobotNetworkID);
    /// For the server. Call it when a robot has died, before its player loses control of it. Tells the clients that no
    /// more damage events will follow.
    void TellLastWound(const Character& deadRobot);
    /// For the server. Tells a player who has loaded the level what the robots have lost before.
    void TellOfEarlierDamage(Connection& player);
    /// For a client that has just loaded the level. It ignores all damage until the server's answer, which includes
    /// everything up to then.
    void ExpectEarlierDamage();
    /// For the server of a co-op run: records that a player has hit an enemy. For a while, the server then accepts a
    /// claim by that player's client that the enemy has died.
    void NoteHit(const Character& victim, const Character* attacker);

    void OnFrame() override;

    using GlobalEventListener::OnEvent;
    void OnEvent(BodyPartDamageEvent& event) override;
    void OnEvent(HammerImpactEvent& event) override;
    void OnEvent(FireSpreadEvent& event) override;
    void OnEvent(EarlierDamageEvent& event) override;
    void OnEvent(DestroyArmorPieceEvent& event) override;
    void OnEvent(AllArmorDestroyedFromEMPEvent& event) override;
    void OnEvent(BodyPartDamageClientEvent& claim) override;
    void OnEvent(DestroyArmorPieceClientEvent& claim) override;
    void OnEvent(HammerImpactClientEvent& claim) override;
    void OnEvent(ClientThinksEnemyDiedEvent& claim) override;

private:
    template <class E>
    struct AwaitingServerProcessing
    {
        double TimeSent;
        Hold<E> DamageEvent;
    };
    using ClientDamageEventAwaitingServerProcessing = AwaitingServerProcessing<BodyPartDamageClientEvent>;
    using ClientHammerEventAwaitingServerProcessing = AwaitingServerProcessing<HammerImpactClientEvent>;
    /// A claim that the server has already applied. The client may send it again if the answer was late.
    struct Applied
    {
        double Time;
        uint32_t Connection;
        int ClientEventID, AttackID;
        MechBodyPartID BodyPart;
    };
    /// A hammer blow of this client. The server has not sent the result yet.
    struct HammerBlow
    {
        double Time;
        Hold<HammerImpactClientEvent> Claim;
        std::vector<int32_t> Lost;
    };
    /// A claim of this client. The answer can take long, and can arrive twice.
    struct Claim
    {
        double Time;
        int ClientEventID;
        NetworkId Owner, Attacker;
        MechBodyPartID BodyPart;
    };
    struct Hit
    {
        double Time;
        uint32_t Connection;
        NetworkId Victim;
    };
    /// A player's robot. It keeps attacking on the player's client until that client learns of its death.
    struct FallenRobot
    {
        double Time;
        uint32_t Connection;
        NetworkId Robot;
    };
    struct BurningPart
    {
        NetworkId Robot;
        MechBodyPartID Part;
        std::deque<VoxelBeingDestroyed> Voxels;
    };
    using FireTable = std::map<NetworkId, std::map<MechBodyPartID, std::vector<VoxelBeingDestroyed>>>;

    void onExitToMainMenuStarted();

    // Handling claims on the server.
    bool wasClientAllowedToCalculateDamage(const Character* bodyPartOwner, const Connection* eventRaisedBy,
                                           NetworkId attackerNetworkID) const;
    /// True if the client controls the robot, or did so until the robot died.
    bool controls(const Connection* client, const Character& robot) const;
    /// A claim for an arrow hit names no attacker, because nobody holds the arrow. It counts as shot by the sender of
    /// the claim.
    bool couldClientHaveShot(const Character* victim, const Connection* client) const;
    /// Returns the robot that was hit if the sender is allowed to make this claim; otherwise null.
    template <class E>
    Character* victimOf(const E& claim) const;
    /// Returns false if the claim has already been applied, and then sends the answer to its sender again.
    template <class E, class Answer>
    bool isNew(const E& claim, Answer&& answer);

    /// Blades bounce off a shield on the peer where they strike. For a hammer, the server decides what happens to its
    /// wielder. In co-op, the server only learns of the blow from the damage to the shield.
    void stopHammerAt(const Ref<SwordBlockArea>& shield, const HammerImpactClientEvent& claim);

    void noteHit(const Character& victim, const Connection* player);
    bool hasJustHit(const Connection& player, NetworkId victim);

    /// The client's arrow ended at this part, but only on that client's screen. This ends it here too.
    static void endArrowOf(const Connection* archer, const MechBodyPart& part);

    // Handling the server's events on clients.
    /// Another player's robot is built only when its model has been loaded. Until then, its events wait in their order.
    void whenBuilt(NetworkId robot, std::function<void()> apply);
    void applyDamage(BodyPartDamageEvent& event);
    void applyHammerImpact(HammerImpactEvent& event);
    /// Applies what a hammer blow has destroyed on the server.
    void takeOverHammerBlow(const BodyPartDamageEvent& event);
    void claimVoxels(const HammerImpactClientEvent& blow, const std::vector<int32_t>& voxels, MechBodyPart* part);
    template <class E>
    void rememberClaim(const E& claim);
    /// Two players can pick the same random id, so this compares more than the id.
    template <class E>
    bool isOwnClaim(const E& answer) const;
    /// False if this client has already calculated the hit itself.
    template <class E>
    bool shouldProcessSeverDamageEventOnClient(const E& event, const Character* bodyPartOwner) const;
    void removePendingDamageEventWithID(int clientEventID);
    void removePendingHammerEventWithID(int clientEventID);
    template <class E>
    void resendOldest(std::vector<AwaitingServerProcessing<E>>& pending, const char* kind);

    void tellLastWounds();
    int PopulateUpToMaxVoxels(FireTable& thisTokenVoxels, int mostVoxels);
    /// Returns the number of voxels sent.
    int sendFireEvent(int mostVoxels = MaxVoxelsPerEvent);
    static void bounceOffArmor(NetworkId attacker, const Vector3& impactDirection);
    Routine waitThenTellServerEnemyDied(NetworkId deadRobotNetworkID);

    std::deque<std::pair<NetworkId, std::function<void()>>> _untilBuilt;
    std::deque<BurningPart> _fireDamageToSend; // in the order in which they caught fire
    double _timeToSendNextFireEvent = -1;      // negative if nothing is pending
    double _timeOfLastPendingDamageEventCheck = 0;
    std::vector<ClientDamageEventAwaitingServerProcessing> _sentClientDamageEvents;
    std::vector<ClientHammerEventAwaitingServerProcessing> _sentHammerDamageEvents;
    std::deque<HammerBlow> _hammerBlows;
    std::deque<Claim> _claims;
    std::vector<Hit> _hits;
    std::vector<NetworkId> _deadRobots;
    std::deque<FallenRobot> _fallen;
    std::deque<Applied> _applied;
    /// A shield stops each blow only once, even if the blow cracks it several times.
    std::pair<NetworkId, int> _lastHammerOnShield;
    double _ignoresDamageUntil = 0;
};

} // namespace tarnwick
