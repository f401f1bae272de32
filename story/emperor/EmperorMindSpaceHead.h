#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The emperor's head in the mind space: the pieces of his face turn, and those of his crown.
class EmperorMindSpaceHead : public Component
{
public:
    std::vector<Ref<Object>> FacePoints, CrownPoints;
    /// Degrees a second, about their own axes.
    Vector3 FaceRotationSpeed, CrownRotationSpeed;

    static void Describe(TypeOf<EmperorMindSpaceHead>& type);
    void OnFrame() override;
};

} // namespace tarnwick
