#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"
#include <deque>

namespace tarnwick
{

/// A ribbon through points that faces the camera: beams, the arc of a throw.
class LineRenderer : public Component
{
public:
    /// In the world, or relative to the object.
    std::vector<Vector3> Points;
    bool IsLocal = false;
    float StartWidth = 0.1f, EndWidth = 0.1f;
    Colour StartColour = Colour::White(), EndColour = Colour::White();
    /// Without one: plain colour, mixed by alpha.
    std::shared_ptr<tarnwick::Material> Material;

    static void Describe(TypeOf<LineRenderer>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A ribbon behind its object: arrows, swords.
class TrailRenderer : public Component
{
public:
    /// Seconds until a point is gone.
    float Lifetime = 0.5f;
    float MinDistance = 0.05f;
    float StartWidth = 0.2f, EndWidth = 0;
    Colour StartColour = Colour::White(), EndColour = Colour::White().WithAlpha(0);
    /// Off: what is there fades, nothing is added.
    bool Emitting = true;
    std::shared_ptr<tarnwick::Material> Material;

    struct Point
    {
        Vector3 Position;
        double Born;
    };

    static void Describe(TypeOf<TrailRenderer>& type);
    void Clear() { _points.clear(); }
    /// Newest first.
    const std::deque<Point>& Points() const { return _points; }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

private:
    std::deque<Point> _points;
};

} // namespace tarnwick
