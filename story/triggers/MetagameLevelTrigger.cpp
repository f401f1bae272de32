#include "story/triggers/MetagameLevelTrigger.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void MetagameLevelTrigger::Describe(TypeOf<MetagameLevelTrigger>& type)
{
    type.Field("TargetProgress", &MetagameLevelTrigger::TargetProgress);
}

void MetagameLevelTrigger::OnCreated() { Self().SetLayer(App::Current().Layers.Of("IgnoreDuringTwitchSpawnRaycast")); }

void MetagameLevelTrigger::OnStarted()
{
    if (MeshRenderer* zone = Find<MeshRenderer>(); zone && !GameModeManager::IsInLevelEditor())
        zone->SetEnabled(false);
}

void MetagameLevelTrigger::OnTriggerEnter(Collider& other)
{
    if (!GameModeManager::Is(GameMode::Story) || CacheManager::GetIgnoreAsPlayerTrigger(other.Self()))
        return;
    const FirstPersonMover* robot = CacheManager::GetFirstPersonMover(other.Self());
    if (!robot && other.Body())
        robot = CacheManager::GetFirstPersonMover(other.Body()->Self());
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    if (robot && robot->IsPlayerTeam && !story.CurrentProgressHasReached(TargetProgress))
        story.SetProgress(TargetProgress);
}

} // namespace tarnwick
