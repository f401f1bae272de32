#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The emperor's head in the mind space. The pieces of his face and his crown rotate.
class EmperorMindSpaceHead : public Component
{
public:
    std::vector<Ref<Object>> FacePoints, CrownPoints;
    /// Degrees per second, about their own axes.
    Vector3 FaceRotationSpeed, CrownRotationSpeed;

    static void Describe(TypeOf<EmperorMindSpaceHead>& type);
    void OnFrame() override;
};

} // namespace tarnwick
