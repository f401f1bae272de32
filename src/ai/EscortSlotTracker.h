#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

/// The robots that escort the robot on this object, in the order of their places around it. Dead ones are removed.
class EscortSlotTracker : public Component
{
public:
    static constexpr int MAX_ESCORT_SLOTS = 4;

    /// Adds the escort even if no slot is free.
    void AddEscortingCharacter(Character& ship)
    {
        if (GetEscortingCharacterIndex(ship) < 0)
            _escortingCharacter.emplace_back(ship);
    }
    /// -1 if the robot is not an escort.
    int GetEscortingCharacterIndex(const Character& ship) const
    {
        const auto found = std::find(_escortingCharacter.begin(), _escortingCharacter.end(), &ship);
        return found == _escortingCharacter.end() ? -1 : static_cast<int>(found - _escortingCharacter.begin());
    }
    int GetNumEscortCharacters() const { return static_cast<int>(_escortingCharacter.size()); }
    bool HasFreeEscortSlot() const { return GetNumEscortCharacters() < MAX_ESCORT_SLOTS; }

    void OnCreated() override
    {
        if (GlobalEventManager* events = GlobalEventManager::Instance())
            events->AddEventListener(GlobalEvents::CharacterKilled, this, &EscortSlotTracker::onCharacterKilled);
    }

private:
    void onCharacterKilled(Character* character) { std::erase(_escortingCharacter, character); }

    std::vector<Ref<Character>> _escortingCharacter;
};

} // namespace tarnwick
