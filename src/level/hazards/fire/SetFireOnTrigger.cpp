#include "level/hazards/fire/SetFireOnTrigger.h"
#include "ai/PlayerAllyManager.h"
#include "combat/effects/FireManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
bool isOfPlayer(const Collider& collider)
{
    const Character* robot = collider.FindAbove<Character>();
    return robot && robot->IsPlayer() && !PlayerAllyManager::Instance()->IsStoryModeAlly(*robot);
}
} // namespace

void SetFireOnTrigger::Describe(TypeOf<SetFireOnTrigger>& type)
{
    type.Field("FireSpread", &SetFireOnTrigger::FireSpread);
    type.Field("DamageSourceType", &SetFireOnTrigger::DamageSourceType);
    type.Field("OnlyDamagePlayers", &SetFireOnTrigger::OnlyDamagePlayers).IncludeInLevelEditor();
    type.Field("StopAtEndOfLevel", &SetFireOnTrigger::StopAtEndOfLevel);
}

void SetFireOnTrigger::OnStarted()
{
    if (StopAtEndOfLevel)
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelDefeated,
                                                         Callback<>(*this, [this] { Self().Destroy(); }));
}

void SetFireOnTrigger::OnTriggerEnter(Collider& other)
{
    if (GameModeManager::IsInLevelEditor())
        return;
    const Object* holder = other.Self().Parent();
    if (ArrowProjectile* arrow = holder ? CacheManager::GetArrowProjectile(*holder) : nullptr)
        arrow->SetOnFire(&FireManager::Instance()->Keep(FireSpread));
    if (!OnlyDamagePlayers || isOfPlayer(other))
        beginContact(other, tarnwick::DamageSourceType::FireTrap);
}

void SetFireOnTrigger::ignite(const Vector3& point, MechBodyPart& bodyPart)
{
    if (!bodyPart.IsAnyVoxelWaitingtoBeDestroyed())
        bodyPart.TrySetOnFire(point, &FireManager::Instance()->Keep(FireSpread), DamageSourceType);
}

} // namespace tarnwick
