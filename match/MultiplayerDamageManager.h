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

/// Who strikes whom, as seen by the peer that would compute the hit.
struct HitSides
{
    bool IsAttackerPlayer = false, IsVictimPlayer = false;
    bool IsAttackerLocalController = false, IsVictimLocalController = false;
    bool IsServer = false;
};

/// Says which peer computes a hit, and carries what came of it to the others. What a client has computed it claims: the
/// server looks at the claim, applies it, and tells it to everybody.
class MultiplayerDamageManager : public TavrinGlobalEventListenerSingleton<MultiplayerDamageManager>
{
public:
    static constexpr int MaxVoxelsPerEvent = 20;

    /// Seconds from the first voxels that burn to the first word of them.
    float TimeBetweenFireEvents = 0;

    static void Describe(TypeOf<MultiplayerDamageManager>& type);
    void Initialize();

    /// Whether a peer computes that hit, as seen from there.
    virtual bool CanCalculateDamage(const HitSides& sides) const;
    bool IsFriendlyFireEnalbed() const;

    /// 1 to 999999.
    static int GetRandomClientEventID();
    // A claim that the server does not answer is sent once more.
    void TrackClientDamageEventWaitingToBeProcessed(BodyPartDamageClientEvent& damageEvent);
    void TrackClientHammerEventWaitingToBeProcessed(HammerImpactClientEvent& damageEvent);
    /// A hammer's cracks depend on what was left of the part. When somebody else has hit it meanwhile, the server's are
    /// others. What either side has lost by that blow both lose then.
    void RememberHammerBlow(HammerImpactClientEvent& claim, const std::vector<int32_t>& voxelsBefore);

    /// Armour has been broken here.
    void DispatchMultiplayerDestroyArmorEvent(const BaseBodyPart& bodyPart, const Character* victim,
                                              const Vector3& impactDirection, const Character* meleeAttacker,
                                              bool sendFallingFromHammer);
    /// On the server: the clients hear of them little by little.
    virtual void ScheduleVoxelsToSetOnFireEvent(NetworkId networkId, const MechBodyPartID& bodyPartID,
                                                const std::vector<VoxelBeingDestroyed>& voxelsToSetOnFire);
    /// All that still waits. What comes off depends on the order of all damage, so no other news overtakes that of
    /// fire.
    void SendFireNow();
    /// A robot of the server has died on this client.
    void TellServerEnemyDied(NetworkId deadRobotNetworkID);
    /// On the server, before its player loses control: a robot has died, and no news of wounds will follow.
    void TellLastWound(const Character& deadRobot);
    /// On the server of a run: what a player has done to an enemy. For a while his client is believed that it has died.
    void NoteHit(const Character& victim, const Character* attacker);

    void OnDestroyed() override;
    void OnFrame() override;

    using GlobalEventListener::OnEvent;
    void OnEvent(BodyPartDamageEvent& event) override;
    void OnEvent(HammerImpactEvent& event) override;
    void OnEvent(FireSpreadEvent& event) override;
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
    /// A claim that the server has applied. It may come again: its answer was late.
    struct Applied
    {
        double Time;
        uint32_t Connection;
        int ClientEventID, AttackID;
        MechBodyPartID BodyPart;
    };
    /// Of this client; the server has not told yet what came of it there.
    struct HammerBlow
    {
        double Time;
        Hold<HammerImpactClientEvent> Claim;
        std::vector<int32_t> Lost;
    };
    /// Of this client's; the answer may be long in coming, and come twice.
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
    /// Of a player. Until his client hears that it has died, it strikes on there.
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

    // Claims, on the server.
    bool wasClientAllowedToCalculateDamage(const Character* bodyPartOwner, const Connection* eventRaisedBy,
                                           NetworkId attackerNetworkID) const;
    /// Or did so until it fell.
    bool controls(const Connection* client, const Character& robot) const;
    /// An arrow is in nobody's hand, so a claim of what it did names no attacker: it was its sender's.
    bool couldClientHaveShot(const Character* victim, const Connection* client) const;
    /// The robot that a claim speaks of, if its sender may.
    template <class E>
    Character* victimOf(const E& claim) const;
    /// False when it has been applied before; its sender is then told again.
    template <class E, class Answer>
    bool isNew(const E& claim, Answer&& answer);

    /// Blades bounce off by themselves where they strike. What a hammer does to the bearer is up to the server, which
    /// in co-op learns of the blow by what the shield has lost.
    void stopHammerAt(const Ref<SwordBlockArea>& shield, const HammerImpactClientEvent& claim);

    void noteHit(const Character& victim, const Connection* player);
    bool hasJustHit(const Connection& player, NetworkId victim);

    /// An arrow of that client's has ended at this part, on its own screen only.
    static void endArrowOf(const Connection* archer, const MechBodyPart& part);

    // Answers, on clients.
    /// What the server has lost by one.
    void takeOverHammerBlow(const BodyPartDamageEvent& event);
    void claimVoxels(const HammerImpactClientEvent& blow, const std::vector<int32_t>& voxels, MechBodyPart* part);
    template <class E>
    void rememberClaim(const E& claim);
    /// Two players may have drawn the same id, so that alone does not tell.
    template <class E>
    bool isOwnClaim(const E& answer) const;
    /// Not when this client has computed the hit itself.
    template <class E>
    bool shouldProcessSeverDamageEventOnClient(const E& event, const Character* bodyPartOwner) const;
    void removePendingDamageEventWithID(int clientEventID);
    void removePendingHammerEventWithID(int clientEventID);
    template <class E>
    void resendOldest(std::vector<AwaitingServerProcessing<E>>& pending, const char* kind);

    void tellLastWounds();
    int PopulateUpToMaxVoxels(FireTable& thisTokenVoxels, int mostVoxels);
    /// How many voxels went.
    int sendFireEvent(int mostVoxels = MaxVoxelsPerEvent);
    static void bounceOffArmor(NetworkId attacker, const Vector3& impactDirection);
    Routine waitThenTellServerEnemyDied(NetworkId deadRobotNetworkID);

    std::deque<BurningPart> _fireDamageToSend; // in the order in which they caught fire
    double _timeToSendNextFireEvent = -1;      // below zero: nothing waits
    double _timeOfLastPendingDamageEventCheck = 0;
    std::vector<ClientDamageEventAwaitingServerProcessing> _sentClientDamageEvents;
    std::vector<ClientHammerEventAwaitingServerProcessing> _sentHammerDamageEvents;
    std::deque<HammerBlow> _hammerBlows;
    std::deque<Claim> _claims;
    std::vector<Hit> _hits;
    std::vector<NetworkId> _deadRobots;
    std::deque<FallenRobot> _fallen;
    std::deque<Applied> _applied;
    /// A shield stops each blow once, however often it is cracked by it.
    std::pair<NetworkId, int> _lastHammerOnShield;
    bool _addedEventListeners = false;
};

} // namespace tarnwick
