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

/// Puts armour on robots, and stores in the run which pieces the player still has.
class ArmorManager : public Singleton<ArmorManager>
{
public:
    /// The pieces for all two-legged robots, in the order in which they are put on; see ArmorOverride.
    std::vector<Ref<Object>> ArmorTemplates;

    static void Describe(TypeOf<ArmorManager>& type);

    /// Puts on the robot's own pieces first, then the standard ones. The player's robot gets only the pieces that the
    /// player still has, unless `forceGiveArmor` is set.
    void ApplyArmorTo(Character& character, bool forceGiveArmor);
    /// Adds the pieces for the next type of body part that has no armour, and returns them. Returns an empty list if
    /// there is none.
    std::vector<ArmorPiece*> AddOneArmorPieceTo(Character& character);
    /// Adds the pieces for all parts of that type that have none, and returns them.
    std::vector<ArmorPiece*> AddArmorPiecesTo(Character& character, MechBodyPartType bodyPartType);
    MechBodyPartType GetNextBodyPartTypeLackingArmor(Character& character) const;
    /// Shatters the armour without a sound.
    void RemoveArmorFrom(Character& character);
    /// False for a dead robot, for null, and for a robot that no armour fits.
    bool HasFullArmor(const Character* character) const;
    bool HasAnyArmor(const Character* player) const;

    // The current run. Armour that burns during a repair is not removed from it, because the new body gets it back.
    void AddArmorToPlayerData();
    void ClearPlayerArmorData();
    void RemoveArmorFromPlayerData(MechBodyPartType bodyPartType);

    // Sent by the server.
    void DispatchMultiplayerDestroyAllArmorFromEMPEvent(const BaseBodyPart& bodyPart, const Character& victim,
                                                        const Vector3& impactDirection, const Character* meleeAttacker);
    void SendArmorAppliedInMultiplayerEvent(const std::string& playFabID);
    void SendArmorAppliedInMultiplayerEvent(NetworkId networkID);
    /// For a robot that the clients may not know yet.
    void SendArmorAppliedInMultiplayerEventOnceWeHaveNetworkID(Character& character);

private:
    Routine announceArmor(Ref<Character> character);
};

} // namespace tarnwick
