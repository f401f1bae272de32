#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class ExplodingElevator;

/// A volume behind the exploding elevator. The player's team has been sent there. Once the player's ally or any two
/// robots of the team have arrived, they are free to fight again.
class ClearAllyTargetOnCollide : public Component
{
public:
    Ref<tarnwick::ExplodingElevator> ExplodingElevator;

    static void Describe(TypeOf<ClearAllyTargetOnCollide>& type);
    void OnTriggerEnter(Collider& other) override;

private:
    std::vector<Ref<Character>> _playerCharactersWhoHaveTouchedUs;
};

} // namespace tarnwick
