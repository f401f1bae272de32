#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// Bends a chain of bones each tick, after the animators, so that its foot reaches for a target. It always starts from
/// how the chain stood when it was set, so the knee keeps to its side. Switch the component off to let go.
class LegSolver : public Component
{
public:
    Ref<Object> Target;
    /// From the hip to the foot, each below the one before.
    std::vector<Ref<Object>> Bones;

    static void Describe(TypeOf<LegSolver>& type);

    /// Another chain, for instance when the leg has lost its lower part. It hangs on what its first bone hangs on.
    void SetChain(std::vector<Ref<Object>> bones);
    /// Called by Animation.
    void Solve();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::vector<Quaternion> _rest;
};

} // namespace tarnwick
