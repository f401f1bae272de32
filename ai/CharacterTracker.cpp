/*
 * Keeps one list of the living and one of the dead, and answers questions by walking them. A robot
 * enters through TrackLivingCharacter, changes lists in OnCharacterDied and leaves both in
 * StopTrackingCharacter, which sends no event. The other two send theirs after the lists have
 * changed, so a listener that asks back sees the new state. Entries can be null, so the searches
 * test each one before they use it.
 */
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
void dispatch(std::string_view name, Character& character)
{
    // Without an event manager the news is dropped, but the lists have changed all the same.
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->Dispatch<Character*>(name, &character);
}
} // namespace

Character* CharacterTracker::GetCharacterWithNetworkID(NetworkId id) const
{
    // The order of the two lists decides: a dead robot is found only if no living one has the id.
    for (const auto* list : {&_livingCharacters, &_deadCharacters})
        for (const Ref<Character>& character : *list)
            if (character && character->HasNetworkID(id))
                return character.Get();
    return nullptr;
}

Character* CharacterTracker::GetClosestLivingCharacterWithCollisionRadius(const Character& askingCharacter) const
{
    const Vector3 here = askingCharacter.Position();
    Character* closest = nullptr;
    float least = std::numeric_limits<float>::infinity();
    for (Character* character : _livingCharacters)
    {
        if (!character || character == &askingCharacter || character->CollisionRadius <= 0)
            continue;
        // Squares sort like the distances themselves, 3 and 4 units as 9 and 16, so no root is
        // needed. The strict comparison keeps the earlier of two that are equally near.
        const float distance = SquaredDistance(character->Position(), here);
        if (distance < least)
            closest = character, least = distance;
    }
    return closest;
}

FirstPersonMover* CharacterTracker::GetPlayerRobot() const { return dynamic_cast<FirstPersonMover*>(_player.Get()); }
void CharacterTracker::SetPlayer(Character* player) { _player = player; }

bool CharacterTracker::IsAnyPlayerAlive() const
{
    return std::ranges::any_of(_livingCharacters,
                               [](const Ref<Character>& character) {
                                   return character && character->IsAlivePlayer() && character->As<FirstPersonMover>();
                               });
}

float CharacterTracker::GetDistanceToPlayer(const Vector3& position) const
{
    return _player ? Distance(_player->Position(), position) : -1;
}

void CharacterTracker::TrackLivingCharacter(Character& character)
{
    const Ref<Character> tracked(character);
    if (std::ranges::find(_livingCharacters, tracked) == _livingCharacters.end())
    {
        _livingCharacters.push_back(tracked);
        dispatch(GlobalEvents::CharacterAdded, character);
    }
}

void CharacterTracker::OnCharacterDied(Character& character)
{
    const Ref<Character> dead(character);
    // The count of erased entries tells whether it was living. A second report of the same death
    // erases nothing, and so sends no second event.
    const bool wasLiving = std::erase(_livingCharacters, dead) > 0;
    _deadCharacters.push_back(dead);
    if (wasLiving)
        dispatch(GlobalEvents::CharacterKilled, character);
}

void CharacterTracker::StopTrackingCharacter(Character& character)
{
    const Ref<Character> gone(character);
    std::erase(_livingCharacters, gone);
    std::erase(_deadCharacters, gone);
}

std::vector<Character*> CharacterTracker::GetAllPlayersAndAllies() const
{
    std::vector<Character*> found;
    for (Character* one : _livingCharacters)
        if (one && one->IsPlayerTeam && !one->IsNeutral)
            found.push_back(one);
    return found;
}

} // namespace tarnwick
