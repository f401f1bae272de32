#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// Bends a chain of bones on each tick, after the animators, so that its foot reaches a target. It always starts from
/// the chain's original pose, so that the knee keeps bending to the same side. Disable the component to release the
/// leg.
class LegSolver : public Component
{
public:
    Ref<Object> Target;
    /// From the hip to the foot. Each bone is below the previous one in the object tree.
    std::vector<Ref<Object>> Bones;

    static void Describe(TypeOf<LegSolver>& type);

    /// Sets another chain, for example when the leg has lost its lower part. The chain stays attached to the parent of
    /// its first bone.
    void SetChain(std::vector<Ref<Object>> bones);
    /// Called by Animation.
    void Solve();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::vector<Quaternion> _rest;
};

} // namespace tarnwick
