#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/session/NetworkId.h"
#include "engine/world/RefValue.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

class ArmorPiece;
class BaseBodyPart;
class Character;

/// Puts armour on robots, and keeps in the run what the player has left of his.
class ArmorManager : public Singleton<ArmorManager>
{
public:
    /// The pieces for all robots with two legs, in the order in which they are put on; see ArmorOverride.
    std::vector<Ref<Object>> ArmorTemplates;

    static void Describe(TypeOf<ArmorManager>& type);

    /// Its own pieces first, then the usual ones. The player's robot only gets what he has left, unless it is forced.
    void ApplyArmorTo(Character& character, bool forceGiveArmor);
    /// The pieces for the next kind of part that is bare; none when there is none.
    std::vector<ArmorPiece*> AddOneArmorPieceTo(Character& character);
    MechBodyPartType GetNextBodyPartTypeLackingArmor(Character& character) const;
    /// It shatters without a sound.
    void RemoveArmorFrom(Character& character);
    /// Never a dead robot, none, or one that no armour fits.
    bool HasFullArmor(const Character* character) const;
    bool HasAnyArmor(const Character* player) const;

    // The present run. It loses nothing in the fire of a repair: the new body gets it back.
    void AddArmorToPlayerData();
    void ClearPlayerArmorData();
    void RemoveArmorFromPlayerData(MechBodyPartType bodyPartType);

    // What the server tells the others.
    void DispatchMultiplayerDestroyAllArmorFromEMPEvent(const BaseBodyPart& bodyPart, const Character& victim,
                                                        const Vector3& impactDirection, const Character* meleeAttacker);
    void SendArmorAppliedInMultiplayerEvent(const std::string& playFabID);
    void SendArmorAppliedInMultiplayerEvent(NetworkId networkID);
    /// For a robot that they may not know yet.
    void SendArmorAppliedInMultiplayerEventOnceWeHaveNetworkID(Character& character);

private:
    Routine announceArmor(Ref<Character> character);
};

} // namespace tarnwick
