/*
 * Replays damage events on the robots of a yard, and makes a robot fall when it can no longer
 * stand. YardPeer finds the struck part by the robot's number and the part's ID, then hands it the
 * event, except on the server. YardDummy keeps a list of its parts from the start, notes the
 * direction of each blow, and decides in the next physics step whether it falls.
 */
#include "tests/support/game/yard/YardPeer.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "net/schema/LaserEvents.h"
#include "net/schema/SchemaTypes.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void YardDummy::Describe(TypeOf<YardDummy>& type)
{
    type.Field("Number", &YardDummy::Number);
    type.Field("Obstacle", &YardDummy::Obstacle);
}

bool YardDummy::IsDetached() const { return !TheSession().IsConnected(); }

void YardDummy::OnStarted()
{
    Character::OnStarted();
    // Listed while the robot is whole, so that Part can still find a piece after it has left the
    // hierarchy. References to destroyed parts turn empty and are skipped.
    for (MechBodyPart* part : Self().AllBelow<MechBodyPart>())
        _parts.emplace_back(part);
}

// The rigid body itself is the mark of a fallen robot; OnPhysicsStep adds it on falling.
bool YardDummy::HasFallen() const { return Find<RigidBody>(); }

void YardDummy::OnBodyPartsDamaged(BaseBodyPart&, std::span<const Ref<BaseBodyPart>>, const Vector3& impactDirection,
                                   int, bool, Character*, DamageSourceType)
{
    _lastImpact = impactDirection;
}

bool YardDummy::canStand() const
{
    constexpr float ankle = 0.25f;
    constexpr int halfAHead = 300;
    bool hasHead = false, hasFoot = false;
    for (const MechBodyPart* part : Self().AllBelow<MechBodyPart>())
    {
        const std::optional<Vector3> lowest = part->GetWorldPositionOfMinLocalY();
        // Any part that is still attached may serve as a foot if it reaches low enough: for a
        // robot at height 1, a lowest point of 1.2 counts and 1.3 does not.
        hasFoot |= lowest && lowest->Y < Position().Y + ankle;
        hasHead |= part->PartType == MechBodyPartType::Head && !part->HasDestroyedNumVoxels(halfAHead);
    }
    return hasHead && hasFoot;
}

void YardDummy::OnPhysicsStep()
{
    // Takes the blow and clears it, so each is judged once. Of several blows before one step, the
    // last gives the direction.
    const std::optional<Vector3> impact = std::exchange(_lastImpact, {});
    if (!impact || HasFallen() || canStand())
        return;
    for (MechBodyPart* part : Self().AllBelow<MechBodyPart>())
        part->SetMeshColliderEnabledAndNotTrigger();
    if (Obstacle)
        Obstacle->SetActive(false);
    // Falls backwards, and a little in the direction of the blow.
    const Vector3 way = (Vector3(impact->X, 0, impact->Z) * 0.7f - Forward()).Unit();
    // For a robot facing +Z, a blow along +X gives (0.7, 0, -1), about 35 degrees off straight
    // back. A unit blow from behind leaves -0.3, so it still falls backwards.
    RigidBody& body = Self().Add<RigidBody>();
    body.SetMass(20);
    body.SetVelocity(way * 3.2f);
    // The axis is level and at a right angle to the way, so the head tips towards where the body
    // moves.
    body.SetAngularVelocity(Cross(Vector3::Up(), way) * 2);
}

std::vector<MechBodyPart*> YardDummy::Parts() const
{
    std::vector<MechBodyPart*> parts;
    for (const Ref<MechBodyPart>& part : _parts)
        if (part)
            parts.push_back(part);
    return parts;
}

MechBodyPart* YardDummy::Part(const MechBodyPartID& id) const
{
    for (const Ref<MechBodyPart>& part : _parts)
        if (part && part->GetBodyPartID() == id)
            return part;
    return nullptr;
}

void YardPeer::OnStarted() { GameFlowManager::Instance()->SetGameMode(GameMode::MultiplayerDuel); }

void YardPeer::OnSessionBegins() { RegisterTokens(TheSession().Tokens); }

MechBodyPart* YardPeer::part(NetworkId robot, const MechBodyPartID& id)
{
    // The server gets no part, because it has already applied the damage that it computed. Callers
    // treat null as nothing to do.
    for (const YardDummy* dummy : App::Current().World.All<YardDummy>())
        if (dummy->GetNetworkID() == robot && !TheSession().IsServer())
            return dummy->Part(id);
    return nullptr;
}

void YardPeer::ScheduleVoxelsToSetOnFireEvent(NetworkId robot, const MechBodyPartID& part,
                                              const std::vector<VoxelBeingDestroyed>& voxels)
{
    auto event = FireSpreadEvent::Create(GlobalTargets::AllClients);
    decltype(FireSpreadToken::FireSpreadDictionary) burning;
    burning[robot][part] = voxels;
    event->FireSpreadToken = std::make_shared<FireSpreadToken>(std::move(burning));
    event->Send();
}

void YardPeer::OnEvent(BodyPartDamageEvent& event)
{
    if (MechBodyPart* hit = part(event.OwnerID, {event.BodyPartName, event.BodyPartType.As<MechBodyPartType>()}))
        hit->ProcessDamageEvent(event);
}

void YardPeer::OnEvent(HammerImpactEvent& event)
{
    if (MechBodyPart* hit = part(event.OwnerID, {event.BodyPartName, event.BodyPartType.As<MechBodyPartType>()}))
        hit->ProcessHammerImpactEvent(event);
}

void YardPeer::OnEvent(FireSpreadEvent& event)
{
    if (const auto token = event.FireSpreadToken.Get())
        for (const auto& [robot, parts] : token->FireSpreadDictionary)
            for (const auto& [id, voxels] : parts)
                if (MechBodyPart* burning = part(robot, id))
                    burning->ProcessFireSpreadNetworkEvent(voxels);
}

} // namespace tarnwick
