#include "story/garbage/GarbageTarget.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageRobot.h"

namespace tarnwick
{

namespace
{
bool staysInGame(const Character& robot)
{
    const auto* humanoid = dynamic_cast<const FirstPersonMover*>(&robot);
    return (humanoid && humanoid->IsLastCharacterWeRodeStillAlive()) ||
           !GameModeManager::ShouldDestroyFirstPersonmoverGarbageThatIsDetached() || !robot.IsDetached();
}
} // namespace

GarbageTarget* GarbageTarget::Of(const Collider& collider)
{
    const RigidBody* body = collider.Body();
    return body ? body->Find<GarbageTarget>() : nullptr;
}

// --- The registry ---

void GarbageTarget::tryAddingToManager()
{
    GarbageManager* manager =
        _hasBeenAddedToManager ? nullptr : static_cast<GarbageManager*>(GarbageManager::Instance());
    if (!manager)
        return;
    _hasBeenAddedToManager = true;
    manager->OnGarbageCreated(*this);
}

void GarbageTarget::tryRemovingFromManager()
{
    GarbageManager* manager = GarbageManager::Instance();
    if (!std::exchange(_hasBeenAddedToManager, false) || !manager)
        return;
    manager->OnGarbageDestroyed(*this);
    DispatchEvent(GlobalEvents::GarbageDestroyedOrDeactivated, this);
}

void GarbageTarget::OnDisabled()
{
    // A pooled piece must not have a carrier when it is reused.
    if (_carrier)
        SetCarrier(nullptr);
    if (State == GarbageState::BeingSorted)
        EnableColliders();
    if (State == GarbageState::DestroyOnCollectStart && !_hasBeenDestroyed && !IsDoomed() &&
        !Find<PooledTemplateReference>())
        DestroyInstance();
    tryRemovingFromManager();
}

void GarbageTarget::OnDestroyed()
{
    _hasBeenDestroyed = true;
    tryRemovingFromManager();
}

// --- Removal ---

void GarbageTarget::MarkReadyToCollect()
{
    State = GarbageState::ReadyToCollect;
    _timeOfBeingReadyToCollect = Time().Now;
    if (GarbageManager* manager = GarbageManager::Instance())
        manager->OnGarbageBecameReadyToCollect();
}

int GarbageTarget::CompareByReadyToCollectTime(const GarbageTarget& a, const GarbageTarget& b)
{
    const double since = a._timeOfBeingReadyToCollect, other = b._timeOfBeingReadyToCollect;
    return since < other ? -1 : since > other ? 1 : 0;
}

void GarbageTarget::DestroyInstance()
{
    if (PooledTemplateReference* pooled = Find<PooledTemplateReference>())
        return pooled->DestroyOrReturnToPool();
    const Character* robot = Find<Character>();
    if (_hasBeenDestroyed || (robot && staysInGame(*robot)))
        return;
    _hasBeenDestroyed = true;
    Self().Destroy();
}

// --- Being carried ---

void GarbageTarget::SetCarrier(GarbageRobot* carrier)
{
    _hasCollidedWithCarrier = false;
    _localPositionLastFrame = Self().LocalPosition();
    _carrier = carrier;
    const Character* robot = Find<Character>();
    if (RigidBody* body = Find<RigidBody>(); body && !(robot && robot->IsAlive())) // a living robot moves itself
        body->SetKinematic(carrier);
}

void GarbageTarget::MoveTowards(const Vector3& position)
{
    if (_hasCollidedWithCarrier)
        return;
    constexpr float wayPerSecond = 3;
    Self().SetPosition(Position() + (position - Position()) * (Time().Step * wayPerSecond));
    _localPositionLastFrame = Self().LocalPosition();
}

void GarbageTarget::OnCollidedWithCarrier()
{
    if (std::exchange(_hasCollidedWithCarrier, true))
        return;
    Self().SetLocalPosition(_localPositionLastFrame);
}

void GarbageTarget::MoveWithBelt(const Vector3& way)
{
    if (HasCarrier() || State == GarbageState::BeingSorted)
        return;
    const int64_t tick = Time().TickCount;
    if (std::exchange(_lastTickOnBelt, tick) != tick)
        _wayWithBelts = {}, _timesMovedByBelts = 0;
    const Vector3 change = (way - _wayWithBelts) / static_cast<float>(++_timesMovedByBelts);
    _wayWithBelts += change;
    if (change != Vector3())
        Self().SetPosition(Position() + change);
}

void GarbageTarget::EnableColliders() { Collider::SetEnabledBelow(Self(), true); }
void GarbageTarget::DisableCollodiers() { Collider::SetEnabledBelow(Self(), false); }

} // namespace tarnwick
