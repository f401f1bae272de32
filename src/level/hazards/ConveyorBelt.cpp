#include "level/hazards/ConveyorBelt.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/world/RefValue.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/effects/ScrollMaterial.h"
#include "robot/character/Character.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

namespace
{
GarbageTarget* garbageOnBelt(const Collider& collider)
{
    const RigidBody* body = collider.Body();
    if (!body || IsPassedOver(collider))
        return nullptr;
    return body->Find<GarbageTarget>(); // not cached, because a robot gets the component when it dies
}
} // namespace

// --- Loose pieces on the belt ---

void ConveyorMoveArea::Describe(TypeOf<ConveyorMoveArea>& type)
{
    type.Field("MoveSpeed", &ConveyorMoveArea::MoveSpeed);
}

void ConveyorMoveArea::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::GarbageDestroyedOrDeactivated, this,
                                                     &ConveyorMoveArea::forget);
}

void ConveyorMoveArea::forget(GarbageTarget* garbage) { std::erase(_listOfTargetsInsideTrigger, garbage); }

void ConveyorMoveArea::OnTriggerEnter(Collider& other)
{
    GarbageTarget* garbage = GameModeManager::IsInLevelEditor() ? nullptr : garbageOnBelt(other);
    if (!garbage || std::ranges::count(_listOfTargetsInsideTrigger, garbage, &Ref<GarbageTarget>::Get) > 0)
        return;
    const Character* robot = garbage->Find<Character>();
    if (!robot || !robot->IsAlive()) // living robots move themselves
        _listOfTargetsInsideTrigger.emplace_back(*garbage);
}

void ConveyorMoveArea::OnTriggerExit(Collider& other)
{
    if (GarbageTarget* garbage = GameModeManager::IsInLevelEditor() ? nullptr : garbageOnBelt(other))
        forget(garbage);
}

void ConveyorMoveArea::OnPhysicsStep()
{
    std::erase_if(_listOfTargetsInsideTrigger,
                  [](const GarbageTarget* garbage) { return !garbage || garbage->State == GarbageState::BeingSorted; });
    const Vector3 way = GetCurrentMoveSpeed() * Time().Step;
    for (const Ref<GarbageTarget>& garbage : _listOfTargetsInsideTrigger)
        garbage->Self().SetPosition(garbage->Position() + way);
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
