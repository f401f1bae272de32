/*
 * Collects behaviours as they are enabled and runs UpdateMe on them in batches. Enabling and
 * disabling only set flags and fill a waiting list; the running list changes in updateNow, before
 * and after its loop. `_wanted` tells what the behaviour asked for last, `_listed` whether it is
 * in one of the two lists.
 */
#include "core/foundation/BehaviourManager.h"
#include "core/foundation/SceneTransitionManager.h"

namespace tarnwick
{

namespace
{
// Multiplied by the length of the current frame: at 0.02 s per frame, the next batch is due 0.12 s
// later.
constexpr int framesBetweenBatches = 6;

struct TheManager
{
    Ref<BehaviourManager> Instance;
};
} // namespace

void ManagedBehaviour::OnEnabled() { BehaviourManager::AddBehaviour(*this); }

void ManagedBehaviour::OnDisabled() { BehaviourManager::RemoveBehaviour(*this); }

BehaviourManager& BehaviourManager::Instance()
{
    App& app = App::Current();
    Ref<BehaviourManager>& instance = app.Kept<TheManager>().Instance;
    if (!instance)
    {
        Object& object = app.World.Create("BehaviourManager");
        object.SurviveLoads();
        instance = object.Add<BehaviourManager>();
    }
    return *instance;
}

void BehaviourManager::AddBehaviour(ManagedBehaviour& behaviour)
{
    if (App::Current().Settings.IsEditing)
        return;
    // Set even for a listed behaviour, so that one disabled and enabled again between two batches
    // stays, without a second entry.
    behaviour._wanted = true;
    if (behaviour._listed)
        return;
    behaviour._listed = true;
    Instance()._objectsToAdd.emplace_back(behaviour);
}

void BehaviourManager::RemoveBehaviour(ManagedBehaviour& behaviour) { behaviour._wanted = false; }

void BehaviourManager::UpdateNextFrame() { _timerToNextUpdate = Time().Now; }

void BehaviourManager::OnFrame()
{
    constexpr double rounding = 1e-6; // so that rounding errors do not delay the batch by a frame
    if (_timerToNextUpdate > Time().Now + rounding)
        return;
    SceneTransitionManager* scene = SceneTransitionManager::Instance();
    if (!scene || scene->IsDisconnecting())
        return;
    // Set before the batch runs, so that the next one waits its turn even if this one fails.
    _timerToNextUpdate = Time().Now + framesBetweenBatches * static_cast<double>(Time().Delta);
    updateNow();
}

void BehaviourManager::updateNow()
{
    // A behaviour disabled before its first batch is dropped here. Empty references pass through
    // and are removed at the end.
    for (Ref<ManagedBehaviour>& behaviour : _objectsToAdd)
        if (behaviour && !behaviour->_wanted)
            behaviour->_listed = false;
        else
            _behaviours.push_back(std::move(behaviour));
    _objectsToAdd.clear();
    World& world = App::Current().World;
    for (size_t i = 0; i < _behaviours.size(); ++i) // no behaviour joins or leaves the list during this loop
        if (ManagedBehaviour* behaviour = _behaviours[i]; behaviour && behaviour->IsActiveAndEnabled())
            world.Guard(*behaviour, "UpdateMe", [&] { behaviour->UpdateMe(); });
    // UpdateMe may have disabled some, so `_wanted` is checked after the loop. `_listed` must be
    // cleared, or AddBehaviour would ignore the behaviour when it is enabled again.
    std::erase_if(_behaviours,
                  [](const Ref<ManagedBehaviour>& behaviour)
                  {
                      if (behaviour && behaviour->_wanted)
                          return false;
                      if (behaviour)
                          behaviour->_listed = false;
                      return true;
                  });
}

} // namespace tarnwick
