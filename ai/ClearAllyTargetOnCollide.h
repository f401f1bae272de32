#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class ExplodingElevator;

/// A volume behind the elevator that explodes. The player's team was sent there; once his ally has arrived, or any two
/// of them have, they are free to fight again.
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
