#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"
#include <deque>

namespace tarnwick
{

/// A ribbon through a number of points that faces the camera. Meant for beams and the arc of a throw.
class LineRenderer : public Component
{
public:
    /// In world space, or relative to the object if IsLocal is set.
    std::vector<Vector3> Points;
    bool IsLocal = false;
    float StartWidth = 0.1f, EndWidth = 0.1f;
    Colour StartColour = Colour::White(), EndColour = Colour::White();
    /// Null for a plain colour, blended by alpha.
    std::shared_ptr<tarnwick::Material> Material;

    static void Describe(TypeOf<LineRenderer>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A ribbon that follows its object. Meant for arrows and swords.
class TrailRenderer : public Component
{
public:
    /// Seconds until a point disappears.
    float Lifetime = 0.5f;
    float MinDistance = 0.05f;
    float StartWidth = 0.2f, EndWidth = 0;
    Colour StartColour = Colour::White(), EndColour = Colour::White().WithAlpha(0);
    /// If false, no new points are added, and the existing ones fade.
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
