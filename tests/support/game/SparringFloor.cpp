#include "tests/support/game/SparringFloor.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "engine/physics/BoxCollider.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/yard/YardTypes.h"

namespace tarnwick
{

SparringFloor::SparringFloor(EngineOptions options) : TestApp(options)
{
    AddGameAndYard(*this);
    World.LoadScene("Sparring");
    const auto isReady = [&]
    {
        const CharacterTracker* everybody = CharacterTracker::Instance();
        Player = everybody ? everybody->GetPlayerRobot() : nullptr;
        return Player && Player->IsInitialized();
    };
    if (!RunUntil(isReady))
        throw std::runtime_error("The player does not appear on the floor. " + (Errors.empty() ? "" : Errors[0]));
}

FirstPersonMover& SparringFloor::Spawn(EnemyType type, const Vector3& position)
{
    return *Found<Object>(EnemyFactory::Instance()->SpawnEnemy(type, position, {}))->Find<FirstPersonMover>();
}

Object& SparringFloor::Block(const Vector3& centre, const Vector3& size)
{
    Object& block = World.Create("Block");
    block.Tag = "Environment";
    block.SetLayer(Layers.Of("Environment"));
    block.SetPosition(centre);
    block.SetLocalScale(size);
    block.Add<BoxCollider>();
    return block;
}

} // namespace tarnwick
