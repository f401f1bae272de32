#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The ribbon that one swing leaves in the air: it narrows to its middle and is gone. It stands beside a MeshRenderer.
class SwordLineRenderer : public Component
{
public:
    /// Whose trail it is; -1 while it is free. That of the attack 0 counts as free too.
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
