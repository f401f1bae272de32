#pragma once
#include "core/foundation/ManagedBehaviour.h"

namespace tarnwick
{

/// Updates all ManagedBehaviours in one batch, about every sixth frame. It is created when the first one registers, and
/// outlives scene loads. No batch runs while the player is leaving the game, or in a scene without a
/// SceneTransitionManager.
class BehaviourManager : public Component
{
public:
    static BehaviourManager& Instance();
    /// The behaviour joins with the next batch. Does nothing in an App that edits templates (AppSettings::IsEditing).
    static void AddBehaviour(ManagedBehaviour& behaviour);
    /// The behaviour leaves with the next batch, which skips it unless it has been enabled again.
    static void RemoveBehaviour(ManagedBehaviour& behaviour);
    /// Runs a batch in the next frame.
    void UpdateNextFrame();

    void OnFrame() override;

private:
    void updateNow();

    double _timerToNextUpdate = 0;
    std::vector<Ref<ManagedBehaviour>> _behaviours;
    std::vector<Ref<ManagedBehaviour>> _objectsToAdd;
};

} // namespace tarnwick
