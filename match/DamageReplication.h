#pragma once
#include "net/schema/DamageEvents.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/VoxelBeingDestroyed.h"

namespace tarnwick
{

class BaseBodyPart;
class Robot;

/// What bodies ask of the manager that carries damage between peers. Ask through Neighbour<DamageReplication>(); the
/// answers here hold while there is none: then this peer computes all damage, and nobody else hears of it.
class DamageReplication
{
public:
    virtual ~DamageReplication() = default;
    virtual bool CanCalculateDamage(bool /*isAttackerPlayer*/, bool /*isVictimPlayer*/,
                                    bool /*isAttackerLocalController*/, bool /*isVictimLocalController*/,
                                    bool /*isServer*/) const
    {
        return true;
    }
    virtual bool IsFriendlyFireEnalbed() const { return true; }
    /// 1 to 999999.
    virtual int GetRandomClientEventID() { return 1; }
    /// A claim is repeated until the server has answered.
    virtual void TrackClientDamageEventWaitingToBeProcessed(BodyPartDamageClientEvent&) {}
    virtual void TrackClientHammerEventWaitingToBeProcessed(HammerImpactClientEvent&) {}
    virtual void DispatchMultiplayerDestroyArmorEvent(BaseBodyPart& /*bodyPart*/, Robot* /*victim*/,
                                                      const Vector3& /*impactDirection*/, Robot* /*meleeAttacker*/,
                                                      bool /*sendFallingFromHammer*/)
    {
    }
    /// Tells the clients, together with what else burns then.
    virtual void ScheduleVoxelsToSetOnFireEvent(NetworkId /*robot*/, const MechBodyPartID&,
                                                const std::vector<VoxelBeingDestroyed>&)
    {
    }
};

} // namespace tarnwick
