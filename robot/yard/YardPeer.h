#pragma once
#include "ai/CharacterRegistry.h"
#include "flow/RunningGame.h"
#include "match/DamageReplication.h"
#include "net/schema/GlobalEventListener.h"
#include "robot/character/Robot.h"

namespace tarnwick
{

class MechBodyPart;

/// A robot that stands there to be hit. Without a head, or without a foot to stand on, it falls over.
class YardDummy : public Component, public Robot
{
public:
    int Number = 0;
    /// Switched off when it falls.
    Ref<Object> Obstacle;

    static void Describe(TypeOf<YardDummy>& type);
    bool IsDetached() const override;
    NetworkId GetNetworkID() const override { return {0, static_cast<uint32_t>(Number)}; }
    /// By name and type, also when it has been cut off.
    MechBodyPart* Part(const MechBodyPartID& id) const;
    std::vector<MechBodyPart*> Parts() const;
    bool HasFallen() const;

    void OnStarted() override;
    void OnBodyPartsDamaged(MechBodyPart&, std::span<const Ref<MechBodyPart>>, const Vector3& impactDirection, int,
                            bool, Robot*, DamageSourceType) override;
    void OnPhysicsStep() override;

private:
    bool canStand() const;

    std::optional<Vector3> _lastImpact; // until it has been seen to
    std::vector<Ref<MechBodyPart>> _parts;
};

/// One end of a yard with two: the server computes all damage, and this end, or the other, replays what it hears.
class YardPeer : public GlobalEventListener, public RunningGame, public DamageReplication, public CharacterRegistry
{
public:
    GameMode CurrentGameMode() const override { return GameMode::MultiplayerDuel; }
    bool CanCalculateDamage(bool, bool, bool, bool, bool isServer) const override { return isServer; }
    void ScheduleVoxelsToSetOnFireEvent(NetworkId robot, const MechBodyPartID& part,
                                        const std::vector<VoxelBeingDestroyed>& voxels) override;

    void OnCreated() override;
    void OnSessionBegins() override;
    void OnEvent(BodyPartDamageEvent& event) override;
    void OnEvent(HammerImpactEvent& event) override;
    void OnEvent(FireSpreadEvent& event) override;

private:
    static MechBodyPart* part(NetworkId robot, const MechBodyPartID& id);
};

} // namespace tarnwick
