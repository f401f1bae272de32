#include "level/hazards/ConveyorBelt.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/world/RefValue.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "presentation/effects/ScrollMaterial.h"
#include "robot/character/Character.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

// --- Loose pieces on the belt ---

void ConveyorMoveArea::Describe(TypeOf<ConveyorMoveArea>& type)
{
    type.Field("MoveSpeed", &ConveyorMoveArea::MoveSpeed);
}

GarbageTarget* ConveyorMoveArea::GetObjectFromCollider(Collider& otherCollider)
{
    return GarbageTarget::Of(otherCollider);
}

void ConveyorMoveArea::ActionOnEachObject(GarbageTarget& garbageTarget)
{
    const Character* robot = garbageTarget.Find<Character>();
    if (!robot || !robot->IsAlive()) // living robots move themselves
        garbageTarget.MoveWithBelt(GetCurrentMoveSpeed() * Time().Step);
}

void ConveyorMoveArea::OnPhysicsStep()
{
    if (!GameModeManager::IsInLevelEditor())
        ActionOnEachFixedUpdate();
}

// --- The belt ---

void ConveyorBelt::Describe(TypeOf<ConveyorBelt>& type)
{
    type.Field("DefaultSpeedMultiplier", &ConveyorBelt::DefaultSpeedMultiplier)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 30});
    type.Field("MoveArea", &ConveyorBelt::MoveArea);
    type.Field("ScrollMaterials", &ConveyorBelt::ScrollMaterials);
    type.Field("ReverseDirectionWhileCombatNotActive", &ConveyorBelt::ReverseDirectionWhileCombatNotActive);
    type.Field("StopWhenWonLevel", &ConveyorBelt::StopWhenWonLevel);
}

void ConveyorBelt::SetSpeedMultiplier(float speedMultiplier)
{
    MoveArea->SetSpeedMultiplier(speedMultiplier);
    for (const Ref<ScrollMaterial>& material : ScrollMaterials)
        material->SetSpeedMultiplier(speedMultiplier);
}

void ConveyorBelt::SetInitialSpeedMultiplier()
{
    if (DefaultSpeedMultiplier > 0)
        SetSpeedMultiplier(DefaultSpeedMultiplier);
}

void ConveyorBelt::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorLevelChanged, this,
                                                     &ConveyorBelt::SetInitialSpeedMultiplier);
    SetInitialSpeedMultiplier();
}

void ConveyorBelt::OnFrame()
{
    if (!ReverseDirectionWhileCombatNotActive && !StopWhenWonLevel)
        return;
    const GameFlowManager& flow = *GameFlowManager::Instance();
    float speed = DefaultSpeedMultiplier > 0 ? DefaultSpeedMultiplier : 1;
    if (ReverseDirectionWhileCombatNotActive && !flow.HasRoundStarted())
        speed = -speed;
    if (StopWhenWonLevel && flow.HasWonRound())
    {
        MoveArea->Self().SetActive(false);
        speed = 0;
    }
    SetSpeedMultiplier(speed);
}

} // namespace tarnwick
