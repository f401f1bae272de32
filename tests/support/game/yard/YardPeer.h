#pragma once
#include "match/MultiplayerDamageManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

/// A robot that stands there to be hit; it is no entity, and peers know it by its number. Without a head, or without a
/// foot to stand on, it falls over.
class YardDummy : public Character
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
    void OnBodyPartsDamaged(BaseBodyPart&, std::span<const Ref<BaseBodyPart>>, const Vector3& impactDirection, int,
                            bool, Character*, DamageSourceType) override;
    void OnPhysicsStep() override;

private:
    bool canStand() const;

    std::optional<Vector3> _lastImpact; // until it has been seen to
    std::vector<Ref<MechBodyPart>> _parts;
};

/// One end of a yard with two: the server computes all damage, and this end, or the other, replays what it hears.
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
