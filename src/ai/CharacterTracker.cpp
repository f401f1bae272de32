#include "ai/CharacterTracker.h"
#include "ai/AIController.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "online/MultiplayerLoginManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"

namespace tarnwick
{

namespace
{
using CharacterList = std::vector<Ref<Character>>;

/// Players at this height or lower have left the arena.
constexpr float belowTheArenaFloor = -20;
/// How long after its death a client can still look up a robot by its id.
constexpr float secondsFoundById = 7;
/// The measure for robots that are excluded.
constexpr float noCandidate = std::numeric_limits<float>::infinity();

bool isEnemy(const Character& character) { return !character.IsPlayerTeam && !character.IsNeutral; }
bool isActiveEnemy(const Character& character) { return isEnemy(character) && character.Self().IsActive(); }
bool isDrivenByAPerson(const Character& character) { return character.IsAliveAndNotAIControlled(); }
bool isAlivePlayer(const Character& character) { return character.IsAlivePlayer(); }
/// A mount's own rider would always be its closest ally.
bool isRiderOf(const Character& mount, const Character& character)
{
    const auto* robot = dynamic_cast<const FirstPersonMover*>(&mount);
    return robot && robot->GetCharacterRidingUs() == &character;
}
float degreesApart(float a, float b) { return std::abs(DeltaAngle(a, b)); }

// These consider only robots of class T.

template <class T>
T* seenAs(const Ref<Character>& character)
{
    if constexpr (std::is_same_v<T, Character>)
        return character;
    else
        return character ? character->As<T>() : nullptr;
}

template <class T = Character, class Fits>
T* firstWho(const CharacterList& list, Fits fits)
{
    for (const Ref<Character>& one : list)
        if (T* character = seenAs<T>(one); character && fits(*character))
            return character;
    return nullptr;
}

template <class T = Character, class Fits>
std::vector<T*> allWho(const CharacterList& list, Fits fits)
{
    std::vector<T*> all;
    for (const Ref<Character>& one : list)
        if (T* character = seenAs<T>(one); character && fits(*character))
            all.push_back(character);
    return all;
}

template <class Fits>
int howMany(const CharacterList& list, Fits fits)
{
    return static_cast<int>(std::ranges::count_if(list, [&](const Ref<Character>& one) { return one && fits(*one); }));
}

template <class T = Character, class Measure>
T* leastBy(const CharacterList& list, Measure measure)
{
    T* best = nullptr;
    float least = noCandidate;
    for (const Ref<Character>& one : list)
        if (T* character = seenAs<T>(one))
            if (const float value = measure(*character); value < least)
                best = character, least = value;
    return best;
}

template <class T = Character, class Fits>
T* nearestWho(const CharacterList& list, const Vector3& point, Fits fits)
{
    return leastBy<T>(list, [&](T& one) { return fits(one) ? SquaredDistance(one.Position(), point) : noCandidate; });
}

/// True if `one` follows the leader, directly or through others.
bool follows(const Character& one, const Character& leader, size_t mostSteps)
{
    const Character* next = &one;
    while (next && mostSteps-- > 0)
    {
        const AIController* ai = next->Find<AIController>();
        next = ai ? ai->GetTargetAllyCharacter() : nullptr;
        if (next == &leader)
            return true;
    }
    return false;
}

bool mayBeAimedAtBy(const Character& asker, const Character& other)
{
    return !other.IsOnSameTeam(asker) && other.Self().IsActiveSelf() && !other.IsNeutral;
}
} // namespace

// --- Called by robots ---

void CharacterTracker::TrackLivingCharacter(Character& character)
{
    const Ref<Character> tracked(character);
    // A robot can die before it has started. If it were tracked then, the level would never be won.
    if (!character.IsAlive() || std::ranges::find(_livingCharacters, tracked) != _livingCharacters.end())
        return;
    _livingCharacters.push_back(tracked);
    if (character.Find<RidableCharacter>())
        _ridableCharacters.push_back(tracked);
    if (isEnemy(character))
        ++_enemiesSpawned;
    DispatchEvent(GlobalEvents::CharacterAdded, &character);
}

void CharacterTracker::OnCharacterDied(Character& character)
{
    const Ref<Character> dead(character);
    const bool wasLiving = std::erase(_livingCharacters, dead) > 0;
    std::erase(_ridableCharacters, dead);
    _deadCharacters.push_back(dead);
    if (wasLiving)
        DispatchEvent(GlobalEvents::CharacterKilled, &character);
}

void CharacterTracker::StopTrackingCharacter(Character& character)
{
    const Ref<Character> gone(character);
    for (CharacterList* list : {&_livingCharacters, &_deadCharacters, &_ridableCharacters})
        std::erase(*list, gone);
}

void CharacterTracker::RememberDeadCharacter(Character& character, NetworkId id)
{
    std::erase_if(_lateCharacters,
                  [](const auto& one) { return !one.second || !one.second->HasBeenDeadLessThan(secondsFoundById); });
    _lateCharacters.emplace_back(id, character);
}

// --- All robots ---

std::vector<Character*> CharacterTracker::GetAllLivingCharactersOfType(EnemyType characterType) const
{
    return allWho(_livingCharacters, [&](Character& one) { return one.CharacterType == characterType; });
}

Character* CharacterTracker::GetCharacterWithNetworkID(NetworkId ownerID) const
{
    const auto hasIt = [&](Character& one) { return one.HasNetworkID(ownerID); };
    if (Character* living = firstWho(_livingCharacters, hasIt))
        return living;
    if (Character* dead = firstWho(_deadCharacters, hasIt))
        return dead;
    const auto late = std::ranges::find(_lateCharacters, ownerID, &std::pair<NetworkId, Ref<Character>>::first);
    Character* gone = late == _lateCharacters.end() ? nullptr : late->second.Get();
    return gone && gone->HasBeenDeadLessThan(secondsFoundById) ? gone : nullptr;
}

// --- The player of this peer ---

void CharacterTracker::SetPlayer(Character* player)
{
    _player = player;
    _playerFirstPersonMover = seenAs<FirstPersonMover>(_player);
}

Object* CharacterTracker::GetPlayerTransform() const
{
    return _playerFirstPersonMover ? &_playerFirstPersonMover->Self() : nullptr;
}

float CharacterTracker::GetDistanceToPlayer(const Vector3& position) const
{
    return _player ? Distance(_player->Position(), position) : -1;
}

// --- Players and their team ---

std::vector<FirstPersonMover*> CharacterTracker::GetAllPlayers() const
{
    return allWho<FirstPersonMover>(_livingCharacters, isAlivePlayer);
}

bool CharacterTracker::IsAnyPlayerAlive() const { return firstWho<FirstPersonMover>(_livingCharacters, isAlivePlayer); }

bool CharacterTracker::AreAllPlayersBelowTheArenaFloor() const
{
    return !firstWho<FirstPersonMover>(_livingCharacters, [](Character& one)
                                       { return one.IsAlivePlayer() && one.Position().Y > belowTheArenaFloor; });
}

bool CharacterTracker::IsInRoomsBelowArena(const Character& robot)
{
    return robot.Position().Y <= belowTheArenaFloor && !GameModeManager::IsCurrentLevelHidingTheArena() &&
           !GameModeManager::IsNonCoopMultiplayer();
}

std::vector<Character*> CharacterTracker::GetAllPlayersAndAllies() const
{
    return allWho(_livingCharacters, [](Character& one) { return one.IsPlayerTeam && !one.IsNeutral; });
}

Character* CharacterTracker::GetPlayerAlly() const
{
    return firstWho(_livingCharacters,
                    [&](Character& one) { return one.IsPlayerTeam && !one.IsClone() && _player != &one; });
}

int CharacterTracker::GetNumNonPlayerAlliesAlive() const
{
    return howMany(_livingCharacters,
                   [](Character& one) { return one.IsPlayerTeam && !one.IsNeutral && !one.IsPlayer(); });
}

FirstPersonMover* CharacterTracker::GetClosestPlayerAllyRobot(const Vector3& targetPosition) const
{
    return nearestWho<FirstPersonMover>(_livingCharacters, targetPosition,
                                        [&](Character& one)
                                        {
                                            return one.IsAlive() && one.IsPlayerTeam && _player != &one &&
                                                   !IsInRoomsBelowArena(one); // spare bodies
                                        });
}

// --- Robots controlled by people ---

int CharacterTracker::GetNumPlayerCharactersAlive() const { return howMany(_livingCharacters, isDrivenByAPerson); }

FirstPersonMover* CharacterTracker::GetFirstLivingPlayerCharacter() const
{
    return seenAs<FirstPersonMover>(firstWho(_livingCharacters, isDrivenByAPerson));
}

Character* CharacterTracker::GetLivingCharacterClosestToPoint(const Vector3& position) const
{
    return nearestWho(_livingCharacters, position, isDrivenByAPerson);
}

Character* CharacterTracker::GetNearestAliveMultiplayerPlayer(const Object& startingTransform) const
{
    return nearestWho(_livingCharacters, startingTransform.Position(),
                      [](Character& one) { return !one.GetPlayFabID().empty(); });
}

Character* CharacterTracker::TryGetLivingCharacterWithPlayFabID(const std::string& playFabID) const
{
    if (playFabID.empty())
        return nullptr;
    return firstWho(_livingCharacters, [&](Character& one) { return one.GetPlayFabID() == playFabID; });
}

bool CharacterTracker::IsLocalMultiplayerCharacterAlive() const
{
    const Character* own = TryGetLivingCharacterWithPlayFabID(MultiplayerLoginManager::Instance()->GetLocalPlayFabID());
    return own && own->IsAlive();
}

bool CharacterTracker::IsLocalMyltiplayerCharacterInControlOfPlayer() const
{
    const FirstPersonMover* own = seenAs<FirstPersonMover>(
        TryGetLivingCharacterWithPlayFabID(MultiplayerLoginManager::Instance()->GetLocalPlayFabID()));
    return own && own->IsAlive() && !own->IsGrabbedByGarbageBot() && !own->IsBeingConstructed();
}

// --- Enemies ---

std::vector<Character*> CharacterTracker::GetEnemyCharacters() const { return allWho(_livingCharacters, isEnemy); }

int CharacterTracker::GetNumEnemyCharactersAlive() const { return howMany(_livingCharacters, isEnemy); }

bool CharacterTracker::HasLivingEnemies() const
{
    return firstWho(_livingCharacters,
                    [](Character& one) { return isEnemy(one) && !one.ShouldIgnoreForVictoryCount(); });
}

bool CharacterTracker::HasLivingEnabledEnemies() const
{
    return firstWho(_livingCharacters,
                    [](Character& one) { return isActiveEnemy(one) && !one.ShouldIgnoreForVictoryCount(); });
}

bool CharacterTracker::HasLivingEnabledAIAwareEnemies() const
{
    return firstWho(_livingCharacters, [](Character& one) { return isActiveEnemy(one) && one.IsAIEnabled(); });
}

bool CharacterTracker::OnlyEnemiesOfTypeRemains(EnemyType enemyType) const
{
    return firstWho(_livingCharacters, isEnemy) &&
           !firstWho(_livingCharacters, [&](Character& one) { return isEnemy(one) && one.CharacterType != enemyType; });
}

Character* CharacterTracker::GetClosestLivingEnemyCharacter(const Vector3& targetPosition) const
{
    return nearestWho(_livingCharacters, targetPosition, isActiveEnemy);
}

FirstPersonMover* CharacterTracker::GetClosestLivingEnemyMindTransferTarget(const Vector3& targetPosition) const
{
    return nearestWho<FirstPersonMover>(_livingCharacters, targetPosition,
                                        [](Character& one)
                                        { return isActiveEnemy(one) && one.IsValidMindTransferTarget(); });
}

// --- Relative to one robot ---

int CharacterTracker::GetAlliedCharacterCount(const Character& askingCharacter, EnemyType enemyType) const
{
    return howMany(_livingCharacters,
                   [&](Character& one)
                   {
                       return &one != &askingCharacter && one.IsOnSameTeamAndNeutrality(askingCharacter) &&
                              one.CharacterType == enemyType;
                   });
}

Character* CharacterTracker::GetClosestLivingAllyTo(const Character& askingCharacter, EnemyType filterByType,
                                                    EnemyType excludeType, bool excludeFollowers) const
{
    return nearestWho(_livingCharacters, askingCharacter.Position(),
                      [&](Character& one)
                      {
                          return &one != &askingCharacter && one.Self().IsActive() &&
                                 !isRiderOf(askingCharacter, one) && one.IsOnSameTeamAndNeutrality(askingCharacter) &&
                                 (filterByType == EnemyType::None || one.CharacterType == filterByType) &&
                                 (excludeType == EnemyType::None || one.CharacterType != excludeType) &&
                                 !(excludeFollowers && follows(one, askingCharacter, _livingCharacters.size()));
                      });
}

Character* CharacterTracker::GetClosestLivingActiveOpponentOf(const Character& askingCharacter,
                                                              bool excludePlayer) const
{
    return nearestWho(_livingCharacters, askingCharacter.Position(),
                      [&](Character& one)
                      {
                          if (one.IsNeutral || one.IsOnSameTeamAndNeutrality(askingCharacter) ||
                              !one.Self().IsActive() || (excludePlayer && _player == &one))
                              return false;
                          const AIController* ai = one.Find<AIController>();
                          return !ai || (!ai->IgnoredByOpposingTeam && (ai->IsEnabled() || one.IsAlivePlayer()));
                      });
}

Character* CharacterTracker::GetClosestLivingCharacterWithCollisionRadius(const Character& askingCharacter) const
{
    return nearestWho(_livingCharacters, askingCharacter.Position(),
                      [&](Character& one)
                      { return &one != &askingCharacter && one.CollisionRadius > 0 && one.Self().IsActive(); });
}

FirstPersonMover* CharacterTracker::GetClosestRidableCharacterThatCanBeMounted(const FirstPersonMover& rider) const
{
    return nearestWho<FirstPersonMover>(_ridableCharacters, rider.Position(),
                                        [&](Character& one)
                                        { return one.Find<RidableCharacter>()->CanBeMountedBy(rider); });
}

Character* CharacterTracker::GetEnemyAtClosestAngleYInDirection(const Character& askingCharacter,
                                                                const Object& targetTransform, float maxAngle) const
{
    const float facing = targetTransform.Euler().Y;
    return leastBy(_livingCharacters,
                   [&](Character& one)
                   {
                       const float yaw = degreesApart(YawOf(one.Position() - targetTransform.Position()), facing);
                       return mayBeAimedAtBy(askingCharacter, one) && yaw < maxAngle ? yaw : noCandidate;
                   });
}

Character* CharacterTracker::GetEnemyAtClosestAngleInDirection(const Character& askingCharacter,
                                                               const Object& targetTransform, float maxAngle) const
{
    const Vector3 facing = targetTransform.Euler();
    return leastBy(_livingCharacters,
                   [&](Character& one)
                   {
                       const Vector3 way = one.Position() - targetTransform.Position();
                       const float yaw = degreesApart(YawOf(way), facing.Y),
                                   pitch = degreesApart(PitchOf(way), facing.X);
                       return mayBeAimedAtBy(askingCharacter, one) && yaw < maxAngle && pitch < maxAngle ? yaw + pitch
                                                                                                         : noCandidate;
                   });
}

FirstPersonMover* CharacterTracker::GetLivingUprightEnemyInDirection(const FirstPersonMover& originCharacter,
                                                                     const FirstPersonMover* ignoreCharacter2,
                                                                     const Vector3& directionOfOriginForce,
                                                                     float maxDistance,
                                                                     float maxAngleFromOriginDirection) const
{
    return leastBy<FirstPersonMover>(_livingCharacters,
                                     [&](FirstPersonMover& one)
                                     {
                                         const Vector3 way = one.Position() - originCharacter.Position();
                                         if (one.IsOnSameTeamAndNeutrality(originCharacter) || !one.Self().IsActive() ||
                                             &one == ignoreCharacter2 || one.HasFallenDown() ||
                                             way.Length() > maxDistance)
                                             return noCandidate;
                                         const float angle = degreesApart(YawOf(directionOfOriginForce), YawOf(way));
                                         return angle < maxAngleFromOriginDirection ? angle : noCandidate;
                                     });
}

// --- Around a point ---

std::vector<FirstPersonMover*> CharacterTracker::GetLivingUprightNonRiderCharactersAround(const Vector3& position,
                                                                                          float range) const
{
    return allWho<FirstPersonMover>(_livingCharacters,
                                    [&](FirstPersonMover& one)
                                    {
                                        return one.Self().IsActive() && !one.HasFallenDown() &&
                                               !one.IsRidingOtherCharacter() &&
                                               Distance(one.Position(), position) <= range;
                                    });
}

std::vector<Character*> CharacterTracker::GetAllLivingCharactersInRange(const Vector3& targetPosition,
                                                                        float range) const
{
    return allWho(_livingCharacters, [&](Character& one)
                  { return one.Self().IsActive() && Distance(one.Position(), targetPosition) < range; });
}

// --- Removal. Objects that the server destroys disappear on every peer. ---

void CharacterTracker::DestroyAllLivingCharacters()
{
    for (const Ref<Character>& character : CharacterList(_livingCharacters))
        if (character)
            character->Self().Destroy();
}

void CharacterTracker::DestroyExistingPlayer()
{
    if (_player)
        _player->DestroyIfAlive();
}

void CharacterTracker::DestroyExistingPlayerAlly()
{
    if (Character* ally = GetPlayerAlly())
        ally->DestroyIfAlive();
}

} // namespace tarnwick
