#include "story/garbage/GarbageSorter.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/RefValue.h"
#include "flow/GameFlowManager.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"

namespace tarnwick
{

namespace
{
template <class T>
bool isAmong(const std::vector<T>& kinds, T kind)
{
    return std::ranges::find(kinds, kind) != kinds.end();
}
} // namespace

void GarbageSorter::Describe(TypeOf<GarbageSorter>& type)
{
    type.Field("SortBodyPartTypes", &GarbageSorter::SortBodyPartTypes);
    type.Field("SortWeaponTypes", &GarbageSorter::SortWeaponTypes);
    type.Field("SortingArm", &GarbageSorter::SortingArm);
    type.Field("SortingArmGripTarget", &GarbageSorter::SortingArmGripTarget);
    type.Field("MagnetParticleSystem", &GarbageSorter::MagnetParticleSystem);
    type.Field("SortingLight", &GarbageSorter::SortingLight);
    type.Field("GarbageMoveSpeed", &GarbageSorter::GarbageMoveSpeed);
    type.Field("TargetDropRotationY", &GarbageSorter::TargetDropRotationY);
    type.Field("RotationSpeed", &GarbageSorter::RotationSpeed);
}

void GarbageSorter::OnCreated() { _targetRotationY = TargetDropRotationY + 180; }

void GarbageSorter::OnStarted()
{
    SortingLight->SetActive(false);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::AllGarbageDestroyed, this,
                                                     &GarbageSorter::onAllGarbageDestroyed);
}

void GarbageSorter::onAllGarbageDestroyed()
{
    _garbageWaitingTobeMoved.clear();
    letGo();
}

void GarbageSorter::letGo()
{
    _currentGarbageToMove = nullptr;
    _movingGarbage = false;
    _targetRotationY = TargetDropRotationY + 180;
    SortingLight->SetActive(false);
}

void GarbageSorter::OnSomethingEnteredTrigger(Collider& somethingThatEntered)
{
    GarbageTarget* garbage = GarbageTarget::Of(somethingThatEntered);
    if (!garbage || garbage->State == GarbageState::BeingSorted || garbage->State == GarbageState::Sorted ||
        !(isAmong(SortWeaponTypes, garbage->SortingWeaponType) ||
          isAmong(SortBodyPartTypes, garbage->SortingBodyPartType)))
        return;
    if (!_currentGarbageToMove)
        takeGarbage(*garbage);
    else if (std::ranges::find(_garbageWaitingTobeMoved, Ref<GarbageTarget>(garbage)) == _garbageWaitingTobeMoved.end())
        _garbageWaitingTobeMoved.emplace_back(garbage);
}

void GarbageSorter::takeGarbage(GarbageTarget& garbage)
{
    _currentGarbageToMove = garbage;
    if (RigidBody* body = garbage.Find<RigidBody>())
        body->SetKinematic(true);
    garbage.Self().SetParent(SortingArm);
    garbage.DisableCollodiers();
    garbage.State = GarbageState::BeingSorted;
    MagnetParticleSystem->Play();
    SortingLight->SetActive(true);
}

void GarbageSorter::OnPhysicsStep()
{
    if (GameFlowManager::Instance()->IsFightGoingOn())
        return;
    if (!_currentGarbageToMove || !_currentGarbageToMove->Self().IsActive())
        letGo(); // also releases a piece that has been removed
    if (!turnToTarget())
        return;
    if (_currentGarbageToMove)
        _movingGarbage ? releaseGarbage(*_currentGarbageToMove) : pullIntoGrip(*_currentGarbageToMove);
    else if (!_garbageWaitingTobeMoved.empty())
    {
        const Ref<GarbageTarget> next = _garbageWaitingTobeMoved.front();
        _garbageWaitingTobeMoved.pop_front();
        if (next && next->Self().IsActive())
            takeGarbage(*next);
    }
}

bool GarbageSorter::turnToTarget()
{
    constexpr float accuracy = 1;
    const float yaw = Self().LocalEuler().Y, way = DeltaAngle(yaw, _targetRotationY);
    if (std::abs(way) < accuracy)
        return true;
    const float most = RotationSpeed * Time().Step;
    Self().SetLocalEuler({0, yaw + std::clamp(way, -most, most), 0});
    return false;
}

void GarbageSorter::pullIntoGrip(GarbageTarget& garbage)
{
    constexpr float near = 0.1f;
    const Vector3 way = SortingArmGripTarget->Position() - garbage.Position();
    if (way.Length() < near)
    {
        _movingGarbage = true;
        _targetRotationY = TargetDropRotationY;
    }
    else
        garbage.Self().SetPosition(garbage.Position() + way.Limited(GarbageMoveSpeed * Time().Step));
}

void GarbageSorter::releaseGarbage(GarbageTarget& garbage)
{
    garbage.Self().SetParent(&GarbageWorldRoot::Instance()->Self());
    if (RigidBody* body = garbage.Find<RigidBody>())
        body->SetKinematic(false);
    garbage.EnableColliders();
    garbage.State = GarbageState::Sorted;
    letGo();
}

void GarbageSorterTrigger::Describe(TypeOf<GarbageSorterTrigger>& type)
{
    type.Field("SortersToNotify", &GarbageSorterTrigger::SortersToNotify);
}

void GarbageSorterTrigger::OnTriggerEnter(Collider& other)
{
    for (GarbageSorter* sorter : SortersToNotify)
        sorter->OnSomethingEnteredTrigger(other);
}

} // namespace tarnwick
