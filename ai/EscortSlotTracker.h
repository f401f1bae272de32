#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

/// Who escorts the robot on its object, in the order of their places around it. The dead make room.
class EscortSlotTracker : public Component
{
public:
    static constexpr int MAX_ESCORT_SLOTS = 4;

    /// Also when no slot is free.
    void AddEscortingCharacter(Character& ship)
    {
        if (GetEscortingCharacterIndex(ship) < 0)
            _escortingCharacter.emplace_back(ship);
    }
    /// -1 for others.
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
