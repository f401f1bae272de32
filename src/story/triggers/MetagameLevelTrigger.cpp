#include "story/triggers/MetagameLevelTrigger.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/triggers/WhoEntered.h"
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
    if (!GameModeManager::Is(GameMode::Story))
        return;
    const FirstPersonMover* robot = HumanoidOf(other);
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    if (robot && robot->IsPlayerTeam && !story.CurrentProgressHasReached(TargetProgress))
        story.SetProgress(TargetProgress);
}

} // namespace tarnwick
