/*
 * Turns armour templates into pieces fitted on a robot's body parts, and maintains the list of
 * shielded part types that the run stores for the player. Both ways of putting armour on go
 * through fitArmor, which passes over parts that refuse a piece, and then tell the character that
 * an attempt was made. ApplyArmorTo starts from ArmorTemplates and the robot's override, while
 * later additions use the templates that the character itself reports. The sending methods only
 * post events and change no armour here.
 */
#include "upgrades/ArmorManager.h"
#include "ai/CharacterTracker.h"
#include "flow/records/GameDataManager.h"
#include "net/schema/ArmourEvents.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/ArmorOverride.h"
#include "upgrades/ArmorPiece.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// Puts a copy of the piece on every matching body part.
void fitArmor(const ArmorPiece& pattern, Character& character, std::vector<ArmorPiece*>& fitted)
{
    // Loops over a copy of the list, so that attaching a piece cannot invalidate the iteration if
    // the character's own list changes.
    for (BaseBodyPart* part : std::vector(character.GetAllBaseBodyParts()))
    {
        // Asked again for each pattern, after earlier patterns have been fitted, so the order of
        // the patterns matters where several match the same part.
        if (!part || !part->CanApplyArmorPiece(pattern))
            continue;
        ArmorPiece& piece = App::Current().World.Instantiate(pattern, Placement(*part->Self().Parent()));
        // Must come before Initialize, which may move the piece onto the part or shift it to fit.
        // Resetting the position afterwards would undo that placement.
        piece.Self().SetLocalPosition({});
        piece.Initialize(*part, character);
        part->SetArmor(&piece);
        character.TrackArmorPiece(piece);
        fitted.push_back(&piece);
    }
}

const ArmorOverride* ownArmorOf(const Character& character)
{
    // When a humanoid has a model, only the model is searched. An override on the robot itself
    // counts only without a model or for other characters.
    const auto* humanoid = dynamic_cast<const FirstPersonMover*>(&character);
    return humanoid && humanoid->HasCharacterModel() ? humanoid->GetCharacterModel()->Find<ArmorOverride>()
                                                     : character.Find<ArmorOverride>();
}
} // namespace

void ArmorManager::Describe(TypeOf<ArmorManager>& type) { type.Field("ArmorTemplates", &ArmorManager::ArmorTemplates); }

void ArmorManager::ApplyArmorTo(Character& character, bool forceGiveArmor)
{
    // Null means that no filter applies. An empty list is different: it lets no pattern through,
    // so a player who has lost every piece gets none back.
    const std::vector<MechBodyPartType>* left =
        character.IsMainPlayer() && !forceGiveArmor ? &GameDataManager::Instance()->GetPlayerArmorList() : nullptr;
    // A copy, because the robot's own pieces are inserted at the front and must not end up in the
    // shared ArmorTemplates.
    std::vector<Ref<Object>> patterns = ArmorTemplates;
    if (const ArmorOverride* own = ownArmorOf(character))
        patterns.insert(patterns.begin(), own->ArmorPieces.begin(), own->ArmorPieces.end());
    std::vector<ArmorPiece*> fitted;
    // Each template needs an ArmorPiece on its object, since the result is dereferenced at once.
    // The filter reads the type stored in the template; a piece that matches its type to the part
    // gets its final type only later, in Initialize.
    for (const Ref<Object>& pattern : patterns)
        if (const ArmorPiece& piece = *pattern->Find<ArmorPiece>();
            !left || std::ranges::count(*left, piece.ShieldingBodyPart) > 0)
            fitArmor(piece, character, fitted);
    // Called even if nothing was fitted, so the character can react to the attempt itself.
    character.OnAttemptedToAddArmorPieces();
}

MechBodyPartType ArmorManager::GetNextBodyPartTypeLackingArmor(Character& character) const
{
    // Templates form the outer loop, so their order decides which type comes next, not the order
    // of the body parts. If the second template fits the first part but the first template fits
    // the fifth part, the type of the fifth part is returned.
    for (const Ref<Object>& pattern : character.GetArmorTemplatesUsed())
        for (const BaseBodyPart* part : character.GetAllBaseBodyParts())
            if (part && part->CanApplyArmorPiece(*pattern->Find<ArmorPiece>()))
                return part->PartType;
    return MechBodyPartType::None;
}

std::vector<ArmorPiece*> ArmorManager::AddOneArmorPieceTo(Character& character)
{
    return AddArmorPiecesTo(character, GetNextBodyPartTypeLackingArmor(character));
}

std::vector<ArmorPiece*> ArmorManager::AddArmorPiecesTo(Character& character, MechBodyPartType bodyPartType)
{
    std::vector<ArmorPiece*> fitted;
    // This is what GetNextBodyPartTypeLackingArmor returns when nothing is left to cover.
    // Returning here also means that the character is not told of an attempt.
    if (bodyPartType == MechBodyPartType::None)
        return fitted;
    for (const Ref<Object>& pattern : character.GetArmorTemplatesUsed())
        if (const ArmorPiece& piece = *pattern->Find<ArmorPiece>(); piece.ShieldingBodyPart == bodyPartType)
            fitArmor(piece, character, fitted);
    character.OnAttemptedToAddArmorPieces();
    return fitted;
}

void ArmorManager::RemoveArmorFrom(Character& character)
{
    for (BaseBodyPart* part : std::vector(character.GetAllBaseBodyParts()))
        if (part)
            part->DestroyArmor(Vector3::Up(), {.PlaySound = false});
}

bool ArmorManager::HasFullArmor(const Character* character) const
{
    if (!character || !character->IsAlive())
        return false;
    const std::vector<Ref<Object>> patterns = character->GetArmorTemplatesUsed();
    const auto covered = character->GetBodyPartTypesCoveredByArmor();
    // all_of is true for an empty list, so a robot without templates has to be excluded
    // explicitly. Coverage is compared by type, not by piece: three templates for two types need
    // only those two types in the set.
    return !patterns.empty() &&
           std::ranges::all_of(patterns, [&](const Ref<Object>& pattern)
                               { return covered.contains(pattern->Find<ArmorPiece>()->ShieldingBodyPart); });
}

bool ArmorManager::HasAnyArmor(const Character* player) const
{
    return player && !player->GetBodyPartTypesCoveredByArmor().empty();
}

// --- The current run ---

void ArmorManager::AddArmorToPlayerData()
{
    GameDataManager& run = *GameDataManager::Instance();
    std::vector<MechBodyPartType>& kinds = run.GetPlayerArmorList();
    // Stores types rather than pieces, each at most once, so two templates for the same type add
    // one entry. Types already in the list keep their place.
    for (const Ref<Object>& pattern : ArmorTemplates)
        if (const MechBodyPartType kind = pattern->Find<ArmorPiece>()->ShieldingBodyPart;
            std::ranges::count(kinds, kind) == 0)
            kinds.push_back(kind);
    // The list was edited through a reference, so the run has to be marked as changed here.
    run.SetDirty();
}

void ArmorManager::ClearPlayerArmorData()
{
    if (!UpgradeManager::Instance()->IsRepairInProgress())
        GameDataManager::Instance()->ClearPlayerArmorData();
}

void ArmorManager::RemoveArmorFromPlayerData(MechBodyPartType bodyPartType)
{
    if (!UpgradeManager::Instance()->IsRepairInProgress())
        GameDataManager::Instance()->RemovePlayerArmorIfPresent(bodyPartType);
}

// --- Sent by the server ---

void ArmorManager::DispatchMultiplayerDestroyAllArmorFromEMPEvent(const BaseBodyPart& bodyPart, const Character& victim,
                                                                  const Vector3& impactDirection,
                                                                  const Character* meleeAttacker)
{
    // The position lies 0.1 units in front of the part, against the impact: with direction (0, 0,
    // 1) and a part at z = 2, it is z = 1.9. Without a melee attacker, a default NetworkId takes
    // its place.
    AllArmorDestroyedFromEMPEvent::Post(GlobalTargets::AllClients, impactDirection, victim.GetNetworkID(),
                                        meleeAttacker ? meleeAttacker->GetNetworkID() : NetworkId(),
                                        bodyPart.Position() - impactDirection * 0.1f);
}

void ArmorManager::SendArmorAppliedInMultiplayerEvent(const std::string& playFabID)
{
    // Only a living character is looked up. If there is none, the event still goes out with the
    // player's ID and a default NetworkId.
    const Character* wearer = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID);
    ArmorAppliedEvent::Post(GlobalTargets::Everyone, playFabID, wearer ? wearer->GetNetworkID() : NetworkId());
}

void ArmorManager::SendArmorAppliedInMultiplayerEvent(NetworkId networkID)
{
    ArmorAppliedEvent::Post(GlobalTargets::Everyone, std::string(), networkID);
}

void ArmorManager::SendArmorAppliedInMultiplayerEventOnceWeHaveNetworkID(Character& character)
{
    Start(announceArmor(character));
}

// Waits half a second, then checks every 0.1 seconds until the character has a network ID, and
// posts the event once. The reference is tested again after each wait, because the character may
// disappear meanwhile; the routine then ends without an event.
Routine ArmorManager::announceArmor(Ref<Character> character)
{
    co_await Seconds(0.5);
    while (character && !character->IsDetached())
    {
        if (const NetworkId id = character->GetNetworkID())
        {
            SendArmorAppliedInMultiplayerEvent(id);
            co_return;
        }
        co_await Seconds(0.1);
    }
}

} // namespace tarnwick
