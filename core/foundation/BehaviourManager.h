#pragma once
#include "core/foundation/ManagedBehaviour.h"

namespace tarnwick
{

/// Updates all ManagedBehaviours in one batch about every sixth frame. Made when the first one registers, it outlives
/// scene loads. No batch runs while the game is being left, or in a scene without a SceneTransitionManager.
class BehaviourManager : public Component
{
public:
    static BehaviourManager& Instance();
    /// Does nothing while editing. Joins with the next batch.
    static void AddBehaviour(ManagedBehaviour& behaviour);
    /// Leaves with the next batch, which skips it unless it is still enabled.
    static void RemoveBehaviour(ManagedBehaviour& behaviour);
    /// The very next frame runs a batch.
    void UpdateNextFrame();

    void OnFrame() override;

private:
    void updateNow();

    double _timerToNextUpdate = 0;
    std::vector<Ref<ManagedBehaviour>> _behaviours;
    std::vector<Ref<ManagedBehaviour>> _objectsToAdd;
};

} // namespace tarnwick
