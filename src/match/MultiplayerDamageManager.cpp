#include "match/MultiplayerDamageManager.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponModel.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/ArenaCoopManager.h"
#include "net/schema/LaserEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

namespace
{
constexpr double secondsStruckOn = 3; // for dead players whose clients do not know it yet

Character* robotOf(NetworkId id) { return CharacterTracker::Instance()->GetCharacterWithNetworkID(id); }

template <class E>
MechBodyPartID partOf(const E& event)
{
    return {event.BodyPartName, event.BodyPartType.template As<MechBodyPartType>()};
}

/// The others do not need to hear of a part that has come off. If they did, a client could send them long names.
Route toThoseConcerned(const MechBodyPart* part, Connection& claimant)
{
    return part ? Route(GlobalTargets::AllClients) : Route(claimant);
}

/// Returns the player's robot, whether it is in the arena or in the rooms below.
const Character* robotOf(const Connection& player)
{
    const std::vector<FirstPersonMover*> players = CharacterTracker::Instance()->GetAllPlayers();
    const auto own =
        std::ranges::find(players, &player, [](const auto* each) { return each->GetControllerConnectionServer(); });
    return own == players.end() ? nullptr : *own;
}

/// The enemies are already in the arena before the lift has brought the players up. Players who could hit them from the
/// rooms below or from the shaft would win one level after another. And if the enemies of a later act died before it,
/// nobody would end that act.
bool isOutOfReach(const Character& victim, const Character* attacker)
{
    if (!victim.Self().IsActive())
        return true;
    constexpr float betweenFloors = 15;
    return attacker && GameModeManager::IsCoop() && !victim.IsPlayer() &&
           !GameFlowManager::Instance()->HasRoundStarted() &&
           (ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::UpgradeRoom ||
            victim.Position().Y - attacker->Position().Y > betweenFloors);
}

/// Copies the fields that a claim and its answer have in common.
template <class E, class C>
void copyHit(E& answer, const C& claim)
{
    answer.BodyPartName = claim.BodyPartName;
    answer.BodyPartType = claim.BodyPartType;
    answer.OwnerID = claim.OwnerID;
    answer.AttackID = claim.AttackID;
    answer.DamageOriginID = claim.DamageOriginID;
    answer.FireType = claim.FireType;
    answer.DamageSourceType = claim.DamageSourceType;
    answer.ClientEventID = claim.ClientEventID;
    if constexpr (requires { answer.OriginatedOnClient; })
        answer.OriginatedOnClient = true;
}

/// Returns the weapon that the robot is holding, if it causes damage of this type. Always null outside co-op. Only in
/// co-op are such blows seen by the clients alone, so the server must do what they cannot.
MeleeImpactArea* weaponOf(NetworkId attacker, std::optional<DamageSourceType> source = {})
{
    Character* robot = GameModeManager::IsCoop() && !attacker.IsNone() ? robotOf(attacker) : nullptr;
    const FirstPersonMover* wielder = robot ? robot->As<FirstPersonMover>() : nullptr;
    const WeaponModel* weapon = wielder ? wielder->GetEquippedWeaponModel() : nullptr;
    MeleeImpactArea* area = weapon ? weapon->MeleeImpactArea.Get() : nullptr;
    return area && (!source || area->GetDamageSourceType() == *source) ? area : nullptr;
}

template <class E>
void stunLikeItsWeapon(const E& claim, Character& victim)
{
    const MeleeImpactArea* weapon =
        weaponOf(claim.DamageOriginID, claim.DamageSourceType.template As<DamageSourceType>());
    if (weapon && weapon->GetStunDuration() > 0 && victim.IsAttachedAndAlive())
        victim.SetStunned(weapon->GetStunDuration());
}

std::vector<int32_t> livingVoxelsOf(const Character* robot, const MechBodyPartID& id)
{
    const MechBodyPart* part = robot ? robot->GetBodyPart(id) : nullptr;
    return part ? part->GetLivingVoxels() : std::vector<int32_t>();
}

/// Both lists must be sorted.
std::vector<int32_t> without(const std::vector<int32_t>& voxels, const std::vector<int32_t>& those)
{
    std::vector<int32_t> rest;
    std::ranges::set_difference(voxels, those, std::back_inserter(rest));
    return rest;
}

/// True if these can be voxels of the part, with none of them listed twice.
bool areVoxelsOf(const MechBodyPart& part, const std::vector<int32_t>& positions)
{
    const Frame* frame = part.GetCurrentFrame();
    if (!frame || positions.size() > frame->Voxels.size())
        return false;
    std::vector<bool> named(frame->Voxels.size());
    for (int32_t position : positions)
    {
        const size_t index = static_cast<size_t>(position);
        if (index >= named.size() || named[index])
            return false;
        named[index] = true;
    }
    return true;
}
} // namespace

void MultiplayerDamageManager::Describe(TypeOf<MultiplayerDamageManager>& type)
{
    type.Field("TimeBetweenFireEvents", &MultiplayerDamageManager::TimeBetweenFireEvents).AtLeast(0);
}

void MultiplayerDamageManager::Initialize()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ExitingToMainMenu, this,
                                                     &MultiplayerDamageManager::onExitToMainMenuStarted);
}

void MultiplayerDamageManager::onExitToMainMenuStarted()
{
    _fireDamageToSend.clear();
    _sentClientDamageEvents.clear();
    _sentHammerDamageEvents.clear();
    _hammerBlows.clear();
    _claims.clear();
    _hits.clear();
    _deadRobots.clear();
    _fallen.clear();
    _untilBuilt.clear();
}

void MultiplayerDamageManager::OnFrame()
{
    if (const SceneTransitionManager* scene = SceneTransitionManager::Instance(); scene && scene->IsDisconnecting())
        return;
    tellLastWounds();
    for (auto& [robot, apply] : std::exchange(_untilBuilt, {}))
        whenBuilt(robot, std::move(apply));
    const double now = Time().Now;
    if (_timeToSendNextFireEvent > 0 && now > _timeToSendNextFireEvent)
    {
        constexpr double betweenBatches = 0.1;
        int left = MaxVoxelsPerEvent;
        while (const int sent = left > 0 ? sendFireEvent(left) : 0)
            left -= sent;
        _timeToSendNextFireEvent = left < MaxVoxelsPerEvent ? now + betweenBatches : -1;
    }
    constexpr double betweenChecks = 1;
    if (now <= _timeOfLastPendingDamageEventCheck + betweenChecks)
        return;
    _timeOfLastPendingDamageEventCheck = now;
    resendOldest(_sentClientDamageEvents, "damage");
    resendOldest(_sentHammerDamageEvents, "hammer");
}

// --- Which peer calculates a hit ---

bool MultiplayerDamageManager::CanCalculateDamage(const HitSides& sides) const
{
    const Session* session = App::Current().Find<Session>();
    if (session && session->IsSinglePlayer())
        return true;
    if (sides.IsAttackerPlayer && sides.IsVictimPlayer)
        return (sides.IsVictimLocalController || sides.IsServer) && IsFriendlyFireEnalbed();
    const bool isCoop = GameModeManager::IsCoop();
    if (sides.IsAttackerPlayer)
        return isCoop ? sides.IsAttackerLocalController && !sides.IsServer : sides.IsServer;
    if (sides.IsVictimPlayer)
        return isCoop ? sides.IsVictimLocalController && !sides.IsServer
                      : sides.IsVictimLocalController || sides.IsServer;
    return sides.IsServer;
}

bool MultiplayerDamageManager::IsFriendlyFireEnalbed() const
{
    const ArenaCoopManager* run = ArenaCoopManager::Instance();
    return !GameModeManager::IsCoop() || (run && run->IsFriendlyFireOn());
}

// --- Claims, on the client that sends them ---

int MultiplayerDamageManager::GetRandomClientEventID() { return Chance().Int(1, 1000000); }

void MultiplayerDamageManager::TrackClientDamageEventWaitingToBeProcessed(BodyPartDamageClientEvent& damageEvent)
{
    _sentClientDamageEvents.push_back({Time().Now, damageEvent});
    rememberClaim(damageEvent);
}

void MultiplayerDamageManager::TrackClientHammerEventWaitingToBeProcessed(HammerImpactClientEvent& damageEvent)
{
    _sentHammerDamageEvents.push_back({Time().Now, damageEvent});
    rememberClaim(damageEvent);
}

template <class E>
void MultiplayerDamageManager::rememberClaim(const E& claim)
{
    constexpr double secondsKept = 10;
    while (!_claims.empty() && Time().Now > _claims.front().Time + secondsKept)
        _claims.pop_front();
    _claims.push_back({Time().Now, claim.ClientEventID, claim.OwnerID, claim.DamageOriginID, partOf(claim)});
}

template <class E>
bool MultiplayerDamageManager::isOwnClaim(const E& answer) const
{
    return answer.OriginatedOnClient && std::ranges::any_of(_claims,
                                                            [&](const Claim& claim)
                                                            {
                                                                return claim.ClientEventID == answer.ClientEventID &&
                                                                       claim.Owner == answer.OwnerID.Get() &&
                                                                       claim.Attacker == answer.DamageOriginID.Get() &&
                                                                       claim.BodyPart == partOf(answer);
                                                            });
}

template <class E>
void MultiplayerDamageManager::resendOldest(std::vector<AwaitingServerProcessing<E>>& pending, const char* kind)
{
    constexpr double patience = 2;
    const auto late = std::ranges::find_if(pending, [now = Time().Now](const auto& waiting)
                                           { return now > waiting.TimeSent + patience; });
    if (late == pending.end())
        return;
    const Hold<E> claim = late->DamageEvent;
    pending.erase(late);
    TheLog().Message("!!!!!!!!! Dropped client " + std::string(kind) + " event: " + claim->BodyPartName.Get() + " " +
                     std::to_string(claim->ClientEventID.Get()));
    claim->Send();
}

void MultiplayerDamageManager::removePendingDamageEventWithID(int clientEventID)
{
    const auto answered = std::ranges::find_if(_sentClientDamageEvents, [&](const auto& waiting)
                                               { return waiting.DamageEvent->ClientEventID == clientEventID; });
    if (answered != _sentClientDamageEvents.end())
        _sentClientDamageEvents.erase(answered);
}

void MultiplayerDamageManager::removePendingHammerEventWithID(int clientEventID)
{
    const auto answered = std::ranges::find_if(_sentHammerDamageEvents, [&](const auto& waiting)
                                               { return waiting.DamageEvent->ClientEventID == clientEventID; });
    if (answered != _sentHammerDamageEvents.end())
        _sentHammerDamageEvents.erase(answered);
}

// --- Claims, on the server ---

bool MultiplayerDamageManager::wasClientAllowedToCalculateDamage(const Character* bodyPartOwner,
                                                                 const Connection* eventRaisedBy,
                                                                 NetworkId attackerNetworkID) const
{
    if (!eventRaisedBy || !bodyPartOwner || bodyPartOwner->IsDetached())
        return false;
    const Character* attacker = robotOf(attackerNetworkID);
    const bool isAttackerThere = attacker && !attacker->IsDetached();
    if (isOutOfReach(*bodyPartOwner, isAttackerThere ? attacker : nullptr))
        return false;
    return CanCalculateDamage(
        {.IsAttackerPlayer = isAttackerThere && attacker->IsPlayer(),
         .IsVictimPlayer = bodyPartOwner->IsPlayer(),
         .IsAttackerLocalController = isAttackerThere && controls(eventRaisedBy, *attacker),
         .IsVictimLocalController = bodyPartOwner->GetControllerConnectionServer() == eventRaisedBy});
}

bool MultiplayerDamageManager::controls(const Connection* client, const Character& robot) const
{
    return robot.GetControllerConnectionServer() == client ||
           std::ranges::any_of(_fallen,
                               [&](const FallenRobot& fallen)
                               {
                                   return fallen.Robot == robot.GetNetworkID() &&
                                          fallen.Connection == client->Number() &&
                                          Time().Now < fallen.Time + secondsStruckOn;
                               });
}

bool MultiplayerDamageManager::couldClientHaveShot(const Character* victim, const Connection* client) const
{
    return client && victim && !victim->IsDetached() && !isOutOfReach(*victim, robotOf(*client)) &&
           CanCalculateDamage({.IsAttackerPlayer = true,
                               .IsVictimPlayer = victim->IsPlayer(),
                               .IsAttackerLocalController = true,
                               .IsVictimLocalController = victim->GetControllerConnectionServer() == client});
}

template <class E>
Character* MultiplayerDamageManager::victimOf(const E& claim) const
{
    // Claims are remembered for a while, so a client could fill the server's memory with long names.
    constexpr size_t longestName = 200;
    if (claim.BodyPartName.Get().size() > longestName)
        return nullptr;
    Character* owner = TheSession().IsServer() ? robotOf(claim.OwnerID) : nullptr;
    return owner && owner->IsAttachedAndAlive() &&
                   wasClientAllowedToCalculateDamage(owner, claim.Source(), claim.DamageOriginID)
               ? owner
               : nullptr;
}

template <class E, class Answer>
bool MultiplayerDamageManager::isNew(const E& claim, Answer&& answer)
{
    constexpr double secondsKept = 10;
    const double now = Time().Now;
    while (!_applied.empty() && now > _applied.front().Time + secondsKept)
        _applied.pop_front();
    const Applied one{now, claim.Source()->Number(), claim.ClientEventID, claim.AttackID, partOf(claim)};
    const bool isKnown =
        std::ranges::any_of(_applied,
                            [&](const Applied& other)
                            {
                                return other.Connection == one.Connection && other.ClientEventID == one.ClientEventID &&
                                       other.AttackID == one.AttackID && other.BodyPart == one.BodyPart;
                            });
    if (isKnown)
        answer(Route(*claim.Source()));
    else
        _applied.push_back(one);
    return !isKnown;
}

void MultiplayerDamageManager::NoteHit(const Character& victim, const Character* attacker)
{
    if (const Connection* player = attacker ? attacker->GetControllerConnectionServer() : nullptr)
        noteHit(victim, player);
}

void MultiplayerDamageManager::noteHit(const Character& victim, const Connection* player)
{
    if (!GameModeManager::IsCoop() || !victim.IsAIControlled())
        return;
    const NetworkId id = victim.GetNetworkID();
    const auto known = std::ranges::find_if(_hits, [&](const Hit& hit)
                                            { return hit.Connection == player->Number() && hit.Victim == id; });
    if (known != _hits.end())
        known->Time = Time().Now;
    else
        _hits.push_back({Time().Now, player->Number(), id});
}

bool MultiplayerDamageManager::hasJustHit(const Connection& player, NetworkId victim)
{
    constexpr double secondsKept = 10;
    std::erase_if(_hits, [now = Time().Now](const Hit& hit) { return now > hit.Time + secondsKept; });
    return std::ranges::any_of(_hits, [&](const Hit& hit)
                               { return hit.Connection == player.Number() && hit.Victim == victim; });
}

void MultiplayerDamageManager::stopHammerAt(const Ref<SwordBlockArea>& shield, const HammerImpactClientEvent& claim)
{
    MeleeImpactArea* hammer = weaponOf(claim.DamageOriginID, claim.DamageSourceType.As<DamageSourceType>());
    const std::pair<NetworkId, int> attack(claim.DamageOriginID, claim.AttackID);
    if (hammer && shield && shield->Self().IsActive() && std::exchange(_lastHammerOnShield, attack) != attack)
        shield->TryProcessBlockCollision(*hammer, claim.ImpactDirection.Get().Unit());
}

void MultiplayerDamageManager::OnEvent(BodyPartDamageClientEvent& claim)
{
    Character* owner = victimOf(claim);
    const auto token = claim.VoxelPositionsToken.Get();
    if (!owner || !token || !claim.IsCuttingDamage)
        return;
    // If the part has come off in the meantime, the claim is answered anyway. Otherwise the client would send it again.
    const MechBodyPart* part = owner->GetBodyPart(partOf(claim));
    if (part && !areVoxelsOf(*part, token->VoxelPositions))
        return;
    const auto answer = [&](const Route& to)
    {
        auto echo = BodyPartDamageEvent::Create(to);
        copyHit(*echo, claim);
        echo->VoxelPositionsToken =
            std::make_shared<VoxelPositionsToken>(part ? token->VoxelPositions : std::vector<int32_t>());
        echo->ImpactDirection = claim.ImpactDirection;
        echo->KnockBack = claim.KnockBack;
        echo->IsCuttingDamage = claim.IsCuttingDamage;
        echo->Send();
        return echo;
    };
    if (!isNew(claim, answer))
        return;
    if (part && !token->VoxelPositions.empty())
        noteHit(*owner, claim.Source());
    SendFireNow();
    owner->ProcessDamageEvent(*answer(toThoseConcerned(part, *claim.Source())));
    stunLikeItsWeapon(claim, *owner);
}

void MultiplayerDamageManager::OnEvent(HammerImpactClientEvent& claim)
{
    Character* owner = victimOf(claim);
    if (!owner)
        return;
    const MechBodyPart* part = owner->GetBodyPart(partOf(claim));
    const Frame* frame = part ? part->GetCurrentFrame() : nullptr;
    if (frame && !frame->Grid().Contains(claim.ImpactPointX, claim.ImpactPointY, claim.ImpactPointZ))
        return;
    const auto answer = [&](const Route& to)
    {
        auto echo = HammerImpactEvent::Create(to);
        copyHit(*echo, claim);
        echo->ImpactDirection = claim.ImpactDirection.Get().Unit();
        echo->ImpactPointX = claim.ImpactPointX;
        echo->ImpactPointY = claim.ImpactPointY;
        echo->ImpactPointZ = claim.ImpactPointZ;
        echo->NumPieces = claim.NumPieces;
        echo->EnvironmentMeleeAreaID = claim.EnvironmentMeleeAreaID;
        echo->VFXImpactPosition = claim.VFXImpactPosition;
        echo->Send();
        return echo;
    };
    if (!isNew(claim, answer))
        return;
    if (part)
        noteHit(*owner, claim.Source());
    SendFireNow();
    const Ref<SwordBlockArea> shield = part ? part->GetSwordBlockArea() : Ref<SwordBlockArea>();
    const std::vector<int32_t> before = livingVoxelsOf(owner, partOf(claim));
    const Route route = toThoseConcerned(part, *claim.Source());
    owner->ProcessHammerImpactEvent(*answer(route));
    auto result = BodyPartDamageEvent::Create(route);
    copyHit(*result, claim); // not cutting: this distinguishes it from cuts claimed by a client
    result->ImpactDirection = claim.ImpactDirection.Get().Unit();
    result->VoxelPositionsToken =
        std::make_shared<VoxelPositionsToken>(without(before, livingVoxelsOf(owner, partOf(claim))));
    result->Send();
    stopHammerAt(shield, claim);
    stunLikeItsWeapon(claim, *owner);
}

void MultiplayerDamageManager::endArrowOf(const Connection* archer, const MechBodyPart& part)
{
    constexpr float farthest = 25; // the arrow has flown on since then
    for (const FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
        if (player->GetControllerConnectionServer() == archer)
            if (ArrowProjectile* arrow = ProjectileManager::Instance()->GetClosestArrow(part.Position(), player);
                arrow && Distance(arrow->Position(), part.Position()) < farthest)
                arrow->OnArrowCollidedWithArmor();
}

void MultiplayerDamageManager::OnEvent(DestroyArmorPieceClientEvent& claim)
{
    const NetworkId attacker = claim.MeleeAttackerNetworkID;
    Character* owner = TheSession().IsServer() ? robotOf(claim.ArmorOwnerNetworkID) : nullptr;
    if (!wasClientAllowedToCalculateDamage(owner, claim.Source(), attacker) &&
        !(attacker.IsNone() && couldClientHaveShot(owner, claim.Source())))
        return;
    const Vector3 direction = claim.ImpactDirection.Get().Unit();
    const MechBodyPart* part = owner->GetBodyPart(partOf(claim));
    if (!part)
        return;
    // A robot that strikes armour is thrown back, and a hammer also fells the wearer. This only happens while the piece
    // is there and the striker is near. Otherwise a client could push others about from anywhere.
    constexpr float longestReach = 10; // the striker may have moved on since
    const bool wasArmored = part->IsProtectedByArmor();
    Character* striker = robotOf(attacker);
    if (!wasArmored || (striker && Distance(striker->Position(), owner->Position()) > longestReach))
        striker = nullptr;
    if (const MeleeImpactArea* weapon = weaponOf(attacker); weapon && weapon->GetStunDuration() > 0)
    {
        owner->DestroyAllArmor(direction);
        ArmorManager::Instance()->DispatchMultiplayerDestroyAllArmorFromEMPEvent(*part, *owner, direction, striker);
        owner->SetStunned(weapon->GetStunDuration());
    }
    else
    {
        auto event = DestroyArmorPieceEvent::Create(GlobalTargets::AllClients);
        event->ArmorOwnerNetworkID = claim.ArmorOwnerNetworkID;
        event->BodyPartName = claim.BodyPartName;
        event->BodyPartType = claim.BodyPartType;
        event->MeleeAttackerNetworkID = striker ? attacker : NetworkId();
        event->ImpactDirection = direction;
        event->Send();
        owner->ProcessDestroyArmorEvent(claim.BodyPartName, claim.BodyPartType.As<MechBodyPartType>(), direction);
    }
    // Whatever hit the sender's own robot was shot by someone else.
    if (attacker.IsNone() && owner->GetControllerConnectionServer() != claim.Source())
        endArrowOf(claim.Source(), *part);
    if (claim.SendFallingFromHammer && wasArmored)
        owner->SendFalling(direction * 2, 1, 1, 0.5f, nullptr);
    if (striker)
        bounceOffArmor(attacker, direction);
}

void MultiplayerDamageManager::OnEvent(ClientThinksEnemyDiedEvent& claim)
{
    Character* robot = TheSession().IsServer() && claim.Source() ? robotOf(claim.DeadRobotNetworkID) : nullptr;
    if (!robot || !robot->IsAttachedAndAlive())
        return;
    // Otherwise a client could win a level just by claiming that every enemy has died.
    const bool mayHaveKilled =
        robot->IsAIControlled() && CanCalculateDamage({.IsAttackerPlayer = true, .IsAttackerLocalController = true}) &&
        GameFlowManager::Instance()->IsFightGoingOn() && hasJustHit(*claim.Source(), claim.DeadRobotNetworkID);
    if (mayHaveKilled || robot->GetControllerConnectionServer() == claim.Source())
        robot->Kill(nullptr, DamageSourceType::None, -1);
}

// --- The server's events, on clients ---

void MultiplayerDamageManager::whenBuilt(NetworkId robot, std::function<void()> apply)
{
    if (Time().Now < _ignoresDamageUntil)
        return;
    const Character* owner = robotOf(robot);
    const bool isIncomplete =
        owner && owner->IsAlive() &&
        (!owner->IsInitialized() || MultiplayerMatchManager::Instance()->IsArmorWaitingFor(robot));
    if (isIncomplete || std::ranges::count(_untilBuilt, robot, [](const auto& waiting) { return waiting.first; }) > 0)
        _untilBuilt.emplace_back(robot, std::move(apply));
    else
        apply();
}

template <class E>
bool MultiplayerDamageManager::shouldProcessSeverDamageEventOnClient(const E& event,
                                                                     const Character* bodyPartOwner) const
{
    if (!bodyPartOwner || !bodyPartOwner->IsAlive())
        return false;
    // The attacker may have died or left their robot since, so only the claim shows who calculated the hit.
    return !isOwnClaim(event);
}

void MultiplayerDamageManager::RememberHammerBlow(HammerImpactClientEvent& claim,
                                                  const std::vector<int32_t>& voxelsBefore)
{
    constexpr double secondsKept = 10;
    while (!_hammerBlows.empty() && Time().Now > _hammerBlows.front().Time + secondsKept)
        _hammerBlows.pop_front();
    _hammerBlows.push_back(
        {Time().Now, claim, without(voxelsBefore, livingVoxelsOf(robotOf(claim.OwnerID), partOf(claim)))});
}

void MultiplayerDamageManager::takeOverHammerBlow(const BodyPartDamageEvent& event)
{
    Character* owner = robotOf(event.OwnerID);
    const auto token = event.VoxelPositionsToken.Get();
    if (!owner || !owner->IsAlive() || !token)
        return;
    MechBodyPart* part = owner->GetBodyPart(partOf(event));
    const auto mine =
        std::ranges::find_if(_hammerBlows, [&](const HammerBlow& each)
                             { return isOwnClaim(event) && each.Claim->ClientEventID == event.ClientEventID; });
    if (mine != _hammerBlows.end())
    {
        if (const std::vector<int32_t> onlyHere = without(mine->Lost, token->VoxelPositions); !onlyHere.empty())
            claimVoxels(*mine->Claim, onlyHere, part);
        _hammerBlows.erase(mine);
    }
    if (part && isOwnClaim(event))
        part->OnClaimAnswered(event.ClientEventID);
    if (part)
        part->Lose(token->VoxelPositions,
                   {event.AttackID, robotOf(event.DamageOriginID), event.DamageSourceType.As<DamageSourceType>()},
                   event.ImpactDirection);
}

void MultiplayerDamageManager::claimVoxels(const HammerImpactClientEvent& blow, const std::vector<int32_t>& voxels,
                                           MechBodyPart* part)
{
    auto claim = BodyPartDamageClientEvent::Create(GlobalTargets::OnlyServer);
    copyHit(*claim, blow);
    claim->ClientEventID = GetRandomClientEventID();
    claim->ImpactDirection = blow.ImpactDirection;
    claim->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(voxels);
    claim->IsCuttingDamage = true;
    claim->FireType = FireType::None;
    if (part)
        part->ExpectLoss(claim->ClientEventID, voxels);
    TrackClientDamageEventWaitingToBeProcessed(*claim);
    claim->Send();
}

void MultiplayerDamageManager::OnEvent(BodyPartDamageEvent& event)
{
    whenBuilt(event.OwnerID, [this, event = Hold(event)] { applyDamage(*event); });
}

void MultiplayerDamageManager::applyDamage(BodyPartDamageEvent& event)
{
    if (event.OriginatedOnClient && !event.IsCuttingDamage)
        return takeOverHammerBlow(event);
    Character* owner = robotOf(event.OwnerID);
    // Only the server sends this, and never as the answer to a claim, because a client could put anything into a claim.
    if (owner && !event.OriginatedOnClient && event.BodyPartName.Get().empty())
        return owner->OnLastWoundTold();
    if (isOwnClaim(event))
    {
        removePendingDamageEventWithID(event.ClientEventID);
        if (MechBodyPart* part = owner ? owner->GetBodyPart(partOf(event)) : nullptr)
            part->OnClaimAnswered(event.ClientEventID);
    }
    if (shouldProcessSeverDamageEventOnClient(event, owner))
        owner->ProcessDamageEvent(event);
}

void MultiplayerDamageManager::OnEvent(HammerImpactEvent& event)
{
    whenBuilt(event.OwnerID, [this, event = Hold(event)] { applyHammerImpact(*event); });
}

void MultiplayerDamageManager::applyHammerImpact(HammerImpactEvent& event)
{
    Character* owner = robotOf(event.OwnerID);
    if (isOwnClaim(event))
        removePendingHammerEventWithID(event.ClientEventID); // the resulting damage follows in another event
    if (shouldProcessSeverDamageEventOnClient(event, owner))
        owner->ProcessHammerImpactEvent(event);
}

// --- Armour ---

void MultiplayerDamageManager::DispatchMultiplayerDestroyArmorEvent(const BaseBodyPart& bodyPart,
                                                                    const Character* victim,
                                                                    const Vector3& impactDirection,
                                                                    const Character* meleeAttacker,
                                                                    bool sendFallingFromHammer)
{
    if (!victim)
        return;
    const auto describe = [&](auto& event)
    {
        event.ArmorOwnerNetworkID = victim->GetNetworkID();
        event.BodyPartName = bodyPart.GetBodyPartID().Name;
        event.BodyPartType = bodyPart.GetBodyPartID().Type;
        event.ImpactDirection = impactDirection;
        event.MeleeAttackerNetworkID = meleeAttacker ? meleeAttacker->GetNetworkID() : NetworkId();
    };
    if (TheSession().IsServer())
    {
        auto event = DestroyArmorPieceEvent::Create(GlobalTargets::AllClients);
        describe(*event);
        event->Send();
        return;
    }
    auto claim = DestroyArmorPieceClientEvent::Create(GlobalTargets::OnlyServer);
    describe(*claim);
    claim->SendFallingFromHammer = sendFallingFromHammer;
    claim->Send();
}

void MultiplayerDamageManager::bounceOffArmor(NetworkId attacker, const Vector3& impactDirection)
{
    Character* robot = robotOf(attacker);
    if (FirstPersonMover* wielder = robot ? robot->As<FirstPersonMover>() : nullptr; wielder && wielder->IsAlive())
        wielder->OnWeaponCollidedWithArmor(impactDirection);
}

void MultiplayerDamageManager::OnEvent(DestroyArmorPieceEvent& event)
{
    whenBuilt(event.ArmorOwnerNetworkID,
              [event = Hold(event)]
              {
                  if (Character* owner = robotOf(event->ArmorOwnerNetworkID))
                      owner->ProcessDestroyArmorEvent(event->BodyPartName, event->BodyPartType.As<MechBodyPartType>(),
                                                      event->ImpactDirection);
              });
    bounceOffArmor(event.MeleeAttackerNetworkID, event.ImpactDirection);
}

void MultiplayerDamageManager::OnEvent(AllArmorDestroyedFromEMPEvent& event)
{
    whenBuilt(event.ArmorOwnerNetworkID,
              [event = Hold(event)]
              {
                  if (Character* owner = robotOf(event->ArmorOwnerNetworkID))
                      owner->ProcessDestroyAllArmorFromEMPEvent(*event);
              });
    bounceOffArmor(event.MeleeAttackerNetworkID, event.ImpactDirection);
}

// --- Fire ---

void MultiplayerDamageManager::ScheduleVoxelsToSetOnFireEvent(NetworkId networkId, const MechBodyPartID& bodyPartID,
                                                              const std::vector<VoxelBeingDestroyed>& voxelsToSetOnFire)
{
    if (_fireDamageToSend.empty() || _fireDamageToSend.back().Robot != networkId ||
        _fireDamageToSend.back().Part != bodyPartID)
        _fireDamageToSend.push_back({networkId, bodyPartID, {}});
    std::deque<VoxelBeingDestroyed>& waiting = _fireDamageToSend.back().Voxels;
    waiting.insert(waiting.end(), voxelsToSetOnFire.begin(), voxelsToSetOnFire.end());
    if (_timeToSendNextFireEvent < 0)
        _timeToSendNextFireEvent = Time().Now + TimeBetweenFireEvents;
}

int MultiplayerDamageManager::PopulateUpToMaxVoxels(FireTable& thisTokenVoxels, int mostVoxels)
{
    int count = 0;
    while (!_fireDamageToSend.empty() && count < mostVoxels)
    {
        BurningPart& part = _fireDamageToSend.front();
        // The receiver processes the table in the order of its keys. Which voxels fall off depends on the ones that
        // hold them, so the order of burning must not change.
        if (!thisTokenVoxels.empty())
        {
            const auto& [robot, parts] = *thisTokenVoxels.rbegin();
            if (std::tie(part.Robot, part.Part) < std::tie(robot, parts.rbegin()->first))
                break;
        }
        std::vector<VoxelBeingDestroyed>& voxels = thisTokenVoxels[part.Robot][part.Part];
        for (; !part.Voxels.empty() && count < mostVoxels; part.Voxels.pop_front(), ++count)
            voxels.push_back(part.Voxels.front());
        if (part.Voxels.empty())
            _fireDamageToSend.pop_front();
    }
    return count;
}

int MultiplayerDamageManager::sendFireEvent(int mostVoxels)
{
    FireTable voxels;
    const int count = PopulateUpToMaxVoxels(voxels, mostVoxels);
    if (count == 0)
        return 0;
    auto event = FireSpreadEvent::Create(Reliability::ReliableOrdered);
    event->FireSpreadToken = std::make_shared<FireSpreadToken>(std::move(voxels));
    event->Send();
    return count;
}

void MultiplayerDamageManager::SendFireNow()
{
    while (sendFireEvent() > 0)
        ;
}

void MultiplayerDamageManager::OnEvent(FireSpreadEvent& event)
{
    const auto token = event.FireSpreadToken.Get();
    if (TheSession().IsServer() || !token)
        return;
    for (const auto& [id, parts] : token->FireSpreadDictionary)
        whenBuilt(id,
                  [token, id, &parts]
                  {
                      if (Character* robot = robotOf(id))
                          robot->ProcessFireSpreadEvent(parts);
                  });
}

// --- Players who join late ---

void MultiplayerDamageManager::TellOfEarlierDamage(Connection& player)
{
    SendFireNow();
    EarlierDamageEvent::Post(player); // without a robot: from now on, the client hears of everything
    for (const Ref<Character>& robot : CharacterTracker::Instance()->GetAllLivingCharacters())
    {
        if (!robot || !robot->IsAttachedAndAlive())
            continue;
        const auto post = [&](const MechBodyPartID& part, std::vector<int32_t> lost)
        {
            EarlierDamageEvent::Post(player, static_cast<int>(part.Type), part.Name, robot->GetNetworkID(),
                                     std::make_shared<VoxelPositionsToken>(std::move(lost)));
        };
        for (const MechBodyPart* part : robot->GetAllBodyParts())
            if (std::vector<int32_t> lost = part->GetLostVoxels(); !lost.empty())
                post(part->GetBodyPartID(), std::move(lost));
        for (const MechBodyPartID& missing : robot->GetMissingBodyParts())
            post(missing, {}); // all of it
    }
}

void MultiplayerDamageManager::ExpectEarlierDamage()
{
    constexpr double longest = 5;
    _ignoresDamageUntil = Time().Now + longest;
}

void MultiplayerDamageManager::OnEvent(EarlierDamageEvent& event)
{
    _ignoresDamageUntil = 0;
    whenBuilt(event.OwnerID,
              [event = Hold(event)]
              {
                  if (Character* owner = robotOf(event->OwnerID))
                      owner->ProcessEarlierDamageEvent(*event);
              });
}

// --- Deaths ---

void MultiplayerDamageManager::TellLastWound(const Character& deadRobot)
{
    while (!_fallen.empty() && Time().Now > _fallen.front().Time + secondsStruckOn)
        _fallen.pop_front();
    const NetworkId id = deadRobot.GetNetworkID();
    _deadRobots.push_back(id);
    if (const Connection* player = deadRobot.GetControllerConnectionServer())
        _fallen.push_back({Time().Now, player->Number(), id});
}

/// Events arrive in order. So an event without a part and voxels means that no more damage events will follow.
void MultiplayerDamageManager::tellLastWounds()
{
    if (_deadRobots.empty())
        return;
    SendFireNow();
    for (NetworkId robot : std::exchange(_deadRobots, {}))
    {
        auto event = BodyPartDamageEvent::Create(GlobalTargets::AllClients);
        event->OwnerID = robot;
        event->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>();
        event->Send();
    }
}

void MultiplayerDamageManager::TellServerEnemyDied(NetworkId deadRobotNetworkID)
{
    Start(waitThenTellServerEnemyDied(deadRobotNetworkID));
}

Routine MultiplayerDamageManager::waitThenTellServerEnemyDied(NetworkId deadRobotNetworkID)
{
    constexpr int attempts = 3;
    co_await Seconds(0.5);
    for (int i = 0; i < attempts; ++i)
        if (MultiplayerMatchManager::Instance()->IsServerConnectionAvailableForSendingClientEvents())
        {
            ClientThinksEnemyDiedEvent::Post(GlobalTargets::OnlyServer, deadRobotNetworkID);
            co_await Seconds(2);
        }
}

} // namespace tarnwick
