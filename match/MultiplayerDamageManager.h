#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/VoxelBeingDestroyed.h"

namespace tarnwick
{

class BaseBodyPart;
class Character;

/// Says which peer computes a hit, and carries what came of it to the others.
class MultiplayerDamageManager : public Singleton<MultiplayerDamageManager, GlobalEventListener>
{
public:
    void Initialize() { NotYet(); }
    virtual bool CanCalculateDamage(bool /*isAttackerPlayer*/, bool /*isVictimPlayer*/,
                                    bool /*isAttackerLocalController*/, bool /*isVictimLocalController*/,
                                    bool /*isServer*/) const
    {
        NotYet();
        return true;
    }
    virtual bool IsFriendlyFireEnalbed() const
    {
        NotYet();
        return true;
    }
    /// 1 to 999999.
    int GetRandomClientEventID()
    {
        NotYet();
        return 1;
    }
    /// A client has killed a robot of the server.
    void TellServerEnemyDied(NetworkId /*deadRobotNetworkID*/) { NotYet(); }
    // A claim is repeated until the server has answered.
    void TrackClientDamageEventWaitingToBeProcessed(BodyPartDamageClientEvent&) { NotYet(); }
    void TrackClientHammerEventWaitingToBeProcessed(HammerImpactClientEvent&) { NotYet(); }
    void DispatchMultiplayerDestroyArmorEvent(BaseBodyPart& /*bodyPart*/, Character* /*victim*/,
                                              const Vector3& /*impactDirection*/, Character* /*meleeAttacker*/,
                                              bool /*sendFallingFromHammer*/)
    {
        NotYet();
    }
    /// Tells the clients, together with what else burns then.
    virtual void ScheduleVoxelsToSetOnFireEvent(NetworkId /*robot*/, const MechBodyPartID&,
                                                const std::vector<VoxelBeingDestroyed>&)
    {
        NotYet();
    }
};

} // namespace tarnwick
