#pragma once
#include "match/MultiplayerDamageManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

/// A robot that only stands there to be hit. It is not an entity; peers identify it by its number. It falls over if it
/// has lost its head, or has no foot to stand on.
class YardDummy : public Character
{
public:
    int Number = 0;
    /// Disabled when it falls.
    Ref<Object> Obstacle;

    static void Describe(TypeOf<YardDummy>& type);
    bool IsDetached() const override;
    NetworkId GetNetworkID() const override { return {0, static_cast<uint32_t>(Number)}; }
    /// Finds a part by name and type, even if it has been cut off.
    MechBodyPart* Part(const MechBodyPartID& id) const;
    std::vector<MechBodyPart*> Parts() const;
    bool HasFallen() const;

    void OnStarted() override;
    void OnBodyPartsDamaged(BaseBodyPart&, std::span<const Ref<BaseBodyPart>>, const Vector3& impactDirection, int,
                            bool, Character*, DamageSourceType) override;
    void OnPhysicsStep() override;

private:
    bool canStand() const;

    std::optional<Vector3> _lastImpact; // until it has been handled
    std::vector<Ref<MechBodyPart>> _parts;
};

/// One of the two games of a yard. The server computes all damage, and each game replays the events it receives.
class YardPeer : public MultiplayerDamageManager
{
public:
    bool CanCalculateDamage(const HitSides& sides) const override { return sides.IsServer; }
    void ScheduleVoxelsToSetOnFireEvent(NetworkId robot, const MechBodyPartID& part,
                                        const std::vector<VoxelBeingDestroyed>& voxels) override;

    void OnStarted() override;
    void OnSessionBegins() override;
    void OnEvent(BodyPartDamageEvent& event) override;
    void OnEvent(HammerImpactEvent& event) override;
    void OnEvent(FireSpreadEvent& event) override;

private:
    static MechBodyPart* part(NetworkId robot, const MechBodyPartID& id);
};

} // namespace tarnwick
