#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The ribbon that a single swing leaves in the air. It narrows towards its middle until it disappears. Its object
/// needs a MeshRenderer.
class SwordLineRenderer : public Component
{
public:
    /// The attack that this trail belongs to, or -1 while it is free. A trail of attack 0 also counts as free.
    int AttackID = -1;
    tarnwick::Colour Colour = tarnwick::Colour::White();

    static void Describe(TypeOf<SwordLineRenderer>& type);
    void AddPoints(const Vector3& point1, const Vector3& point2);

    void OnCreated() override;
    void OnFrame() override;

private:
    struct Pair
    {
        Vector3 Point1, Point2;
        float FullWidth;
    };
    Pair between(size_t index, float part) const;
    void draw();

    std::vector<Pair> _pairs;
    Ref<MeshRenderer> _renderer;
};

} // namespace tarnwick
