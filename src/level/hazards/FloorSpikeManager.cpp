#include "level/hazards/FloorSpikeManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/BladeCutArea.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/TimeManager.h"
#include "core/util/PhysicsManager.h"
#include "level/hazards/FloorSpike.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void FloorSpikeManager::Describe(TypeOf<FloorSpikeManager>& type)
{
    type.Field("MaxSpikesPerWave", &FloorSpikeManager::MaxSpikesPerWave);
    type.Field("WaitBetweenSpikes", &FloorSpikeManager::WaitBetweenSpikes);
    type.Field("DistanceBetweenSpikes", &FloorSpikeManager::DistanceBetweenSpikes);
    type.Field("WaveHorizontalOffset", &FloorSpikeManager::WaveHorizontalOffset);
    type.Field("FloorSpikePool", &FloorSpikeManager::FloorSpikePool);
}

void FloorSpikeManager::CreateFloorSpikeAt(const Vector3& position, const Vector3& forwardDirection, Character* striker)
{
    Object& spike = *FloorSpikePool.InstantiateNewObject();
    spike.SetPosition(position);
    spike.SetForward(forwardDirection);
    spike.Find<BladeCutArea>()->SetDamageOrigin(striker);
    auto& blade = *spike.Find<FloorSpike>();
    blade.SetLocalStartPositionY(spike.LocalPosition().Y);
    blade.StabUpWithStartTime(TimeManager::GetTavrinServerTime());
}

void FloorSpikeManager::CreateSpikeWave(const Vector3& startPosition, const Vector3& direction,
                                        const Vector3& rightDirecton, Character& striker)
{
    Start(runWave(startPosition, direction, rightDirecton, Ref<Character>(striker)));
}

Routine FloorSpikeManager::runWave(Vector3 position, Vector3 direction, Vector3 rightDirecton, Ref<Character> striker)
{
    constexpr float wallHeight = 3, groundReach = 10;
    constexpr double restAtWall = 0.2;
    AttackManager& attacks = *AttackManager::Instance();
    const Ref<Object> travel = attacks.CreateEnergySpikeTravelVFX(position);
    if (travel)
        AudioManager::Instance()->PlayOn("HammerSpikeSlamImpact", *travel, 2);
    for (int i = 0; i < MaxSpikesPerWave && striker; ++i) // without its striker, it would belong to the level
    {
        position += direction * DistanceBetweenSpikes.GetRandomValue();
        if (travel)
            travel->SetPosition(position + Vector3(0, 2, 0) - direction * 2);
        if (PhysicsManager::FindWallOrFloor(
                Cast::Along(position + Vector3(0, wallHeight, 0), direction, DistanceBetweenSpikes.Max)))
        {
            co_await Seconds(restAtWall);
            break;
        }
        const Vector3 aside = rightDirecton * WaveHorizontalOffset.GetRandomValue();
        const Vector3 above = position + Vector3(0, groundReach, 0) + aside;
        if (const Hit ground = PhysicsManager::FindWallOrFloor(Cast::Along(above, -Vector3::Up(), 2 * groundReach)))
        {
            CreateFloorSpikeAt(ground.Point, direction, striker);
            position.Y = ground.Point.Y;
        }
        co_await Seconds(WaitBetweenSpikes);
    }
    if (travel)
        AttackManager::Instance()->EnergySpikeTravelVFXPool.DestroyObject(*travel);
}

} // namespace tarnwick
